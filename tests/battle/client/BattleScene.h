// A whole battle on its scene, with time driven by hand.
#pragma once

#include <gtest/gtest.h>

#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/net/NetworkServerController.h"
#include "battle/views/ClientSoldier.h"
#include "engine/core/World.h"
#include "engine/scene/Pool.h"
#include "engine/scene/Scenes.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/TutorialSteps.h"
#include "profile/ChangeProfile.h"
#include "startup/Services.h"

class BattleScene : public testing::Test {
protected:
    void SetUp() override {
        StartServices();
        ChangeProfile().set_currenttutorialstep(TUTORIAL_MAIN_STEP::COMPLETED);
        // Whoever leads into a battle names its mode. An earlier test's menu may have begun a lesson.
        PLAYER_SCENE_DATA::setup.mode = GAME_MODE::ONLINE;
        // A new player's five cards, and three more.
        PLAYER_SCENE_DATA::setup.deck[5] = {SOLDIER_RACE::Human, SOLDIER_CLASS::Priest, {}, 0};
        PLAYER_SCENE_DATA::setup.deck[6] = {SOLDIER_RACE::Human, SOLDIER_CLASS::Balloon, {}, 0};
        PLAYER_SCENE_DATA::setup.deck[7] = {SOLDIER_RACE::Elf, SOLDIER_CLASS::Treant, {}, 0};
        PLAYER_SCENE_DATA::setup.seed = 1;
        PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = true;
    }
    void TearDown() override {
        World::Clear();
        Pool::Clear();
        PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
    }
    // Its objects are there, and no frame has run yet.
    static void Open(uint64_t seed) {
        PLAYER_SCENE_DATA::setup.seed = seed;
        Scenes::Load("GameScene");
        World::Step();
    }
    static void RunFor(float seconds) {
        for (int frame = 0; frame < int(seconds * 60); ++frame) World::Step();
    }
    static GameManagerController& Game() { return *GameManagerController::Instance; }
    static HostServerGameManager& Match() { return *Game().NetworkServer_GC->HostGameManager(); }
    static ClientKingdom& Home() { return *Game().Client_GC->HomeKingdom(); }
    static ClientKingdom& Enemy() { return *Game().Client_GC->EnemyKingdom(); }

    // Every unit on the field that still lives on both sides, with its view (none: it has no view).
    template <class Look>
    static void ForEachFighter(Look look) {
        if (!Game().Client_GC->EnemyKingdom()) return;
        for (const ClientKingdom* kingdom : {&Home(), &Enemy()})
            for (const ServerTeamSoldier* team : Match().GetKingdom(kingdom->ClientID)->TeamSoldiers) {
                if (team->State() != TEAM_STATE::MARCHING && team->State() != TEAM_STATE::FIGHTING) continue;
                for (const ServerSoldier* soldier : team->Soldiers) {
                    if (soldier->State() == SOLDIER_STATE::DEATH) continue;
                    const Ref<ClientSoldier> view = kingdom->GetSoldierFromKingdom(team->TeamID, soldier->SoldierID);
                    if (!view || !view->IBattleObjectIsDead()) look(*soldier, view);
                }
            }
    }
};
