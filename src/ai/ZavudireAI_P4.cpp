#include "ai/ZavudireAI_P4.h"

#include <algorithm>

#include "ai/AILevels.h"
#include "ai/AIManager.h"
#include "ai/AITeams.h"
#include "battle/sim/HostServerGameManager.h"
#include "battle/units/TitanSpawnController.h"
#include "design/SoldierData.h"
#include "foundation/PlayerSceneData.h"

constexpr float NEARLY_FALLEN = 0.3f;  // of the castle's hit points
constexpr int SEARCHES_BEFORE_COUNTER = ZavudireAI_P4::MAX_TRY_FIND_POSITION_COUNT / 2;

// ---- set-up ----

void ZavudireAI_P4::AwakeInitialize(AIManager& manager, int aiLevel) {
    ZavudireAI::AwakeInitialize(manager, aiLevel);
    TakeCards(DesignHelper::GetDesignAITeamFollowLand(manager.Player(), aiLevel, manager.Chance()));
    for (const AIDeployDesign& rule :
         DesignHelper::GetDesignAIPositionTarget({SOLDIER_RACE::Titan, SOLDIER_CLASS::NoneClass}))
        TeamAIDeployDesignList_.push_back(rule);
}

void ZavudireAI_P4::InitWithSlot(const Cards& kinds) {
    TakeCards(kinds);
}

void ZavudireAI_P4::TakeCards(const Cards& cards) {
    EquippedSlots = cards;
    EquippedSlots.resize(ArmyBattleGameUtil::SLOTS);
    EquipedAICharacterKind.clear();
    for (const CharacterSoldierKind& card : EquippedSlots) EquipedAICharacterKind.emplace_back(card);
    TeamAIDeployDesignList_.clear();
    for (const CharacterSoldierKind& card : EquippedSlots)
        for (const AIDeployDesign& rule : DesignHelper::GetDesignAIPositionTarget(card))
            TeamAIDeployDesignList_.push_back(rule);
}

void ZavudireAI_P4::Initialize() {
    ZavudireAI::Initialize();
    GetDataFromDesignFollowAiLevel();
    SetState(AI_STATE::BEGINNING);
}

void ZavudireAI_P4::GetDataFromDesignFollowAiLevel() {
    const AIReaction reaction =
        DesignHelper::GetDesignAIReactionSlowLimits(AI_LEVEL, Manager().Player().CurrentTutorialStep);
    DELAY_SPAWN_MIN_TIME_ = DelaySpawnTime_ = reaction.minReaction;
    DELAY_SPAWN_MAX_TIME_ = reaction.maxReaction;
}

// ---- one decision ----

void ZavudireAI_P4::UpdateAI(float updateTime) {
    HandleState();
    switch (State_) {
        case AI_STATE::WAIT_UPGRADE: HandleUpgrade(); break;
        case AI_STATE::BEGINNING:
            if (!HasPick()) Pick(PickRandomCard(false));
            break;
        case AI_STATE::INIT:
        case AI_STATE::ATTACK:
        case AI_STATE::DEFEND:
        case AI_STATE::DEAD_WALL:
        case AI_STATE::ALL_ATTACK:
        case AI_STATE::RUSH_ATTACK:
        case AI_STATE::RUSH_DEFEND: HandleCounterPhase(); break;
    }
    if (HasPick()) HandleSpawnSoldier(updateTime);
}

void ZavudireAI_P4::SetState(AI_STATE state) {
    State_ = state;
    if (Manager().onThought) Manager().onThought("chooses " + std::string(NameOf(state)));
}

void ZavudireAI_P4::HandleState() {
    if (State_ == AI_STATE::BEGINNING) {
        if (GetEnemySoldierCount() > 0 || !HasUnitInHand()) SetState(AI_STATE::ATTACK);
        return;
    }
    const AI_STATE state = GetStateDetail_1();
    if (state == State_) return;
    DropPick();
    SetState(state);
}

AI_STATE ZavudireAI_P4::GetStateDetail_1() const {
    const ServerPillar& enemyCastle = EnemyKingdom().GetMainPillar();
    if (float(enemyCastle.GetCurrentHp()) < NEARLY_FALLEN * float(enemyCastle.GetMaxHp())) return AI_STATE::ALL_ATTACK;
    if (Kingdom().UpgradeManager.ReadyToUpgradeOnlyPoint()) return AI_STATE::WAIT_UPGRADE;
    if (CheckHaveEnemyInField()) return Kingdom().HasWall() ? AI_STATE::DEFEND : AI_STATE::DEAD_WALL;
    return EnemyKingdom().HasWall() ? AI_STATE::ATTACK : AI_STATE::ALL_ATTACK;
}

void ZavudireAI_P4::HandleUpgrade() {
    if (!UpgradeKingdom()) return;
    AddTitian();
    RiseOneLevel();
}

void ZavudireAI_P4::OnWallBreak(bool) {
    RiseOneLevel();
}

void ZavudireAI_P4::RiseOneLevel() {
    if (std::exchange(IsIncreaseAIWhenEventTriggered, true)) return;
    // Who stands above the highest level of a rise stays there.
    if (AI_LEVEL < PLAYER_SCENE_DATA::AI_MAX_LEVEL) AI_LEVEL += AI_LEVEL_BONUS_WHEN_BREAK_WALL;
    GetDataFromDesignFollowAiLevel();
}

// ---- the next card ----

void ZavudireAI_P4::HandleCounterPhase() {
    if (HasPick()) return;
    const auto hand = EquipedAICharacterKind.begin(), queue = hand + HAND;
    const auto titan = std::find_if(hand, queue, [](const AICharacterKind& card) { return card.IsTitan(); });
    Pick(titan != queue ? int(titan - hand) : PickCard());
}

void ZavudireAI_P4::Pick(int card) {
    SelectedIndex_ = card;
    if (HasPick() && Manager().onThought)
        Manager().onThought("picks " + std::string(NameOf(EquipedAICharacterKind[size_t(card)].Kind.SoldierClass)));
}

int ZavudireAI_P4::PickCard() {
    int card = -1;
    if (TryFindRightDeployPositionCount_ >= SEARCHES_BEFORE_COUNTER)
        card = PickCounter();
    else if (State_ == AI_STATE::DEFEND || GetMeleeEnergy() < 1)
        card = PickMeleeOrCheapest();
    return card >= 0 ? card : PickRandomCard(true);
}

int ZavudireAI_P4::FindInHand(const CharacterSoldierKind& card) const {
    for (size_t i = 0; i < HAND; ++i)
        if (EquipedAICharacterKind[i].Kind.IsSameCard(card)) return int(i);
    return -1;
}

bool ZavudireAI_P4::HasUnitInHand() const {
    return std::any_of(EquipedAICharacterKind.begin(), EquipedAICharacterKind.begin() + HAND,
                       [](const AICharacterKind& card) { return !card.IsEmpty() && !card.IsSpell(); });
}

int ZavudireAI_P4::PickRandomCard(bool withSpells) const {
    std::array<int, HAND> cards;
    int count = 0;
    for (size_t i = 0; i < HAND; ++i) {
        const AICharacterKind& card = EquipedAICharacterKind[i];
        if (!card.IsEmpty() && (withSpells || !card.IsSpell())) cards[size_t(count++)] = int(i);
    }
    return count == 0 ? -1 : cards[size_t(Manager().Chance().Int(0, count))];
}

int ZavudireAI_P4::PickMeleeOrCheapest() const {
    int cheapest = 0;
    for (size_t i = 0; i < HAND; ++i) {
        const AICharacterKind& card = EquipedAICharacterKind[i];
        if (!card.IsEmpty() && card.BattleAttackType == AI_SOLDIER_BATTLE_ATTACK_TYPE::MELEE) return int(i);
        if (!card.IsSpell() && card.design_data.Cost < EquipedAICharacterKind[size_t(cheapest)].design_data.Cost)
            cheapest = int(i);
    }
    return cheapest;
}

int ZavudireAI_P4::PickCounter() {
    const PlayerRecord& player = Manager().Player();
    const std::optional<CharacterSoldierKind> counter = DesignHelper::GetDesignAICounterSoldiersFollowLand(
        FindEnemySoldierToCounter(), player.currentMap, player.ContinuousWinCount);
    const int card = counter ? FindInHand(*counter) : -1;
    if (card < 0) return -1;
    // Half the time it saves up for the right card; else it takes what it can pay.
    const bool savesUp = Manager().Chance().Unit() > 0.5f;
    return savesUp || Stamina() > float(EquipedAICharacterKind[size_t(card)].design_data.Cost) ? card : -1;
}

CharacterSoldierKind ZavudireAI_P4::FindEnemySoldierToCounter() {
    return FindEnemySoldierToCounterBasePriority();
}

CharacterSoldierKind ZavudireAI_P4::FindEnemySoldierToCounterBasePriority() {
    for (const AI_SOLDIER_BATTLE_TYPE wanted :
         {AI_SOLDIER_BATTLE_TYPE::HIGH_ATTACK, AI_SOLDIER_BATTLE_TYPE::ATTACK, AI_SOLDIER_BATTLE_TYPE::NONE})
        for (const ServerTeamSoldier* team : EnemyKingdom().TeamSoldiers) {
            if (!IsLiving(*team)) continue;
            for (const ServerSoldier* soldier : team->Soldiers) {
                if (soldier->IBattleObjectIsDead()) continue;
                const DesignHelper::BattleTypes& types = DesignHelper::GetDesignAISoldierBattleType(soldier->JobClass);
                const CharacterSoldierKind kind{soldier->Race, soldier->JobClass};
                const bool isTaken =
                    wanted == AI_SOLDIER_BATTLE_TYPE::NONE
                        ? !types.empty()
                        : std::ranges::count(types, wanted) != 0 && CheckThereIsHaveCounterSoldierForEnemy(kind);
                if (isTaken) return kind;
            }
        }
    return {};
}

bool ZavudireAI_P4::CheckThereIsHaveCounterSoldierForEnemy(const CharacterSoldierKind& enemyKind) const {
    const PlayerRecord& player = Manager().Player();
    const std::optional<CharacterSoldierKind> counter =
        DesignHelper::GetDesignAICounterSoldiersFollowLand(enemyKind, player.currentMap, player.ContinuousWinCount);
    return counter && std::ranges::any_of(Kingdom().TeamSoldiers, [&](const ServerTeamSoldier* team) {
               return IsLiving(*team) && std::ranges::any_of(team->Soldiers, [&](const ServerSoldier* soldier) {
                          return soldier->Race == counter->SoldierRace && soldier->JobClass == counter->SoldierClass;
                      });
           });
}

// ---- playing it ----

void ZavudireAI_P4::HandleSpawnSoldier(float updateTime) {
    if (DelaySpawnTime_ > 0) DelaySpawnTime_ -= updateTime;
    const size_t index = size_t(SelectedIndex_);
    const AICharacterKind& card = EquipedAICharacterKind[index];
    if (Stamina() < float(card.design_data.Cost) || DelaySpawnTime_ > 0) return;

    if (!card.IsEmpty()) {
        Vec2 fallback;
        std::optional<Vec2> place;
        const ServerSoldier* target = nullptr;
        if (card.Kind.SoldierClass == SOLDIER_CLASS::TheDeath) {
            // It comes up behind its victim.
            target = FindFarthestEnemy();
            if (target != nullptr) place = PlaceOf(target->GetPosition()) + Vec2{1, 0};
        } else {
            place = GetSoldierPosition(card, fallback);
        }
        // A spell waits for its chance, unless the whole hand does: then it makes room for the next card.
        const bool canWait = card.IsSpell() && HasUnitInHand();
        if (!place && (TryFindRightDeployPositionCount_ <= MAX_TRY_FIND_POSITION_COUNT || canWait)) {
            DropPick();
            ++TryFindRightDeployPositionCount_;
            return;
        }
        DeployArmy(card.Kind, card.design_data.Cost, place.value_or(fallback), target != nullptr ? target->TeamID : -1,
                   target != nullptr ? target->SoldierID : -1);
        TryFindRightDeployPositionCount_ = 0;
    }
    SwapCard(index);
    DropPick();
    DelaySpawnTime_ = Manager().Chance().Real(DELAY_SPAWN_MIN_TIME_, DELAY_SPAWN_MAX_TIME_);
    if (State_ == AI_STATE::BEGINNING) SetState(AI_STATE::ATTACK);
}

// A played card goes behind the last one; a titan comes only once.
void ZavudireAI_P4::SwapCard(size_t index) {
    const auto played = EquipedAICharacterKind.begin() + ptrdiff_t(index);
    if (played->IsTitan())
        *played = {};
    else
        std::rotate(played, played + 1, EquipedAICharacterKind.end());
    std::stable_partition(EquipedAICharacterKind.begin(), EquipedAICharacterKind.end(),
                          [](const AICharacterKind& card) { return !card.IsEmpty(); });
}

// The titan of its arena is the next card to come into the hand.
void ZavudireAI_P4::AddTitian() {
    const int level = Kingdom().Level;
    AICharacterKind titan({SOLDIER_RACE::Titan, TitanSpawnController::GetTitanSoldierClass(Kingdom().MiniMap, level)});
    titan.design_data =
        DesignHelper::GetDesignSoldierData(SOLDIER_RACE::Titan, titan.Kind.SoldierClass, level, 1, 0, 0, 0, false, -1);
    const auto next = EquipedAICharacterKind.begin() + HAND, last = EquipedAICharacterKind.end() - 1;
    const auto free = std::find_if(next, last, [](const AICharacterKind& card) { return card.IsEmpty(); });
    if (free != last) std::rotate(next, free, free + 1);
    *next = std::move(titan);
}

// ---- the situation ----

int ZavudireAI_P4::GetMeleeEnergy() const {
    int energy = 0;
    for (const ServerTeamSoldier* team : Kingdom().TeamSoldiers)
        if (IsLiving(*team) && team->GetIsMeleeType()) energy += team->Soldiers.front()->Design_Data.Cost;
    return energy;
}

int ZavudireAI_P4::GetEnemySoldierCount() const {
    int count = 0;
    for (const ServerTeamSoldier* team : EnemyKingdom().TeamSoldiers)
        if (team->TeamBestJob != SOLDIER_CLASS::BowMan) count += int(team->Soldiers.size());
    return count;
}

template <class Test>
bool ZavudireAI_P4::HasActiveEnemy(Test test) const {
    return std::ranges::any_of(EnemyKingdom().TeamSoldiers, [&](const ServerTeamSoldier* team) {
        return IsActive(*team) && std::ranges::any_of(team->Soldiers, [&](const ServerSoldier* soldier) {
                   return !soldier->IBattleObjectIsDead() && test(*soldier);
               });
    });
}

bool ZavudireAI_P4::CheckHaveEnemyInField() const {
    return HasActiveEnemy([&](const ServerSoldier& soldier) { return PlaceOf(soldier.GetPosition()).x > 0; });
}

bool ZavudireAI_P4::CheckHaveEnemy() const {
    return HasActiveEnemy([](const ServerSoldier&) { return true; });
}
