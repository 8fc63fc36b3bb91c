/*
 * Holds the state and timing that the castle and wall views share. Initialize sets hit points,
 * place and facing from the design record; after that Injure, Die and ImportNetworkData overwrite
 * state with what they are given and work out no damage. UpdatePillar runs the live or the dead
 * branch by State, and the live one calls Attack at intervals while there is a target.
 */
#include "battle/client/ClientPillar.h"

#include "battle/client/BattleReports.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/FieldController.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/net/StateSnapshot.h"
#include "battle/views/ClientSoldier.h"

constexpr float SECONDS_BETWEEN_ATTACKS = 2;

void ClientPillar::Initialize(const Ser_Pillar& pillarData) {
    isInjured_ = false;
    EnemyTarget_ = {};
    Design_Data = pillarData;
    State = PILLAR_STATE::LIVE;
    ClientID = pillarData.ClientID;
    PillarID = pillarData.PillarID;
    IsMainPillar = pillarData.IsMainPillar;
    MaxHp = HitPointsOf(pillarData);
    currentHp_ = MaxHp;
    UpgradePointReward = pillarData.TownerUpgradePointReward;
    // The timer starts full, so the first attack comes on the first update that has a target, and
    // later ones 2 seconds apart.
    attackLimitTime_ = attackTime_ = SECONDS_BETWEEN_ATTACKS;
    // The position must be set before the facing, which is chosen from it below.
    transform().SetLocalPosition({pillarData.PositionX, pillarData.PositionY, pillarData.PositionZ});
    // Who stands on the right side of the screen looks to the left; a guest's world is mirrored already.
    if (transform().Position().x * GameManagerController::GetFlipFromWorld().x > 0)
        transform().SetLocalScale({-1, 1, 1});
}

void ClientPillar::UpdatePillar(float updateTime) {
    if (State == PILLAR_STATE::LIVE)
        UpdatePillarLive(updateTime);
    else
        UpdatePillarDeath(updateTime);
}

void ClientPillar::UpdatePillarLive(float updateTime) {
    if (!EnemyTarget_) return;
    attackTime_ += updateTime;
    if (attackTime_ < attackLimitTime_) return;
    attackTime_ = 0;
    Attack();
}

void ClientPillar::Injure(int attackPower, int currentHp, int, SOLDIER_RACE enemyRace, SOLDIER_CLASS enemyClass) {
    isInjured_ = true;
    // The new value is taken as given; attackPower goes to the report and is not subtracted here.
    currentHp_ = currentHp;
    BattleReports::Hit(*this, {enemyRace, enemyClass}, attackPower);
}

void ClientPillar::Die() {
    // State changes before Death runs, so an override already sees the building as dead.
    State = PILLAR_STATE::DEATH;
    Death();
}

void ClientPillar::ImportNetworkData(const PillarJSONData& data) {
    State = data.State == 0 ? PILLAR_STATE::LIVE : PILLAR_STATE::DEATH;
    currentHp_ = data.CurrentHp;
    // Times arrive in hundredths of a second: 150 becomes 1.5.
    attackLimitTime_ = float(data.AttackLimitTime) / 100;
    attackTime_ = float(data.AttackTime) / 100;
    if (data.EnemyTargetClientID.empty()) return;
    const Ref<ClientKingdom> enemy = GameManagerController::Instance->Client_GC->GetKingdom(data.EnemyTargetClientID);
    if (!enemy) return;
    const auto team = size_t(data.EnemyTargetTeamID), soldier = size_t(data.EnemyTargetSoldierID);
    if (team < enemy->Army.size() && soldier < enemy->Army[team]->Soldiers.size())
        EnemyTarget_ = enemy->Army[team]->Soldiers[soldier];
}

bool ClientPillar::IsHome() const {
    return GameManagerController::GetIsHome(ClientID);
}

Ref<ClientKingdom> ClientPillar::Kingdom() const {
    return GameManagerController::Instance->Client_GC->GetKingdom(ClientID);
}

MINI_MAP ClientPillar::Arena() const {
    return GameManagerController::Instance->Field_GC->GetMiniMapID(ClientID);
}

int ClientPillar::OnOwnScale(int hp, int ofMaxHp) const {
    // Keeps the share and changes the scale: 500 of 1000 becomes 600 if MaxHp is 1200. Without a
    // valid maximum there is no share, so hp is returned as it is.
    return ofMaxHp > 0 ? HitPointsAfterRise(hp, ofMaxHp, MaxHp) : hp;
}

void ClientPillar::RaiseMaxHp(int maxHp) {
    // Must come before MaxHp is overwritten, because the old maximum is needed to find the share
    // that is left.
    currentHp_ = HitPointsAfterRise(currentHp_, MaxHp, maxHp);
    MaxHp = maxHp;
}
