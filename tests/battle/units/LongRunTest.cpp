// Long battles of everybody against everybody. Whatever happens in them, no unit may stand idle beside a target that it
// can attack, leave the field or survive its own death.
#include <map>
#include <set>

#include <gtest/gtest.h>

#include "Duel.h"

namespace {

// Lets a crowd of random units fight for ten seeded battles and tallies what breaks the rules
// above. PlayEverybody drops units on both sides and calls Look after every step, so that the
// checks can count time frame by frame. Commands to the peer arrive through Hear, which notes who
// attacked or cast; Check then joins these notes with what it remembers of the unit since the last
// frame. The tallies of all battles end up in one map, and the test reports each entry as a
// failure.
class Watcher {
public:
    explicit Watcher(HeadlessBattle& battle) : battle_(battle) {
        // The handler holds this pointer, so the watcher must stay at its address for as long as
        // the battle steps.
        battle.peer.onCommand = [this](int32_t, const Command& command) { Hear(command); };
    }

    void Look() {
        for (const Side side : {Side::Left, Side::Right})
            for (const std::unique_ptr<ServerTeamSoldier>& team : battle_.Kingdom(side).AllTeams())
                for (const std::unique_ptr<ServerSoldier>& soldier : team->AllSoldiers()) Check(*soldier);
    }

    std::map<std::string, int> complaints;  // with their number

private:
    struct Life {
        // Both are battle times, which move up to now while all is well. Their lag behind now is
        // what the limits are compared with.
        double lastActive, lastAlive;
        Vec3 position;
        bool isDead;
    };

    void Hear(const Command& command) {
        switch (command.CommandID) {
            case COMMAND_ID::CLIENT_SET_SOILDER_ATTACK_STATE:
            case COMMAND_ID::CLIENT_SET_SOLDIER_DONE_ATTACK:
            case COMMAND_ID::CLIENT_SET_SOLDIER_SKILL_STATE:
            case COMMAND_ID::CLIENT_SET_SOLDIER_END_SKILL_STATE:
                // The three parts match ClientID, TeamID and SoldierID in Check. Several commands
                // of a unit within one frame leave one entry.
                active_.insert({command.Text(0), command.Int(1), command.Int(2)});
                break;
            default: break;
        }
    }

    void Check(ServerSoldier& soldier) {
        const double now = battle_.Seconds();
        // A unit seen for the first time starts with both clocks at now, so it is not blamed for
        // the time before.
        Life& life = lives_.try_emplace(&soldier, Life{now, now, {}, false}).first->second;
        const std::string name(NameOf(soldier.JobClass));
        if (life.isDead && !soldier.IBattleObjectIsDead()) Complain(name + " rose from the dead");
        life.isDead = soldier.IBattleObjectIsDead();
        if (life.isDead) return;

        // Falling riders and exploding bats have a moment, which stuns and frost draw out.
        if (soldier.GetCurrentHP() > 0 || IsBatWithoutAim(soldier))
            life.lastAlive = now;
        else
            life.lastAlive += BATTLE_FRAME * (IsStunned(soldier) ? 1 : 1 - soldier.AttackTimeScale);
        if (now - life.lastAlive > 3.1) Complain(name + " lives without hit points");

        const Vec3 position = soldier.GetPosition();
        const Rect field = BattlefieldLayout::Get().field;
        // The half unit of tolerance goes on both sides: the origin moves by 0.5, so the size has
        // to grow by 1.
        const Rect withEdge{field.x - 0.5f, field.y - 0.5f, field.width + 1, field.height + 1};
        if (!withEdge.Contains(position.xy())) Complain(name + " left the field");

        const bool isHeld = soldier.State() == SOLDIER_STATE::DEPLOY || soldier.SoldierType == SOLDIER_TYPE::SPELL ||
                            IsStunned(soldier);
        // Erasing uses the note up, so one command counts as activity for one frame. It happens
        // for held units too, or an old note would excuse them later.
        const bool hasActed = active_.erase({soldier.ClientID, soldier.TeamID, soldier.SoldierID}) > 0;
        if (isHeld || hasActed || position != life.position) life.lastActive = now;
        life.position = position;
        // Only the time beside a target counts. The longest reload, slowed down, takes some 10 s.
        if (now - life.lastActive > 1 && !HasTargetInReach(soldier)) life.lastActive = now;
        if (now - life.lastActive > 12) Complain(name + " is idle beside a target");
    }
    // Lasting faults are counted in every frame, so the number tells how long they went on rather
    // than how many units had them.
    void Complain(const std::string& what) { ++complaints[what]; }

    // One that is pushed away while it bursts looks for a target anew, however long that takes.
    static bool IsBatWithoutAim(const ServerSoldier& soldier) {
        return soldier.JobClass == SOLDIER_CLASS::BombShipMinion && soldier.State() == SOLDIER_STATE::FIND;
    }
    static bool IsStunned(const ServerSoldier& soldier) {
        using enum BUFF_EFFECT_TYPE;
        for (const BUFF_EFFECT_TYPE type :
             {DEBUFF_STUNNING, DEBUFF_BEAST_STUNNING, DEBUFF_TITAN_STUNNING, DEBUFF_PUSH_BACK})
            if (soldier.IsHaveBuff(type)) return true;
        return false;
    }

    // Soldiers count if they are alive, not casting and of a kind that this one may attack; for
    // pillars reach alone decides.
    static bool HasTargetInReach(ServerSoldier& soldier) {
        bool hasTarget = false;
        soldier.ForEachEnemy([&](ServerSoldier& enemy) {
            hasTarget |= !enemy.IBattleObjectIsDead() && !enemy.IsInCastSkillState() &&
                         soldier.CheckCanAttackSoldierType(enemy.SoldierType) && soldier.CheckIntoAttackRange(&enemy);
        });
        soldier.ForEachEnemyPillar([&](ServerPillar& pillar) { hasTarget |= soldier.CheckIntoAttackRange(&pillar); });
        return hasTarget;
    }

    HeadlessBattle& battle_;
    std::map<const ServerSoldier*, Life> lives_;
    std::set<std::tuple<std::string, int, int>> active_;
};

void PlayEverybody(uint64_t seed, std::map<std::string, int>& complaints) {
    std::vector<SOLDIER_CLASS> kinds;
    for (const EnumName& kind : EnumNames<SOLDIER_CLASS>::All())
        if (RaceOf(SOLDIER_CLASS(kind.value)) != SOLDIER_RACE::NoneRace) kinds.push_back(SOLDIER_CLASS(kind.value));

    HeadlessBattle battle({.seed = seed, .decks = {}});
    battle.StartFight();
    Watcher watcher(battle);
    Random chance(seed);
    // Each round is 60 steps with at most one new unit a side, none while that side has over 40
    // targets.
    for (int second = 0; second < 240 && !battle.IsOver(); ++second) {
        for (const Side side : {Side::Left, Side::Right}) {
            if (battle.Kingdom(side).Targets().size() > 40) continue;
            // Separate declarations draw x before y, which keeps a seed's battle repeatable. The
            // right side gets x mirrored: -3 becomes 3.
            const float x = chance.Real(-7, 0), y = chance.Real(-1.8f, 2.2f);
            battle.Place(side, kinds[size_t(chance.Int(0, int(kinds.size())))], {side == Side::Left ? x : -x, y});
        }
        for (int frame = 0; frame < 60; ++frame) {
            battle.Step();
            watcher.Look();
        }
    }
    for (const auto& [what, count] : watcher.complaints) complaints[what] += count;
}

}  // namespace

TEST(Units, LongBattlesOfAllAgainstAll) {
    std::map<std::string, int> complaints;
    for (uint64_t seed = 1; seed <= 10; ++seed) PlayEverybody(seed, complaints);
    for (const auto& [what, count] : complaints) ADD_FAILURE() << what << ", " << count << " times";
}
