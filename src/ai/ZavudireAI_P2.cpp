/*
 * Weighs both armies in each update to choose a phase, then draws a card for that phase and plays
 * it. PickCard, GetFarthestX and GetSoldierPosition are virtual, so a subclass can change cards
 * and places but keep this loop. SelectedIndex_ carries the choice from one update to the next
 * until stamina and pause allow it.
 */
#include "ai/ZavudireAI_P2.h"

#include <algorithm>

#include "ai/AIManager.h"
#include "ai/Squads.h"

constexpr float SHORTEST_PAUSE = 2, LONGEST_PAUSE = 3;

void ZavudireAI_P2::UpdateAI(float updateTime) {
    phase_ = ChoosePhase();
    if (phase_ == Phase::WaitUpgrade)
        HandleUpgrade(updateTime);
    else if (SelectedIndex_ < 0)
        SelectedIndex_ = PickCard();
    // A card picked earlier is still played in WaitUpgrade; that phase only stops new picks.
    if (SelectedIndex_ >= 0) HandleSpawnSoldier(updateTime);
}

ZavudireAI_P2::Forces ZavudireAI_P2::ForcesOf(const ServerKingdom& kingdom) {
    return {Squads::CountSoldiers(kingdom), Squads::SumOfCosts(kingdom, Squads::IsDeployed)};
}

bool ZavudireAI_P2::IsAnyNear(const ServerKingdom& attacker, const ServerKingdom& defender,
                              float squaredDistance) const {
    const Vec2 castle = defender.GetMainPillar().GetPosition().xy();
    return std::ranges::any_of(attacker.TeamSoldiers, [&](const ServerTeamSoldier* team) {
        return std::ranges::any_of(team->Soldiers, [&](const ServerSoldier* soldier) {
            // Both sides are compared squared: the limits 12 and 16 used below mean distances of
            // about 3.5 and exactly 4.
            return (soldier->GetPosition().xy() - castle).LengthSquared() <= squaredDistance;
        });
    });
}

ZavudireAI_P2::Phase ZavudireAI_P2::ChoosePhase() const {
    const Forces own = ForcesOf(Kingdom()), enemy = ForcesOf(EnemyKingdom());
    // Whole-number division: 7 enemies behind a wall count as 3, so 3 own soldiers may attack, and
    // without the wall 2 are enough.
    const bool mayAttack = enemy.soldiers / (EnemyKingdom().HasWall() ? 2 : 3) <= own.soldiers;
    const bool mustDefend = Kingdom().HasWall() ? enemy.soldiers > own.soldiers : enemy.soldiers >= own.soldiers;
    const bool isRushed =
        2 * own.cost < enemy.cost || (!Kingdom().HasWall() && IsAnyNear(EnemyKingdom(), Kingdom(), 12));
    const bool canRush =
        2 * enemy.cost < own.cost || (!EnemyKingdom().HasWall() && IsAnyNear(Kingdom(), EnemyKingdom(), 16));
    // mayAttack and mustDefend can both hold, as with 3 own soldiers against 7, so the order
    // decides: defence against a rush goes first. On an empty field with no upgrade due it attacks
    // while its own wall stands and defends once that is gone.
    if (mustDefend && isRushed) return Phase::RushDefend;
    if (mayAttack && canRush) return Phase::RushAttack;
    if (CheckDelayForUpgrade()) return Phase::WaitUpgrade;
    return mayAttack && !mustDefend ? Phase::Attack : Phase::Defend;
}

void ZavudireAI_P2::HandleSpawnSoldier(float updateTime) {
    // The pause runs down while it saves stamina, so the two waits overlap instead of adding up.
    if (DelaySpawnTime_ > 0) DelaySpawnTime_ -= updateTime;
    const CharacterSoldierKind& card = EquippedSlots[size_t(SelectedIndex_)];
    const int cost = CostOf(card);
    if (Stamina() < float(cost) || DelaySpawnTime_ > 0) return;
    if (card.SoldierClass != SOLDIER_CLASS::NoneClass) DeployArmy(card, cost, GetSoldierPosition());
    SelectedIndex_ = -1;
    DelaySpawnTime_ = Manager().Chance().Real(SHORTEST_PAUSE, LONGEST_PAUSE);
}

// Places in EquippedSlots: the deck must hold its cards in this order, or the choices and
// positions below go to the wrong ones.
enum : int { AXE_INDEX, TREANT_INDEX, RIDER_INDEX, ANGEL_INDEX, PRIEST_INDEX };

int ZavudireAI_P2::PickCard() {
    const float first = Manager().Chance().Unit(), second = Manager().Chance().Unit();
    switch (phase_) {
        case Phase::Attack:
            if (!Kingdom().HasWall()) return first > 0.5f ? ANGEL_INDEX : TREANT_INDEX;
            // Rolls of 0.5 and 0.4 give the ANGEL_INDEX, 0.5 and 0.2 the RIDER_INDEX.
            return first > 0.85f ? AXE_INDEX : second > 0.3f ? ANGEL_INDEX : RIDER_INDEX;
        case Phase::Defend: return first > 0.5f ? ANGEL_INDEX : PRIEST_INDEX;
        case Phase::RushAttack: return first > 0.5f ? RIDER_INDEX : ANGEL_INDEX;
        case Phase::RushDefend: return first >= 0.66f ? ANGEL_INDEX : second < 0.33f ? PRIEST_INDEX : AXE_INDEX;
        case Phase::WaitUpgrade: break;
    }
    return -1;
}

float ZavudireAI_P2::GetFarthestX() const {
    // The smallest x is the furthest advance. While the wall stands the result is never above 0,
    // so soldiers at 1.2 give 0; without the wall they give 1.2.
    float x = Kingdom().HasWall() ? 0 : BEHIND_THE_WALL;
    for (const ServerTeamSoldier* team : Kingdom().TeamSoldiers)
        if (Squads::IsDeployed(*team))
            for (const ServerSoldier* soldier : team->Soldiers) x = std::min(x, PlaceOf(soldier->GetPosition()).x);
    return x;
}

Vec2 ZavudireAI_P2::GetSoldierPosition() {
    const float x = GetFarthestX();
    const bool isHeads = Manager().Chance().Unit() >= 0.5f;
    const bool isAttack = phase_ == Phase::Attack || phase_ == Phase::RushAttack;
    const bool isDefence = phase_ == Phase::Defend || phase_ == Phase::RushDefend;
    const Vec2 besideCastle = isHeads ? Vec2{5, 2} : Vec2{4.5f, -1.2f};
    // The phase is that of this update, not the one in which the card was picked, so a held card
    // may be placed for another phase, even for WaitUpgrade.
    switch (SelectedIndex_) {
        case AXE_INDEX: return {x + (phase_ == Phase::Attack ? 0.2f : 0.1f), MIDDLE_ROW};
        case TREANT_INDEX: return isDefence ? besideCastle : Vec2{x > 0 ? BEHIND_THE_WALL : 0, MIDDLE_ROW};
        case RIDER_INDEX: return {x + 0.15f, MIDDLE_ROW};
        case ANGEL_INDEX:
            if (isAttack) return {x, isHeads ? 0.1f : 0.9f};
            return x <= 1.5f && Kingdom().HasWall() ? Vec2{1.8f, isHeads ? 2.0f : -1.0f}
                                                    : Vec2{BEHIND_THE_WALL, MIDDLE_ROW};
        case PRIEST_INDEX:
            if (isDefence) return besideCastle;
            return x >= -1.5f && x <= 1.5f ? Vec2{x, isHeads ? 2.3f : -1.4f} : Vec2{x + 0.2f, MIDDLE_ROW};
        default: return {x, MIDDLE_ROW};
    }
}
