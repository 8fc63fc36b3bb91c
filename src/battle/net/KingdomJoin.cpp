#include "battle/net/KingdomJoin.h"

#include <algorithm>

using ArmyBattleGameUtil::SLOTS;

constexpr size_t FIRST_SLOT = 10;

static std::string Replaced(std::string text, char from, char to) {
    std::replace(text.begin(), text.end(), from, to);
    return text;
}

std::string KingdomJoin::WrittenName() const {
    return Replaced(name, ' ', '_');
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
    if (withSkins)
        for (const CharacterSoldierKind& card : cards) values.push_back(std::to_string(int(card.SoldierSkinType)));
    return values;
}

std::optional<KingdomJoin> KingdomJoin::Read(const Command& command) {
    KingdomJoin join;
    const std::optional<bool> isHost = command.ReadBool(2);
    const auto talents = ArmyBattleGameUtil::ExtractTalentDesignInfo(command.Text(8));
    const int first = command.Int(9);
    if (!isHost || !talents || first < int(FIRST_SLOT) || size_t(first) + 3 * SLOTS > command.Count())
        return std::nullopt;
    join.clientID = command.Text(0);
    join.kingdomLevel = command.Int(1);
    join.isHost = *isHost;
    join.name = command.Text(3);
    join.trophy = command.Int(4);
    join.announce = Replaced(command.Text(5), '|', ' ');
    join.playerLevel = command.Int(6);
    join.miniMap = command.Enum<MINI_MAP>(7);
    for (size_t i = 0; i < SLOTS; ++i) {
        const size_t slot = size_t(first) + 3 * i;
        const std::optional<int> race = command.ReadInt(slot), soldierClass = command.ReadInt(slot + 1);
        if (!race || !soldierClass) return std::nullopt;
        CharacterSoldierKind& card = join.cards[i];
        card.SoldierRace = SOLDIER_RACE(*race);
        card.SoldierClass = SOLDIER_CLASS(*soldierClass);
        card.CardUpgradeLevel = command.Int(slot + 2);
        card.SoldierSkinType = command.Enum<SOLDIER_SKIN_TYPE>(size_t(first) + 3 * SLOTS + i);
        card.TalentBranchSelectedIndices = (*talents)[i];
    }
    return join;
}
