// Units against each other on an open field: no wall archers. They have the numbers of their tables.
#pragma once

#include <vector>

#include "battle/sim/HeadlessBattle.h"

struct Duel {
    HeadlessBattle battle{{}};

    Duel() {
        battle.StartFight();
        battle.DismissArchers();
        battle.Step();
    }

    // A single unit, exactly there. It has just arrived.
    ServerSoldier& Place(Side side, SOLDIER_CLASS kind, float x, float y = 0, int cardLevel = 1) {
        const std::vector<ServerSoldier*> squad = battle.Place(side, kind, {x, y}, 1, cardLevel).Soldiers;
        for (ServerSoldier* soldier : squad)
            if (soldier != squad.front()) soldier->SetDeath();
        squad.front()->SetLocalPosition({});
        return *squad.front();
    }
    // An enemy that stands still, never hits and hardly ever dies.
    ServerSoldier& PlaceDummy(float x, float y = 0, SOLDIER_CLASS kind = SOLDIER_CLASS::Swordman) {
        ServerSoldier& dummy = Place(Side::Right, kind, x, y);
        dummy.Design_Data.Speed = dummy.Speed = 0;
        dummy.AttackSpeed = 1e9f;
        dummy.Design_Data.Hp = 1'000'000;
        dummy.SetCurrentHp(dummy.GetMaxHp());
        return dummy;
    }
    ServerSoldier& PlaceFlyingDummy(float x, float y = 0) { return PlaceDummy(x, y, SOLDIER_CLASS::Angel); }

    static int Lost(const IServerBattleObject& object) {
        return object.GetIBattleObjectMaxHP() - object.GetIBattleObjectCurrentHP();
    }
    ServerPillar& EnemyWall() { return battle.Kingdom(Side::Right).GetWallPillar(); }

    void RunFor(float seconds) { battle.RunFor(seconds); }
    template <class Test>
    bool RunUntil(Test test, float atMost = 20) {
        for (const double end = battle.Seconds() + atMost; battle.Seconds() < end; battle.Step())
            if (test()) return true;
        return false;
    }
    struct Hit {
        double seconds;
        int damage;
    };
    // What the object loses, tick by tick.
    std::vector<Hit> WatchHits(const IServerBattleObject& object, float seconds) {
        std::vector<Hit> hits;
        int lost = Lost(object);
        RunUntil(
            [&] {
                if (Lost(object) != lost) hits.push_back({battle.Seconds(), Lost(object) - lost});
                lost = Lost(object);
                return false;
            },
            seconds);
        return hits;
    }
};
