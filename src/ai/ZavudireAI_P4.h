// What the AIs that players meet have in common. Every frame it sees the situation, chooses a card of its hand to play
// next, and plays it once stamina, its own pace and a good place allow. In between it levels up its castle.
#pragma once

#include "ai/AIDeployDesign.h"
#include "ai/ZavudireAI.h"

class ServerSoldier;

class ZavudireAI_P4 : public ZavudireAI {
public:
    static constexpr int MAX_TRY_FIND_POSITION_COUNT = 20;
    static constexpr int AI_LEVEL_BONUS_WHEN_BREAK_WALL = 1;
    static constexpr size_t HAND = 4;  // the rest of the cards waits in a queue

    void AwakeInitialize(AIManager& manager, int aiLevel) override;
    void InitWithSlot(const Cards& kinds) override;
    void Initialize() override;
    void UpdateAI(float updateTime) override;
    void OnWallBreak(bool isHome) override;

    AI_STATE State() const { return State_; }
    const std::vector<AICharacterKind>& EquipedCards() const { return EquipedAICharacterKind; }
    // Where it would put a card now. Nothing: there is no good place, but `fallback` is one.
    virtual std::optional<Vec2> GetSoldierPosition(const AICharacterKind& card, Vec2& fallback) const;

protected:
    virtual void HandleState();
    virtual int PickCard();  // of the hand, in a fight; -1: none
    virtual CharacterSoldierKind FindEnemySoldierToCounter();
    // Whether a unit of its own on the field answers this one already.
    virtual bool CheckThereIsHaveCounterSoldierForEnemy(const CharacterSoldierKind& enemyKind) const;

    AI_STATE GetStateDetail_1() const;
    void SetState(AI_STATE state);
    void DropPick() { SelectedIndex_ = -1; }
    int FindInHand(const CharacterSoldierKind& card) const;
    bool HasUnitInHand() const;
    int PickRandomCard(bool withSpells) const;
    int GetEnemySoldierCount() const;
    CharacterSoldierKind FindEnemySoldierToCounterBasePriority();

    AI_STATE State_ = AI_STATE::INIT;
    float DelaySpawnTime_ = 0;  // until the next deploy

private:
    struct Anchor {
        Vec2 place;
        const ServerSoldier* enemy = nullptr;
    };
    enum class Crowd { Melee, Ranged };

    void TakeCards(const Cards& cards);
    void GetDataFromDesignFollowAiLevel();
    void RiseOneLevel();

    bool HasPick() const { return SelectedIndex_ >= 0; }
    void Pick(int card);
    void HandleCounterPhase();
    void HandleUpgrade();
    void HandleSpawnSoldier(float updateTime);
    void SwapCard(size_t index);
    void AddTitian();

    int PickMeleeOrCheapest() const;
    int PickCounter();
    int GetMeleeEnergy() const;  // of its own squads on the field

    template <class Test>
    bool HasActiveEnemy(Test test) const;  // a soldier
    bool CheckHaveEnemyInField() const;
    bool CheckHaveEnemy() const;

    std::optional<Vec2> FindPlaceByRules(const AICharacterKind& card) const;
    std::optional<Vec2> GetDeployPositionRelativeDesign(const AIDeployDesign& rule, const AICharacterKind& card) const;
    std::optional<Anchor> FindAnchor(AI_DEPLOY_PLACE place) const;
    std::optional<Anchor> FindCrowd(Crowd crowd) const;
    std::optional<Anchor> FindTanker() const;
    std::optional<Anchor> FindFarthestOwn() const;
    const ServerSoldier* FindFarthestEnemy() const;
    const ServerSoldier* FindFarthestEnemy(Crowd kind) const;
    bool ValidateDeployPosition(Vec2& place, const Ser_Soldier& design) const;
    float GetFurthestX() const;
    Vec2 SomewhereIn(const Rect& area) const;

    std::vector<AICharacterKind> EquipedAICharacterKind;  // the hand, the queue, then empty places
    std::vector<AIDeployDesign> TeamAIDeployDesignList_;
    int SelectedIndex_ = -1;                   // the card that it means to play next
    int TryFindRightDeployPositionCount_ = 0;  // failed searches for a place since the last deploy
    float DELAY_SPAWN_MIN_TIME_ = 0, DELAY_SPAWN_MAX_TIME_ = 0;
    bool IsIncreaseAIWhenEventTriggered = false;  // it rises by one level in a battle, once
};
