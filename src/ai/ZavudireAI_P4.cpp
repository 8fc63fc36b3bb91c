/*
 * Runs an opponent as a state machine over a hand of cards. Each update settles the state, lets
 * the handler of that state pick a card if none is held, and then tries to play the pick. The hand
 * is the first HAND places of EquipedAICharacterKind and the rest is the queue behind it, so
 * playing a card means rearranging that list. Failed searches for a position are counted, and the
 * count changes both which card is picked and how strictly its place is judged.
 */
#include "ai/ZavudireAI_P4.h"

#include <algorithm>

#include "ai/AIManager.h"
#include "ai/AITeams.h"
#include "ai/Squads.h"
#include "battle/units/TitanSpawnController.h"
#include "design/SoldierData.h"
#include "foundation/PlayerSceneData.h"

using namespace Squads;

// After this many failed searches since the last deployment, PickCard looks for a counter first.
constexpr int SEARCHES_BEFORE_COUNTER = ZavudireAI_P4::MAX_TRY_FIND_POSITION_COUNT / 2;

// Titans count as units.
static bool IsUnit(const AICharacterKind& card) {
    return !card.IsEmpty() && !card.IsSpell();
}

// Gives the first matching place of the hand, or -1. Cards in the queue are not looked at.
template <class Test>
int ZavudireAI_P4::FindInHand(Test test) const {
    for (size_t i = 0; i < HAND; ++i)
        if (test(EquipedAICharacterKind[i])) return int(i);
    return -1;
}

// Collects the matching places first, so that each has the same chance; -1 if there are none.
template <class Test>
int ZavudireAI_P4::DrawFromHand(Test test) const {
    std::array<int, HAND> cards;
    int count = 0;
    for (size_t i = 0; i < HAND; ++i)
        if (test(EquipedAICharacterKind[i])) cards[size_t(count++)] = int(i);
    return count == 0 ? -1 : cards[size_t(Manager().Chance().Int(0, count))];
}

// ---- set-up ----

void ZavudireAI_P4::AwakeInitialize(AIManager& manager, int aiLevel) {
    ZavudireAI::AwakeInitialize(manager, aiLevel);
    TakeCards(DesignHelper::GetDesignAITeamFollowLand(manager.Player(), aiLevel, manager.Chance()));
    // Has to follow TakeCards, which empties the list of rules before it fills it.
    for (const AIDeployDesign& rule :
         DesignHelper::GetDesignAIPositionTarget({SOLDIER_RACE::Titan, SOLDIER_CLASS::NoneClass}))
        TeamAIDeployDesignList_.push_back(rule);
}

void ZavudireAI_P4::InitWithSlot(const Cards& kinds) {
    TakeCards(kinds);
}

void ZavudireAI_P4::TakeCards(const Cards& cards) {
    EquippedSlots = cards;
    // The empty places matter: AddTitian puts titans into them without making the list longer.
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
    InitializeBeginningState();
}

void ZavudireAI_P4::InitializeBeginningState(AI_BEGINNING_CASE opening, float waitingTime) {
    BeginningCase_ = opening;
    BeginningCaseWaitingTime_ = waitingTime;
    SetState(AI_STATE::BEGINNING);
}

void ZavudireAI_P4::GetDataFromDesignFollowAiLevel() {
    const AIReaction reaction =
        DesignHelper::GetDesignAIReactionSlowLimits(AI_LEVEL, Manager().Player().CurrentTutorialStep);
    // Sets the running pause too, so a change of level also starts the current wait anew, at the
    // new minimum.
    DELAY_SPAWN_MIN_TIME_ = DelaySpawnTime_ = reaction.minReaction;
    DELAY_SPAWN_MAX_TIME_ = reaction.maxReaction;
}

ZavudireAI_P4::Deck ZavudireAI_P4::GetAICharacterKindDesignsReadyTeam(int level, Random& chance) {
    Deck deck;
    for (const CharacterSoldierKind& card : DesignHelper::GetDesignReadyTeam(level, chance)) deck.emplace_back(card);
    deck.resize(ArmyBattleGameUtil::SLOTS);
    return deck;
}

ZavudireAI_P4::Deck ZavudireAI_P4::GetAICharacterKindDesigns(const AICharacterGroup& group, Random& chance) {
    constexpr size_t CARDS = 5;
    Deck deck;
    Cards pool = group.Characters;
    // The card is taken by value because it may come straight out of the pool, from which it is
    // then removed.
    const auto take = [&](CharacterSoldierKind card) {
        deck.emplace_back(card).SoldierBattleType = DesignHelper::GetDesignAISoldierBattleType(card.SoldierClass);
        TakeOut(pool, card);
    };
    // The cards that are unlocked at the group's last level go in first, and chance fills the
    // rest. If the pool runs dry, the deck is filled up with empty places.
    for (const CharacterSoldierKind& card : DesignHelper::GetDesignUnlockNewCharacterByLevel(group.EndLevelIndex))
        if (deck.size() < CARDS) take(card);
    while (deck.size() < CARDS && !pool.empty()) take(pool[size_t(chance.Int(0, int(pool.size())))]);
    deck.resize(CARDS);
    return deck;
}

// ---- one decision ----

void ZavudireAI_P4::UpdateAI(float updateTime) {
    // Goes first because a change of state may drop the pick; the handler below can then choose a
    // new one within the same update.
    HandleState();
    switch (State_) {
        case AI_STATE::WAIT_UPGRADE: HandleUpgrade(); break;
        case AI_STATE::BEGINNING: HandleBeginning(updateTime); break;
        case AI_STATE::RUSH_ATTACK: HandleRushAttackPhase(); break;
        case AI_STATE::INIT:
        case AI_STATE::ATTACK:
        case AI_STATE::DEFEND:
        case AI_STATE::DEAD_WALL:
        case AI_STATE::ALL_ATTACK:
        case AI_STATE::RUSH_DEFEND: HandleCounterPhase(); break;
    }
    if (HasPick()) HandleSpawnSoldier(updateTime);
}

void ZavudireAI_P4::SetState(AI_STATE state) {
    State_ = state;
    // The text is put together only when somebody listens.
    if (Manager().IsHeard()) Manager().Thought("chooses " + std::string(NameOf(state)));
}

void ZavudireAI_P4::HandleState() {
    if (State_ == AI_STATE::BEGINNING) {
        // Any enemy soldier ends the opening, and so does a hand without units, as the instant
        // opening would find nothing to draw. A card already picked is kept.
        if (GetEnemySoldierCount() > 0 || !HasUnitInHand()) SetState(AI_STATE::ATTACK);
        return;
    }
    const AI_STATE state = GetStateDetail_1();
    if (state == State_) return;
    // The pick was made for the old state, so the new one chooses for itself.
    DropPick();
    SetState(state);
}

void ZavudireAI_P4::HandleUpgrade() {
    const int level = Kingdom().Level;
    if (!UpgradeKingdom()) return;
    // Comes after the upgrade because the titan's class and strength go by the kingdom's new
    // level.
    AddTitian();
    if (Kingdom().Level > level) RiseOneLevel();
}

void ZavudireAI_P4::OnWallBreak(bool) {
    RiseOneLevel();
}

void ZavudireAI_P4::RiseOneLevel() {
    // The flag lets this through once: whichever comes first, a wall's fall or a higher kingdom
    // level, raises the AI, and later ones do nothing.
    if (std::exchange(IsIncreaseAIWhenEventTriggered, true)) return;
    // Who stands above the highest level of a rise stays there.
    if (AI_LEVEL < PLAYER_SCENE_DATA::AI_MAX_LEVEL) AI_LEVEL += AI_LEVEL_BONUS_WHEN_BREAK_WALL;
    // The reaction times go by AI_LEVEL, so they are read again after it has changed.
    GetDataFromDesignFollowAiLevel();
}

// ---- the next card ----

void ZavudireAI_P4::HandleBeginning(float updateTime) {
    if (HasPick()) return;
    switch (BeginningCase_) {
        case AI_BEGINNING_CASE::INSTANT_DEPLOY_LOWEST_ENERGY_UNIT: return Pick(DrawFromHand(IsUnit));
        case AI_BEGINNING_CASE::WAITING_FOR_A_WHILE:
            // With no time left this opening does not act on its own; HandleState ends it when an
            // enemy appears.
            if (BeginningCaseWaitingTime_ <= 0) return;
            break;
        case AI_BEGINNING_CASE::WAITING_FOR_FULL_ENERGY:
            if (Stamina() < Kingdom().StaminaManager.GetMaxStamina()) return;
            break;
    }
    // Clamping to exactly 0 makes the comparison below dependable. A wait of 0.5 in steps of 0.2
    // goes to 0.3, 0.1 and 0, and the card is picked in that third update. In the opening that
    // waits for full energy, time runs only while the stamina is full, and a wait of 0 picks at
    // once.
    BeginningCaseWaitingTime_ = std::max(0.0f, BeginningCaseWaitingTime_ - updateTime);
    if (BeginningCaseWaitingTime_ == 0) Pick(GetLowestEnergyMeleeUnitIndex());
}

void ZavudireAI_P4::HandleCounterPhase() {
    if (HasPick()) return;
    // A titan in the hand goes before every other choice.
    const int titan = FindInHand([](const AICharacterKind& card) { return card.IsTitan(); });
    Pick(titan >= 0 ? titan : PickCard());
}

void ZavudireAI_P4::HandleRushAttackPhase() {
    if (HasPick()) return;
    // A card without battle types never matches. If nothing does, the pick stays empty and the
    // next update tries again.
    Pick(DrawFromHand([](const AICharacterKind& card) {
        return std::ranges::count(card.SoldierBattleType, AI_SOLDIER_BATTLE_TYPE::HIGH_ATTACK) > 0;
    }));
}

// Points into the list that SwapCard rearranges, so it must not be kept beyond a played card.
const AICharacterKind* ZavudireAI_P4::SelectedCard() const {
    return HasPick() ? &EquipedAICharacterKind[size_t(SelectedIndex_)] : nullptr;
}

void ZavudireAI_P4::Pick(int card) {
    SelectedIndex_ = card;
    if (HasPick() && Manager().IsHeard())
        Manager().Thought("picks " + std::string(NameOf(SelectedCard()->Kind.SoldierClass)));
}

int ZavudireAI_P4::PickCard() {
    int card = -1;
    // Once the counter is being sought, the rule for melee soldiers below is passed over; if there
    // is no counter, chance decides.
    if (TryFindRightDeployPositionCount_ >= SEARCHES_BEFORE_COUNTER)
        card = PickCounter();
    else if (State_ == AI_STATE::DEFEND || GetTeamSoldierTotalMeleeSoldiers(Kingdom()) < 1)
        card = GetMeleeOrLowestEnegyUnitIndex();
    // Spells may be drawn here as well. An empty hand gives -1, which means no pick.
    return card >= 0 ? card : DrawFromHand([](const AICharacterKind& any) { return !any.IsEmpty(); });
}

bool ZavudireAI_P4::HasUnitInHand() const {
    return FindInHand(IsUnit) >= 0;
}

int ZavudireAI_P4::GetLowestEnergyUnitIndex() const {
    size_t cheapest = 0;
    for (size_t i = 1; i < HAND; ++i) {
        const AICharacterKind& card = EquipedAICharacterKind[i];
        if (!card.IsSpell() && card.design_data.Cost < EquipedAICharacterKind[cheapest].design_data.Cost) cheapest = i;
    }
    return int(cheapest);
}

int ZavudireAI_P4::GetMeleeOrLowestEnegyUnitIndex() const {
    // The first melee card is taken whatever it costs; cost matters only if there is none.
    const int melee = FindInHand([](const AICharacterKind& card) {
        return !card.IsEmpty() && card.BattleAttackType == AI_SOLDIER_BATTLE_ATTACK_TYPE::MELEE;
    });
    return melee >= 0 ? melee : GetLowestEnergyUnitIndex();
}

int ZavudireAI_P4::GetLowestEnergyMeleeUnitIndex() const {
    constexpr float MELEE_RANGE = 0.01f;
    int cheapest = -1, lowest = INT32_MAX;
    for (size_t i = 0; i < HAND; ++i) {
        const AICharacterKind& card = EquipedAICharacterKind[i];
        // Here melee is judged by the design's range, not by BattleAttackType. Of equal costs the
        // first stays: among melee units of 4, 3 and 3 it is the second place.
        if (!IsUnit(card) || card.design_data.Range > MELEE_RANGE || card.design_data.Cost >= lowest) continue;
        cheapest = int(i);
        lowest = card.design_data.Cost;
    }
    return cheapest >= 0 ? cheapest : GetLowestEnergyUnitIndex();
}

int ZavudireAI_P4::PickCounter() {
    const PlayerRecord& player = Manager().Player();
    const std::optional<CharacterSoldierKind> counter = DesignHelper::GetDesignAICounterSoldiersFollowLand(
        FindEnemySoldierToCounter(), player.currentMap, player.ContinuousWinCount);
    // The table may know no counter, and the hand may not hold it; both end in -1, and PickCard
    // draws another card.
    const int card = FindInHand([&](const AICharacterKind& own) { return counter && own.Kind.IsSameCard(*counter); });
    if (card < 0) return -1;
    // Half the time it saves up for the right card; else it takes what it can pay.
    const bool savesUp = Manager().Chance().Unit() > 0.5f;
    // For a counter of cost 5 at stamina 4, a roll of 0.7 picks it and waits, while 0.3 gives -1.
    // The stamina must exceed the cost, so exactly 5 does not pass either.
    return savesUp || Stamina() > float(EquipedAICharacterKind[size_t(card)].design_data.Cost) ? card : -1;
}

CharacterSoldierKind ZavudireAI_P4::FindEnemySoldierToCounter() {
    return FindEnemySoldierToCounterBasePriority();
}

CharacterSoldierKind ZavudireAI_P4::FindEnemySoldierToCounterBasePriority() {
    // Each pass goes over all the squads, so a high attacker in the last squad comes before an
    // attacker in the first. The first two passes take only an enemy whose counter already stands
    // on the AI's side; the last takes the first soldier that has any battle type.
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
    // Nobody fits: an empty kind.
    return {};
}

bool ZavudireAI_P4::CheckThereIsHaveCounterSoldierForEnemy(const CharacterSoldierKind& enemyKind) const {
    const PlayerRecord& player = Manager().Player();
    const std::optional<CharacterSoldierKind> counter =
        DesignHelper::GetDesignAICounterSoldiersFollowLand(enemyKind, player.currentMap, player.ContinuousWinCount);
    // Looks at the AI's own living squads on the field, not at its hand. Without a counter in the
    // table the answer is false.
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
    // Until both the stamina and the pause allow it, the pick is kept and nothing else changes.
    if (Stamina() < float(card.design_data.Cost) || DelaySpawnTime_ > 0) return;

    if (!card.IsEmpty()) {
        const std::optional<Aim> aim = TakeAim(card);
        // Without a place the card stays in the hand and no new pause is set, so the next update
        // can search again at once. The count grows until something is deployed.
        if (!aim) {
            DropPick();
            ++TryFindRightDeployPositionCount_;
            return;
        }
        DeployArmy(card.Kind, card.design_data.Cost, aim->place, aim->victim != nullptr ? aim->victim->TeamID : -1,
                   aim->victim != nullptr ? aim->victim->SoldierID : -1);
        TryFindRightDeployPositionCount_ = 0;
    }
    // Only now, because card refers to a place in the list and would name another card after the
    // move.
    SwapCard(index);
    DropPick();
    DelaySpawnTime_ = Manager().Chance().Real(DELAY_SPAWN_MIN_TIME_, DELAY_SPAWN_MAX_TIME_);
    if (State_ == AI_STATE::BEGINNING) SetState(AI_STATE::ATTACK);
    // Gets the place the card was played from, which may hold another card by now.
    OnSpawnedSoldier(int(index));
}

// Nothing: it looks again, for this card or another.
std::optional<ZavudireAI_P4::Aim> ZavudireAI_P4::TakeAim(const AICharacterKind& card) const {
    // Past the limit a unit or titan takes the place it was offered even if the search did not
    // approve it. Spells stay strict here.
    const bool isImpatient = TryFindRightDeployPositionCount_ > MAX_TRY_FIND_POSITION_COUNT;
    if (card.Kind.SoldierClass == SOLDIER_CLASS::TheDeath) {
        // It comes up behind its victim.
        if (const ServerSoldier* victim = GetAtkUnitPosition())
            return Aim{GetBackOfPosition(PlaceOf(victim->GetPosition()), 1), victim};
    } else if (const Position position = GetSoldierPosition(card);
               position.IsHasResult || (isImpatient && !card.IsSpell())) {
        return Aim{position.place};
    }
    // A spell waits for its chance, unless the whole hand does: then one makes room for the next card.
    if (!isImpatient || HasUnitInHand()) return std::nullopt;
    // The last resort for a hand without units: an enemy if there is one, else the wall, but then
    // only at full stamina so that nothing is lost by waiting.
    if (const ServerSoldier* enemy = GetAtkUnitPosition()) return Aim{PlaceOf(enemy->GetPosition())};
    if (Stamina() < Kingdom().StaminaManager.GetMaxStamina()) return std::nullopt;
    return Aim{GetTheWallPosition()};
}

// A played card goes behind the last one; a titan comes only once.
void ZavudireAI_P4::SwapCard(size_t index) {
    // The played card goes to the very end, and the partition then brings it in front of the empty
    // places without changing the order. From A, B, C and two empty places, playing A gives first
    // B, C, empty, empty, A and then B, C, A, empty, empty.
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
    // Replaces the level 1 data that the constructor has filled in with those of the kingdom's
    // level.
    titan.design_data =
        DesignHelper::GetDesignSoldierData(SOLDIER_RACE::Titan, titan.Kind.SoldierClass, level, 1, 0, 0, 0, false, -1);
    const auto next = EquipedAICharacterKind.begin() + HAND, last = EquipedAICharacterKind.end() - 1;
    const auto free = std::find_if(next, last, [](const AICharacterKind& card) { return card.IsEmpty(); });
    // Moves the free place to the head of the queue and the cards before it one back, in their
    // order: D, E, empty becomes empty, D, E, and the titan takes the first place.
    if (free != last) std::rotate(next, free, free + 1);
    *next = std::move(titan);
}
