/*
 * Answers every question about stickers from one constant table, SETS, which lists each set's
 * drawing, its six animation names, the one that represents it and those a bot may use. Find is
 * the common way in and gives null for an ID outside the table. The history is kept in the
 * player's profile instead, so its entries are checked against the table before they are handed
 * out. Play and ShowStill put a sticker on a renderer.
 */
#include "battle/hud/StickerHelper.h"

#include <algorithm>
#include <span>

#include "engine/core/Random.h"
#include "engine/draw/SkeletonRenderer.h"
#include "foundation/GameSetting.h"
#include "profile/Player.h"
#include "profile/PlayerData.h"

namespace {

constexpr size_t IN_A_SET = 6;
constexpr float RATIO_CHANGE_TO_EMOTE = 0.5f;

struct Set {
    STICKER_SET id;
    std::string_view drawing;
    std::string_view stickers[IN_A_SET];
    // An index into stickers, as are the numbers in happy and sad. The spans own nothing and refer
    // to the constant arrays below.
    size_t standsForAll;
    // Which of them a bot shows.
    std::span<const size_t> happy, sad;
};

// For a soldier set the happy ones are bravo, cry, happy and taunt. Reordering the names of a set
// means changing these numbers too.
constexpr size_t SOLDIER_HAPPY[] = {1, 3, 2, 5}, SOLDIER_SAD[] = {0, 3, 4, 5};
constexpr size_t TEXT_HAPPY[] = {0, 1, 2, 3, 4, 5}, TEXT_SAD[] = {0, 1, 3, 4, 5};
constexpr size_t QUEEN_HAPPY[] = {0, 3, 5}, QUEEN_SAD[] = {1, 2, 3, 4};

#define SOLDIER_STICKERS \
    { "angry", "bravo", "happy", "cry", "surprise", "taunt" }
constexpr Set SETS[] = {
    {STICKER_SET::Text,
     "sticker_text",
     {"goodgame", "goodluck", "lol", "okay", "wellplayed", "Whoops"},
     1,
     TEXT_HAPPY,
     TEXT_SAD},
    {STICKER_SET::StickerGunner, "sticker_gunner", SOLDIER_STICKERS, 0, SOLDIER_HAPPY, SOLDIER_SAD},
    {STICKER_SET::StickerTreant, "sticker_treant", SOLDIER_STICKERS, 2, SOLDIER_HAPPY, SOLDIER_SAD},
    {STICKER_SET::StickerAxe, "sticker_axe", SOLDIER_STICKERS, 1, SOLDIER_HAPPY, SOLDIER_SAD},
    {STICKER_SET::StickerQueen,
     "sticker_queen",
     {"01_sassy", "02_worried", "03_annoyed", "04_shrug", "05_shout", "06_proud"},
     5,
     QUEEN_HAPPY,
     QUEEN_SAD},
};
#undef SOLDIER_STICKERS

// None for the history, which is no set of its own.
const Set* Find(STICKER_SET id) {
    const auto found = std::ranges::find(SETS, id, &Set::id);
    return found != std::end(SETS) ? found : nullptr;
}

bool IsHistoryFull() {
    return Player().usedstickers_size() == GAME_SETTING::MAX_SAVE_USED_STICKER;
}

}  // namespace

namespace StickerHelper {

std::vector<Sticker> GetStickers(STICKER_SET setID) {
    std::vector<Sticker> stickers;
    if (setID == STICKER_SET::UsedStickers)
        for (const userdata::Sticker& used : Player().usedstickers())
            stickers.push_back({STICKER_SET(used.setid()), used.animnameid()});
    // Play needs a set from the table, so unknown entries have to go here. For an ordinary set the
    // list is still empty at this point.
    std::erase_if(stickers, [](const Sticker& used) { return !IsKnown(used); });  // a profile can hold anything
    if (const Set* const set = Find(setID))
        for (const std::string_view name : set->stickers) stickers.push_back({setID, std::string(name)});
    return stickers;
}

// The history has no such sticker and gives an empty one.
Sticker GetDefaultSticker(STICKER_SET setID) {
    const Set* const set = Find(setID);
    return set != nullptr ? Sticker{setID, std::string(set->stickers[set->standsForAll])} : Sticker{};
}

bool IsKnown(const Sticker& sticker) {
    const Set* const set = Find(sticker.SetID);
    return set != nullptr && std::ranges::find(set->stickers, sticker.AnimNameID) != std::end(set->stickers);
}

void Play(SkeletonRenderer& picture, const Sticker& sticker) {
    // The set must be in the table; IsKnown tells that beforehand.
    picture.Show(Find(sticker.SetID)->drawing, "blue");
    // Without a mix the new animation starts at once instead of blending out of the last one.
    picture.SetAnimation(sticker.AnimNameID, true).mixDuration = 0;
}

void ShowStill(SkeletonRenderer& picture, const Sticker& sticker) {
    Play(picture, sticker);
    TrackEntry& entry = *picture.skeleton.Current();
    // Play has to come first, as it puts the animation on the track. Its time is then moved to the
    // clip's chosen still moment and stopped there.
    if (entry.clip != nullptr) entry.trackTime = entry.clip->still;
    entry.timeScale = 0;
}

std::vector<STICKER_SET> GetOwnedSets() {
    std::vector<STICKER_SET> sets;
    if (IsHistoryFull()) sets.push_back(STICKER_SET::UsedStickers);
    // The profile stores plain numbers, and those that match no set are dropped.
    for (const int set : Player().unlockablestickersets())
        if (Find(STICKER_SET(set)) != nullptr) sets.push_back(STICKER_SET(set));
    if (sets.empty()) sets.push_back(STICKER_SET::StickerGunner);
    return sets;
}

void AddStickerToHistories(const Sticker& sticker) {
    if (IsKnown(sticker)) PlayerData::Instance->AddUsedSticker(sticker.SetID, sticker.AnimNameID);
}

std::optional<Sticker> ChooseForBot(STICKER_SET setID, BotMood mood) {
    const Set* const set = Find(setID);
    Random& chance = Random::Shared();
    // A draw above 0.5 gives nothing, so a bot stays silent about half the time.
    if (set == nullptr || chance.Real(0, 1) > RATIO_CHANGE_TO_EMOTE) return std::nullopt;
    const std::span<const size_t> choice = mood == BotMood::HAPPY ? set->happy : set->sad;
    // Two lookups: the draw picks from the mood's list, and that number picks the name. A sad
    // gunner drawing 1 gets index 3, "cry".
    return Sticker{setID, std::string(set->stickers[choice[size_t(chance.Int(0, int(choice.size())))]])};
}

}  // namespace StickerHelper
