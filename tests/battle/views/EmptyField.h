// A battle's field without fighters; only what a test tells is shown.
#pragma once

#include "../client/BattleScene.h"
#include "battle/sim/HeadlessBattle.h"

class EmptyField : public BattleScene {
protected:
    void SetUp() override {
        BattleScene::SetUp();
        PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
        Open(1);
        RunFor(5.5f);
        Match().IsCompleteBattle = true;
    }
    // Builds the squad in the client's kingdom alone and returns its first soldier. The own ID
    // lets a test remove the squad again by TeamID, also when several stand on the field.
    Ref<ClientSoldier> Put(ClientKingdom& side, SOLDIER_CLASS kind, Vec2 place = {0, 1}) {
        side.AddNewTeam(RaceOf(kind), kind, 1, 1, place);
        side.Army.back()->SetTeamID(nextID_++);
        return side.Army.back()->Soldiers.front();
    }

private:
    int nextID_ = 100;
};
