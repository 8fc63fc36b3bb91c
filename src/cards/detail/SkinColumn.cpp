/*
 * Draws the three skin buttons of a card and moves the pulsing light between them. Show sets up
 * all buttons for a new card, and MoveHighlight follows a later change of skin. Both rely on lit_,
 * which remembers the light to put out at the next move.
 */
#include "cards/detail/SkinColumn.h"

#include "design/ResourceManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(SkinColumn);

using enum SOLDIER_SKIN_TYPE;

bool SkinColumn::HasSkins(const CharacterSoldierKind& card) {
    return card.SoldierRace != SOLDIER_RACE::Spell && card.SoldierRace != SOLDIER_RACE::Tower &&
           card.SoldierClass != SOLDIER_CLASS::Prism;
}

bool SkinColumn::IsUnlocked(const CharacterSoldierKind& card, SOLDIER_SKIN_TYPE skin) {
    const PlayerData& profile = *PlayerData::Instance;
    if (skin == Normal) return profile.IsUnlockCard(card);
    if (skin == Golden) return profile.IsUnlockGoldenSkin(card.SoldierRace, card.SoldierClass);
    // Saved race and class are compared as numbers, so the stored enumerations must keep the same
    // values as the game's own.
    return std::ranges::any_of(profile.PlayerDataFile->unlockultimateskintypes(), [&](const auto& stored) {
        return int(stored.soldierrace()) == int(card.SoldierRace) &&
               int(stored.soldierclass()) == int(card.SoldierClass);
    });
}

void SkinColumn::Show(const CharacterSoldierKind& card) {
    // A move still waiting for its next frame would otherwise light a skin chosen for the previous
    // card.
    ActiveCoroutine_.Stop();
    for (const SOLDIER_SKIN_TYPE skin : {Normal, Golden, Ultimate}) {
        Object& button = *ButtonOf(skin);
        button.SetActive(HasSkins(card));
        HideActiveSkinBtnImg(skin, false);
        if (!HasSkins(card)) continue;
        const bool isUnlocked = IsUnlocked(card, skin);
        const Ref<Image> portrait = button.FindBelow("SkinPortrait")->Get<Image>();
        portrait->SetSprite(ResourceManager::GetLargeSlotSprite(card.SoldierClass, skin, false, false));
        portrait->color = isUnlocked ? Color{} : Color{0.5f, 0.5f, 0.6f, 1};
        button.Get<Button>()->SetInteractable(isUnlocked);
        button.Find("LockIconImg")->SetActive(!isUnlocked);
    }
    lit_ = card.SoldierSkinType;
    if (PlayerData::Instance->IsUnlockCard(card)) StartActiveSkinBtnImg(lit_);
}

Ref<Image> SkinColumn::HighlightOf(SOLDIER_SKIN_TYPE skin) const {
    return ButtonOf(skin)->Find("Highlight")->Get<Image>();
}

void SkinColumn::MoveHighlight(SOLDIER_SKIN_TYPE to) {
    ActiveCoroutine_.Stop();
    ActiveCoroutine_ = StartRoutine(*this, ActiveSkinCoroutine(to));
}

Routine SkinColumn::ActiveSkinCoroutine(SOLDIER_SKIN_TYPE to) {
    // The old skin is faded and the new one recorded in one step, so a move from Normal to Golden
    // leaves Golden to be faded next. If both are the same, its light fades for a frame and then
    // rises again.
    HideActiveSkinBtnImg(std::exchange(lit_, to), true);
    co_await NextFrame{};
    StartActiveSkinBtnImg(to);
}

void SkinColumn::StartActiveSkinBtnImg(SOLDIER_SKIN_TYPE skin) {
    const Ref<Image> light = HighlightOf(skin);
    Tween::DropAll(*light);
    // After rising to 0.65 the light swings endlessly between 0.65 and 1, and its size between 1
    // and 1.05. The scale tween is tied to the light so that DropAll can end it.
    light->FadeTo(0.65f, 0.5f).Then([light] {
        Tween::Scale(&light->object(), 1.05f, 0.5f).From(1).Loops(-1, Loop::BackAndForth).Of(*light);
        light->FadeTo(1, 0.5f).Loops(-1, Loop::BackAndForth);
    });
}

void SkinColumn::HideActiveSkinBtnImg(SOLDIER_SKIN_TYPE skin, bool isAnim) {
    const Ref<Image> light = HighlightOf(skin);
    Tween::DropAll(*light);
    const Tween fade = light->FadeTo(0, 0.1f).Ease(Ease::OutQuart).Then([light] {
        light->transform().SetLocalScale({1, 1, 1});
    });
    // Completing at once also runs the callback, which resets the size the pulse left behind.
    if (!isAnim) fade.Complete();
}
