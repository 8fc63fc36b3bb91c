// Which event moves which daily quest.
#include <algorithm>

#include "foundation/TutorialSteps.h"
#include "profile/ChangeProfile.h"
#include "quests/rules/CardCondition.h"
#include "quests/rules/DailyQuestController.h"

// Ties a quest type to the cards it asks for. With `deploys` set, progress comes from that counter
// in PlayerData; without it, from the amount reported. It stands outside the unnamed namespace
// because the controller's header declares it.
struct DeckQuest {
    DailyQuestController::DailyQuestType type;
    CardCondition deck;
    int PlayerData::*deploys = nullptr;
};

namespace {

using Quest = DailyQuestController::Quest;
using Type = DailyQuestController::DailyQuestType;
using enum DailyQuestController::DailyQuestType;
using enum SOLDIER_CLASS;

// The first row has an empty condition, so any deck moves it; the others need one fitting card in
// the deck.
constexpr DeckQuest FIGHTS[] = {
    {FIGHT_ONLINE_BATTLE, {}},
    {FIGHT_ONLINE_WITH_COMMON, SOLDIER_RARITY_TYPE::COMMON},
    {FIGHT_ONLINE_WITH_RARE, SOLDIER_RARITY_TYPE::RARE},
    {FIGHT_ONLINE_WITH_EPIC, SOLDIER_RARITY_TYPE::EPIC},
    {FIGHT_ONLINE_WITH_HUMAN, SOLDIER_RACE::Human},
    {FIGHT_ONLINE_WITH_ELF, SOLDIER_RACE::Elf},
    {FIGHT_ONLINE_WITH_ORC, SOLDIER_RACE::Orc},
    {FIGHT_ONLINE_WITH_UNDEAD, SOLDIER_RACE::Undead},
};
// A row with two classes needs both in the deck: Centaurus without Dragon does not count.
constexpr DeckQuest WINS[] = {
    {WIN_ONLINE_BATTLE, {}},
    {WIN_ONLINE_WITH_COMMON, SOLDIER_RARITY_TYPE::COMMON},
    {WIN_ONLINE_WITH_RARE, SOLDIER_RARITY_TYPE::RARE},
    {WIN_ONLINE_WITH_EPIC, SOLDIER_RARITY_TYPE::EPIC},
    {WIN_ONLINE_WITH_HUMAN, SOLDIER_RACE::Human},
    {WIN_ONLINE_WITH_ELF, SOLDIER_RACE::Elf},
    {WIN_ONLINE_WITH_ORC, SOLDIER_RACE::Orc},
    {WIN_ONLINE_WITH_UNDEAD, SOLDIER_RACE::Undead},
    {WIN_ONLINE_WITH_HUNTRESS, Huntress},
    {WIN_ONLINE_WITH_SWORDMAN, Swordman},
    {WIN_ONLINE_WITH_PRIEST, Priest},
    {WIN_ONLINE_WITH_INFANTRY_AND_SUMMONNER, {Gladiator, Necromancer}},
    {WIN_ONLINE_WITH_WIND_RIDER, WingsRider},
    {WIN_ONLINE_WITH_CENTAUR_AND_DRAGON, {Centaurus, Dragon}},
    {WIN_ONLINE_WITH_BALLOON, Balloon},
    {WIN_ONLINE_WITH_FLETCHER_AND_BOOMSHIP, {Fletcher, BombShip}},
};
// Each row has a counter of its own, which ProgressByDeck empties into the quest.
constexpr DeckQuest DEPLOYS[] = {
    {FIGHT_ONLINE_WITH_ONE_LOW_ENEGY_CARD, CardCondition::Cost::Low, &PlayerData::deployLowTimes},
    {FIGHT_ONLINE_WITH_ONE_HIGH_ENEGY_CARD, CardCondition::Cost::High, &PlayerData::deployHighTimes},
    {FIGHT_ONLINE_WITH_GIANT, Giant, &PlayerData::deployGiantTimes},
    {FIGHT_ONLINE_WITH_CALVARY, Cavalry, &PlayerData::deployCavarlyTimes},
};

constexpr int STAR_CHEST = 5, LAST_PLAIN_CHEST = 9;
constexpr float SECONDS_OF_A_CLAIM = 1.5f;

const auto& Quests() {
    return PlayerData::Instance->PlayerDataFile->currentdailyquestitemdata();
}

bool IsRunning(const Quest& quest, Type type) {
    return quest.type() == int(type) && quest.state() == Quest::RUNNING;
}

// Gives the end of the list when no such quest is running; callers must test for that before they
// use it.
auto FirstRunning(Type type) {
    return std::find_if(Quests().begin(), Quests().end(),
                        [type](const Quest& quest) { return IsRunning(quest, type); });
}

// Sets the value outright and caps it: 7 of 5 stores 5 and finishes the quest. It does not check
// the state, so callers must pass a quest that is still running, or a claimed one could become
// claimable again.
void SetProgress(const Quest& running, int64_t value) {
    Quest& quest = ChangePart(running);
    quest.set_currentvalue(int(std::min<int64_t>(value, quest.requestvalue())));
    if (value >= quest.requestvalue()) quest.set_state(Quest::FINISH);
}

}  // namespace

// Strictly after BATTLE_3, so that step itself does not count yet. The profile must be loaded.
bool DailyQuestController::IsCounting() {
    return PlayerData::Instance->PlayerDataFile->currenttutorialstep() > TUTORIAL_MAIN_STEP::BATTLE_3;
}

// The draw uses the same conditions as the reports, so both agree on the cards. A type in none of
// the tables gets the empty condition, which any set of cards meets.
CardCondition DailyQuestController::CardsFor(DailyQuestType type) {
    for (const std::span<const DeckQuest> kinds : std::array<std::span<const DeckQuest>, 3>{FIGHTS, WINS, DEPLOYS})
        for (const DeckQuest& kind : kinds)
            if (kind.type == type) return kind.deck;
    return {};
}

void DailyQuestController::GetCurrentPlayerDeck(const BattleSetup::Deck& deck) {
    // Copies slot by slot into a fixed array, so the deck must not have more than DECK_MAX_CARD
    // cards.
    for (size_t i = 0; i < deck.size(); ++i) CurrentEquippedChars[i] = {deck[i].race, deck[i].soldierClass};
}

void DailyQuestController::Progress(const Quest& quest, int amount) {
    // Added in 64 bits, so a large amount reaches the cap instead of overflowing.
    SetProgress(quest, int64_t{quest.currentvalue()} + amount);
    // After SetProgress, because the notice reads the new value from the quest.
    AddQuestProgress(quest, amount);
}

// Moves a single quest, the first one running of that type, and leaves the save to others.
void DailyQuestController::ProgressFirst(Type type, int amount) {
    const auto quest = FirstRunning(type);
    if (!IsCounting() || quest == Quests().end()) return;
    Progress(*quest, amount);
    Changed();
}

// Says whether any quest has moved.
bool DailyQuestController::ProgressByDeck(std::span<const DeckQuest> kinds, int amount, bool isCheat) {
    bool hasMoved = false;
    for (const Quest& quest : Quests())
        for (const DeckQuest& kind : kinds) {
            // A cheat skips the check of the deck but not that of the state: finished quests stay
            // as they are.
            if (!IsRunning(quest, kind.type) || !(isCheat || kind.deck.IsMetBy(CurrentEquippedChars))) continue;
            // Takes the counter and sets it to 0 in one step, so no deploy is counted twice: 3
            // Giants deployed add 3 and leave 0. While no fitting quest is running, the counter is
            // not touched.
            Progress(quest, kind.deploys ? std::exchange(*PlayerData::Instance.*kind.deploys, 0) : amount);
            hasMoved = true;
        }
    return hasMoved;
}

void DailyQuestController::FinishFirst(Type type, bool isSavedAtOnce) {
    const auto quest =
        std::find_if(Quests().begin(), Quests().end(), [type](const Quest& each) { return each.type() == int(type); });
    // The search above ignores the state, so the first quest of the type decides: once it is
    // finished or claimed, further reports do nothing.
    if (!IsCounting() || quest == Quests().end() || quest->state() != Quest::RUNNING) return;
    SetProgress(*quest, quest->requestvalue());
    // The full value as the amount makes the notice run from 0 to the end.
    AddQuestProgress(*quest, quest->requestvalue());
    PlayerData::Instance->SavePlayerData(isSavedAtOnce);
    Changed();
}

void DailyQuestController::ReportDailyQuestLogin(bool) {
    FinishFirst(DAILY_LOGIN, true);
}

void DailyQuestController::ReportDailyQuestEnterCode(bool) {
    FinishFirst(DAILY_ENTER_CODE, false);
}

void DailyQuestController::ReportDailyQuestEnterOnlineBattle(int value, bool isCheat) {
    if (!IsCounting()) return;
    // The deck must be stored before the check below reads it. A cheat leaves the stored deck
    // alone, as it is not compared.
    if (!isCheat) GetCurrentPlayerDeck(PLAYER_SCENE_DATA::SLOTS);
    if (ProgressByDeck(FIGHTS, value, isCheat)) Changed();
}

// No page is there to be told.
void DailyQuestController::ReportDailyQuestWinOnlineBattle(int value, bool isCheat) {
    if (IsCounting()) ProgressByDeck(WINS, value, isCheat);
}

void DailyQuestController::ReportDailyQuestDeploy(bool isCheat) {
    // The 0 is never used, since every row of DEPLOYS brings its own counter.
    if (ProgressByDeck(DEPLOYS, 0, isCheat)) Changed();
}

void DailyQuestController::ReportDailyQuestOpenChest(int chestTypeId, int value, bool) {
    if (!IsCounting()) return;
    // The two overlap at STAR_CHEST: chest 5 counts as plain and as star, chest 8 as plain only,
    // chest 12 as star only.
    const bool isPlain = chestTypeId <= LAST_PLAIN_CHEST, isStar = !isPlain || chestTypeId == STAR_CHEST;
    // Moves every running quest of both types, unlike ProgressFirst.
    for (const Quest& quest : Quests()) {
        if (!(isPlain && IsRunning(quest, OPEN_CHEST)) && !(isStar && IsRunning(quest, OPEN_STAR_CHEST))) continue;
        Progress(quest, value);
        Changed();
    }
}

void DailyQuestController::ReportDailyQuestCollectStar(int value, bool) {
    ProgressFirst(COLLECT_STAR, value);
}

void DailyQuestController::ReportDailyQuestCollectCard(int value, bool) {
    ProgressFirst(COLLECT_CARD, value);
}

void DailyQuestController::ReportDailyQuestCollectTrophy(int value, bool) {
    ProgressFirst(COLLECT_TROPHY, value);
}

// Counts at once, and tells of it when the claim's own show is over.
void DailyQuestController::ReportDailyQuestCollectDailyQuest(int value, bool) {
    const auto quest = FirstRunning(COLLECT_DAILY_QUEST);
    if (!IsCounting() || quest == Quests().end()) return;
    // Sets the count of all finished and claimed quests instead of adding `value`, which serves
    // the notice alone. With three such quests the progress is 3, however often this is reported.
    SetProgress(*quest, GetNumFinishedDailyQuest());
    // Keeps the place in the list and looks the quest up again when the time is over, rather than
    // holding on to an entry of the profile meanwhile.
    object().After(SECONDS_OF_A_CLAIM, [this, value, index = int(quest - Quests().begin())] {
        AddQuestProgress(QuestAt(index), value);
        PlayerData::Instance->SavePlayerData();
        Changed();
    });
}

void DailyQuestController::Cheat(Type type) {
    const auto isAmong = [type](std::span<const DeckQuest> kinds) {
        return std::ranges::find(kinds, type, &DeckQuest::type) != kinds.end();
    };
    if (type == DAILY_LOGIN) ReportDailyQuestLogin(true);
    if (type == DAILY_ENTER_CODE) ReportDailyQuestEnterCode(false);
    if (isAmong(FIGHTS) || isAmong(DEPLOYS)) ReportDailyQuestEnterOnlineBattle(1, true);
    // Without the check of the deck, this moves every running quest in WINS and not only the given
    // type.
    if (isAmong(WINS)) ReportDailyQuestWinOnlineBattle(1, true);
    // Chest 8 is plain but no star chest, so it leaves OPEN_STAR_CHEST alone.
    if (type == OPEN_CHEST) ReportDailyQuestOpenChest(8, 1, true);
    if (type == OPEN_STAR_CHEST) ReportDailyQuestOpenChest(STAR_CHEST, 1, true);
    if (type == COLLECT_STAR) ReportDailyQuestCollectStar(1, true);
    if (type == COLLECT_CARD) ReportDailyQuestCollectCard(1, true);
    if (type == COLLECT_DAILY_QUEST) ReportDailyQuestCollectDailyQuest(1, true);
    if (type == COLLECT_TROPHY) ReportDailyQuestCollectTrophy(10, true);
    // Needed for the wins, whose report does not raise Changed itself.
    Changed();
}
