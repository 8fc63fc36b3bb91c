// One table: for every quest type and achievement, an event of the real game that moves it. No reporter is called here.
#include <set>

#include "../../battle/client/BattleScene.h"
#include "MenuTour.h"
#include "Script.h"
#include "battle/client/AIOpponent.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/hud/GUIController.h"
#include "battle/hud/GUISlot.h"
#include "battle/hud/GUISlotManager.h"
#include "battle/sim/HeadlessBattle.h"
#include "design/QuestTables.h"
#include "engine/draw/Camera.h"
#include "foundation/TutorialSteps.h"
#include "profile/ChangeProfile.h"
#include "quests/rules/AchievementManagerController.h"
#include "quests/rules/DailyQuestController.h"

namespace {

using A = ACHIEVEMENT;
using Quest = DailyQuestController::Quest;
using Types = std::vector<DailyQuestController::DailyQuestType>;
using enum DailyQuestController::DailyQuestType;

// Holds every goal against an event that moves it. The table feeds three tests: one compares it
// with the design tables so that no goal is left out, one lets decks fight by themselves, and one
// plays the menu through a script. The last two zero the goals with BeginAtZero, let things happen
// and share ExpectMoves for the verdict.
constexpr const char* GROUND = "Swordman Lancer Giant Beast Axe Cavalry Gladiator Skeleton";
constexpr const char* MIXED = "Swordman Dragon Giant Huntress Necromancer Treant Lancer Horde";

// Battles of two decks that play by themselves, or what a player does from the menu on.
struct Case {
    // Both are set in the battle rows only; the rows for the menu leave them null.
    const char *deck = nullptr, *enemy = nullptr;  // the first card is much the strongest
    // The moved achievements must rise above zero, the unmoved ones stay there. Only the moved
    // ones count as covered when the table is checked for gaps.
    std::vector<int> moved = {}, unmoved = {};
    // Laid one after the other into the player's daily quests, which is how a check knows from the
    // place alone what to expect.
    Types quests = {}, unmovedQuests = {};
    // Both are scripts for the menu, with steps parted by semicolons. The goals are zeroed between
    // the two.
    const char *before = "", *steps = "";  // what `before` moves does not count
    // After the steps the test itself plays cards until the battle is over.
    bool isFoughtByHand = false;
};
// Rows below this place go to BattleEvents, the rest to MenuEvents. A new battle row belongs
// before the first menu row and raises this number; otherwise the last battle would be run as a
// menu script without its decks.
constexpr size_t BATTLES = 7;  // the first cases
// Battle rows fill the fields in order, menu rows by name. Named fields must keep the order in
// which Case declares them, or the row does not compile.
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
     {A::THE_RAID_II, A::LITTLE_CREATURES, A::I_BELIEVE_I_CAN_FLY},
     {},
     {WIN_ONLINE_WITH_WIND_RIDER},
     {}},
    {"Spearman Rider Skeleton Grove DefendingWave Treant Lancer Swordman",
     "Gladiator Axe Lancer Grove Rider Skeleton Shaman Cavalry",
     {A::FERVOR}},
    {"Priest Spearman Huntress Gunner Fletcher Shaman Druid Angel",
     GROUND,
     {A::SWORD_IS_WORD, A::SALEM_WITCH},
     {A::CLOSE_DISTANCE},
     {},
     {}},
    {.moved = {A::EXPERIENCED_WARLORD},
     .quests = {FIGHT_ONLINE_BATTLE, FIGHT_ONLINE_WITH_COMMON, FIGHT_ONLINE_WITH_RARE, FIGHT_ONLINE_WITH_EPIC,
                FIGHT_ONLINE_WITH_HUMAN, FIGHT_ONLINE_WITH_ELF, FIGHT_ONLINE_WITH_ORC, FIGHT_ONLINE_WITH_UNDEAD,
                FIGHT_ONLINE_WITH_GIANT, FIGHT_ONLINE_WITH_CALVARY, FIGHT_ONLINE_WITH_ONE_HIGH_ENEGY_CARD,
                FIGHT_ONLINE_WITH_ONE_LOW_ENEGY_CARD},
     .before = "find Axe 1; find Necromancer 1; find Skeleton 1; fill_deck",
     .steps = "wait FightBtn; tap FightBtn",
     .isFoughtByHand = true},
    {.quests = {COLLECT_STAR, COLLECT_TROPHY},
     .steps = "tap FightBtn; decide win; wait 7.2; tap Buttons/Continue; wait 14"},
    {.moved = {A::PRECIOUS_TREASURE},
     .quests = {OPEN_CHEST, COLLECT_CARD},
     .unmovedQuests = {OPEN_STAR_CHEST},
     .before = "chest",
     .steps = "tap ChestSlot0; wait Footer/Buy; tap Footer/Buy; wait 1"},
    {.quests = {OPEN_STAR_CHEST}, .before = "spoils 0 0 12; wait 10", .steps = "tap StarChest; wait 1"},
    {.moved = {A::GREAT_LORD, A::FOR_THE_HORDE, A::CALL_OF_DUTY, A::UNDER_THE_MOON, A::SKELETAL_REIGN},
     .before = "find Axe 1",
     .steps = "find Skeleton 1"},
    {.moved = {A::THE_WEALTHY},
     .quests = {COLLECT_DAILY_QUEST},
     .before = "quest 1 4 12; tap DailyQuestBtn; wait Quest1/Claim",
     .steps = "tap Quest1/Claim; wait 2; tap Chest1/OpenChest; wait 1"},
    {.quests = {COLLECT_CARD},
     .unmovedQuests = {OPEN_CHEST},
     .before = "gain coins 1000; tab shop; wait 1; scroll Deal3; wait Deal3; tap Deal3; wait ItemPnl/Buy",
     .steps = "tap ItemPnl/Buy"},
    {.quests = {OPEN_CHEST, COLLECT_CARD},
     .before =
         "gain coins 20000; gain gems 1000; tab shop; wait 1; scroll Deal2; wait Deal2; tap Deal2; wait ItemPnl/Buy",
     .steps = "tap ItemPnl/Buy; wait 1"},
    {.moved = {A::PRECIOUS_TREASURE},
     .before = "golden Cavalry; tab shop; wait GoldenAvatarSlot; tap GoldenAvatarSlot; wait ItemPnl/Buy",
     .steps = "tap ItemPnl/Buy"},
    {.moved = {A::PRECIOUS_TREASURE},
     .quests = {OPEN_CHEST, COLLECT_CARD},
     .before = "purse 9000 0; question 0",
     .steps = "tap ItemPnl/Buy; wait 1"},
    {.moved = {A::THE_WEALTHY}, .before = "order cf_gem_1; wait StorePay", .steps = "tap StorePay; wait 0.1"},
    {.quests = {DAILY_LOGIN}, .before = "tab quests; wait 1", .steps = "tab battle; wait 1"},
};

const Types QUESTS_OUT_OF_REACH = {DAILY_ENTER_CODE};  // the code's quest is never drawn

// Looks at the table alone and plays nothing. A new achievement or quest type in the design tables
// fails here until a row moves it or it is listed as out of reach.
TEST(GoalEvents, TheTableLeavesNoGoalOut) {
    std::set<int> achievements;
    // Starts with the types no row can move, so that they count as covered.
    std::set types(QUESTS_OUT_OF_REACH.begin(), QUESTS_OUT_OF_REACH.end());
    for (const Case& c : CASES) {
        achievements.insert(c.moved.begin(), c.moved.end());
        types.insert(c.quests.begin(), c.quests.end());
    }
    // One or the other, never both: an achievement without a row must be out of reach, and one
    // that is out of reach must not have a row.
    for (const design::Achievement& row : design::Rows<design::Achievement>())
        EXPECT_NE(achievements.contains(row.id), A::IsOutOfReach(row.id)) << row.name << ", achievement " << row.id;
    // Weaker than for achievements: a type out of reach may also have a row.
    for (const design::daily_quest& row : design::Rows<design::daily_quest>())
        EXPECT_TRUE(types.contains(Types::value_type(row.type))) << row.name << ", quest type " << row.type;
}

// The case's quests become today's first.
void BeginAtZero(const Case& c) {
    // The profile is constant for readers, so changes go through this reference.
    userdata::SavedPlayerData& player = ChangeProfile();
    for (userdata::AchievementData& record : *player.mutable_playerachievement()) record.set_currentprocesscount(0);
    // Counts on through both lists. With two quests and one unmoved they take the places 0, 1 and
    // 2, and ExpectMoves relies on this order. The places must exist already, as nothing is added
    // here.
    int place = 0;
    for (const Types& types : {c.quests, c.unmovedQuests})
        for (const auto type : types) {
            Quest& quest = *player.mutable_currentdailyquestitemdata(place++);
            quest.set_type(int(type));
            quest.set_currentvalue(0);
            // ExpectMoves takes any other state for progress, so all have to begin as running.
            quest.set_state(Quest::RUNNING);
        }
}

// Means moved since BeginAtZero, which set all the counts to zero.
bool HasMoved(int id) {
    return AchievementManagerController::GetAchievementData(id).currentprocesscount() > 0;
}

// Leaves the moved achievements to the callers: battles wait for them over many seeds, while the
// menu checks them once at the end.
void ExpectMoves(const Case& c) {
    for (const int id : c.unmoved) EXPECT_FALSE(HasMoved(id)) << "achievement " << id;
    for (size_t i = 0; i < c.quests.size() + c.unmovedQuests.size(); ++i) {
        const Quest& quest = DailyQuestController::QuestAt(int(i));
        // A quest has also moved if it is no longer running, whatever its value says. The first
        // places must have moved and the ones behind them must not.
        EXPECT_EQ(quest.currentvalue() > 0 || quest.state() != Quest::RUNNING, i < c.quests.size())
            << "quest type " << quest.type();
    }
}

// Runs the battle rows. What Prepare sets is shared by the whole program, so the opponent's level
// and cards are cleared again after each test.
class BattleEvents : public BattleScene, public testing::WithParamInterface<size_t> {
protected:
    void TearDown() override {
        PLAYER_SCENE_DATA::AI_LEVEL_FROM_CHEAT = 0;
        AIOpponent::GivenCards.clear();
        BattleScene::TearDown();
    }
    static void Prepare(const Case& c) {
        const Deck own = DeckOf(c.deck), other = DeckOf(c.enemy);
        for (size_t i = 0; i < PLAYER_SCENE_DATA::SLOTS.size(); ++i) {
            // Written through the setup, the part of the scene's data that may be changed.
            PLAYER_SCENE_DATA::setup.deck[i] = {own[i].SoldierRace, own[i].SoldierClass, {}, 0};
            // Must come before the next step, which changes the found card without asking whether
            // there is one.
            PlayerData::Instance->UnlockCharacterCardPiece(own[i], 1);
            // FindCard gives a card for reading only; ChangePart makes it one that can be changed.
            // The first card gets level 13, the others 5.
            ChangePart(*PlayerData::Instance->FindCard(own[i].SoldierRace, own[i].SoldierClass))
                .set_cardupgradelevel(i == 0 ? 13 : 5);
        }
        PLAYER_SCENE_DATA::AI_LEVEL_FROM_CHEAT = 10;  // has a higher level than a new player
        AIOpponent::GivenCards.assign(other.begin(), other.begin() + PLAYER_SCENE_DATA::DECK_MAX_CARD);
        ChangeProfile().set_currenttutorialstep(TUTORIAL_MAIN_STEP::COMPLETED);
        // Comes last, so that unlocking and raising the cards above does not count towards any
        // goal.
        BeginAtZero(c);
    }
};

// Battle after battle, until all has happened once.
TEST_P(BattleEvents, MoveTheirGoals) {
    const Case& c = CASES[GetParam()];
    Prepare(c);
    // A copy that shrinks as achievements happen, while the row itself stays whole.
    std::vector<int> waiting = c.moved;
    // Up to sixty battles, each with its own seed. An empty list is not enough to stop early,
    // because HEAD_HUNTER must have moved as well, even in rows that do not name it.
    for (uint64_t seed = 1; seed <= 60 && !(waiting.empty() && HasMoved(A::HEAD_HUNTER)); ++seed) {
        Open(seed);
        while (!Game().IsCompleteBattle()) World::Step();
        // Progress is kept from battle to battle, so the goals of a row need not all fall into the
        // same one.
        std::erase_if(waiting, HasMoved);
    }
    // On failure this prints the numbers of the achievements that never came.
    EXPECT_EQ(waiting, std::vector<int>{});
    ExpectMoves(c);
}
INSTANTIATE_TEST_SUITE_P(Decks, BattleEvents, testing::Range<size_t>(0, BATTLES));

// Expects that the steps have already started a battle, and returns when it is complete.
void FightByHand(Driver& game) {
    // The battle's controls do not exist at once; nothing below may touch them before their
    // instance is there.
    game.WaitUntil([] { return bool(GUIController::Instance); }, "the battle", 90);
    game.Wait(8);
    const GameManagerController& battle = *GameManagerController::Instance;
    // Goes round the four places of the hand: turns 0 to 3 take one each, and turn 4 is back at
    // the first.
    for (size_t turn = 0; !battle.IsCompleteBattle(); ++turn) {
        const auto& hand = GUIController::Instance->player.hand->CurrentSlots;
        // The slot is looked up anew each turn. The target is a point in the world, so the camera
        // turns it into one on the screen, where the drag takes place.
        game.DragAt(hand.at(turn % 4)->transform().Position().xy(), Camera::Main()->ToScreen({-2, 0}));
        game.Wait(4);
    }
}

using MenuEvents = testing::TestWithParam<size_t>;

// Runs the menu rows, each with a game of its own started in the menu.
TEST_P(MenuEvents, MoveTheirGoals) {
    const Case& c = CASES[GetParam()];
    Driver game;
    MenuTour::StartInMenu(game);
    Script::Run(game, c.before);
    // Stands between the two scripts: what the first one gained on the way is wiped out, and only
    // the steps and the fight can move a goal.
    BeginAtZero(c);
    Script::Run(game, c.steps);
    if (c.isFoughtByHand) FightByHand(game);
    // No second try here, unlike in the battles: each achievement must have moved by the end of
    // this one run.
    for (const int id : c.moved) EXPECT_TRUE(HasMoved(id)) << "achievement " << id;
    ExpectMoves(c);
}
// Begins where the battle rows end, so every row of the table is run by exactly one of the two
// suites.
INSTANTIATE_TEST_SUITE_P(Steps, MenuEvents, testing::Range(BATTLES, std::size(CASES)));

}  // namespace
