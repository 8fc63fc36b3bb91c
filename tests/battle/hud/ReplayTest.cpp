// A battle that is over plays again to the same end.
#include <array>
#include <map>
#include <set>

#include "../client/GuestBattle.h"
#include "foundation/TutorialSteps.h"
#include "profile/ChangeProfile.h"

#include "battle/client/BackgroundController.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/FieldController.h"
#include "battle/hud/GUIButtonReviewController.h"
#include "battle/hud/GUIController.h"
#include "battle/hud/GUISlotManager.h"
#include "battle/hud/ReplayBattleController.h"
#include "battle/hud/StatisticsController.h"
#include "design/EditedTables.h"
#include "design/UnitTables.h"
#include "engine/core/Files.h"
#include "engine/core/Input.h"
#include "engine/draw/Camera.h"
#include "foundation/NativeDialog.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/StoredSettings.h"
#include "quests/rules/AchievementManagerController.h"
#include "save/BattleFolders.h"

namespace {

// Fixture for battles that are recorded and played again. EndOfBattle takes a comparable picture
// of the outcome, OpenNewest starts the latest record, and RunToEnd steps until the battle or its
// replay is complete.
class Replay : public BattleScene {
protected:
    // Puts the name of the weather and a + or - for each random decoration of both map halves into
    // one string, so that a replay with other scenery differs in a plain comparison. It relies on
    // the weather being the last child of the field.
    static std::string Scenery() {
        const Ref<BackgroundController> field = Game().Field_GC->GetInChildren<BackgroundController>();
        std::string seen = field->object().Child(field->object().ChildCount() - 1)->Name();  // the weather
        for (const Ref<Object>& half : {field->HomeMapHolder, field->EnemyMapHolder})
            for (Object* thing : half->GetInChildren<BackgroundDecorationRandomController>()->object().Children())
                seen += thing->IsActiveSelf() ? '+' : '-';
        return seen;
    }
    // What a player remembers of a battle.
    struct End {
        // squads is the sum of both sides' TeamCount; homeLevel has no counterpart for the enemy.
        int homeStars, enemyStars, squads, homeLevel;
        // One entry for each pillar, the home side's first.
        std::vector<bool> hasFallen;
        std::string statistics, scenery;
        bool operator==(const End&) const = default;
    };
    // Reads the live kingdoms, field and statistics, so it has to be called before another scene
    // is loaded.
    static End EndOfBattle() {
        End end{Home().Scores, Enemy().Scores, Home().TeamCount + Enemy().TeamCount, Home().Level, {}, {}, Scenery()};
        for (const ClientKingdom* side : {&Home(), &Enemy()})
            for (const Ref<ClientPillar>& pillar : side->Pillars)
                end.hasFallen.push_back(pillar->IBattleObjectIsDead());
        end.statistics = StatisticsController::Instance->GetFullStatisticData().SerializeAsString();
        return end;
    }
    // The save is waited for first, because the list of results is read from the folder right
    // after it. The first entry is taken as the newest, and at(0) throws if there is none.
    static void OpenNewest() {
        Game().PipeCommand_GC->WaitForSave();
        PLAYER_SCENE_DATA::REPLAY_BATTLE_ID =
            BattleFolders(Files::DataFolder()).LoadDataBattleResults().at(0).savegameid();
        Scenes::Load(SCENE_NAME::REPLAY);
        RunFor(0.1f);
    }
    // Counts in steps, 60 to the second: 1200 allows 72,000 of them. False means that the limit
    // ran out, so a battle that hangs fails its test instead of blocking it.
    static bool RunToEnd(int atMostSeconds) {
        for (int frame = 0; frame < atMostSeconds * 60; ++frame) {
            // Just after a scene change the manager may not exist yet, so its instance is tested
            // before Game() is used.
            if (GameManagerController::Instance && Game().IsCompleteBattle()) return true;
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
    // Somebody must have won a star, or the comparison below could hold for two battles in which
    // nothing happened.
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

// The player gives up after 12 seconds. The replay has to ignore the back key and a finger on a
// card, and still end as that battle did.
TEST_F(Replay, OfABattleGivenUpTakesNoTouchAndEnds) {
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
    Open(3);
    RunFor(12);
    Game().Exit.ForceEndGameFromMenu(0);
    OpenNewest();
    RunFor(1);
    for (int press = 0; press < 2; ++press) {
        Input::PressBack();
        World::Step();
        EXPECT_FALSE(NativeDialog::IsOpen()) << "the back key ends a replay, not the game, from its first picture on";
    }
    // 0.1, 1 and 8 seconds bring the replay to about 9, before the surrender at 12. RunToEnd(5)
    // below then reaches to about 14 and covers it.
    RunFor(8);
    // The cheapest card is the least likely to fail for want of stamina, which would look like an
    // ignored touch.
    const Vec2 card = GUIController::Instance->player.hand->FindSmallestCostSlot()->transform().Position().xy();
    Input::FingerDown(0, card);
    World::Step();
    EXPECT_EQ(Home().Army.size(), 2u) << "no squad follows the finger";
    Input::FingerUp(0, card);
    ASSERT_TRUE(RunToEnd(5));
    // Giving up counts as 3 for the other side, and the replay must arrive at the same.
    EXPECT_EQ(Enemy().Scores, 3);
}

// The record says what was played, not what lay in the hand.
TEST_F(Replay, ItsHandHoldsWhatThePlayerHeld) {
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
    // Looks the hand up at each call, because held() is used in the battle and again after the
    // change to the replay scene.
    const auto hand = []() -> GUISlotManager& { return *GUIController::Instance->player.hand; };
    // The cards form a set, so their order in the slots does not count, but the card that comes
    // next does.
    const auto held = [&] {
        std::set<SOLDIER_CLASS> cards;
        for (const Ref<GUISlot>& card : hand().CurrentSlots) cards.insert(card->Info().SoldierClass);
        return std::pair(cards, hand().WaittingSlots.front()->Info().SoldierClass);
    };
    Open(3);
    RunFor(8);
    for (size_t play = 0; play < 10; ++play) {
        // Filled up before each play, so that no card is held back by its cost.
        Home().StaminaManager.SetCurrentStamina(10);
        World::Step();
        const auto before = held();
        // play % 4 goes through the slots in turn, 0, 1, 2, 3, 0 and so on, so cards that have
        // moved up from the waiting row are played as well.
        Input::FingerDown(0, hand().CurrentSlots[play % 4]->transform().Position().xy());
        World::Step();
        for (const Vec2 field : {Vec2{-3, -1}, Vec2{-3, 0}}) {
            Input::FingerMoved(0, Camera::Main()->ToScreen(field));
            RunFor(0.1f);
        }
        Input::FingerUp(0, Camera::Main()->ToScreen({-3, 0}));
        RunFor(0.5f);
        // The hand has to change with each play. Ten plays that all failed would make the
        // comparison with the replay true without testing anything.
        ASSERT_NE(held(), before) << "card " << play << " was not played";
    }
    const auto atTheEnd = held();
    Game().Exit.ForceEndGameFromMenu(0);
    OpenNewest();
    ASSERT_TRUE(RunToEnd(60));
    EXPECT_EQ(held(), atTheEnd);
}

TEST_F(Replay, OfABattleTakenOverKeepsItsSides) {
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
    Open(2);
    // Steps until the enemy has had 5 squads or the battle is over, then gives the x of the last
    // one. Battle and replay both stop at the same count, which makes the two positions
    // comparable. The kingdom is tested first, as it may not exist right after loading.
    const auto lastSquad = [] {
        while (!Game().IsCompleteBattle() && (!Game().Client_GC->EnemyKingdom() || Enemy().TeamCount < 5))
            World::Step();
        return Enemy().Army.back()->transform().Position().x;
    };
    {
        // Destroyed at the end of this block, after the switch to offline, so the rest of the
        // battle runs without it.
        GuestBattle battle;
        battle.Start(true);
        ASSERT_TRUE(battle.host.Deploy(battle.host.Player().cards[0], {-1.5f, 1}));
        battle.RunFor(3);
        Game().SwitchOnlineBattleToOffline();
    }
    const float deployedAt = lastSquad();
    Game().Exit.ForceEndGameFromMenu(0);
    OpenNewest();
    EXPECT_NEAR(lastSquad(), deployedAt, 0.001f);
    EXPECT_LT(Home().Pillars[0]->transform().Position().x, -7);
}

// Hit points are edited to 900 after the battle. The replay must still use the old value, and
// leaving it must bring the edited one back.
TEST_F(Replay, ShowsWhatWasFoughtWhateverHasChangedSince) {
    const auto leave = [] {
        Scenes::Load("Gallery");
        RunFor(0.1f);
    };
    const auto hitPoints = [] { return design::Rows<design::Swordman>()[0].Hit_Point; };
    const int before = hitPoints();
    Open(3);
    RunFor(12);
    Game().Exit.ForceEndGameFromMenu(0);
    Game().PipeCommand_GC->WaitForSave();
    leave();
    // Stays alive to the end of the test, so the edit is in force during both replays and after
    // them.
    const EditedTables today({{"Swordman", 0, "Hit_Point", "900"}});
    // The second replay starts straight from the first, when the tables of the record are already
    // in place.
    for (int time = 0; time < 2; ++time) {
        PLAYER_SCENE_DATA::REPLAY_BATTLE_ID = 0;  // the newest
        Scenes::Load(SCENE_NAME::REPLAY);
        RunFor(0.1f);
        ASSERT_TRUE(RunToEnd(30));
        EXPECT_EQ(hitPoints(), before);
    }
    leave();
    EXPECT_EQ(hitPoints(), 900) << "the next battle is fought by today's rules";

    // The rules of a battle are stored in files of their own. Without them the replay can do no
    // more than show a toast.
    for (const auto& file : std::filesystem::directory_iterator(Files::DataFolder()))
        if (file.path().filename().string().starts_with("tables-")) std::filesystem::remove(file);
    Scenes::Load(SCENE_NAME::REPLAY);
    RunFor(0.5f);
    EXPECT_TRUE(World::Find("NativeToast")) << "without its rules it would be another battle";
}

// The views count the meters by themselves, in the battle and in the replay.
TEST_F(Replay, ItsStaminaBarsAreThoseOfTheBattle) {
    constexpr int SECONDS = 150;
    const auto stamina = [] {
        return std::array{Home().StaminaManager.GetCurrentStamina(), Enemy().StaminaManager.GetCurrentStamina()};
    };
    Open(1);
    std::map<int, std::array<float, 2>> shown;
    for (int frame = 0; frame < SECONDS * 60 && !Game().IsCompleteBattle(); ++frame) {
        World::Step();
        // A sample is taken where the key frame index divides by 60, at 600 but not at 601, and
        // the index is the key by which the replay finds it again.
        const int time = int(Game().NetworkServer_GC->KeyFrameIndex());
        if (time % 60 == 0 && Game().CurrentPhase() == GameManagerController::Phase::Fighting) shown[time] = stamina();
    }
    Game().Exit.ForceEndGameFromMenu(0);
    OpenNewest();
    // At double speed a step may pass over a key frame, so not each sample has to be met; compared
    // counts those that are.
    World::SetTimeScale(2);
    int compared = 0;
    while (!Game().IsCompleteBattle()) {
        World::Step();
        const auto then = shown.find(ReplayBattleController::Instance->KeyFrameIndex);
        if (then == shown.end()) continue;
        for (const int side : {0, 1})
            EXPECT_NEAR(stamina()[size_t(side)], then->second[size_t(side)], 0.6f) << then->first;
        ++compared;
    }
    EXPECT_GT(compared, 60);
}

// The profile folder holds no record 99, so the scene has to give way to the menu.
TEST_F(Replay, OneThatCannotBeReadLeadsBack) {
    ChangeProfile().set_currenttutorialstep(TUTORIAL_MAIN_STEP::COMPLETED);
    PLAYER_SCENE_DATA::REPLAY_BATTLE_ID = 99;
    Scenes::Load(SCENE_NAME::REPLAY);
    RunFor(0.5f);
    EXPECT_NE(Scenes::Current(), SCENE_NAME::REPLAY);
    EXPECT_EQ(Scenes::Current(), "Menu");
    EXPECT_TRUE(World::Find("NativeToast")) << "and says why";
    const auto spent = [] {
        return AchievementManagerController::GetAchievementData(ACHIEVEMENT::PRECIOUS_TREASURE).currentprocesscount();
    };
    const int before = spent();
    // Spending 18 gems must raise the count by 18: a replay that failed to start must not leave
    // the counting switched off.
    PlayerData::Instance->AddGems(-18);
    EXPECT_EQ(spent(), before + 18) << "what happens in the menu counts again";
}

// The battle is complete but its castle is still falling when pause is touched.
TEST_F(Replay, APauseWhileTheCastleFallsDoesNotFreezeItsEnd) {
    Open(3);
    ASSERT_TRUE(RunToEnd(1200));
    OpenNewest();
    ASSERT_TRUE(RunToEnd(1200));
    World::FindComponent<GUIButtonReviewController>()->OnPauseBtnTouch();
    RunFor(5);
    EXPECT_EQ(World::TimeScale(), 1) << "the controls are gone, and nothing else would let the time go on";
}

TEST_F(Replay, WhoLeavesWhileTheCastleFallsIsNotAskedOverTheResult) {
    ChangeProfile().set_currenttutorialstep(TUTORIAL_MAIN_STEP::COMPLETED);
    Open(3);
    ASSERT_TRUE(RunToEnd(1200));
    OpenNewest();
    ASSERT_TRUE(RunToEnd(1200));
    World::FindComponent<GUIButtonReviewController>()->OnCloseBtnTouch();
    RunFor(2);
    EXPECT_EQ(Scenes::Current(), "Menu");
}
