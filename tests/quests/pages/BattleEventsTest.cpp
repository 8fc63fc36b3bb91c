// Whole battles on the real scene move the quests and achievements; no reporter is called here.
#include "../../battle/client/BattleScene.h"

#include "battle/client/AIOpponent.h"
#include "battle/sim/HeadlessBattle.h"
#include "foundation/TutorialSteps.h"
#include "profile/PlayerData.h"
#include "quests/rules/AchievementManagerController.h"
#include "quests/rules/DailyQuestController.h"

namespace {

using A = ACHIEVEMENT;
using Quest = DailyQuestController::Quest;
using Types = std::vector<DailyQuestController::DailyQuestType>;
using enum DailyQuestController::DailyQuestType;

// Fights one deck against another, seed after seed, and looks at which achievements and daily
// quests the battles moved. Prepare sets up the decks, the levels and the zeroed goals in data
// that all tests share, the test opens and steps the battles, and TearDown puts the shared
// settings back.
constexpr const char* GROUND = "Swordman Lancer Giant Beast Axe Cavalry Gladiator Skeleton";
constexpr const char* MIXED = "Swordman Dragon Giant Huntress Necromancer Treant Lancer Horde";

// Every goal in moved and quests must have risen above zero by the end, and every one in the two
// unmoved lists must still be at zero.
struct Case {
    const char *deck, *enemy;  // the first card is much the strongest
    std::vector<int> moved, unmoved;
    Types quests, unmovedQuests;
};
// The place in this table is the parameter of the test, so a new row is run without further
// changes.
const Case CASES[] = {
    {"Swordman Giant Cavalry Gunner Priest Huntress Centaurus Dragon",
     MIXED,
     {A::HEAD_HUNTER, A::BULLSEYES, A::KEEP_DISTANCE, A::DECISIVE_VICTORY, A::UNSTOPPABLE, A::GOOD_MORE_NICE,
      A::THE_ALLIANCE_II, A::NATURE_ARMY_I, A::GIANT_SLAYER, A::DRAGON_HUNTER, A::BREAK_THROUGH_THE_WALL, A::THE_PUSHER,
      A::HUG_THE_TOWER, A::BONANZA, A::AIR_SUPPORT, A::WAR_RUNNER, A::SKILL_IS_NOT_LUCK},
     {A::NECRONOMICON, A::NATURE_CALL, A::CHARGE, A::THE_ALLIANCE_I},
     {WIN_ONLINE_BATTLE, WIN_ONLINE_WITH_COMMON, WIN_ONLINE_WITH_RARE, WIN_ONLINE_WITH_HUMAN, WIN_ONLINE_WITH_ELF,
      WIN_ONLINE_WITH_UNDEAD, WIN_ONLINE_WITH_HUNTRESS, WIN_ONLINE_WITH_SWORDMAN, WIN_ONLINE_WITH_PRIEST,
      WIN_ONLINE_WITH_CENTAUR_AND_DRAGON},
     {WIN_ONLINE_WITH_ORC, WIN_ONLINE_WITH_BALLOON}},
    {"Axe Lancer Cavalry Rider Beast Treant Grove Skeleton",
     GROUND,
     {A::CHARGE, A::CLOSE_DISTANCE, A::THE_ALLIANCE_I, A::SHARP_LANCE, A::WINGED_HUSSAR, A::BATTLE_HUNGER,
      A::GHOST_RIDER, A::BUILDING_AND_THE_BEAST, A::SURROUND_ENEMY, A::FREEDOM_OF_BUSH},
     {A::KEEP_DISTANCE, A::THE_PUSHER},
     {WIN_ONLINE_WITH_ORC},
     {WIN_ONLINE_WITH_SWORDMAN}},
    {"Fletcher Necromancer BombBat BombShip Skeleton Gladiator Axe Spearman",
     GROUND,
     {A::UNDER_WORLD_II, A::THE_RAID_I, A::RAIN_OF_ARROW, A::NECRONOMICON, A::CHERRY_BLOSSOM, A::BOOM_SHIP},
     {},
     {WIN_ONLINE_WITH_INFANTRY_AND_SUMMONNER, WIN_ONLINE_WITH_FLETCHER_AND_BOOMSHIP, WIN_ONLINE_WITH_EPIC},
     {WIN_ONLINE_WITH_ELF}},
    {"Treant Druid Angel Huntress Centaurus Skeleton Dragon Balloon",
     GROUND,
     {A::NATURE_ARMY_II, A::UNDER_WORLD_I, A::NATURE_CALL, A::AM_I_ROOT, A::THE_LAST_GUARDIANS, A::SECURE_THE_SKY},
     {},
     {WIN_ONLINE_WITH_BALLOON},
     {}},
    {"Spearman Shaman WingsRider Axe Horde Priest Giant Swordman",
     GROUND,
     {A::THE_RAID_II, A::FERVOR, A::LITTLE_CREATURES, A::I_BELIEVE_I_CAN_FLY},
     {},
     {WIN_ONLINE_WITH_WIND_RIDER},
     {}},
    {"Priest Spearman Huntress Gunner Fletcher Shaman Druid Angel",
     GROUND,
     {A::SWORD_IS_WORD, A::SALEM_WITCH},
     {A::CLOSE_DISTANCE},
     {},
     {}},
};

class BattleEvents : public BattleScene, public testing::WithParamInterface<size_t> {
protected:
    // These settings are static and outlive the test; left as they are, they would reach into the
    // battles of whichever test runs next.
    void TearDown() override {
        PLAYER_SCENE_DATA::SLOTS = deckBefore_;
        PLAYER_SCENE_DATA::AI_LEVEL_FROM_CHEAT = 0;
        AIOpponent::GivenCards.clear();
        BattleScene::TearDown();
    }
    // Has to come before the first battle is opened, and zeroes the goals once only, so progress
    // adds up over the battles.
    static void Prepare(const Case& c) {
        const Deck own = DeckOf(c.deck), other = DeckOf(c.enemy);
        for (size_t i = 0; i < PLAYER_SCENE_DATA::SLOTS.size(); ++i) {
            PLAYER_SCENE_DATA::SLOTS[i] = {own[i].SoldierRace, own[i].SoldierClass, {}, 0};
            // Unlocked first, because the card that FindCard returns is changed at once without
            // asking whether it was found.
            PlayerData::Instance->UnlockCharacterCardPiece(own[i], 1);
            PlayerData::Instance->FindCard(own[i].SoldierRace, own[i].SoldierClass)
                ->set_cardupgradelevel(i == 0 ? 13 : 5);
        }
        PLAYER_SCENE_DATA::AI_LEVEL_FROM_CHEAT = 10;  // has a higher level than a new player
        // Only as many cards as a deck may have are handed to the opponent.
        AIOpponent::GivenCards.assign(other.begin(), other.begin() + PLAYER_SCENE_DATA::DECK_MAX_CARD);
        userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
        player.set_currenttutorialstep(TUTORIAL_MAIN_STEP::COMPLETED);
        // From zero, any count above it later must come from these battles.
        for (userdata::AchievementData& record : *player.mutable_playerachievement()) record.set_currentprocesscount(0);
        // Runs on through both lists: in the first case the ten quests take places 0 to 9 and the
        // two unmoved ones 10 and 11. The places must exist already, since reaching for one does
        // not add it.
        int place = 0;
        for (const Types& types : {c.quests, c.unmovedQuests})
            for (const auto type : types) {
                Quest& quest = *player.mutable_currentdailyquestitemdata(place++);
                quest.set_type(int(type));
                quest.set_currentvalue(0);
                quest.set_state(Quest::RUNNING);
            }
    }
    static bool HasMoved(int id) {
        return AchievementManagerController::GetAchievementData(id).currentprocesscount() > 0;
    }

private:
    // Taken when the fixture is made, which is before Prepare overwrites the slots.
    PLAYER_SCENE_DATA::Deck deckBefore_ = PLAYER_SCENE_DATA::SLOTS;
};

// Battle after battle, until all has happened once.
TEST_P(BattleEvents, MoveTheirGoals) {
    const Case& c = CASES[GetParam()];
    Prepare(c);
    // A copy from which achievements are struck out as they happen; the table stays as it is.
    std::vector<int> waiting = c.moved;
    // Twenty battles at most. HEAD_HUNTER is waited for in every case, also where the row does not
    // list it, so a finished list alone does not end the loop.
    for (uint64_t seed = 1; seed <= 20 && !(waiting.empty() && HasMoved(A::HEAD_HUNTER)); ++seed) {
        Open(seed);
        while (!Game().IsCompleteBattle) World::Step();
        // Counts are not cleared between battles, so the achievements of one row may come from
        // different seeds.
        std::erase_if(waiting, HasMoved);
    }
    // Compared with an empty list so that a failure prints the numbers still waiting.
    EXPECT_EQ(waiting, std::vector<int>{});
    for (const int id : c.unmoved) EXPECT_FALSE(HasMoved(id)) << "achievement " << id;
    for (size_t i = 0; i < c.quests.size() + c.unmovedQuests.size(); ++i) {
        const Quest& quest = DailyQuestController::QuestAt(int(i));
        // Both directions in one: quests in the first places must have moved, those behind them
        // must not.
        EXPECT_EQ(quest.currentvalue() > 0, i < c.quests.size()) << "quest type " << quest.type();
    }
}
INSTANTIATE_TEST_SUITE_P(Decks, BattleEvents, testing::Range<size_t>(0, std::size(CASES)));

}  // namespace
