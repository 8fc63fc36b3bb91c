// The player's progress: holds it, changes it by its rules, keeps it on the disk.
//
//     PlayerData::Instance->AddGems(-price);
//     PlayerData::Instance->AddCoin(coins);
//     PlayerData::Instance->SavePlayerData(true);  // now; the disk never holds up a frame
//
// Everybody reads the records; they are changed by the operations here, by those of the rules, and by no one else
// (ChangeProfile.h). No change is forgotten: what nobody saves is written within 15 seconds. No operation writes half
// an action: one that "saves" does so at the end of the frame, unless its caller has by then.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Files.h"
#include "foundation/CharacterSoldierKind.h"
#include "foundation/GameService.h"
#include "save/userdata.pb.h"

struct ProfileOnDisk;

// Where the profile of this run has come from.
enum class ProfileOrigin {
    Stored,
    OlderCopy,       // the last save was damaged: this is the one before
    New,             // there was no file
    NewAfterDamage,  // there were files, but none could be understood; they are set aside
    Adopted,
};

class PlayerData : public SingleService<PlayerData> {
public:
    using Card = CharacterSoldierKind;  // most operations look at its race and class only
    using StoredCard = userdata::CharacterSoldierKind;
    using TrackingInfos = std::vector<userdata::CharacterSolderTrackingInfo>;
    static constexpr int SOLDIER_DECK_TOTAL = 3, SOLDIER_SLOT_TOTAL = 8;

    // Never null once the service is initialised. A record may be held by reference: it stays where it is, even when
    // another profile takes this one's place.
    const userdata::SavedPlayerData* PlayerDataFile = nullptr;
    const userdata::SavedPlayerStuffData* PlayerStuffDataFile = nullptr;
    const userdata::PlayerDecks* PlayerDecksData = nullptr;

    // Of the battle being played, for the daily quests.
    int deployLowTimes = 0, deployHighTimes = 0, deployGiantTimes = 0, deployCavarlyTimes = 0;
    bool isOpponentDisconnect = false;
    bool isNotQuitter = false;   // the next change of trophies counts as none
    bool hasShowOffer = false;   // the level pack was shown in the menu since it was drawn
    int calendarRestsUntil = 0;  // the login calendar has shown itself today
    bool RetriggerGemPromotion = true, RetriggerCoinPromotion = true;

    // News, told when the change is complete: PlayerData::Instance->ArenaChanged.Add(this, &Menu::ShowArena).
    // A listener that changes the profile in turn saves with SaveAtEndOfFrame: the action may not be over.
    Event<> Loaded;                   // by every LoadPlayerData
    Event<> NewPlayerMade;            // before Loaded
    Event<> WasReset;                 // by ResetPlayerData: the game has to begin again
    Event<> Saved;                    // a save has reached the disk
    Event<> SavedWithSync;            // after Saved, if that save is to go to the cloud too
    Event<int, int> GemsChanged;      // by how many (negative: spent), and the new balance
    Event<const Card&> CardReceived;  // a new card, and once more at its first upgrade
    Event<> CardMarked;               // as new or as upgradable
    Event<int> TrophiesGained;        // 0 too
    Event<MINI_MAP> ArenaChanged;     // by trophies, upwards or downwards
    Event<> ThankYouRewardClaimed;

    void Created() override;
    void Initialize() override;  // loads the profile and its decks, or makes new ones
    void LateUpdate(float dt) override;
    void FocusChanged(bool focused) override;
    void Paused(bool paused) override;
    void Quitting() override;
    void Destroyed() override;

    // Reads the three files, once; called again it only saves and tells. Where another game has the data folder, or a
    // file cannot be read just now, it says so and ends the game, and nothing is written.
    void LoadPlayerData();
    ProfileOrigin Origin() const { return origin_; }
    bool IsNewPlayer() const { return origin_ == ProfileOrigin::New || origin_ == ProfileOrigin::NewAfterDamage; }
    void FollowTheClock();   // at the beginning of every frame: stored times go where its jumps have led
    void ResetPlayerData();  // a new player; the decks stay
    void TellOfBattle() { isFighting_ = true; }  // in each of its frames: it is play, also while the hands rest
    // A copy from elsewhere takes the profile's place: repaired, migrated, and saved with sync.
    void Adopt(const userdata::SavedPlayerData& player, const userdata::SavedPlayerStuffData& stuff,
               const userdata::PlayerDecks& decks);

    // With force the three records are written as they are now; without, by the flush. With sync the cloud follows.
    void SavePlayerData(bool force = false, bool sync = true);
    void SaveGain();  // now, with what nobody gets a second time: no other device's kingdom replaces it unasked
    void SaveAtEndOfFrame(bool sync = true);
    bool IsDataDirty() const { return dataDirty_; }
    bool IsOnDisk() const;  // everything, as it is now
    // The last save of this run; null: of this profile there is none yet.
    std::shared_ptr<const ProfileOnDisk> OnDisk() const { return onDisk_; }
    bool WaitForDisk();  // until the saves that were asked for are through. False: the disk refused
    void StopSaving();   // for good, as if the game were killed here
    bool IsSavingStopped() const { return isSavingStopped_; }

    static std::string GetDeviceId();
    std::string GetValidUserUID() const;  // of the account, or without one of the device
    void SetAuthenticationMethod(userdata::AUTHENTICATION_METHOD method);  // saves

    // Settings that the profile carries. Before it is loaded: rich graphics, with sound and music.
    static bool IsHighQuality();
    static bool IsSoundMute();
    static bool IsMusicMute();
    void SetHighQuality(bool isHigh);  // tells "QUALITY_SETTING_CHANGED"
    void SetSoundMute(bool isMute);
    void SetMusicMute(bool isMute);

    // Balances never fall below 0: look at the price first.
    void AddCoin(int number);
    void AddGems(int number);
    void AddTalentStone(int number);
    void AddGiftCoin(int value) { AddCoin(value); }
    void AddGiftMoney(int value);  // gems that count for no achievement
    void AddStaminaForEnterBattle(int stamina);
    void RefillStamina(int stamina);  // what time alone brings: the cloud need not hear of it
    // What a battle that was left early has brought. Saves.
    void AddImmediateBonusAfterBattle(int bonusTrophy, int coin, int talentStone, int stamina);
    void ClaimBonusAchievement(int gems);  // saves
    void ClaimUltimateThankYouReward();
    // Cards that are lent to the player for a while.
    void setOnBonusCharacter(const std::vector<Card>& bonusKinds);
    void SetOffBonusCharacter();

    bool CheckCanIncreaseLevel(int64_t xp) const;
    bool IncreasePlayerXP(int64_t xp);  // one level at most; the rest counts with the next call
    void DecreasePlayerLevel(int numlevel);

    // How far this copy of the profile has come, compared with others. All of them save, without sync.
    static int64_t ConvertSyncXpFromOldData(int level, int64_t levelXp) { return int64_t{level} * 30000 + levelXp; }
    void AddSyncXp(int64_t syncXp);
    void IncreaseSyncXp() { AddSyncXp(1); }
    void IncreaseSyncGameProcessPerBattle(int number);
    void UpdateLastSyncFirebaseStorageTime();
    bool CompareHigherLevel(int64_t storageSyncXp) const { return PlayerStuffDataFile->syncxp() >= storageSyncXp; }

    // Moves trophies, rank and arena, and saves. True: the rank or its tier has risen. Without forceDownRank a loss
    // ends at the floor of the rank.
    bool AddTrophyExp(int trophyExp, bool forceDownRank);
    void ForceSetTrophy(int trophies);  // the record, the rank and the arena follow
    int GetTrophyExpBaseOnWinLose();    // the score that victories and defeats alone would give
    void ReduceRank(int numRank);
    void ReduceRankLevel(int numRankLevel);

    MINI_MAP GetCurrentMap() const;
    void UpdateUnlockMap(int trophyExp);  // moves to the arena of this score. Saves
    void SetCurrentMap(MINI_MAP mapID);   // saves
    void AddNewMap(MINI_MAP mapID);       // the current one stays
    bool IsMapUnlocked(MINI_MAP mapId) const;
    bool CheckMapNewUnlock(MINI_MAP mapID);  // true once for each arena reached
    void IncreaseBreakWallCount();
    void IncreaseBreakCastleCount();
    int GetHoursFromBeginningToNow() const;

    // Decks. The slots of the battle (PLAYER_SCENE_DATA) follow the active deck.
    void InitializePlayerDeckData();  // the first decks, if none were loaded
    void UpdatePlayerDeckData();
    void SetActiveDeck(int deck);             // the card tab says so whenever another one is chosen
    void SavePlayerDeckData(int selectDeck);  // the same; saves, without sync

    // The cards that the player owns. Null: not owned.
    const StoredCard* FindCard(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const;
    bool IsUnlockCard(const Card& kind) const { return FindCard(kind.SoldierRace, kind.SoldierClass) != nullptr; }
    Card GetCard(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const;  // as it fights; not owned: at level 1
    // At level 1 without pieces, and with its talents as they are stored.
    Card GetDataSoldierWithSkinAndTalents(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const;
    void GetDataSoldierUpgradeCardInfo(Card& currentKind) const;  // fills in level and pieces, and leaves the rest
    int GetCurrentNumBoughtPieceOfSolder(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const;
    int GetNumSoldierUnlocked() const { return PlayerDataFile->equippedskintypes_size(); }
    bool IsMaxLevelCard(const Card& kind) const;
    bool IsOwnedAllCardPieces(const Card& kind) const;  // beyond the highest level: no piece is of use any more
    int CountAllUpgradableCard() const;
    // The first piece of a new card is the card itself. Saves. True: the card is new.
    bool UnlockCharacterCardPiece(const Card& kind, int numPiece);
    void UnlockCharacterCard(const Card& kind);  // its next level, paid with its pieces

    // Marks in the card tab.
    void AddToNotifyUnitList(const Card& kind, bool newPiece);
    void RefreshNewUnitList();
    void RemoveNewUnit(SOLDIER_RACE race, SOLDIER_CLASS soldierClass);
    void RemoveNewUpgradableUnit(SOLDIER_RACE race, SOLDIER_CLASS soldierClass);
    Card GetNewUnit() const;  // the latest; the empty card when there is none
    int GetNumNewUnits() const { return PlayerDataFile->newunits_size(); }
    bool HasNewUnit() const { return GetNumNewUnits() > 0; }

    static bool IsDefaultUnlockGoldenAvatar(const Card& kind);
    bool IsHaveSoldierWithGoldenEquipped() const;
    bool IsUnlockGoldenSkin(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const;
    SOLDIER_SKIN_TYPE GetSoldierSkinType(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const;
    void ChangeDataSoldierSkin(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, SOLDIER_SKIN_TYPE skinType);

    // As stored: 3 is a talent that was reset.
    TalentBranchIndices GetDataSoldierTalentBranchIndices(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const;
    void UnlockTalentTreeForSoldier(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, const TalentBranchIndices& branches);

    void IncreaseNumPickOfSoldier(SOLDIER_RACE race, SOLDIER_CLASS soldierClass);
    void IncreaseNumDeployOfSoldier(SOLDIER_RACE race, SOLDIER_CLASS soldierClass);
    void IncreaseUsingUnit(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int count);
    TrackingInfos GetMostPickSoldiers() const;
    TrackingInfos GetMostDeploySoldiers(int numSoldier) const;

    // Heroes that everybody may play with for some days.
    bool CompareWithNewRotationHeroes(const std::vector<Card>& rotationHeroes) const;  // there are new ones
    void UpdateNewRotationHeroes(const std::vector<Card>& rotationHeroes);

    // Fixed decks, with their places for titans.
    static std::vector<Card> GetTutorialDesignOriginalTeam();
    static std::vector<Card> GetTutorialDesigBattle3Team();
    static std::vector<Card> GetDebugTeam();

    // Chests for victories: earned into BonusWinningChestItemData, then put into one of four slots.
    void ResetCurrentWinningChestCycle();
    static int GetWinningChestThreshHold();  // when the next day of chests begins
    void CheckWinningChestRewardThisDay();
    bool CheckMaxWinningChestRewardPerDay() const;
    void CheckWinningChestReward();
    void CheckWinningChestRewardNotCount();  // the same chest once more: for trying things out
    void CheckWinningChestTutorial();
    void SetPendingChest(const struct ChestDesignInfo& chest, int land, int tutorialChest);
    bool IsCurrentWinningChestSlotsFull() const;
    // Copies the chest into the first free slot and returns that; -1: none is free. From then on change the slot.
    int SetCurrentWinningChestSlotData(const userdata::WinningChestItemData& data);
    void SetNewCurrentWinningChestSlotData(int index, const userdata::WinningChestItemData& data);
    void ResetCurrentWinningChestSlot(int index);
    int GetWinningChestSlotsCountdownIndex() const;  // -1: none counts down

    void AddXpTomeBook(XP_TOME_BOOK id, int number);          // saves
    void AddTrophyTomeBook(TROPHY_TOME_BOOK id, int number);  // saves
    void UnlockStickerSet(STICKER_SET id);
    void AddUsedSticker(STICKER_SET set, const std::string& name);  // each once, the newest at the end

    static int GetDailyDealThreshHold();  // when today's deals end
    bool IsGemPromotionHasFirstPurchase(int gemPromotionId) const;
    bool IsPromotionLandPackPurchased(int promotionLandPackId) const;
    bool IsPromotionLandPackFirstShow(int promotionLandPackId) const;
    bool IsPromotionLevelPackPurchased(int promotionLevelPackId) const;
    bool IsPromotionLevelPackFirstShow(int promotionLevelPackId) const;
    int GetCurrentDailyRewardCurrentDay() const;  // of the login calendar, from 1

    // Added by whoever changes the profile, into the same save. The menu tells it in turn, also after a new start.
    userdata::News& AddNews(userdata::News::Kind kind);
    bool HasNews(userdata::News::Kind kind) const;
    void ForgetNews(const userdata::News* told);  // saves

private:
    static constexpr int64_t REST = 15 * 10'000'000LL;  // ticks after a touch that still count as play

    bool TakeDataFolder();
    void ReadPlayer();
    void GiveUp(const std::string& reason);
    void CreateNewPlayer();
    void UpdatePlayerData();
    void UpdateStuffData();
    void CreateStuffData(int gameVersion);
    bool NoticeHands(bool isFighting);
    int64_t TicksSinceSave() const;  // that were played
    void CountPlayedTime();
    void Write(bool sync);
    bool FinishWriting();
    bool SaveNow();                       // and waits for the disk
    userdata::SavedPlayerData& Change();  // the profile, marked
    template <class Record>
    static Record& Unmarked(const Record* shown) {  // which was never constant
        return const_cast<Record&>(*shown);
    }

    const userdata::Ser_PlayerDesignData& Thresholds() const { return PlayerDataFile->design_data(); }
    void RefreshThresholds();
    void SetRankOfTrophies();  // after a score that was not played for
    void TrophySet(int trophies);
    void LoseTrophies(int trophyExp, bool forceDownRank);
    bool GainTrophies(int trophyExp);
    void PutInOnlyArena(MINI_MAP arena);
    userdata::CharacterSolderTrackingInfo& TrackingInfo(SOLDIER_RACE race, SOLDIER_CLASS soldierClass);
    void EarnChest(bool isCounted);

    google::protobuf::Arena records_;  // of every profile of this run
    std::optional<Files::FolderLock> folderLock_;
    ProfileOrigin origin_ = ProfileOrigin::Stored;
    struct SaveRequest {
        bool sync = false;
    };
    std::optional<SaveRequest> dueThisFrame_, beingWritten_;
    std::shared_ptr<const ProfileOnDisk> underWay_, onDisk_;
    bool dataDirty_ = false, isSyncDue_ = false, isSavingStopped_ = false, isFighting_ = false;
    float secondsSinceFlush_ = 0, secondsAtRest_ = 0;
    int64_t playedSince_ = 0, playedUntil_ = 0;  // what came before is in TotalPlayedTimeTicks
    int64_t ticksSinceSync_ = 0;                 // of those that are in there
};

// What userdata::WinningChestItemData::state() holds.
enum class WinningChestSlotState {
    EMPTY = 0,
    PREPARE_SHOW = 1,
    EFFECT_TO_SLOT = 2,
    WAITING = 3,
    COUNT_DOWN = 4,
    READY = 5
};
