// Thirteen quests a day, and five chests that their act points unlock. All of it lives in the profile; quests and
// chests are named by their place in its lists.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "foundation/CharacterSoldierKind.h"
#include "foundation/GameService.h"
#include "foundation/PlayerSceneData.h"
#include "save/userdata.pb.h"

class CardCondition;
struct DeckQuest;

class DailyQuestController : public SingleService<DailyQuestController> {
public:
    using Quest = userdata::DailyQuestData;
    using Chest = userdata::DailyQuestChestData;

    // Profiles and the table of quests hold these numbers.
    enum class DailyQuestType {
        NONE = 0,
        DAILY_LOGIN = 1,
        DAILY_ENTER_CODE = 2,
        FIGHT_ONLINE_BATTLE = 3,
        WIN_ONLINE_BATTLE = 4,
        OPEN_CHEST = 5,
        COLLECT_STAR = 6,
        OPEN_STAR_CHEST = 7,
        COLLECT_CARD = 8,
        COLLECT_DAILY_QUEST = 9,
        FIGHT_ONLINE_WITH_COMMON = 10,
        FIGHT_ONLINE_WITH_RARE = 11,
        FIGHT_ONLINE_WITH_EPIC = 12,
        FIGHT_ONLINE_WITH_HUMAN = 13,
        FIGHT_ONLINE_WITH_ELF = 14,
        FIGHT_ONLINE_WITH_ORC = 15,
        FIGHT_ONLINE_WITH_UNDEAD = 16,
        WIN_ONLINE_WITH_COMMON = 17,
        WIN_ONLINE_WITH_RARE = 18,
        WIN_ONLINE_WITH_EPIC = 19,
        WIN_ONLINE_WITH_HUMAN = 20,
        WIN_ONLINE_WITH_ELF = 21,
        WIN_ONLINE_WITH_ORC = 22,
        WIN_ONLINE_WITH_UNDEAD = 23,
        FIGHT_ONLINE_WITH_GIANT = 24,
        FIGHT_ONLINE_WITH_CALVARY = 25,
        FIGHT_ONLINE_WITH_ONE_HIGH_ENEGY_CARD = 26,
        FIGHT_ONLINE_WITH_ONE_LOW_ENEGY_CARD = 27,
        WIN_ONLINE_WITH_HUNTRESS = 28,
        WIN_ONLINE_WITH_SWORDMAN = 29,
        WIN_ONLINE_WITH_PRIEST = 30,
        WIN_ONLINE_WITH_INFANTRY_AND_SUMMONNER = 31,
        WIN_ONLINE_WITH_WIND_RIDER = 32,
        WIN_ONLINE_WITH_CENTAUR_AND_DRAGON = 33,
        WIN_ONLINE_WITH_BALLOON = 34,
        WIN_ONLINE_WITH_FLETCHER_AND_BOOMSHIP = 35,
        COLLECT_TROPHY = 36,
    };

    // A quest has moved from `value` to `target`, on its way to `maxValue`.
    struct NotifyQuest {
        std::string name;
        int value = 0, target = 0, maxValue = 0, id = 0;
    };

    static constexpr int MaxDailyQuestItem = 13, MaxDailyQuestChests = 5;
    static constexpr int NumQuestByDifficulties[] = {1, 4, 5, 3};

    std::array<CharacterSoldierKind, PLAYER_SCENE_DATA::DECK_MAX_CARD> CurrentEquippedChars;  // of the last battle
    std::vector<NotifyQuest> listNotifyQuest;
    bool needShowNotifyQuest = false;

    Event<> Changed;            // a quest or a chest has moved on
    Event<> Drawn;              // all of them are new
    Event<int> ActPointsAdded;  // how many; before Changed

    void Initialize() override;  // looks for a new day now, and every five minutes from now on
    void StartUpdateCoroutine();
    void StopUpdateCoroutine() { UpdateCoroutine_.Stop(); }
    void CheckRefreshDailyQuestItem();
    void BeginDay();                                     // draws, whatever the clock says; what was not claimed is lost
    static CardCondition CardsFor(DailyQuestType type);  // without which it cannot move

    static bool IsCounting();  // achievements, too: who still learns to fight has not heard of either
    static const Quest& QuestAt(int index);
    static const Chest& ChestAt(int index);
    static int ActPoints();
    static int EndOfDay();  // a time stamp
    int GetAllDailyQuestReadyItems() const;
    int GetNumFinishedDailyQuest() const;
    int GetNumDoneDailyQuest(int& totalActPoint) const;  // those claimed; adds their points
    void RefreshDailyQuestChests();                      // counts the act points anew
    void UnlockChests();                                 // those that the points have reached

    // False: there is nothing to take.
    bool ClaimQuest(int index);  // pays and saves
    bool OpenChest(int index);   // the caller grants what it holds in the same frame: one save has both

    void AddQuestProgress(const Quest& data, int value);
    void RemoveQuestProgress(int index);  // none there: nothing
    void RemoveAllQuestProgress() { listNotifyQuest.clear(); }

    // What the game tells. Until the third lesson in battle is over only deploys count. With isCheat any deck will do.
    void ReportDailyQuestLogin(bool isCheat = false);
    void ReportDailyQuestEnterCode(bool isCheat = false);
    void ReportDailyQuestEnterOnlineBattle(int value, bool isCheat = false);  // once the deck is handed over
    void GetCurrentPlayerDeck(const BattleSetup::Deck& deck);  // before the next two: that of their battle
    void ReportDailyQuestWinOnlineBattle(int value, bool isCheat = false);
    void ReportDailyQuestDeploy(bool isCheat = false);
    void ReportDailyQuestOpenChest(int chestTypeId, int value, bool isCheat = false);
    void ReportDailyQuestCollectStar(int value, bool isCheat = false);
    void ReportDailyQuestCollectCard(int value, bool isCheat = false);
    void ReportDailyQuestCollectTrophy(int value, bool isCheat = false);
    void ReportDailyQuestCollectDailyQuest(int value, bool isCheat = false);
    void Cheat(DailyQuestType type);  // one report of the kind that moves this type

private:
    Routine UpdateCoroutine();
    void GetNewDailyQuestItems();
    void GetNewDailyQuestChestItems();

    void OnTrophiesGained(int trophies) { ReportDailyQuestCollectTrophy(trophies); }
    void Progress(const Quest& quest, int amount);
    void ProgressFirst(DailyQuestType type, int amount);
    bool ProgressByDeck(std::span<const DeckQuest> kinds, int amount, bool isCheat);
    void FinishFirst(DailyQuestType type, bool isSavedAtOnce);

    RoutineHandle UpdateCoroutine_;
};
