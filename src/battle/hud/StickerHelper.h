// The stickers: small moving pictures that players show each other in a battle.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/Enums.h"

class SkeletonRenderer;

struct Sticker {
    STICKER_SET SetID{};
    std::string AnimNameID;  // its animation
    bool operator==(const Sticker&) const = default;
};

enum class BotMood { HAPPY, SAD };

namespace StickerHelper {

std::vector<Sticker> GetStickers(STICKER_SET setID);  // of UsedStickers: the history, oldest first
Sticker GetDefaultSticker(STICKER_SET setID);         // the one that stands for the set
bool IsKnown(const Sticker& sticker);                 // other players may send anything

void Play(SkeletonRenderer& picture, const Sticker& sticker);
void ShowStill(SkeletonRenderer& picture, const Sticker& sticker);  // as a small picture that doesn't move

// The player's owned sets, with the history before them once it is full.
std::vector<STICKER_SET> GetOwnedSets();
void AddStickerToHistories(const Sticker& sticker);

// What an opponent on this machine thinks of a fallen wall or castle. Often nothing.
std::optional<Sticker> ChooseForBot(STICKER_SET setID, BotMood mood);

}  // namespace StickerHelper
