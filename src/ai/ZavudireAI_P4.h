// What the AIs that players meet have in common. Every frame it sees the situation, chooses a card of its hand to play
// next, and plays it once stamina, its own pace and a good place allow. In between it levels up its castle.
#pragma once

#include "ai/AIDeployDesign.h"
#include "ai/AILevels.h"
#include "ai/ZavudireAI.h"

class ServerSoldier;

enum class AI_BEGINNING_CASE { INSTANT_DEPLOY_LOWEST_ENERGY_UNIT, WAITING_FOR_A_WHILE, WAITING_FOR_FULL_ENERGY };

class ZavudireAI_P4 : public ZavudireAI {
public:
    static constexpr int MAX_TRY_FIND_POSITION_COUNT = 20;
    static constexpr int AI_LEVEL_BONUS_WHEN_BREAK_WALL = 1;
    static constexpr size_t HAND = 4;  // the rest of the cards waits in a queue
    using Deck = std::vector<AICharacterKind>;

    void AwakeInitialize(AIManager& manager, int aiLevel) override;
    void InitWithSlot(const Cards& kinds) override;
    void Initialize() override;
    void UpdateAI(float updateTime) override;
    void OnWallBreak(bool isHome) override;

    AI_STATE State() const { return State_; }
    const Deck& EquipedCards() const { return EquipedAICharacterKind; }
    const AICharacterKind* SelectedCard() const;  // that it means to play next; null: none
    // The opening begins anew. It opens at once, unless it is told otherwise here.
    void InitializeBeginningState(AI_BEGINNING_CASE opening = {}, float waitingTime = 0);

    // Other ways to a deck than the answer to the player's.
    static Deck GetAICharacterKindDesignsReadyTeam(int level, Random& chance);
    static Deck GetAICharacterKindDesigns(const AICharacterGroup& group, Random& chance);  // five, the newest first

    // ---- what it sees (ZavudireAI_P4_Situation.cpp) ----

    AI_STATE GetStateDetail_1() const;
    AI_STATE GetRushAttackDetail() const;
    AI_STATE DetectStateBaseOnSituationPercentage(const DesignHelper::AttackShare& share) const;
    bool CheckIsTimeForUpgrade() const;
    bool CheckDelayForUpgrade() const;
    bool CheckIsInAttackState() const;  // its squads have cost as much as the enemy's, or more
    bool CheckHaveEnemy() const;
    bool CheckHaveEnemyInField() const { return GetNumEnemyInField() > 0; }
    bool GetIsHaveEnemyOnLand() const;
    bool GetIsWallUnderAttack() const;
    int GetNumEnemyInField() const;  // on its own half
    int GetSoldierCount() const;
    int GetEnemySoldierCount() const;
    int GetEnemyMeleeSoldierCount() const;
    int GetEnemyRangerSoldierCount() const;
    static int GetTeamSoldierTotalEnergy(const ServerKingdom& kingdom);
    static int GetTeamSoldierTotalMeleeSoldiers(const ServerKingdom& kingdom);  // their cost, too

    // ---- where it puts a card (ZavudireAI_P4_Places.cpp) ----

    struct Position {
        Vec2 place;
        bool IsHasResult = false;  // else the place is only better than none
    };
    Position GetSoldierPosition(const AICharacterKind& card) const;
    std::optional<Vec2> GetFurthestPositionForRushAttack() const;  // level with its most advanced unit
    std::optional<Vec2> GetMeleeUnitPosition() const;              // of its most advanced one
    static Vec2 GetFrontOfPosition(Vec2 position, float size) { return {position.x - size, position.y}; }
    static Vec2 GetBackOfPosition(Vec2 position, float size) { return {position.x + size, position.y}; }
    static Vec2 GetNearOfPosition(Vec2 position, float size) { return GetBackOfPosition(position, size); }
    Vec2 GetSideOfPosition(Vec2 position) const;

protected:
    virtual void HandleState();
    virtual CharacterSoldierKind FindEnemySoldierToCounter();
    virtual void OnSpawnedSoldier(int selectedIndex) {}
    // Whether a unit of its own on the field answers this one already.
    bool CheckThereIsHaveCounterSoldierForEnemy(const CharacterSoldierKind& enemyKind) const;
    CharacterSoldierKind FindEnemySoldierToCounterBasePriority();

    void SetState(AI_STATE state);
    void DropPick() { SelectedIndex_ = -1; }

    AI_STATE State_ = AI_STATE::INIT;
    float DelaySpawnTime_ = 0;  // until the next deploy

private:
    struct Anchor {
        Vec2 place;
        const ServerSoldier* enemy = nullptr;
    };
    struct Aim {
        Vec2 place;
        const ServerSoldier* victim = nullptr;
    };
    enum class Crowd { Melee, Ranged };

    void TakeCards(const Cards& cards);
    void GetDataFromDesignFollowAiLevel();
    void RiseOneLevel();

    bool HasPick() const { return SelectedIndex_ >= 0; }
    void Pick(int card);
    void HandleBeginning(float updateTime);
    void HandleCounterPhase();
    void HandleRushAttackPhase();
    void HandleUpgrade();
    void HandleSpawnSoldier(float updateTime);
    std::optional<Aim> TakeAim(const AICharacterKind& card) const;
    void SwapCard(size_t index);
    void AddTitian();

    // Places in the hand; -1: none.
    template <class Test>
    int FindInHand(Test test) const;
    template <class Test>
    int DrawFromHand(Test test) const;
    bool HasUnitInHand() const;
    int PickCard();
    int PickCounter();
    int GetLowestEnergyUnitIndex() const;
    int GetMeleeOrLowestEnegyUnitIndex() const;
    int GetLowestEnergyMeleeUnitIndex() const;

    std::optional<Vec2> GetWavePosition() const;
    std::optional<Vec2> GetDetailAIDesignPositionForState(const AICharacterKind& card) const;
    std::optional<Vec2> GetDeployPositionRelativeDesign(const AIDeployDesign& rule, const AICharacterKind& card) const;
    std::optional<Anchor> FindAnchor(AI_DEPLOY_PLACE place) const;
    std::optional<Anchor> FindCrowd(Crowd crowd) const;
    std::optional<Anchor> GetTankerPosition() const;
    const ServerSoldier* GetAtkUnitPosition() const;
    const ServerSoldier* FindFarthestEnemy(Crowd kind) const;
    bool ValidateDeployPosition(Vec2& place, const Ser_Soldier& design) const;
    Vec2 GetFurthestPosition() const;
    Vec2 GetTheWallPosition() const;
    Vec2 SomewhereIn(const Rect& area) const;

    Deck EquipedAICharacterKind;  // the hand, the queue, then empty places
    std::vector<AIDeployDesign> TeamAIDeployDesignList_;
    int SelectedIndex_ = -1;                   // the card that it means to play next
    int TryFindRightDeployPositionCount_ = 0;  // failed searches for a place since the last deploy
    float DELAY_SPAWN_MIN_TIME_ = 0, DELAY_SPAWN_MAX_TIME_ = 0;
    AI_BEGINNING_CASE BeginningCase_{};
    float BeginningCaseWaitingTime_ = 0;
    bool IsIncreaseAIWhenEventTriggered = false;  // it rises by one level in a battle, once
};
