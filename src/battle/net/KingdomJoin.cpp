/*
 * Turns a player's join into the flat values of a command and back again. Write and Read share one
 * layout: ten leading values, of which the last says where the cards begin, then three values for
 * each card, then perhaps one skin for each. Read takes the command as a stranger's: it first asks
 * for the right shape, then fills a join, and last holds it against what a battle accepts, so a
 * caller gets a whole join or nothing.
 */
#include "battle/net/KingdomJoin.h"

#include <algorithm>

#include "battle/sim/UnitFactory.h"
#include "foundation/OthersWords.h"

using ArmyBattleGameUtil::SLOTS;

// Equals the count of values that Write puts ahead of the cards, itself included as value 9; a
// value added there must raise it, or Read looks for the cards in the wrong place.
constexpr size_t FIRST_SLOT = 10;

// Not lossless: a bar typed in a slogan is written as it stands and read back as a blank.
static std::string Replaced(std::string text, char from, char to) {
    std::replace(text.begin(), text.end(), from, to);
    return text;
}

std::string KingdomJoin::WrittenName() const {
    return OthersWords::WithoutBlanks(name);
}

std::vector<std::string> KingdomJoin::Write(bool withSkins) const {
    std::array<TalentBranchIndices, SLOTS> talents;
    for (size_t i = 0; i < SLOTS; ++i) talents[i] = cards[i].TalentBranchSelectedIndices;
    std::vector<std::string> values = {clientID,
                                       std::to_string(kingdomLevel),
                                       isHost ? "True" : "False",
                                       WrittenName(),
                                       std::to_string(trophy),
                                       Replaced(announce, ' ', '|'),
                                       std::to_string(playerLevel),
                                       std::to_string(int(miniMap)),
                                       ArmyBattleGameUtil::PackingTalentDesignInfo(talents),
                                       std::to_string(FIRST_SLOT)};
    for (const CharacterSoldierKind& card : cards) {
        values.push_back(std::to_string(int(card.SoldierRace)));
        values.push_back(std::to_string(int(card.SoldierClass)));
        values.push_back(std::to_string(card.CardUpgradeLevel));
    }
    // Skins come last, so leaving them out moves no card value.
    if (withSkins)
        for (const CharacterSoldierKind& card : cards) values.push_back(std::to_string(int(card.SoldierSkinType)));
    return values;
}

// A number, or a member's name.
template <class E>
static std::optional<E> MemberAt(const Command& command, size_t index) {
    const std::optional<int> number = command.ReadInt(index);
    if (!number) return FromName<E>(command.Text(index));
    return NameOf(E(*number)).empty() ? std::nullopt : std::optional(E(*number));
}

static bool IsKnown(const CharacterSoldierKind& card) {
    // An empty place needs no unit kind, yet its level and skin are checked like the others.
    const bool isEmpty = card.SoldierClass == SOLDIER_CLASS::NoneClass;
    return (isEmpty || HasUnitKind(card.SoldierRace, card.SoldierClass)) && !NameOf(card.SoldierSkinType).empty() &&
           card.CardUpgradeLevel >= 0 && card.CardUpgradeLevel <= GAME_SETTING::CARD_UPGRADE_MAX_LEVEL;
}

static bool IsKnown(const KingdomJoin& join) {
    const size_t longest = std::max({join.clientID.size(), join.name.size(), join.announce.size()});
    return !join.clientID.empty() && longest <= KingdomJoin::LONGEST_TEXT && join.kingdomLevel == 1 &&
           !NameOf(join.miniMap).empty() &&
           std::ranges::all_of(join.cards, [](const CharacterSoldierKind& card) { return IsKnown(card); });
}

std::optional<KingdomJoin> KingdomJoin::Read(const Command& command) {
    KingdomJoin join;
    const std::optional<bool> isHost = command.ReadBool(2);
    const auto talents = ArmyBattleGameUtil::ExtractTalentDesignInfo(command.Text(8));
    const int first = command.Int(9);
    // A negative first fails before it is cast to an unsigned size. The count must cover three
    // values for each slot, so with first at 10 at least 10 + 3 * SLOTS; skins are not demanded,
    // as an AI's join has none.
    if (!isHost || !talents || first < int(FIRST_SLOT) || size_t(first) + 3 * SLOTS > command.Count())
        return std::nullopt;
    join.clientID = command.Text(0);
    join.kingdomLevel = command.Int(1);
    join.isHost = *isHost;
    join.name = OthersWords::NameInBattle(command.Text(3));
    join.trophy = command.Int(4);
    const std::string announce = Replaced(command.Text(5), '|', ' ');
    if (!announce.empty()) join.announce = OthersWords::Shown(announce, OthersWords::LONGEST_SLOGAN);
    join.playerLevel = command.Int(6);
    join.miniMap = command.Enum<MINI_MAP>(7);
    for (size_t i = 0; i < SLOTS; ++i) {
        const size_t slot = size_t(first) + 3 * i;
        const auto race = MemberAt<SOLDIER_RACE>(command, slot);
        const auto soldierClass = MemberAt<SOLDIER_CLASS>(command, slot + 1);
        if (!race || !soldierClass) return std::nullopt;
        CharacterSoldierKind& card = join.cards[i];
        card.SoldierRace = *race;
        card.SoldierClass = *soldierClass;
        card.CardUpgradeLevel = command.Int(slot + 2);
        card.SoldierSkinType = command.Enum<SOLDIER_SKIN_TYPE>(size_t(first) + 3 * SLOTS + i);
        card.TalentBranchSelectedIndices = (*talents)[i];
    }
    if (!IsKnown(join)) return std::nullopt;
    return join;
}
