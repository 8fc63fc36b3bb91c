// What a player brings into a battle, and its command NEW_KINGDOM_JOIN.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "battle/net/Command.h"
#include "battle/sim/ArmyBattleGameUtil.h"

struct KingdomJoin {
    static constexpr size_t LONGEST_TEXT = 1024;  // bytes

    std::string clientID;
    int kingdomLevel = 1;
    bool isHost = false;
    std::string name;
    int trophy = 0;
    std::string announce;  // shown when this player wins
    int playerLevel = 1;
    MINI_MAP miniMap{};
    std::array<CharacterSoldierKind, ArmyBattleGameUtil::SLOTS> cards;  // the deck, then places for titans

    std::string WrittenName() const;  // without blanks
    // The values of the command, texts without blanks. An AI's join has no skins.
    std::vector<std::string> Write(bool withSkins) const;
    // Nothing when the command is damaged, or brings what no battle begins with.
    static std::optional<KingdomJoin> Read(const Command& command);
};
