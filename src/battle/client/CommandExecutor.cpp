/*
 * Carries out the host's commands on this player's view of the battle. Execute picks a handler by
 * the command's id, Run or Order reads the values, the Find functions turn the names in them into
 * living views, and the handler calls those. A command whose values cannot be read gives false;
 * one that names something already gone is still handled and simply does little or nothing. Places
 * go through Seen where the view does not turn them itself. Some commands lean on earlier ones: a
 * spell's victim waits in the kingdom for its deploy, and the fallen are noted there for later
 * rewards and statistics.
 */
#include "battle/client/CommandExecutor.h"

#include "battle/client/BattleReports.h"
#include "battle/client/ClientCannon.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/client/SpawnController.h"
#include "battle/hud/BattleLesson.h"
#include "battle/hud/GUIController.h"
#include "battle/hud/StatisticsController.h"
#include "battle/hud/StickerHelper.h"
#include "battle/net/KingdomJoin.h"
#include "battle/net/NetworkServerController.h"
#include "battle/net/StateSnapshot.h"
#include "battle/views/ClientSoldier.h"
#include "engine/core/Log.h"
#include "engine/draw/Camera.h"
#include "foundation/PlayerSceneData.h"
#include "menu/rules/BattleEntry.h"

// Callers that count something ask IsReady first.
static StatisticsController& Statistics() {
    return *StatisticsController::Instance;
}

// ---- one command ----

template <class Layout>
bool CommandExecutor::Run(const Command& command, void (CommandExecutor::*handler)(const Layout&)) {
    // The result only says whether the values could be read. What the handler found or did is not
    // reported.
    const std::optional<Layout> values = ReadValues<Layout>(command);
    if (values) (this->*handler)(*values);
    return values.has_value();
}

// For commands that carry a name and nothing else. The kind of name chooses the Find function:
// with a soldier's name the order reaches only the living, with a squad's name also a squad whose
// soldiers are all dead, as long as it is in the army.
template <class Name, class View>
bool CommandExecutor::Order(const Command& command, void (View::*order)()) {
    const std::optional<Name> name = ReadValues<Name>(command);
    if (!name) return false;
    if (const Ref<View> view = Find(*name)) ((*view).*order)();
    return true;
}

bool CommandExecutor::Execute(const Command& c) {
    using enum COMMAND_ID;
    using Self = CommandExecutor;
    using Values::Soldier, Values::Team;
    switch (c.CommandID) {
        case NEW_KINGDOM_JOIN: {
            const std::optional<KingdomJoin> join = KingdomJoin::Read(c);
            if (join) client_.OnCommandNewKingdomJoin(*join);
            return join.has_value();
        }
        // Needs no values, so it cannot fail to be read.
        case BattleRecord::TAKEOVER: client_.RefreshWorldScaleX(true); return true;
        case CLIENT_READY_START_BATTLE: return Run(c, &Self::OnCommandReadyStartBattle);
        case CLIENT_SET_KINGDOM_START_BATTLE: return Run(c, &Self::OnCommandKingdomStartBattle);
        case CLIENT_SET_UPGRADE: return Run(c, &Self::OnCommandKingdomUpgrade);
        case CLIENT_SET_AVAIBLE_UPGRADE: return Run(c, &Self::OnCommandSetAvaibleServerUpgrade);
        case CLIENT_SET_UPDATE_STAMINA_PROCESS: return Run(c, &Self::OnCommandClientUpdateStamina);
        case CLIENT_SET_GAME_STATE_DATA: return Run(c, &Self::OnCommandSetGameData);
        case CLIENT_SET_PILLAR_MAIN_DESTROYED: return Run(c, &Self::OnCommandMainPillarDestroyed);

        case CLIENT_SET_PILLAR_DESTROYED: return Run(c, &Self::OnCommandPillarDestroyed);
        case CLIENT_SET_PILLAR_INJURE_STATE: return Run(c, &Self::OnCommandPillarInjureState);
        case CLIENT_SET_PILLAR_FOUND_TARGET: return Run(c, &Self::OnCommandPillarFoundTarget);
        case CLIENT_SET_PILLAR_LOST_TARGET: return Run(c, &Self::OnCommandPillarLostTarget);
        case CLIENT_SET_CANNON_BALL_FINDING_STATE: return Run(c, &Self::OnCommandCannonFinding);
        case CLIENT_SET_CANNON_BALL_ATTACK_STATE: return Run(c, &Self::OnCommandCannonAttack);
        case CLIENT_SET_ATTACK_SPELL_CANNON_BALL: return Run(c, &Self::OnCommandCannonSpell);
        case CLIENT_CANNON_BALL_DROPPED: return Run(c, &Self::OnCommandCannonBallDropped);

        case SPAWN_ARMY: return Run(c, &Self::OnCommandSpawnArmy);
        case CLIENT_SET_TEAM_START_DEPLOY: return Run(c, &Self::OnCommandSetTeamStartDeploy);
        case CLIENT_SET_TEAM_DEATH_STATE: return Order<Team>(c, &ClientTeamSoldier::SetDeathState);
        case CLIENT_SET_TEAM_FIGHTING_STATE: return Order<Team>(c, &ClientTeamSoldier::SetFightingState);
        case CLIENT_SET_TEAM_TARGET: return Run(c, &Self::OnCommandSetTeamTarget);
        case CLIENT_SET_TEAM_TARGET_DIRECTION: return Run(c, &Self::OnCommandSetTeamDirection);
        case CLIENT_SET_TEAM_ARRANGE: return Run(c, &Self::OnCommandSetTeamArrange);

        case CLIENT_SET_SOLDIER_FIND_STATE: return Order<Soldier>(c, &ClientSoldier::SetFindState);
        case CLIENT_SET_SOLDIER_STAND_STATE: return Order<Soldier>(c, &ClientSoldier::SettleDown);
        case CLIENT_SET_SOLDIER_DEPLOY_STATE: return Order<Soldier>(c, &ClientSoldier::SetDeployState);
        case CLIENT_SET_SOLDIER_LOSE_TARGET: return Order<Soldier>(c, &ClientSoldier::SetOnLoseTarget);
        case CLIENT_SET_SOLDIER_DONE_ATTACK: return Order<Soldier>(c, &ClientSoldier::OnServerSoldierDoneAttack);
        case CLIENT_SET_SOLDIER_SPEARMAN_RESET_CHAINS: return Order<Soldier>(c, &ClientSoldier::ResetChainsShot);
        // Not a plain Order: the soldier may have left his squad here already, and his reward must
        // still be paid.
        case CLIENT_SET_SOLDIER_DEATH_STATE: return Run(c, &Self::OnCommandSetSoldierDeathState);
        case CLIENT_SET_SOILDER_ATTACK_STATE: return Run(c, &Self::OnCommandSetSoldierAttackState);
        case CLIENT_SET_SOLDIER_TARGET: return Run(c, &Self::OnCommandSoldierSetSoldierTarget);
        case CLIENT_SET_SOLDIER_CHANGE_TARGET: return Run(c, &Self::OnCommandSoldierChangeTarget);
        case CLIENT_SET_SOLDIER_INJURE_STATE: return Run(c, &Self::OnCommandSoldierInjure);
        case CLIENT_REFRESH_HP: return Run(c, &Self::OnCommandRefreshHp);
        case CLIENT_SET_SOLDIER_SKILL_STATE: return Run(c, &Self::OnCommandSoldierStartSkill);
        case CLIENT_SET_SOLDIER_END_SKILL_STATE: return Run(c, &Self::OnCommandSoldierEndSkill);
        case CLIENT_SET_POSITION_PUSH_BACK: return Run(c, &Self::OnCommandSoldierPushBack);
        case CLIENT_SET_SOILDER_POSITION_VELOCITY: return Run(c, &Self::OnCommandSoldierMotion);
        case CLIENT_SET_SOLDIER_BUFF_EFFECT: return Run(c, &Self::OnCommandSoldierBuff);
        case CLIENT_SET_SOLDIER_REMOVE_BUFF_EFFECT: return Run(c, &Self::OnCommandSoldierRemoveBuff);
        case CLIENT_SET_SOLDIER_FETCHER_TARGETS: return Run(c, &Self::OnCommandSoldierFetcherSetTargets);
        case CLIENT_SET_SOLDIER_HUNTRESS_TARGETS: return Run(c, &Self::OnCommandSoldierHuntressSetTargets);

        case CLIENT_STATISTICS_KILL_SOLDIER: return Run(c, &Self::OnCommandStatisticsKillSoldier);
        case CLIENT_STATISTICS_DMG_BUILDING: return Run(c, &Self::OnCommandStatisticsDmgBuilding);
        // An id without a case counts as done, so that false keeps its one meaning, values that
        // could not be read.
        default: return true;  // for the match alone
    }
}

// ---- what a command names ----

Ref<ClientKingdom> CommandExecutor::Find(const std::string& clientID) const {
    return client_.GetKingdom(clientID);
}

Ref<ClientPillar> CommandExecutor::Find(const Values::Pillar& name) const {
    const Ref<ClientKingdom> owner = Find(name.clientID);
    // A negative id turns into a huge index and fails the comparison with the size, so -1 gives no
    // pillar and needs no test of its own.
    const auto index = size_t(name.pillarID);
    return owner && index < owner->Pillars.size() ? owner->Pillars[index] : nullptr;
}

// A squad that still follows the finger has no id of the host's: its provisional one may be another's.
Ref<ClientTeamSoldier> CommandExecutor::Find(const Values::Team& name) const {
    const Ref<ClientKingdom> owner = Find(name.clientID);
    if (!owner) return nullptr;
    // Empty when nothing is being dragged; then each squad with the right id will do. The first
    // match in the army is taken.
    const Ref<ClientTeamSoldier> dragged = Game().Spawner_GC->GetDraggingSelectedTeam();
    for (const Ref<ClientTeamSoldier>& team : owner->Army)
        if (team->TeamID == name.teamID && (!dragged || team != dragged)) return team;
    return nullptr;
}

// Finds a dead soldier for as long as he is still in his squad. Once he has been taken out of it,
// the result is empty here too.
Ref<ClientSoldier> CommandExecutor::FindAlsoDead(const Values::Soldier& name) const {
    const Ref<ClientTeamSoldier> team = Find(Values::Team{name.clientID, name.teamID});
    return team ? team->GetSoldierFromTeam(name.soldierID) : nullptr;
}

// The usual way to a soldier: the dead take no more orders, even while their bodies are still in
// the squad.
Ref<ClientSoldier> CommandExecutor::Find(const Values::Soldier& name) const {
    const Ref<ClientSoldier> soldier = FindAlsoDead(name);
    return soldier && !soldier->IBattleObjectIsDead() ? soldier : nullptr;
}

BattleTarget CommandExecutor::FindTarget(const Values::Target& name) const {
    // A pillar's id of zero or more decides, and the soldier's ids are then ignored: 0 means the
    // first pillar of that kingdom. A soldier may be dead, for a blow or a shot at him can still
    // be under way. The result is empty if nothing is found.
    if (name.pillarID >= 0) return Find(Values::Pillar{name.clientID, name.pillarID});
    return FindAlsoDead(name);
}

// Only x is turned. With a world scale of -1 the host's (3, 1, 0) is seen at (-3, 1, 0); with 1
// nothing changes. Directions and velocities go the same way, as they have no origin to shift.
Vec3 CommandExecutor::Seen(Vec3 hostsPlace) const {
    return {hostsPlace.x * client_.WorldScale.x, hostsPlace.y, hostsPlace.z};
}

// ---- the battle and its kingdoms ----

void CommandExecutor::OnCommandReadyStartBattle(const Values::ReadyStartBattle& names) {
    client_.OnCommandReadyStartBattle(names.hostName, names.clientName);
}

void CommandExecutor::OnCommandKingdomStartBattle(const Values::Kingdom& side) {
    client_.OnCommandKingdomStartBattle(side.clientID);
}

// Where the player plays, his side has risen before its host says so.
void CommandExecutor::OnCommandKingdomUpgrade(const Values::Upgrade& upgrade) {
    const Ref<ClientKingdom> kingdom = Find(upgrade.clientID);
    if (!kingdom) return;
    // In a replay nobody presses the button, so there the own side has to rise by this command,
    // too.
    if (kingdom != client_.Kingdom || GUIController::Instance->IsWatchOnly()) kingdom->Upgrade();
    // Counts the upgrades the host has announced, also when the view had risen before; the two
    // levels can differ for a while.
    ++kingdom->toldLevel;
    for (const Ref<ClientTeamSoldier>& team : kingdom->Army)
        for (const Ref<ClientSoldier>& soldier : team->Soldiers) soldier->RiseAtTheHost();
}

void CommandExecutor::OnCommandSetAvaibleServerUpgrade(const Values::AvaibleUpgrade& upgrade) {
    if (const auto kingdom = Find(upgrade.clientID)) kingdom->ServerUpgradeAvaible = upgrade.isAvaible;
}

void CommandExecutor::OnCommandClientUpdateStamina(const Values::Stamina& report) {
    const Ref<ClientKingdom> kingdom = Find(report.clientID);
    // The own kingdom is left out, since its stamina is paid for here as soon as a card is let go,
    // and a report from the host may be older than that.
    if (kingdom && kingdom != client_.Kingdom) kingdom->StaminaManager.RefreshStamina(report.stamina);
}

void CommandExecutor::OnCommandSetGameData(const Values::GameState& told) {
    // The host holds the state itself and must not overwrite it with what was sent to others.
    if (GameManagerController::GetIsHost()) return;
    // Read as a whole before anything is changed, so a damaged text leaves every kingdom as it
    // was.
    const std::optional<KingdomManagerJSONData> state = ReadState(told.text);
    if (!state) return Log::Warning("battle: a damaged state was dropped");
    for (const KingdomJSONData& data : state->Kingdoms)
        if (const auto kingdom = Find(data.ClientID)) kingdom->ImportNetworkData(data);
}

void CommandExecutor::OnCommandMainPillarDestroyed(const Values::MainPillarDestroyed& end) {
    // The bot is the opponent, so it is pleased when the home side is crushed.
    Game().RandomBotSticker(GameManagerController::GetIsHome(end.crushedClientID) ? BotMood::HAPPY : BotMood::SAD);
    const bool isTraining = Game().Setup.isTraining && Game().Setup.mode == GAME_MODE::OFFLINE;
    // Asked before EndGameProcess below, while the battle may still be open; once it is complete
    // it is not counted again.
    if (isTraining && !Game().IsCompleteBattle()) BattleEntry::CountBattle();
    client_.EndGameProcess(end.crushedClientID, end.crushedScore, end.winClientID, end.winScore);
}

// A lesson hands out single points, and only while it explains them.
void CommandExecutor::PlayerEarns(int points, Vec3 place) const {
    if (points == 0) return;
    if (Game().Setup.IsLesson()) {
        if (BattleLesson::Current == nullptr || !BattleLesson::Current->GivesPoints()) return;
        points = 1;
    }
    client_.Kingdom->PlayUpgradePointEffect(points, Camera::Main()->ToScreen(place));
}

// ---- castles, walls and cannons ----

void CommandExecutor::OnCommandPillarDestroyed(const Values::Pillar& name) {
    const Ref<ClientPillar> pillar = Find(name);
    // A pillar that is dead already has been dealt with, so a repeated command brings no second
    // reward, star or sticker.
    if (!pillar || pillar->IBattleObjectIsDead()) return;
    const bool isHomeLoss = GameManagerController::GetIsHome(name.clientID);
    // Taken before the pillar dies, so that reward and star start from where it stood.
    const Vec3 place = pillar->transform().Position();
    pillar->Die();
    // Asked for losses on both sides; what comes out as 0 points ends in PlayerEarns.
    PlayerEarns(LossRewards::OfPillar(*Game().NetworkServer_GC, name.clientID, pillar->UpgradePointReward), place);
    GUIController::Instance->PlayGettingStarEffect(!isHomeLoss, pillar->IsMainPillar, Camera::Main()->ToScreen(place));
    Game().RandomBotSticker(isHomeLoss ? BotMood::HAPPY : BotMood::SAD);
}

void CommandExecutor::OnCommandPillarInjureState(const Values::PillarInjure& hit) {
    const Ref<ClientPillar> pillar = Find(hit.pillar);
    if (!pillar) return;
    // The host may count with another maximum than this view. The hit points are converted first
    // and then go together with the view's own MaxHp; mixing the two scales would show a wrong
    // share.
    const int currentHp = pillar->OnOwnScale(hit.currentHp, hit.maxHp);
    pillar->Injure(hit.blow.power, currentHp, pillar->MaxHp, hit.blow.race, hit.blow.soldierClass);
    // Only walls have archers who show hit points.
    if (pillar->IsMainPillar) return;
    // The archers on a wall show its hit points; the upper one with a bar.
    const std::vector<Ref<ClientTeamSoldier>>& army = Find(hit.pillar.clientID)->Army;
    // The index counts all squads of the army, not only those on the wall. The bar thus depends on
    // the upper archer's squad being first in Army.
    for (size_t i = 0; i < army.size(); ++i)
        if (army[i]->standsOnWall && !army[i]->Soldiers.empty())
            army[i]->Soldiers.front()->Injure(currentHp, pillar->MaxHp, i == 0);
}

void CommandExecutor::OnCommandPillarFoundTarget(const Values::PillarFoundTarget& found) {
    const Ref<ClientPillar> pillar = Find(found.pillar);
    if (const auto target = FindAlsoDead(found.target); pillar && target) pillar->FoundTargetEnemy(target);
}

void CommandExecutor::OnCommandPillarLostTarget(const Values::Pillar& name) {
    // An empty target is how a pillar is told to let go of its last one.
    if (const auto pillar = Find(name)) pillar->FoundTargetEnemy({});
}

void CommandExecutor::OnCommandCannonFinding(const Values::Kingdom& side) {
    // A kingdom may be without a cannon, so each cannon command tests for it.
    if (const auto kingdom = Find(side.clientID); kingdom && kingdom->Cannon) kingdom->Cannon->SetFindingState();
}

void CommandExecutor::OnCommandCannonAttack(const Values::CannonAttack& attack) {
    const Ref<ClientKingdom> kingdom = Find(attack.clientID);
    const Ref<ClientSoldier> target = FindAlsoDead(attack.target);
    if (kingdom && kingdom->Cannon && target) kingdom->Cannon->SetAttackState(target);
}

void CommandExecutor::OnCommandCannonSpell(const Values::CannonSpell& spell) {
    const Ref<ClientKingdom> kingdom = Find(spell.clientID);
    // The side aimed at must be known here, though the cannon itself is told only the place.
    if (kingdom && kingdom->Cannon && Find(spell.targetClientID))
        kingdom->Cannon->SetAttackSpellCannonBall(spell.position);
}

void CommandExecutor::OnCommandCannonBallDropped(const Values::CannonBallDropped& ball) {
    const Ref<ClientKingdom> owner = Find(ball.clientID);
    if (!owner || !owner->Cannon) return;
    // One ball can hit several soldiers. Those who are gone from their squads are passed over, the
    // others still take their hit.
    for (const Values::SoldierHp& hit : ball.hits)
        if (const auto soldier = FindAlsoDead(hit.soldier))
            soldier->SetAttackInjure(owner->Cannon->Damage, false, SOLDIER_RACE::NoneRace, SOLDIER_CLASS::NoneClass,
                                     hit.currentHp, soldier->HostsMaxHp());
}

// ---- squads ----

// The deploy that follows does not say at whom a spell is cast; a guest who takes the match over must know.
void CommandExecutor::OnCommandSpawnArmy(const Values::SpawnArmy& spawn) {
    // Kept in the kingdom until the deploy command picks it up as the squad's victim. Another
    // spell of this class by the same side would replace it, so each deploy is expected before the
    // next spawn.
    if (const auto kingdom = Find(spawn.clientID); kingdom && spawn.soldierClass == SOLDIER_CLASS::TheDeath)
        kingdom->lastVictim = {spawn.targetTeamId, spawn.targetSoldierId};
}

void CommandExecutor::OnCommandSetTeamStartDeploy(const Values::TeamStartDeploy& deploy) {
    const Ref<ClientKingdom> kingdom = Find(deploy.clientID);
    if (!kingdom) return;
    const bool isHome = kingdom == client_.Kingdom;
    // On the own side the squad may exist already, as the one the player has dropped and that
    // waits under its pending id. If there is none, and always for the other side, a new one is
    // made below.
    Ref<ClientTeamSoldier> team = isHome ? Game().Spawner_GC->PullPendingClientTeam(deploy.pendingID) : nullptr;
    if (team) {
        kingdom->AddNewTeam(team);
    } else {
        const size_t before = kingdom->Army.size();
        kingdom->AddNewTeam(deploy.race, deploy.soldierClass, deploy.level, deploy.cardUpgradeLevel,
                            Seen(deploy.position));
        // AddNewTeam may add nothing. Without this test the last squad of the army, which is a
        // different one, would get the new id and be deployed again.
        if (kingdom->Army.size() == before) return;
        team = kingdom->Army.back();
    }
    // The price stands with the soldiers' design, so any one of them can tell it; a squad without
    // soldiers costs nothing.
    const int cost = team->Soldiers.empty() ? 0 : team->Soldiers.front()->Design_Data.Cost;
    // Summoned squads come without a card: they cost no stamina and are not shown as a played
    // card.
    const bool isCard = deploy.pendingID != deploy.SUMMONED, isReplay = GUIController::Instance->IsWatchOnly();
    // The own player has paid when the card was let go.
    const bool isPlayedHere = isHome && !isReplay && !PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF;
    if (isCard && !isPlayedHere) kingdom->StaminaManager.PayFor(cost);
    if (isCard && isReplay) GUIController::Instance->SideOf(*kingdom).SetDeploySuccessfulBOT(deploy.soldierClass);
    // Victim and id are set before the deploy starts, so that the squad has both from its first
    // moment on.
    if (deploy.soldierClass == SOLDIER_CLASS::TheDeath) team->victim = kingdom->lastVictim;
    team->SetTeamID(deploy.teamID);
    team->SetDeployState();

    // From here on there is only counting. The squad is already on its way, whether statistics are
    // ready or not.
    if (!Statistics().IsReady()) return;
    Game().Setup.SetSoldierUsage(deploy.race, deploy.soldierClass);
    Statistics().StatisticDeploy(1, deploy.race, deploy.soldierClass, isHome);
    Statistics().StatisticTotalEnergy(float(cost), deploy.race, deploy.soldierClass, isHome);
}

void CommandExecutor::OnCommandSetTeamTarget(const Values::TeamTarget& aim) {
    const Ref<ClientTeamSoldier> team = Find(aim.team);
    const BattleTarget target = FindTarget(aim.target);
    // A target without a known kingdom means the squad simply goes to a place. If the kingdom is
    // known but the pillar or soldier is not, the order is dropped and the squad keeps its old
    // target.
    const bool isOnlyAPlace = !Find(aim.target.clientID);
    if (team && (target || isOnlyAPlace)) team->SetTarget(target, Seen(aim.position));
}

void CommandExecutor::OnCommandSetTeamDirection(const Values::TeamDirection& turn) {
    // A direction is mirrored like a place, or the squad would face away from its enemy on a
    // turned field.
    if (const auto team = Find(turn.team)) team->SetTargetDirection(Seen(turn.direction));
}

void CommandExecutor::OnCommandSetTeamArrange(const Values::TeamArrange& arrange) {
    if (const auto team = Find(arrange.team)) team->SortTeam(arrange.duration);
}

// ---- soldiers ----

void CommandExecutor::OnCommandSetSoldierDeathState(const Values::Soldier& name) {
    const Ref<ClientKingdom> owner = Find(name.clientID);
    if (!owner) return;
    // Also finds a soldier who already counts as dead here but has not been buried yet.
    const Ref<ClientSoldier> soldier = FindAlsoDead(name);
    if (soldier) {
        soldier->SetDeathState();
        // Noted while he can still be asked, for the reward below is read from this note and not
        // from the soldier.
        owner->NoteFallen(*soldier);
    }
    // Looked up even if the soldier was not found: he may have left his squad earlier and been
    // noted then. With no note there is neither a worth nor a place, and so no reward.
    const auto fallen = owner->FallenSoldiers.find({name.teamID, name.soldierID});
    if (fallen == owner->FallenSoldiers.end()) return;
    PlayerEarns(rewards_.OfSoldier(*Game().NetworkServer_GC, name, fallen->second.worth), fallen->second.place);
    // In the battle's last moment: no squad buries its dead any more, and this one would cheer with the winners.
    if (soldier && Game().IsCompleteBattle()) soldier->PlayOnDeathAnim(true);
}

void CommandExecutor::OnCommandSetSoldierAttackState(const Values::SoldierAttack& attack) {
    const Ref<ClientSoldier> soldier = Find(attack.soldier);
    // The attacker must be alive, while a soldier he aims at may have died meanwhile. If either is
    // missing there is no attack to show.
    if (const BattleTarget target = FindTarget(attack.target); soldier && target)
        soldier->SetAttackState(target, Seen(attack.position), attack.isHookAttack, attack.currentNumBullet);
}

void CommandExecutor::OnCommandSoldierSetSoldierTarget(const Values::SoldierTarget& aim) {
    // The target may be empty, unlike in an attack; the soldier then still gets the place and the
    // offset.
    if (const auto soldier = Find(aim.soldier))
        soldier->SetTarget(Seen(aim.position), Seen(aim.offset).xy(), FindTarget(aim.target));
}

void CommandExecutor::OnCommandSoldierChangeTarget(const Values::SoldierChangeTarget& change) {
    const Ref<ClientSoldier> soldier = Find(change.soldier);
    // An unknown new target leaves the old one in force.
    if (const auto target = FindAlsoDead(change.target); soldier && target) soldier->ChangeTarget(target);
}

void CommandExecutor::OnCommandSoldierInjure(const Values::SoldierInjure& hit) {
    const Values::Blow& blow = hit.blow;
    // Hit points and maximum both come from the host and belong together; nothing is converted
    // here.
    if (const auto soldier = Find(hit.soldier))
        soldier->SetAttackInjure(blow.power, blow.isSoldier, blow.race, blow.soldierClass, hit.currentHp, hit.maxHp);
}

void CommandExecutor::OnCommandRefreshHp(const Values::SoldierHp& hp) {
    // Sets the number without a blow, so there is no attacker to name.
    if (const auto soldier = Find(hp.soldier)) soldier->RefreshHp(hp.currentHp);
}

// Skills and push-backs stay in the host's coordinates: the views turn them themselves.
void CommandExecutor::OnCommandSoldierStartSkill(const Values::SoldierSkill& skill) {
    const auto soldier = Find(skill.soldier);
    if (!soldier) return;
    BattleReports::Skill(*soldier);
    soldier->StartSkill(skill.position);
}

void CommandExecutor::OnCommandSoldierEndSkill(const Values::SoldierSkill& skill) {
    if (const auto soldier = Find(skill.soldier)) soldier->EndSkill(skill.position);
}

void CommandExecutor::OnCommandSoldierPushBack(const Values::SoldierPushBack& push) {
    if (const auto soldier = Find(push.soldier)) soldier->SetPushbackPosition(push.position);
}

// Place and velocity have to be turned together; otherwise the soldier would stand in the right
// spot and drift the wrong way.
void CommandExecutor::OnCommandSoldierMotion(const Values::SoldierMotion& motion) {
    if (const auto soldier = Find(motion.soldier))
        soldier->SetPositionAndVelocity(Seen(motion.position), Seen(motion.velocity));
}

// The longer form reaches the dead, too.
void CommandExecutor::OnCommandSoldierBuff(const Values::SoldierBuff& buff) {
    // The giver's side is only in the longer form, and its presence tells the two forms apart. In
    // the shorter one an empty text takes its place.
    if (const auto soldier = buff.giverClientID ? FindAlsoDead(buff.soldier) : Find(buff.soldier))
        soldier->StartBuffEffect(buff.type, {buff.giver, buff.giverClientID.value_or("")});
}

void CommandExecutor::OnCommandSoldierRemoveBuff(const Values::SoldierRemoveBuff& buff) {
    // Reaches the dead as well, because a buff may have been started on one of them.
    if (const auto soldier = FindAlsoDead(buff.soldier)) soldier->RemoveBuffEffect(buff.type);
}

void CommandExecutor::OnCommandSoldierFetcherSetTargets(const Values::SoldierVolley& volley) {
    ShootVolley(volley, SOLDIER_CLASS::Fletcher);
}

void CommandExecutor::OnCommandSoldierHuntressSetTargets(const Values::SoldierVolley& volley) {
    ShootVolley(volley, SOLDIER_CLASS::Huntress);
}

// Shared by both kinds of archers. A soldier of another class ignores the command, and an empty
// list of targets shoots nothing; otherwise there is one arrow for each place.
void CommandExecutor::ShootVolley(const Values::SoldierVolley& volley, SOLDIER_CLASS archer) {
    const Ref<ClientSoldier> soldier = Find(volley.soldier);
    if (!soldier || soldier->JobClass != archer) return;
    for (const Vec2 target : volley.targets) soldier->ShotArrowToTargetPositions(Seen(target));
}

// ---- what each card has achieved ----

// Its last shot may land when it has long been gone.
std::optional<CharacterSoldierKind> CommandExecutor::KindOf(const Values::Soldier& attacker) const {
    const Ref<ClientKingdom> owner = Find(attacker.clientID);
    // A negative soldier id names no soldier, so the deed belongs to no card.
    if (!owner || attacker.soldierID < 0 || !Statistics().IsReady()) return std::nullopt;
    // A squad in the army is asked first. After it has gone, its race and class are still known
    // from FallenTeams by its id; if they are not, nothing is counted.
    if (const Ref<ClientTeamSoldier> team = Find(Values::Team{attacker.clientID, attacker.teamID}))
        return CharacterSoldierKind{team->TeamRace, team->TeamBestJob};
    const auto fallen = owner->FallenTeams.find(attacker.teamID);
    return fallen != owner->FallenTeams.end() ? std::optional(fallen->second) : std::nullopt;
}

// The name is that of the killer, not of the victim, and the kill is credited to his side.
void CommandExecutor::OnCommandStatisticsKillSoldier(const Values::Target& name) {
    if (const auto killer = KindOf(name))
        Statistics().StatisticKill(1, killer->SoldierRace, killer->SoldierClass,
                                   GameManagerController::GetIsHome(name.clientID));
}

// Damage is added to the attacker's card and side; a hit whose attacker cannot be traced is left
// out of the count.
void CommandExecutor::OnCommandStatisticsDmgBuilding(const Values::DmgBuilding& hit) {
    if (const auto attacker = KindOf(hit.attacker))
        Statistics().StatisticDmgBuilding(hit.damage, attacker->SoldierRace, attacker->SoldierClass,
                                          GameManagerController::GetIsHome(hit.attacker.clientID));
}
