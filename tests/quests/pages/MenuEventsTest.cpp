// What a player does, from the menu on, moves the quests; no reporter is called here.
#include <gtest/gtest.h>

#include "MenuTour.h"
#include "Script.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/hud/GUIController.h"
#include "battle/hud/GUISlot.h"
#include "battle/hud/GUISlotManager.h"
#include "cards/rules/Decks.h"
#include "engine/draw/Camera.h"
#include "profile/PlayerData.h"
#include "quests/rules/AchievementManagerController.h"
#include "quests/rules/DailyQuestController.h"

namespace {

using Quest = DailyQuestController::Quest;
using enum DailyQuestController::DailyQuestType;

// Begin notes the quest types in given, and ExpectAllMoved walks the same places again, so a test
// has to call Begin first: with an empty list the check would pass without looking at a quest.
struct MenuEvents : testing::Test {
    // These are today's first quests.
    void Begin(std::vector<DailyQuestController::DailyQuestType> types) {
        given = std::move(types);
        MenuTour::StartInMenu(game, [&] {
            for (int place = 0; const auto type : given) {
                Quest& quest = *PlayerData::Instance->PlayerDataFile->mutable_currentdailyquestitemdata(place++);
                quest.set_type(int(type));
                quest.set_state(Quest::RUNNING);
            }
        });
    }
    void Run(const std::string& script) { Script::Run(game, script); }
    void ExpectAllMoved() const {
        for (int place = 0; place < std::ssize(given); ++place) {
            const Quest& quest = DailyQuestController::QuestAt(place);
            // Begin sets no target, so no amount is asked for: a value above zero will do, and so
            // will a quest that has left RUNNING.
            EXPECT_TRUE(quest.currentvalue() > 0 || quest.state() != Quest::RUNNING) << "quest type " << quest.type();
        }
    }

    Driver game;
    std::vector<DailyQuestController::DailyQuestType> given;
};

TEST_F(MenuEvents, ABattleIsFoundAndFoughtByHand) {
    Begin({DAILY_LOGIN, FIGHT_ONLINE_BATTLE, FIGHT_ONLINE_WITH_COMMON, FIGHT_ONLINE_WITH_RARE, FIGHT_ONLINE_WITH_EPIC,
           FIGHT_ONLINE_WITH_HUMAN, FIGHT_ONLINE_WITH_ELF, FIGHT_ONLINE_WITH_ORC, FIGHT_ONLINE_WITH_UNDEAD,
           FIGHT_ONLINE_WITH_GIANT, FIGHT_ONLINE_WITH_CALVARY, FIGHT_ONLINE_WITH_ONE_HIGH_ENEGY_CARD,
           FIGHT_ONLINE_WITH_ONE_LOW_ENEGY_CARD});
    Run("find Axe 1; find Necromancer 1; find Skeleton 1; fill_deck; wait FightBtn; tap FightBtn");
    game.WaitUntil([] { return bool(GUIController::Instance); }, "the battle", 90);
    game.Wait(8);
    const GameManagerController& battle = *GameManagerController::Instance;
    // The battle is played until it is complete, whoever wins. The slot index goes 0, 1, 2, 3, 0
    // and so on, so a card that can't be played yet costs one turn and doesn't block the loop.
    for (size_t turn = 0; !battle.IsCompleteBattle; ++turn) {
        const auto& hand = GUIController::Instance->GetHand(battle.Client_GC->GetClientID())->CurrentSlots;
        // The slot's position is passed on as it stands, while the drop point (-2, 0) lies in the
        // world and must go through the camera first.
        game.DragAt(hand.at(turn % 4)->transform().Position().xy(), Camera::Main()->ToScreen({-2, 0}));
        game.Wait(4);
    }
    ExpectAllMoved();
    // Exactly 1, so a battle that is counted twice fails as well.
    EXPECT_EQ(AchievementManagerController::GetAchievementData(ACHIEVEMENT::EXPERIENCED_WARLORD).currentprocesscount(),
              1);
}

TEST_F(MenuEvents, SpoilsArePaidOut) {
    Begin({COLLECT_STAR, COLLECT_TROPHY});
    Run("spoils 20 5 2; wait 8");
    ExpectAllMoved();
}

TEST_F(MenuEvents, AStarChestIsOpened) {
    // A single tap has to move all three, so the star chest must also count as a plain chest.
    Begin({OPEN_CHEST, OPEN_STAR_CHEST, COLLECT_CARD});
    Run("spoils 0 0 12; wait 10; tap StarChest; wait 1");
    ExpectAllMoved();
}

}  // namespace
