/*
 * Puts together the decks of AI opponents. The usual deck starts with a group of four from a land
 * near the player's, goes on with up to four answers to the cards of his deck, and leaves the
 * remaining places empty; levels and talents are set at the end, when the cards are settled. A
 * ready deck is instead read whole from a table by player level. All chance comes from the
 * caller's generator, so the order of the draws is part of the result.
 */
#include "ai/AITeams.h"

#include <algorithm>

#include "ai/AICounters.h"
#include "ai/AILevels.h"
#include "ai/AITables.h"
#include "battle/sim/ArmyBattleGameUtil.h"
#include "design/Parameters.h"
#include "design/SoldierData.h"
#include "design/UnitNames.h"

using namespace design;
using DesignHelper::ConvertDesignNameToClassName;

// Places 0 to 3 hold the group, 4 to 7 the answers.
constexpr size_t FIRST_COUNTER = 4, LAST_COUNTER = 7;

namespace {

bool IsExpensive(const CharacterSoldierKind& card) {
    return IsCard(card) && DesignHelper::GetDesignSoldierData(card).Cost > SOLDIER_ENERGY_HIGH;
}
bool Holds(const Cards& cards, const CharacterSoldierKind& card) {
    return std::ranges::any_of(cards, [&](const CharacterSoldierKind& other) { return other.IsSameCard(card); });
}

template <class Row>
Cards DrawGroup(Random& chance) {
    // The upper end of Int is excluded, so the size itself is never drawn. The table must have at
    // least one row.
    const Row& row = Rows<Row>()[chance.Int(0, Rows<Row>().size())];
    return {ConvertDesignNameToClassName(row.unit_1), ConvertDesignNameToClassName(row.unit_2),
            ConvertDesignNameToClassName(row.unit_3), ConvertDesignNameToClassName(row.unit_4)};
}

// Whether the group comes from the land below (-1), the own or the one above (1).
int LandStep(const DesignHelper::ChoiceRule& rule, int roll) {
    // The shares are added up against a roll of 1 to 100. With 20, 60 and 20, a roll of 20 goes
    // below, 21 to 80 stay and 81 to 100 go above. If the shares add up to less than 100, the rest
    // goes below.
    if (roll <= rule.lowerLand) return -1;
    if (roll <= rule.lowerLand + rule.sameLand) return 0;
    return roll <= rule.lowerLand + rule.sameLand + rule.higherLand ? 1 : -1;
}

Cards DrawGroupOfLand(const PlayerRecord& player, int step, Random& chance) {
    if (player.currentMap == MINI_MAP::HOLLY && player.IsInFirstBattles()) step = 0;
    const int ownLand = std::min(int(player.currentMap), 3);
    // At either end the step is lost: from land 0 a step down stays at 0, and lands beyond 3 use
    // the last table.
    switch (std::clamp(ownLand + step, 0, 3)) {
        case 0: return DrawGroup<fit_unit_land_0>(chance);
        case 1: return DrawGroup<fit_unit_land_1>(chance);
        case 2: return DrawGroup<fit_unit_land_2>(chance);
        default: return DrawGroup<fit_unit_land_3>(chance);
    }
}

struct TeamBuilder {
    const PlayerRecord& player;
    Random& chance;
    // Initialized from `player`, so it must stay declared after it.
    const DesignHelper::ChoiceRule rule = DesignHelper::GetDesignAIChoiceRule(player.ContinuousWinCount);
    Cards team{};
    bool isExpensive = false;  // one of the first four is: no further ones, if possible

    // Tries every column of one row, in the rule's order, before the next row. With order 1, 0, 2
    // the first row's column 1 comes first. An answer is passed over if the team holds it already,
    // or if it would add an expensive card to a group that has one.
    std::optional<CharacterSoldierKind> CounterTo(const CharacterSoldierKind& userCard) const {
        for (const DesignHelper::CounterRow& row : DesignHelper::GetDesignAICounterRows(userCard, player.currentMap))
            for (const int column : rule.order) {
                if (column < 0 || column > 2 || !row[size_t(column)]) continue;
                const CharacterSoldierKind& answer = *row[size_t(column)];
                if (IsCard(answer) && !Holds(team, answer) && !(isExpensive && IsExpensive(answer))) return answer;
            }
        return std::nullopt;
    }

    std::optional<CharacterSoldierKind> AnyOfTheLand() {
        const int land = std::min(int(player.currentMap), 3);
        Cards cards = ALL_AVAILABLE_CHARACTER_CARDS::GetAllCharacterAtLandNotInArray(team, land, !isExpensive);
        // The wish for cheap cards gives way here: a dear card is better than an empty place.
        if (cards.empty()) cards = ALL_AVAILABLE_CHARACTER_CARDS::GetAllCharacterAtLandNotInArray(team, land, true);
        if (cards.empty()) return std::nullopt;
        const CharacterSoldierKind& card = cards[size_t(chance.Int(0, int(cards.size())))];
        return CharacterSoldierKind{card.SoldierRace, card.SoldierClass};
    }

    void Build() {
        const int roll = chance.Int(1, 101);
        team = DrawGroupOfLand(player, LandStep(rule, roll), chance);
        // Settled once, from the group alone. An expensive answer does not change it, so a cheap
        // group can be followed by several expensive answers.
        isExpensive = std::ranges::any_of(team, IsExpensive);
        team.resize(ArmyBattleGameUtil::SLOTS);

        // Only four answers fit, so the direction decides which of the player's cards get one when
        // his deck is longer.
        const bool isBackwards = chance.Unit() > 0.5f;
        size_t next = FIRST_COUNTER;
        for (size_t i = 0; i < player.deck.size() && next <= LAST_COUNTER; ++i) {
            const size_t place = isBackwards ? player.deck.size() - 1 - i : i;
            // An empty place of the player's empties the AI's.
            if (!IsCard(player.deck[place])) {
                // This is the player's place, not `next`, so his deck must not have more places
                // than SLOTS.
                team[place] = {};
                continue;
            }
            std::optional<CharacterSoldierKind> card = CounterTo(player.deck[place]);
            if (!card) card = AnyOfTheLand();
            // `next` moves only when a card was found, so a card without an answer leaves no gap.
            if (card) team[next++] = *card;
        }
    }
};

}  // namespace

Cards DesignHelper::GetDesignAITeamFollowLand(const PlayerRecord& player, int aiLevel, Random& chance) {
    TeamBuilder builder{player, chance};
    builder.Build();
    for (CharacterSoldierKind& card : builder.team)
        if (IsCard(card)) {
            card.CardUpgradeLevel = GetDesignAISoldierCardUpgradeLevelBaseOnAILevel(aiLevel, card, chance);
            card.TalentBranchSelectedIndices = AI_TALENTS;
        }
    return builder.team;
}

Cards DesignHelper::GetDesignReadyTeam(int playerLevel, Random& chance) {
    const Table<Ready_Team>& teams = Rows<Ready_Team>();
    // Levels beyond the table use its last row's level, which relies on rows sorted by Lv: if the
    // last is 30, a player of 45 gets a deck of 30. A level without a row falls back to the first
    // deck.
    const int level = std::min(playerLevel, teams[teams.size() - 1].Lv);
    std::vector<const Ready_Team*> fitting;
    for (const Ready_Team& team : teams)
        if (team.Lv == level) fitting.push_back(&team);
    const Ready_Team& team = fitting.empty() ? teams[0] : *fitting[size_t(chance.Int(0, int(fitting.size())))];
    Cards cards;
    for (const design::Text name :
         {team.Unit_1, team.Unit_2, team.Unit_3, team.Unit_4, team.Unit_5, team.Unit_6, team.Unit_7, team.Unit_8})
        cards.push_back(ConvertDesignNameToClassName(name));
    return cards;
}

float DesignHelper::GetDesignPercentForReadyTeam() {
    return float(Value(ParameterRow::PERCENT_FOR_READY_TEAM)) / 100;
}
