// A real match and its views. The fight has begun, and nobody takes part but whom a test sends.
#pragma once

#include "../client/BattleScene.h"
#include "battle/client/AIOpponent.h"
#include "battle/sim/HeadlessBattle.h"

class QuietMatch : public BattleScene {
protected:
    static void OpenField() {
        PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
        Open(1);
        RunFor(10);
        AIOpponent::Instance->SetEnabled(false);
        for (const ClientKingdom* side : {&Home(), &Enemy()})
            for (const ServerTeamSoldier* team : Match().GetKingdom(side->ClientID)->TeamSoldiers)
                for (ServerSoldier* archer : team->Soldiers) archer->SetDeath();
    }
    static void Send(const ClientKingdom& side, SOLDIER_CLASS unit, Vec2 place) {
        Game().NetworkServer_GC->ExecuteInput(
            COMMAND_ID::SPAWN_ARMY, {side.ClientID, 0, RaceOf(unit), unit, 1, 1, place.x, place.y, 0.0f, -1, -1});
    }
};
