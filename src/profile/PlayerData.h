// The player's progress: holds it, changes it by its rules, keeps it on the disk.
//
//     PlayerData::Instance->AddCoin(-price);
//     PlayerData::Instance->SavePlayerData();      // with the next changes, within 15 seconds
//     PlayerData::Instance->SavePlayerData(true);  // now; the disk never holds up a frame
//
// A change marks the profile for saving by itself where its comment says so.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "foundation/CharacterSoldierKind.h"
#include "foundation/GameService.h"
#include "save/userdata.pb.h"

class PlayerData : public SingleService<PlayerData> {
public:
    using Card = CharacterSoldierKind;  // most operations look at its race and class only
    using StoredCard = userdata::CharacterSoldierKind;
    using TrackingInfos = std::vector<userdata::CharacterSolderTrackingInfo>;
    static constexpr int SOLDIER_DECK_TOTAL = 3, SOLDIER_SLOT_TOTAL = 8;

    // Never null once the service is initialised. A record may be held by reference: it stays where it is, even when
    // another profile takes this one's place. Take elements out of lists with DeleteSubrange only: Clear and RemoveLast
    // hand the element out again under a new meaning.
    userdata::SavedPlayerData* PlayerDataFile = nullptr;
    userdata::SavedPlayerStuffData* PlayerStuffDataFile = nullptr;
    userdata::PlayerDecks* PlayerDecksData = nullptr;

    // Of the battle being played, for the daily quests.
    int deployLowTimes = 0, deployHighTimes = 0, deployGiantTimes = 0, deployCavarlyTimes = 0;
    bool isNotQuitter = false;  // the opponent left and the AI went on: the next change of trophies counts as none
    bool hasShowOffer = false;  // the level pack was shown in the menu since it was drawn
    bool RetriggerGemPromotion = true, RetriggerCoinPromotion = true;

    void Created() override;
    void Initialize() override;  // loads the profile and its decks, or makes new ones
    void Update(float dt) override;
    void FocusChanged(bool focused) override;
    void Paused(bool paused) override;
    void Quitting() override;
    void Destroyed() override;

    void LoadPlayerData();
    void ResetPlayerData();  // a new player; the decks stay
    // Takes the place of the present profile, for instance a copy from another device.
    void SetPlayerData(const userdata::SavedPlayerData& player);
    void SetStuffData(const userdata::SavedPlayerStuffData& stuff);
    void SetDeckData(const userdata::PlayerDecks& decks);

    void SavePlayerData(bool force = false);
    void SavePlayerStuffData();
    bool IsDataDirty() const { return dataDirty_; }
    static const std::string& GetDeviceId();

    std::string GetTitle() const;  // with the name of the rank

    // Settings that the profile carries.
    void SetHighQuality(bool isHigh);  // marks

    // Balances never fall below 0: look at the price first.
    void AddCoin(int number);
    void AddGems(int number);
    void AddTalentStone(int number);
    void AddStaminaForEnterBattle(int stamina);
    // What a battle that was left early has brought. Saves.
    void AddImmediateBonusAfterBattle(int bonusTrophy, int coin, int talentStone, int stamina);
    void ClaimBonusAchievement(int gems);  // saves
    void ClaimUltimateThankYouReward();    // marks
    // Cards that are lent to the player for a while.
    void setOnBonusCharacter(const std::vector<Card>& bonusKinds);
    void SetOffBonusCharacter();

    bool CheckCanIncreaseLevel(int64_t xp) const;
    bool IncreasePlayerXP(int64_t xp);  // one level at most; the rest counts with the next call
    void DecreasePlayerLevel(int numlevel);

    // How far this copy of the profile has come, compared with others. All of them write the companion file.
    static int64_t ConvertSyncXpFromOldData(int level, int64_t levelXp) { return int64_t{level} * 30000 + levelXp; }
    void AddSyncXp(int64_t syncXp);
    void IncreaseSyncXp() { AddSyncXp(1); }
    void IncreaseSyncGameProcessPerBattle(int number);
    bool CompareHigherLevel(int64_t storageSyncXp) const { return PlayerStuffDataFile->syncxp() >= storageSyncXp; }

    // Moves trophies, rank and arena, and saves. True: the rank or its tier has risen. Without forceDownRank a loss
    // ends at the floor of the rank.
    bool AddTrophyExp(int trophyExp, bool forceDownRank);
    void ForceSetTrophy(int trophies);  // the rank and the arena follow
    int GetTrophyExpBaseOnWinLose();    // the score that victories and defeats alone would give
    void ReduceRank(int numRank);
    void ReduceRankLevel(int numRankLevel);

    MINI_MAP GetCurrentMap() const;
    void SetCurrentMap(MINI_MAP mapID);  // saves
    void AddNewMap(MINI_MAP mapID);      // marks; the current one stays
    bool IsMapUnlocked(MINI_MAP mapId) const;
    bool CheckMapNewUnlock(MINI_MAP mapID);  // true once for each arena reached
    void IncreaseBreakWallCount();
    void IncreaseBreakCastleCount();
    int GetHoursFromBeginningToNow() const;

    // Decks. The slots of the battle (PLAYER_SCENE_DATA) follow the active deck.
    void InitializePlayerDeckData();
    void UpdatePlayerDeckData();
    void SavePlayerDeckData(int selectDeck);  // saves

    // The cards that the player owns. Null: not owned.
    StoredCard* FindCard(SOLDIER_RACE race, SOLDIER_CLASS soldierClass);
    const StoredCard* FindCard(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const;
    bool IsUnlockCard(const Card& kind) const { return FindCard(kind.SoldierRace, kind.SoldierClass) != nullptr; }
    Card GetCard(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const;  // as it fights; not owned: at level 1
    int GetNumSoldierUnlocked() const { return PlayerDataFile->equippedskintypes_size(); }
    bool IsMaxLevelCard(const Card& kind) const;
    bool IsOwnedAllCardPieces(const Card& kind) const;  // beyond the highest level: no piece is of use any more
    int CountAllUpgradableCard() const;
    // The first piece of a new card is the card itself. Saves. True: the card is new.
    bool UnlockCharacterCardPiece(const Card& kind, int numPiece);
    void UnlockCharacterCard(const Card& kind);  // its next level, paid with its pieces. Marks

    // Marks in the card tab. All of them mark the profile.
    void AddToNotifyUnitList(const Card& kind, bool newPiece);
    void RefreshNewUnitList();
    void RemoveNewUnit(SOLDIER_RACE race, SOLDIER_CLASS soldierClass);
    void RemoveNewUpgradableUnit(SOLDIER_RACE race, SOLDIER_CLASS soldierClass);
    Card GetNewUnit() const;  // the latest; the empty card when there is none
    int GetNumNewUnits() const { return PlayerDataFile->newunits_size(); }

    static bool IsDefaultUnlockGoldenAvatar(const Card& kind);
    bool IsHaveSoldierWithGoldenEquipped() const;
    bool IsUnlockGoldenSkin(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const;
    SOLDIER_SKIN_TYPE GetSoldierSkinType(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const;
    void ChangeDataSoldierSkin(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, SOLDIER_SKIN_TYPE skinType);  // marks

    // As stored: 3 is a talent that was reset.
    TalentBranchIndices GetDataSoldierTalentBranchIndices(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const;
    void UnlockTalentTreeForSoldier(SOLDIER_RACE race, SOLDIER_CLASS soldierClass,
                                    const TalentBranchIndices& branches);  // marks

    void IncreaseNumPickOfSoldier(SOLDIER_RACE race, SOLDIER_CLASS soldierClass);
    void IncreaseNumDeployOfSoldier(SOLDIER_RACE race, SOLDIER_CLASS soldierClass);
    void IncreaseUsingUnit(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int count);
    TrackingInfos GetMostPickSoldiers() const;
    TrackingInfos GetMostDeploySoldiers(int numSoldier) const;

    // Heroes that everybody may play with for some days.
    bool CompareWithNewRotationHeroes(const std::vector<Card>& rotationHeroes) const;  // there are new ones
    void UpdateNewRotationHeroes(const std::vector<Card>& rotationHeroes);             // marks

    // Fixed decks, with their places for titans.
    static std::vector<Card> GetTutorialDesignOriginalTeam();
    static std::vector<Card> GetTutorialDesigBattle3Team();
    static std::vector<Card> GetDebugTeam();

    // Chests for victories: earned into BonusWinningChestItemData, then put into one of four slots. All of them mark.
    void ResetCurrentWinningChestCycle();
    static int GetWinningChestThreshHold();  // when the next day of chests begins
    void CheckWinningChestRewardThisDay();
    bool CheckMaxWinningChestRewardPerDay() const;
    void CheckWinningChestReward();
    void CheckWinningChestRewardNotCount();  // the same chest once more: for trying things out
    void CheckWinningChestTutorial();
    void SetPendingChest(const struct ChestDesignInfo& chest, int land, int tutorialChest);
    bool IsCurrentWinningChestSlotsFull() const;
    int SetCurrentWinningChestSlotData(const userdata::WinningChestItemData& data);  // the slot; -1: none is free
    void SetNewCurrentWinningChestSlotData(int index, const userdata::WinningChestItemData& data);
    void ResetCurrentWinningChestSlot(int index);
    int GetWinningChestSlotsCountdownIndex() const;  // -1: none counts down

    void AddXpTomeBook(XP_TOME_BOOK id, int number);          // saves
    void AddTrophyTomeBook(TROPHY_TOME_BOOK id, int number);  // saves
    void UnlockStickerSet(STICKER_SET id);                    // marks

    static int GetDailyDealThreshHold();  // when today's deals end
    bool IsGemPromotionHasFirstPurchase(int gemPromotionId) const;
    bool IsPromotionLandPackPurchased(int promotionLandPackId) const;
    bool IsPromotionLandPackFirstShow(int promotionLandPackId) const;
    bool IsPromotionLevelPackPurchased(int promotionLevelPackId) const;
    bool IsPromotionLevelPackFirstShow(int promotionLevelPackId) const;
    int GetCurrentDailyRewardCurrentDay() const;  // of the login calendar, from 1

private:
    void CreateNewPlayer();
    void UpdatePlayerData();
    void UpdateStuffData();
    void CreateStuffData(int gameVersion);
    void CountPlayedTime();
    void StoreDecks();
    void SaveNow();  // and waits for the disk

    userdata::Ser_PlayerDesignData& Thresholds() { return *PlayerDataFile->mutable_design_data(); }
    void RefreshThresholds();
    void SetRankOfTrophies();  // after a score that was not played for
    void SetTrophies(int trophies);
    void LoseTrophies(int trophyExp, bool forceDownRank);
    bool GainTrophies(int trophyExp);
    void MoveToArenaOfTrophies();
    void PutInOnlyArena(MINI_MAP arena);
    userdata::CharacterSolderTrackingInfo& TrackingInfo(SOLDIER_RACE race, SOLDIER_CLASS soldierClass);
    void EarnChest(int counted);

    google::protobuf::Arena records_;  // of every profile of this run
    bool dataDirty_ = false, isSaving_ = false;
    float secondsToFlush_ = 0;
    int64_t playedSince_ = 0;  // what came before is in TotalPlayedTimeTicks
};

// What the player edits in the card tab: the cards of every deck, slot by slot.
struct EQUIPPMENT_SLOTS {
    template <class Value>
    using Grid = std::array<std::array<Value, PlayerData::SOLDIER_SLOT_TOTAL>, PlayerData::SOLDIER_DECK_TOTAL>;
    inline static Grid<SOLDIER_RACE> SOLDIER_RACES{};
    inline static Grid<SOLDIER_CLASS> SOLDIER_CLASSES{};
};
