// An opponent that is played by the machine: it reads the host's match and acts through its manager, as a player acts
// through his cards. This base knows no tactics: it drops any card that it can pay.
#pragma once

#include "ai/AICounters.h"
#include "design/Ser_Soldier.h"
#include "engine/core/Math.h"

class AIManager;
class ServerKingdom;

// One card as an AI sees it.
struct AICharacterKind {
    CharacterSoldierKind Kind;
    DesignHelper::BattleTypes SoldierBattleType;  // only where a deck was built by roles
    AI_SOLDIER_BATTLE_ATTACK_TYPE BattleAttackType{};
    Ser_Soldier design_data;  // at kingdom level 1

    AICharacterKind() = default;
    explicit AICharacterKind(const CharacterSoldierKind& kind);
    bool IsEmpty() const { return !IsCard(Kind); }
    bool IsSpell() const { return Kind.SoldierRace == SOLDIER_RACE::Spell; }
    bool IsTitan() const { return Kind.SoldierRace == SOLDIER_RACE::Titan; }
};

class ZavudireAI {
public:
    ZavudireAI();
    virtual ~ZavudireAI() = default;
    ZavudireAI(const ZavudireAI&) = delete;
    ZavudireAI& operator=(const ZavudireAI&) = delete;

    // Called in this order: it makes its deck; plays these cards instead, if it takes a kingdom over; its kingdom is in
    // the match; then once a frame.
    virtual void AwakeInitialize(AIManager& manager, int aiLevel);
    virtual void InitWithSlot(const Cards& kinds) {}
    virtual void Initialize();
    virtual void UpdateAI(float updateTime);

    virtual void OnPlayerDeplayUnit(const CharacterSoldierKind& kind) {}
    virtual void OnWallBreak(bool isHome) {}

    const Cards& GetEquippedSlots() const { return EquippedSlots; }
    int GetLevel() const { return AI_LEVEL; }
    virtual std::string StatusLine() const { return {}; }  // for the debug overlay
    static Cards GetDebugAITeam();

protected:
    AIManager& Manager() const { return *AIManagerController; }
    // Its own and the player's kingdom. Both are there in UpdateAI; whoever comes at another time asks first.
    bool AreKingdomsThere() const { return kingdom_ != nullptr && FindEnemyKingdom() != nullptr; }
    ServerKingdom& Kingdom() const { return *kingdom_; }
    ServerKingdom& EnemyKingdom() const { return *FindEnemyKingdom(); }
    float Stamina() const;

    // An AI thinks as if it stood on the right: x grows towards its own castle.
    Vec2 PlaceOf(Vec3 position) const { return {position.x * side_, position.y}; }
    bool DeployArmy(const CharacterSoldierKind& card, int cost, Vec2 place, int targetTeamId = -1,
                    int targetSoldierId = -1);
    bool UpgradeKingdom();

    Cards EquippedSlots;  // its deck, then the places for titans
    int AI_LEVEL = 0;

private:
    ServerKingdom* FindEnemyKingdom() const;

    AIManager* AIManagerController = nullptr;
    ServerKingdom* kingdom_ = nullptr;
    mutable ServerKingdom* EnemyKingdom_ = nullptr;
    float side_ = 1;
    int SelectIndex = -1;
};
