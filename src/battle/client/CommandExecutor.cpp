// How the host's commands change what is seen. Values come from another machine: one that cannot be read, or that names
// what is not there, drops its command.
#include <algorithm>
#include <cmath>

#include "battle/client/ClientCannon.h"
#include "battle/client/ClientCastle.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/ClientWall.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/client/SpawnController.h"
#include "battle/hud/GUIController.h"
#include "battle/hud/StatisticsController.h"
#include "battle/hud/StickerHelper.h"
#include "battle/net/KingdomJoin.h"
#include "battle/net/NetworkServerController.h"
#include "battle/net/StateSnapshot.h"
#include "battle/views/ClientSoldier.h"
#include "engine/core/Event.h"
#include "engine/draw/Camera.h"
#include "foundation/PlayerSceneData.h"

static StatisticsController& Statistics() {
    return *StatisticsController::Instance;
}

namespace {

struct UnreadableValue {
    size_t index;
};

int Whole(const Command& command, size_t index) {
    if (const std::optional<int> value = command.ReadInt(index)) return *value;
    throw UnreadableValue{index};
}

float Number(const Command& command, size_t index) {
    const std::optional<float> value = command.ReadFloat(index);
    if (!value || !std::isfinite(*value)) throw UnreadableValue{index};
    return *value;
}

bool Flag(const Command& command, size_t index) {
    if (const std::optional<bool> value = command.ReadBool(index)) return *value;
    throw UnreadableValue{index};
}

template <class E>
E Member(const Command& command, size_t index) {
    const auto value = static_cast<E>(Whole(command, index));
    if (NameOf(value).empty()) throw UnreadableValue{index};
    return value;
}

// How many values each command has at least; 0: the views do nothing with it.
size_t LeastCount(COMMAND_ID id) {
    using enum COMMAND_ID;
    switch (id) {
        case CLIENT_SET_KINGDOM_START_BATTLE:
        case CLIENT_SET_GAME_STATE_DATA:
        case CLIENT_SET_CANNON_BALL_FINDING_STATE:
        case CLIENT_CANNON_BALL_DROPPED: return 1;
        case CLIENT_SET_UPGRADE:
        case CLIENT_SET_AVAIBLE_UPGRADE:
        case CLIENT_READY_START_BATTLE:
        case CLIENT_SET_PILLAR_DESTROYED:
        case CLIENT_SET_PILLAR_LOST_TARGET:
        case CLIENT_SET_TEAM_DEATH_STATE:
        case CLIENT_SET_TEAM_FIGHTING_STATE: return 2;
        case CLIENT_SET_SOLDIER_FIND_STATE:
        case CLIENT_SET_SOLDIER_STAND_STATE:
        case CLIENT_SET_SOLDIER_DEPLOY_STATE:
        case CLIENT_SET_SOLDIER_DEATH_STATE:
        case CLIENT_SET_SOLDIER_LOSE_TARGET:
        case CLIENT_SET_SOLDIER_FETCHER_TARGETS:
        case CLIENT_SET_SOLDIER_HUNTRESS_TARGETS:
        case CLIENT_SET_SOLDIER_SPEARMAN_RESET_CHAINS:
        case CLIENT_SET_SOLDIER_DONE_ATTACK:
        case CLIENT_SET_TEAM_ARRANGE:
        case CLIENT_SET_UPDATE_STAMINA_PROCESS: return 3;
        case CLIENT_SET_PILLAR_MAIN_DESTROYED:
        case CLIENT_STATISTICS_KILL_SOLDIER:
        case CLIENT_STATISTICS_DMG_BUILDING:
        case CLIENT_SET_SOLDIER_REMOVE_BUFF_EFFECT:
        case CLIENT_SET_TEAM_TARGET_DIRECTION:
        case CLIENT_SET_CANNON_BALL_ATTACK_STATE:
        case CLIENT_REFRESH_HP: return 4;
        case CLIENT_SET_PILLAR_FOUND_TARGET:
        case CLIENT_SET_SOLDIER_SKILL_STATE:
        case CLIENT_SET_SOLDIER_END_SKILL_STATE:
        case CLIENT_SET_ATTACK_SPELL_CANNON_BALL: return 5;
        case CLIENT_SET_SOLDIER_CHANGE_TARGET:
        case CLIENT_SET_POSITION_PUSH_BACK: return 6;
        case CLIENT_SET_PILLAR_INJURE_STATE:
        case CLIENT_SET_TEAM_TARGET: return 8;
        case CLIENT_SET_SOILDER_POSITION_VELOCITY: return 9;
        case NEW_KINGDOM_JOIN:
        case CLIENT_SET_SOLDIER_INJURE_STATE:
        case CLIENT_SET_TEAM_START_DEPLOY: return 10;
        case CLIENT_SET_SOILDER_ATTACK_STATE:
        case CLIENT_SET_SOLDIER_BUFF_EFFECT:
        case CLIENT_SET_SOLDIER_TARGET: return 11;
        default: return 0;
    }
}

bool IsKnown(const KingdomJoin& join) {
    if (join.kingdomLevel < 1 || join.kingdomLevel > GAME_SETTING::MAX_LEVEL || NameOf(join.miniMap).empty())
        return false;
    return std::ranges::all_of(join.cards, [](const CharacterSoldierKind& card) {
        return !NameOf(card.SoldierRace).empty() && !NameOf(card.SoldierClass).empty() &&
               !NameOf(card.SoldierSkinType).empty();
    });
}

}  // namespace

// ---- what a command names ----

Ref<ClientKingdom> KingdomManagerClient::KingdomAt(const Command& command, size_t index) const {
    if (Kingdom && command.Is(index, Kingdom->ClientID)) return Kingdom;
    for (const Ref<ClientKingdom>& kingdom : RemoteKingdoms)
        if (command.Is(index, kingdom->ClientID)) return kingdom;
    return nullptr;
}

// A squad that still follows the finger has no id of the host's: its provisional one may be another's.
Ref<ClientTeamSoldier> KingdomManagerClient::TeamAt(const Command& command, size_t kingdom, size_t team) const {
    const int id = Whole(command, team);
    const Ref<ClientKingdom> owner = KingdomAt(command, kingdom);
    if (!owner || id < 0) return nullptr;
    const Ref<ClientTeamSoldier> dragged = GameManagerController::Instance->Spawner_GC->GetDraggingSelectedTeam();
    for (const Ref<ClientTeamSoldier>& one : owner->Army)
        if (one->TeamID == id && (!dragged || one != dragged)) return one;
    return nullptr;
}

Ref<ClientSoldier> KingdomManagerClient::SoldierAt(const Command& command, size_t kingdom, size_t team,
                                                   size_t soldier) const {
    const int id = Whole(command, soldier);
    const Ref<ClientTeamSoldier> owner = TeamAt(command, kingdom, team);
    return owner && id >= 0 ? owner->GetSoldierFromTeam(id) : nullptr;
}

Ref<ClientPillar> KingdomManagerClient::PillarAt(const Command& command, size_t kingdom, size_t pillar) const {
    const int index = Whole(command, pillar);
    const Ref<ClientKingdom> owner = KingdomAt(command, kingdom);
    return owner && index >= 0 && size_t(index) < owner->Pillars.size() ? owner->Pillars[size_t(index)] : nullptr;
}

Vec3 KingdomManagerClient::PlaceAt(const Command& command, size_t x) const {
    return {Number(command, x) * WorldScale.x, Number(command, x + 1)};
}

// ---- one command ----

void KingdomManagerClient::ExecuteCommand(const Command& command) {
    const size_t least = LeastCount(command.CommandID);
    if (least == 0 || command.Count() < least) return;
    try {
        Dispatch(command);
    } catch (const UnreadableValue& fault) {
        Log::Warning("battle: " + std::string(NameOf(command.CommandID)) + " dropped, value " +
                     std::to_string(fault.index) + " reads " + command.Text(fault.index).substr(0, 40));
    } catch (...) {
        LogFailure("battle: " + std::string(NameOf(command.CommandID)));  // the others of its batch are still to come
    }
}

void KingdomManagerClient::Dispatch(const Command& command) {
    using enum COMMAND_ID;
    switch (command.CommandID) {
        case NEW_KINGDOM_JOIN: {
            const std::optional<KingdomJoin> join = KingdomJoin::Read(command);
            if (join && IsKnown(*join))
                OnCommandNewKingdomJoin(*join);
            else
                Log::Warning("battle: a kingdom with a damaged deck cannot join");
            return;
        }
        case CLIENT_READY_START_BATTLE: return OnCommandReadyStartBattle(command.Text(0), command.Text(1));
        case CLIENT_SET_KINGDOM_START_BATTLE: return OnCommandKingdomStartBattle(command.Text(0));
        case CLIENT_SET_PILLAR_MAIN_DESTROYED:
            GameManagerController::Instance->RandomBotSticker(command.Is(0, ClientID) ? BotMood::HAPPY : BotMood::SAD);
            return EndGameProcess(command.Text(0), Whole(command, 1), command.Text(2), Whole(command, 3));
        case CLIENT_SET_TEAM_START_DEPLOY: return OnCommandSetTeamStartDeploy(command);
        case CLIENT_SET_GAME_STATE_DATA: return OnCommandSetGameData(command);
        case CLIENT_CANNON_BALL_DROPPED: return OnCommandCannonBallDropped(command);
        default: break;
    }

    const Ref<ClientKingdom> kingdom = KingdomAt(command, 0);
    if (!kingdom) return;
    switch (command.CommandID) {
        // The own side rises at the player's touch.
        case CLIENT_SET_UPGRADE:
            if (kingdom != Kingdom || GameManagerController::IsIntoReplayMode()) kingdom->Upgrade();
            return;
        case CLIENT_SET_AVAIBLE_UPGRADE: kingdom->ServerUpgradeAvaible = Flag(command, 1); return;
        case CLIENT_SET_UPDATE_STAMINA_PROCESS:
            if (kingdom != Kingdom) kingdom->StaminaManager.RefreshStamina(Number(command, 1));
            return;

        case CLIENT_SET_PILLAR_DESTROYED:
            if (const auto pillar = PillarAt(command, 0, 1)) OnCommandPillarDestroyed(*pillar);
            return;
        case CLIENT_SET_PILLAR_INJURE_STATE:
            if (const auto pillar = PillarAt(command, 0, 1)) OnCommandPillarInjureState(command, *pillar);
            return;
        case CLIENT_SET_PILLAR_FOUND_TARGET:
            if (const auto pillar = PillarAt(command, 0, 1))
                if (const auto target = SoldierAt(command, 2, 3, 4)) pillar->FoundTargetEnemy(target);
            return;
        case CLIENT_SET_PILLAR_LOST_TARGET:
            if (const auto pillar = PillarAt(command, 0, 1)) pillar->FoundTargetEnemy({});
            return;

        case CLIENT_STATISTICS_KILL_SOLDIER:
            if (const auto killer = SoldierAt(command, 0, 1, 2))
                Statistics().StatisticKill(1, killer->Race, killer->JobClass, kingdom == Kingdom);
            return;
        case CLIENT_STATISTICS_DMG_BUILDING:
            if (const auto attacker = SoldierAt(command, 0, 1, 2))
                Statistics().StatisticDmgBuilding(Whole(command, 3), attacker->Race, attacker->JobClass,
                                                  kingdom == Kingdom);
            return;

        case CLIENT_SET_CANNON_BALL_FINDING_STATE:
            if (kingdom->Cannon) kingdom->Cannon->SetFindingState();
            return;
        case CLIENT_SET_CANNON_BALL_ATTACK_STATE:
            if (const auto target = SoldierAt(command, 1, 2, 3); target && kingdom->Cannon)
                kingdom->Cannon->SetAttackState(target);
            return;
        case CLIENT_SET_ATTACK_SPELL_CANNON_BALL:
            if (kingdom->Cannon && KingdomAt(command, 1))
                kingdom->Cannon->SetAttackSpellCannonBall({Number(command, 2), Number(command, 3), Number(command, 4)});
            return;

        case CLIENT_SET_TEAM_DEATH_STATE:
            if (const auto team = TeamAt(command, 0, 1)) team->SetDeathState();
            return;
        case CLIENT_SET_TEAM_FIGHTING_STATE:
            if (const auto team = TeamAt(command, 0, 1)) team->SetFightingState();
            return;
        case CLIENT_SET_TEAM_TARGET_DIRECTION:
            if (const auto team = TeamAt(command, 0, 1)) team->SetTargetDirection(PlaceAt(command, 2));
            return;
        case CLIENT_SET_TEAM_TARGET:
            if (const auto team = TeamAt(command, 0, 1)) OnCommandSetTeamTarget(command, *team);
            return;
        case CLIENT_SET_TEAM_ARRANGE:
            if (const auto team = TeamAt(command, 0, 1)) team->SortTeam(Number(command, 2));
            return;

        default:
            if (const auto soldier = SoldierAt(command, 0, 1, 2)) DispatchToSoldier(command, *soldier);
    }
}

void KingdomManagerClient::DispatchToSoldier(const Command& command, ClientSoldier& soldier) {
    using enum COMMAND_ID;
    // Until his squad buries him, nothing calls a dead one back.
    const bool reachesTheDead = command.CommandID == CLIENT_SET_SOLDIER_DEATH_STATE ||
                                command.CommandID == CLIENT_SET_SOLDIER_BUFF_EFFECT ||
                                command.CommandID == CLIENT_SET_SOLDIER_REMOVE_BUFF_EFFECT;
    if (soldier.IBattleObjectIsDead() && !reachesTheDead) return;
    switch (command.CommandID) {
        case CLIENT_SET_SOLDIER_FIND_STATE: return soldier.SetFindState();
        case CLIENT_SET_SOLDIER_STAND_STATE: return soldier.SettleDown();
        case CLIENT_SET_SOLDIER_DEPLOY_STATE: return soldier.SetDeployState();
        case CLIENT_SET_SOLDIER_DEATH_STATE: return OnCommandSetSoldierDeathState(soldier);
        case CLIENT_SET_SOLDIER_LOSE_TARGET: return soldier.SetOnLoseTarget();
        case CLIENT_SET_SOLDIER_DONE_ATTACK: return soldier.OnServerSoldierDoneAttack();
        case CLIENT_SET_SOLDIER_SPEARMAN_RESET_CHAINS: return soldier.ResetChainsShot();
        case CLIENT_REFRESH_HP: return soldier.RefreshHp(Whole(command, 3));
        case CLIENT_SET_SOLDIER_REMOVE_BUFF_EFFECT:
            return soldier.RemoveBuffEffect(Member<BUFF_EFFECT_TYPE>(command, 3));

        // Skills and push-backs stay in the host's coordinates: the views turn them themselves.
        case CLIENT_SET_SOLDIER_SKILL_STATE: return soldier.StartSkill({Number(command, 3), Number(command, 4)});
        case CLIENT_SET_SOLDIER_END_SKILL_STATE: return soldier.EndSkill({Number(command, 3), Number(command, 4)});
        case CLIENT_SET_POSITION_PUSH_BACK:
            return soldier.SetPushbackPosition({Number(command, 3), Number(command, 4), Number(command, 5)});

        case CLIENT_SET_SOLDIER_INJURE_STATE:
            return soldier.SetAttackInjure(Whole(command, 3), Flag(command, 4), Member<SOLDIER_RACE>(command, 5),
                                           Member<SOLDIER_CLASS>(command, 6), Whole(command, 8), Whole(command, 9));
        case CLIENT_SET_SOILDER_POSITION_VELOCITY: {
            const Vec3 velocity = PlaceAt(command, 3), position = PlaceAt(command, 6);
            return soldier.SetPositionAndVelocity({position.xy(), Number(command, 8)},
                                                  {velocity.xy(), Number(command, 5)});
        }

        case CLIENT_SET_SOILDER_ATTACK_STATE: {
            const bool isHookAttack = Flag(command, 9);
            const Vec3 position = PlaceAt(command, 7);
            const int bullets = Whole(command, 10);
            if (const auto pillar = PillarAt(command, 3, 4))
                soldier.SetAttackState(pillar, position, isHookAttack, bullets);
            else if (const auto enemy = SoldierAt(command, 3, 5, 6))
                soldier.SetAttackState(enemy, position, isHookAttack, bullets);
            return;
        }
        case CLIENT_SET_SOLDIER_TARGET: {
            BattleTarget target;
            if (Whole(command, 8) >= 0)
                target = SoldierAt(command, 7, 8, 9);
            else
                target = PillarAt(command, 7, 10);
            return soldier.SetTarget(PlaceAt(command, 3), PlaceAt(command, 5).xy(), target);
        }
        case CLIENT_SET_SOLDIER_CHANGE_TARGET:
            if (const auto enemy = SoldierAt(command, 3, 4, 5)) soldier.ChangeTarget(enemy);
            return;

        case CLIENT_SET_SOLDIER_FETCHER_TARGETS:
        case CLIENT_SET_SOLDIER_HUNTRESS_TARGETS:
            for (size_t i = 3; i + 1 < command.Count(); i += 2) soldier.ShotArrowToTargetPositions(PlaceAt(command, i));
            return;

        case CLIENT_SET_SOLDIER_BUFF_EFFECT: {
            // The longer form names the side of the one who gives it, and reaches the dead, too.
            const size_t first = command.Count() >= 12 ? 4 : 3;
            if (first == 3 && soldier.IBattleObjectIsDead()) return;
            return soldier.StartBuffEffect(
                Member<BUFF_EFFECT_TYPE>(command, first),
                {first == 4 ? command.Text(3) : std::string(), Member<SOLDIER_RACE>(command, first + 1),
                 Member<SOLDIER_CLASS>(command, first + 2), Whole(command, first + 3), Whole(command, first + 4),
                 Whole(command, first + 5), Whole(command, first + 6), Whole(command, first + 7)});
        }
        default: return;
    }
}

// ---- structures ----

void KingdomManagerClient::OnCommandPillarDestroyed(ClientPillar& pillar) {
    const bool isHomeLoss = GameManagerController::GetIsHome(pillar.ClientID);
    const Vec3 place = pillar.transform().Position();
    pillar.Die();
    RewardLoss(isHomeLoss, pillar.UpgradePointReward, place);
    GUIController::Instance->PlayGettingStarEffect(!isHomeLoss, pillar.IsMainPillar, Camera::Main()->ToScreen(place));
    GameManagerController::Instance->RandomBotSticker(isHomeLoss ? BotMood::HAPPY : BotMood::SAD);
}

void KingdomManagerClient::OnCommandPillarInjureState(const Command& command, ClientPillar& pillar) {
    const int hp = Whole(command, 6), maxHp = Whole(command, 7);
    pillar.Injure(Whole(command, 2), hp, maxHp, Member<SOLDIER_RACE>(command, 4), Member<SOLDIER_CLASS>(command, 5));
    if (pillar.IsMainPillar) return;
    // The archers on a wall show its hit points; the upper one with a bar.
    const std::vector<Ref<ClientTeamSoldier>>& army = KingdomAt(command, 0)->Army;
    for (size_t i = 0; i < army.size(); ++i)
        if (army[i]->TeamBestJob == SOLDIER_CLASS::BowMan && !army[i]->Soldiers.empty())
            army[i]->Soldiers.front()->Injure(hp, maxHp, i == 0);
}

void KingdomManagerClient::RewardLoss(bool isHomeLoss, int points, Vec3 place) {
    if (!isHomeLoss) return Kingdom->PlayUpgradePointEffect(points, Camera::Main()->ToScreen(place));
    // The other side's points are counted in the match.
    const HostServerGameManager* const match = GameManagerController::Instance->NetworkServer_GC->HostGameManager();
    if (match == nullptr || !EnemyKingdom()) return;
    if (ServerKingdom* const enemy = match->GetKingdom(EnemyKingdom()->ClientID))
        enemy->UpgradeManager.AddUpgradePoint(points);
}

// ---- squads ----

void KingdomManagerClient::OnCommandSetSoldierDeathState(ClientSoldier& soldier) {
    soldier.SetDeathState();
    RewardLoss(GameManagerController::GetIsHome(soldier.ClientID), soldier.Design_Data.UpgradePointReward,
               soldier.transform().Position());
    // In the battle's last moment: no squad buries its dead any more, and this one would cheer with the winners.
    if (GameManagerController::Instance->IsCompleteBattle) soldier.PlayOnDeathAnim(true);
}

void KingdomManagerClient::OnCommandSetTeamTarget(const Command& command, ClientTeamSoldier& team) {
    BattleTarget target;
    if (KingdomAt(command, 4)) {
        if (Whole(command, 7) >= 0)
            target = PillarAt(command, 4, 7);
        else
            target = SoldierAt(command, 4, 5, 6);
        if (!target) return;
    }
    team.SetTarget(target, PlaceAt(command, 2));
}

void KingdomManagerClient::OnCommandSetTeamStartDeploy(const Command& command) {
    const Ref<ClientKingdom> kingdom = KingdomAt(command, 0);
    if (!kingdom) return;
    const auto race = Member<SOLDIER_RACE>(command, 3);
    const auto soldierClass = Member<SOLDIER_CLASS>(command, 4);
    const bool isHome = kingdom == Kingdom;
    const bool isPlayedHere =
        isHome && !GameManagerController::IsIntoReplayMode() && !PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF;

    Ref<ClientTeamSoldier> team;
    if (isHome) team = GameManagerController::Instance->Spawner_GC->PullPendingClientTeam(Whole(command, 1));
    int cost = 0;
    if (team) {
        cost = team->Soldiers.empty() ? 0 : team->Soldiers.front()->Design_Data.Cost;
        kingdom->AddNewTeam(team);
    } else {
        const Vec3 place{PlaceAt(command, 7).xy(), Number(command, 9)};
        const size_t before = kingdom->Army.size();
        cost = kingdom->AddNewTeam(race, soldierClass, Whole(command, 5), Whole(command, 6), place);
        if (kingdom->Army.size() == before) return;
        team = kingdom->Army.back();
    }
    // The own player has paid when the card was let go.
    if (!isPlayedHere) kingdom->StaminaManager.SpendStamina(cost);
    team->SetTeamID(Whole(command, 2));
    team->SetDeployState();
    PLAYER_SCENE_DATA::CountUse(race, soldierClass);
    Statistics().StatisticDeploy(1, race, soldierClass, isHome);
    Statistics().StatisticTotalEnergy(float(cost), race, soldierClass, isHome);
}

void KingdomManagerClient::OnCommandCannonBallDropped(const Command& command) {
    const Ref<ClientKingdom> owner = KingdomAt(command, 0);
    if (!owner || !owner->Cannon) return;
    for (size_t i = 1; i + 3 < command.Count(); i += 4)
        if (const auto soldier = SoldierAt(command, i, i + 1, i + 2))
            soldier->SetAttackInjure(owner->Cannon->Damage, false, SOLDIER_RACE::NoneRace, SOLDIER_CLASS::NoneClass,
                                     Whole(command, i + 3), soldier->MaxHp());
}

// ---- the whole state ----

void KingdomManagerClient::OnCommandSetGameData(const Command& command) {
    if (GameManagerController::GetIsHost()) return;
    const std::optional<KingdomManagerJSONData> state = ReadState(command.Text(0));
    if (!state) return Log::Warning("battle: a damaged state was dropped");
    for (const KingdomJSONData& data : state->Kingdoms)
        if (const Ref<ClientKingdom> kingdom = GetKingdom(data.ClientID)) kingdom->ImportNetworkData(data);
}
