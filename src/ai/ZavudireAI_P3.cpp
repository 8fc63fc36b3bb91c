/*
 * Keeps the loop and the phases of its base but fills the deck's places by role.
 * GetEquippmentCharacter deals a deck out of a shrinking pool, one GetCharacterOfType at a time.
 * In play, PickCard turns the phase into a place of that deck, and GetSoldierPosition joins the x
 * of GetFarthestX to a row drawn for the phase.
 */
#include "ai/ZavudireAI_P3.h"

#include <algorithm>

#include "ai/AIManager.h"
#include "ai/Squads.h"

enum : int {
    ATTACK_INDEX,
    RUSH_ATTACK_INDEX,
    DEFEND_INDEX,
    RUSH_DEFEND_INDEX,
    SUPPORT_INDEX,
    ATTACK_INDEX_2,
    RUSH_ATTACK_INDEX_2,
    DEFEND_INDEX_2
};

CharacterSoldierKind ZavudireAI_P3::GetChosenOneCharacterKind(const Cards& available, Cards topPicks, Random& chance) {
    // topPicks is the function's own copy, so it may be cut down to what is available. A pick that
    // is listed twice has twice the chance.
    std::erase_if(topPicks, [&](const CharacterSoldierKind& pick) {
        return std::ranges::none_of(available, [&](const CharacterSoldierKind& card) { return card.IsSameCard(pick); });
    });
    if (topPicks.empty()) return {SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman};
    return topPicks[size_t(chance.Int(0, int(topPicks.size())))];
}

CharacterSoldierKind ZavudireAI_P3::GetCharacterOfType(AI_SOLDIER_BATTLE_TYPE type, const Cards& available,
                                                       Random& chance) {
    // The type's value is the index, so the words must stand in the order of the enum, with one
    // for each type.
    constexpr std::string_view WORDS[] = {"", "Attack", "High Attack", "Defend", "High Defend", "Support"};
    return GetChosenOneCharacterKind(available, DesignHelper::GetDesignAITypeCharacterKinds(WORDS[size_t(type)]),
                                     chance);
}

Cards ZavudireAI_P3::GetEquippmentCharacter(const AICharacterGroup& group, Random& chance) {
    Cards pool = group.Characters, deck(ArmyBattleGameUtil::SLOTS);
    // The order here differs from the enum's: earlier places choose from a fuller pool. Once no
    // pick is left in it, the Swordman fills in, more than once if need be.
    for (const int place : {ATTACK_INDEX, RUSH_ATTACK_INDEX, DEFEND_INDEX, RUSH_DEFEND_INDEX, SUPPORT_INDEX,
                            RUSH_ATTACK_INDEX_2, ATTACK_INDEX_2, DEFEND_INDEX_2}) {
        deck[size_t(place)] = GetCharacterOfType(AI_SOLDIER_BATTLE_TYPE::ATTACK, pool, chance);
        TakeOut(pool, deck[size_t(place)]);
    }
    return deck;
}

int ZavudireAI_P3::PickCard() {
    const float first = Manager().Chance().Unit(), second = Manager().Chance().Unit();
    switch (phase_) {
        // Rolls of 0.3 and 0.5 give SUPPORT_INDEX, 0.3 and 0.1 give RUSH_ATTACK_INDEX.
        case Phase::Attack: return first > 0.35f ? ATTACK_INDEX : second > 0.2f ? SUPPORT_INDEX : RUSH_ATTACK_INDEX;
        case Phase::Defend: return first > 0.5f ? DEFEND_INDEX : second > 0.25f ? SUPPORT_INDEX : RUSH_DEFEND_INDEX;
        case Phase::RushAttack: return first > 0.2f ? RUSH_ATTACK_INDEX : ATTACK_INDEX;
        case Phase::RushDefend:
            return first >= 0.6f ? RUSH_DEFEND_INDEX : second < 0.25f ? SUPPORT_INDEX : DEFEND_INDEX;
        case Phase::WaitUpgrade: break;
    }
    return -1;
}

float ZavudireAI_P3::GetFarthestX() const {
    float x = ZavudireAI_P2::GetFarthestX();
    const bool hasSquads = std::ranges::any_of(Kingdom().TeamSoldiers,
                                               [](const ServerTeamSoldier* team) { return Squads::IsDeployed(*team); });
    // With no squad of its own out and the wall intact, it stands 0.5 behind the enemy who has
    // come closest. After an enemy at 1 the mark is 1.5, so one at 1.2 changes nothing and one at
    // 1.8 moves it to 2.3.
    if (!hasSquads && Kingdom().HasWall())
        for (const ServerTeamSoldier* team : EnemyKingdom().TeamSoldiers)
            if (Squads::IsDeployed(*team))
                for (const ServerSoldier* soldier : team->Soldiers)
                    if (const float enemyX = PlaceOf(soldier->GetPosition()).x; enemyX > std::max(0.0f, x))
                        x = enemyX + 0.5f;
    // An enemy at 2.2 leads to 2.7, which becomes 4. A front at -3 is held back to -1.8.
    return x > 2.5f && x < 3.5f ? BEHIND_THE_WALL : std::max(x, -1.8f);
}

Vec2 ZavudireAI_P3::GetSoldierPosition() {
    const float x = GetFarthestX(), first = Manager().Chance().Unit(), second = Manager().Chance().Unit();
    // Here the phase changes only the row, not x. WaitUpgrade can occur too, since the base still
    // plays a card that was picked before it.
    switch (phase_) {
        case Phase::Attack: return {x, first > 0.6f ? -1.5f : second > 0.2f ? 1.5f : MIDDLE_ROW};
        case Phase::Defend: return {x, first > 0.5f ? -1.8f : 1.8f};
        case Phase::RushAttack: return {x, first > 0.9f ? -0.5f : second > 0.8f ? 0.5f : MIDDLE_ROW};
        case Phase::RushDefend: return {x, first > 0.5f ? -2.0f : 2.0f};
        case Phase::WaitUpgrade: break;
    }
    return {x, MIDDLE_ROW};
}
