// A battle that is over plays again to the same end.
#include "../client/BattleScene.h"
#include "foundation/TutorialSteps.h"
#include "profile/PlayerData.h"

#include "battle/client/ClientPillar.h"
#include "battle/hud/ReplayBattleController.h"
#include "battle/hud/StatisticsController.h"
#include "engine/core/Files.h"
#include "foundation/GameSetting.h"
#include "foundation/StoredSettings.h"
#include "save/BattleFolders.h"

namespace {

class Replay : public BattleScene {
protected:
    void TearDown() override {
        BattleScene::TearDown();
        GAME_SETTING::GAME_MODE = GAME_MODE::OFFLINE;
    }
    // What a player remembers of a battle.
    struct End {
        int homeStars, enemyStars, squads;
        std::vector<bool> hasFallen;
        std::string statistics;
        bool operator==(const End&) const = default;
    };
    static End EndOfBattle() {
        End end{Home().Scores, Enemy().Scores, Home().TeamCount + Enemy().TeamCount, {}, {}};
        for (const ClientKingdom* side : {&Home(), &Enemy()})
            for (const Ref<ClientPillar>& pillar : side->Pillars)
                end.hasFallen.push_back(pillar->IBattleObjectIsDead());
        end.statistics = StatisticsController::Instance->GetFullStatisticData().SerializeAsString();
        return end;
    }
    static bool RunToEnd(int atMostSeconds) {
        for (int frame = 0; frame < atMostSeconds * 60; ++frame) {
            if (GameManagerController::Instance && Game().IsCompleteBattle) return true;
            World::Step();
        }
        return false;
    }

private:
    const Files::ScratchFolder folder_;  // outlives the profile, which saves to the last
};

}  // namespace

TEST_F(Replay, EndsLikeTheBattle) {
    Open(3);
    ASSERT_TRUE(RunToEnd(1200));
    const End battle = EndOfBattle();
    EXPECT_GT(std::max(battle.homeStars, battle.enemyStars), 0);
    Game().PipeCommand_GC->WaitForSave();
    const auto results = BattleFolders(Files::DataFolder()).LoadDataBattleResults();
    ASSERT_EQ(results.size(), 1u);

    for (const float speed : {1.0f, 2.0f}) {
        PLAYER_SCENE_DATA::REPLAY_BATTLE_ID = results[0].savegameid();
        Scenes::Load(SCENE_NAME::REPLAY);
        World::Step();
        World::Step();
        World::SetTimeScale(speed);
        ASSERT_TRUE(RunToEnd(1200));
        EXPECT_EQ(EndOfBattle(), battle) << "at speed " << speed;
        EXPECT_EQ(Game().PipeCommand_GC->TakeBatch(), nullptr) << "nobody hears what its views report";
    }
}

TEST_F(Replay, OneThatCannotBeReadLeadsBack) {
    PlayerData::Instance->PlayerDataFile->set_currenttutorialstep(TUTORIAL_MAIN_STEP::COMPLETED);
    PLAYER_SCENE_DATA::REPLAY_BATTLE_ID = 99;
    Scenes::Load(SCENE_NAME::REPLAY);
    RunFor(0.5f);
    EXPECT_NE(Scenes::Current(), SCENE_NAME::REPLAY);
    EXPECT_EQ(Scenes::Current(), "Menu");
    EXPECT_TRUE(World::Find("NativeToast")) << "and says why";
}
