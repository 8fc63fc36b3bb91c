#include "battle/client/FakingHostHelper.h"

#include <algorithm>

#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/client/SpawnController.h"
#include "battle/sim/HostServerGameManager.h"
#include "battle/views/ClientSoldier.h"

void FakingHostHelper::CloneHost(HostServerGameManager& host) {
    // Its views stay mirrored; what they are told no longer is.
    KingdomManagerClient& client = *GameManagerController::Instance->Client_GC;
    client.RefreshWorldScaleX(true);
    CloneKingdomFromThisClient(host, *client.HomeKingdom());
    CloneKingdomFromThisClient(host, *client.EnemyKingdom());
    // The next fall must count as what it is.
    for (const std::unique_ptr<ServerKingdom>& kingdom : host.ServerKingdoms)
        if (!host.GetOtherKingdom(kingdom->ClientID)->HasWall()) kingdom->NumberScore = 1;
    // An end that the lost host has kept to himself.
    for (const Ref<ClientKingdom>& kingdom : {client.EnemyKingdom(), client.HomeKingdom()})
        if (kingdom->Pillars[0]->GetPillarProperties().currentHp <= 0)
            host.GetKingdom(kingdom->ClientID)->GetMainPillar().Fall(host.GetOtherKingdom(kingdom->ClientID)->ClientID);
}

void FakingHostHelper::CloneKingdomFromThisClient(HostServerGameManager& cloningHost, const ClientKingdom& kingdom) {
    KingdomJoin join;
    join.clientID = kingdom.ClientID;
    join.kingdomLevel = kingdom.Level;
    join.name = kingdom.KingdomName;
    join.trophy = kingdom.KingdomTrophyScore;
    join.announce = kingdom.KingdomAnnounce;
    join.playerLevel = kingdom.KingdomPlayerLevel;
    join.miniMap = kingdom.MiniMap;
    const std::vector<CharacterSoldierKind> cards = kingdom.Cards();
    std::copy_n(cards.begin(), std::min(cards.size(), join.cards.size()), join.cards.begin());
    ServerKingdom& clone = cloningHost.CreateNewServerKingdom(join);
    static_cast<KingdomGrowth&>(clone) = kingdom;
    for (size_t i = 0; i < kingdom.Pillars.size(); ++i) ClonePillar(*clone.Pillars[i], *kingdom.Pillars[i]);
    CloneTeams(clone, kingdom);
    clone.StartBattle();
    // The lost host has not told it any more; the replay hears of it by this.
    for (int level = kingdom.toldLevel; level < kingdom.Level; ++level)
        cloningHost.Tell(COMMAND_ID::CLIENT_SET_UPGRADE, {kingdom.ClientID, level + 1});
}

void FakingHostHelper::ClonePillar(ServerPillar& cloningPillar, const ClientPillar& pillar) {
    const ClientPillar::Properties live = pillar.GetPillarProperties();
    cloningPillar.SetPillarProperties(live.state, live.currentHp, live.attackLimitTime, live.attackTime);
}

// The new match begins without buffs, and nobody is in the middle of a skill. Told as commands, the replay shows it
// too.
static void EndEffects(const HostServerGameManager& host, const ClientSoldier& soldier) {
    if (soldier.JobClass == SOLDIER_CLASS::Spearman)
        host.Tell(COMMAND_ID::CLIENT_SET_SOLDIER_SPEARMAN_RESET_CHAINS,
                  {soldier.ClientID, soldier.TeamID, soldier.SoldierID});
    else
        host.Tell(COMMAND_ID::CLIENT_SET_SOLDIER_END_SKILL_STATE,
                  {soldier.ClientID, soldier.TeamID, soldier.SoldierID, soldier.Place().x, soldier.Place().y});
    for (const EnumName& buff : EnumNames<BUFF_EFFECT_TYPE>::All())
        if (soldier.IsHaveBuff(BUFF_EFFECT_TYPE(buff.value)))
            host.Tell(COMMAND_ID::CLIENT_SET_SOLDIER_REMOVE_BUFF_EFFECT,
                      {soldier.ClientID, soldier.TeamID, soldier.SoldierID, BUFF_EFFECT_TYPE(buff.value)});
}

void FakingHostHelper::CloneTeams(ServerKingdom& cloningKingdom, const ClientKingdom& kingdom) {
    cloningKingdom.TeamSoldiers.clear();  // its new archers: the old ones come with the others
    const Ref<ClientTeamSoldier> dragged = GameManagerController::Instance->Spawner_GC->GetDraggingSelectedTeam();
    for (const Ref<ClientTeamSoldier>& team : kingdom.Army) {
        if (team->State == TEAM_STATE::DEATH || team->Soldiers.empty() || (dragged && team == dragged)) continue;
        std::vector<int> hitPoints;
        std::vector<Vec3> places;
        for (const Ref<ClientSoldier>& soldier : team->Soldiers) EndEffects(cloningKingdom.Host(), *soldier);
        ServerTeamSoldier& clone = cloningKingdom.AddNewArmy(team->GetTeamProperties(hitPoints, places));
        if (team->HasArrived())
            clone.SetTeamProperties(hitPoints, places, team->Progress());
        else
            clone.SetDeployState();  // its view will report the arrival
    }
    // No id is given twice, whichever the old host has used.
    cloningKingdom.TeamCount = kingdom.TeamCount;
    for (const Ref<ClientTeamSoldier>& team : kingdom.Army)
        cloningKingdom.TeamCount = std::max(cloningKingdom.TeamCount, team->TeamID + 1);
}
