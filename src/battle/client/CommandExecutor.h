// How the host's commands change what is seen: the one road from a command to the views. Each is read whole
// (net/CommandValues.h) before anything is done; one that names somebody who is not there does nothing.
#pragma once

#include <optional>

#include "battle/client/IClientBattleObject.h"
#include "battle/net/CommandValues.h"
#include "battle/sim/LossRewards.h"
#include "foundation/CharacterSoldierKind.h"

class ClientKingdom;
class ClientPillar;
class ClientSoldier;
class ClientTeamSoldier;
class KingdomManagerClient;

class CommandExecutor {
public:
    // The executor keeps a reference, not a copy, so the client must outlive it.
    explicit CommandExecutor(KingdomManagerClient& client) : client_(client) {}

    bool Execute(const Command& command);  // false: it cannot be read

private:
    // Layout is deduced from the handler's own parameter, so the signature of a handler decides
    // how its command is read. Changing that parameter's type changes what is expected of the
    // host.
    template <class Layout>
    bool Run(const Command& command, void (CommandExecutor::*handler)(const Layout&));
    // For commands that only say who.
    template <class Name, class View>
    bool Order(const Command& command, void (View::*order)());

    // ---- what a command names; none when it is not on this peer's field ----
    Ref<ClientKingdom> Find(const std::string& clientID) const;
    // The type of the name picks the overload: a pillar's name can only give a pillar, a team's
    // only a team.
    Ref<ClientPillar> Find(const Values::Pillar& name) const;
    Ref<ClientTeamSoldier> Find(const Values::Team& name) const;
    Ref<ClientSoldier> Find(const Values::Soldier& name) const;  // a living one: nothing calls the dead back
    // It needs a name of its own, because it takes the same parameter as the Find for living
    // soldiers and C++ cannot overload on the result alone.
    Ref<ClientSoldier> FindAlsoDead(const Values::Soldier& name) const;
    BattleTarget FindTarget(const Values::Target& name) const;
    // The result may be empty, so a caller has to test it before using the kind.
    std::optional<CharacterSoldierKind> KindOf(const Values::Soldier& attacker) const;  // also of a fallen one
    Vec3 Seen(Vec3 hostsPlace) const;                                                   // as this player sees it

    // The handlers get values that are already read and return nothing. Whether a command could be
    // read must therefore be settled before one of them is called.
    void OnCommandReadyStartBattle(const Values::ReadyStartBattle& names);
    void OnCommandKingdomStartBattle(const Values::Kingdom& side);
    void OnCommandKingdomUpgrade(const Values::Upgrade& upgrade);
    void OnCommandSetAvaibleServerUpgrade(const Values::AvaibleUpgrade& upgrade);
    void OnCommandClientUpdateStamina(const Values::Stamina& report);
    void OnCommandSetGameData(const Values::GameState& state);
    void OnCommandMainPillarDestroyed(const Values::MainPillarDestroyed& end);

    void OnCommandPillarDestroyed(const Values::Pillar& name);
    void OnCommandPillarInjureState(const Values::PillarInjure& hit);
    void OnCommandPillarFoundTarget(const Values::PillarFoundTarget& found);
    void OnCommandPillarLostTarget(const Values::Pillar& name);
    void OnCommandCannonFinding(const Values::Kingdom& side);
    void OnCommandCannonAttack(const Values::CannonAttack& attack);
    void OnCommandCannonSpell(const Values::CannonSpell& spell);
    void OnCommandCannonBallDropped(const Values::CannonBallDropped& ball);

    void OnCommandSpawnArmy(const Values::SpawnArmy& spawn);
    void OnCommandSetTeamStartDeploy(const Values::TeamStartDeploy& deploy);
    void OnCommandSetTeamTarget(const Values::TeamTarget& aim);
    void OnCommandSetTeamDirection(const Values::TeamDirection& turn);
    void OnCommandSetTeamArrange(const Values::TeamArrange& arrange);

    void OnCommandSetSoldierDeathState(const Values::Soldier& name);
    void OnCommandSetSoldierAttackState(const Values::SoldierAttack& attack);
    void OnCommandSoldierSetSoldierTarget(const Values::SoldierTarget& aim);
    void OnCommandSoldierChangeTarget(const Values::SoldierChangeTarget& change);
    void OnCommandSoldierInjure(const Values::SoldierInjure& hit);
    void OnCommandRefreshHp(const Values::SoldierHp& hp);
    // Start and end share one layout, so a field added for one is expected in the other too.
    void OnCommandSoldierStartSkill(const Values::SoldierSkill& skill);
    void OnCommandSoldierEndSkill(const Values::SoldierSkill& skill);
    void OnCommandSoldierPushBack(const Values::SoldierPushBack& push);
    void OnCommandSoldierMotion(const Values::SoldierMotion& motion);
    void OnCommandSoldierBuff(const Values::SoldierBuff& buff);
    void OnCommandSoldierRemoveBuff(const Values::SoldierRemoveBuff& buff);
    // Both volleys have the same layout, which does not tell the archers apart here; ShootVolley
    // takes the class as a separate argument.
    void OnCommandSoldierFetcherSetTargets(const Values::SoldierVolley& volley);
    void OnCommandSoldierHuntressSetTargets(const Values::SoldierVolley& volley);
    void ShootVolley(const Values::SoldierVolley& volley, SOLDIER_CLASS archer);

    // The killer is a Target and not a Soldier, unlike the name in the death command.
    void OnCommandStatisticsKillSoldier(const Values::Target& killer);
    void OnCommandStatisticsDmgBuilding(const Values::DmgBuilding& hit);

    // Being const, it cannot change rewards_, but it can still act on the client through the
    // reference.
    void PlayerEarns(int points, Vec3 place) const;

    KingdomManagerClient& client_;
    // Held by value, it lives as long as the executor, so its state carries over from one command
    // to the next.
    LossRewards rewards_;
};
