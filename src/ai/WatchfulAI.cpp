/*
 * Picks cards and aims spells by where the enemy's squads stand. PickCard tries PickAnswer first,
 * then the base's choice, which IsWorthIt may turn down if it is a spell. That test and
 * GetSoldierPosition both rest on FindBestCrowd, which is worked out anew from the field at each
 * call.
 */
#include "ai/WatchfulAI.h"

#include "ai/AIManager.h"
#include "battle/sim/HostServerGameManager.h"

constexpr float SPELL_RADIUS = 1;

int WatchfulAI::PickCard() {
    if (const int answer = PickAnswer(); answer >= 0) return answer;
    const int card = ZavudireAI_P4::PickCard();
    // The base's spell is held back only while the hand has a unit to play instead.
    return card < 0 || !HasUnitInHand() || IsWorthIt(EquipedCards()[size_t(card)]) ? card : PickRandomCard(false);
}

int WatchfulAI::PickAnswer() const {
    const PlayerRecord& player = Manager().Player();
    int best = -1;
    float furthest = 0;
    for (const ServerTeamSoldier* team : EnemyKingdom().TeamSoldiers) {
        if (!IsLiving(*team)) continue;
        const float x = PlaceOf(team->Soldiers.front()->GetPosition()).x;
        // x grows towards the AI's own castle. A squad without a playable answer does not raise
        // the mark: with squads at 3 and 1 and an answer only to the second, the second is
        // answered.
        if (best >= 0 && x <= furthest) continue;
        const std::optional<CharacterSoldierKind> answer = DesignHelper::GetDesignAICounterSoldiersFollowLand(
            {team->TeamRace, team->TeamClass}, player.currentMap, player.ContinuousWinCount);
        const int card = answer ? FindInHand(*answer) : -1;
        if (card < 0 || !IsWorthIt(EquipedCards()[size_t(card)])) continue;
        best = card;
        furthest = x;
    }
    return best;
}

bool WatchfulAI::IsWorthIt(const AICharacterKind& card) const {
    return !card.IsSpell() || FindBestCrowd().cost >= float(card.design_data.Cost);
}

WatchfulAI::Crowd WatchfulAI::FindBestCrowd() const {
    Crowd best;
    const auto isTarget = [](const ServerTeamSoldier& squad) {
        return IsActive(squad) && squad.TeamType != SOLDIER_TYPE::SPELL;
    };
    const auto placeOf = [&](const ServerTeamSoldier& squad) { return PlaceOf(squad.Soldiers.front()->GetPosition()); };
    for (const ServerTeamSoldier* center : EnemyKingdom().TeamSoldiers) {
        if (!isTarget(*center)) continue;
        Crowd crowd{placeOf(*center)};
        // The center counts itself, at distance 0. Squads of cost 3 and 4 that stand 0.8 apart
        // make a crowd of 7, which pays for a spell of cost 7 but not of 8.
        for (const ServerTeamSoldier* squad : EnemyKingdom().TeamSoldiers)
            if (isTarget(*squad) && (placeOf(*squad) - crowd.place).LengthSquared() <= SPELL_RADIUS * SPELL_RADIUS)
                crowd.cost += float(squad->Soldiers.front()->Design_Data.Cost);
        if (crowd.cost > best.cost) best = crowd;
    }
    return best;
}

std::optional<Vec2> WatchfulAI::GetSoldierPosition(const AICharacterKind& card, Vec2& fallback) const {
    const bool fallsFromAbove =
        card.Kind.SoldierClass == SOLDIER_CLASS::CannonBall || card.Kind.SoldierClass == SOLDIER_CLASS::FrozenField;
    if (!fallsFromAbove) return ZavudireAI_P4::GetSoldierPosition(card, fallback);
    const Crowd crowd = FindBestCrowd();
    return crowd.cost > 0 ? std::optional(crowd.place) : std::nullopt;
}
