// The panel in which the player chooses a sticker, and the bubbles of both players.
#pragma once

#include <vector>

#include "battle/hud/StickerDisplayController.h"
#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "engine/draw/Group.h"
#include "engine/ui/UiRect.h"

// A sticker to press, or the button of a whole set.
class StickerAvatarGUISlot : public Component {
public:
    void AssignData(const Sticker& sticker);
    void AssignSet(STICKER_SET setID);  // the history is a clock
    void SetChosen(bool isChosen);
    const Sticker& StickerID() const { return sticker_; }
    Event<const Sticker&> touched;

    void Describe(Fields& f) override;
    void Created() override;

private:
    Ref<SkeletonRenderer> picture_;
    Ref<Object> clock_, frame_;
    Sticker sticker_;
};

class StickerGUIController : public Component {
public:
    Ref<StickerAvatarGUISlot> StickSetBtn;  // shows the chosen set, where a panel has room for that

    bool IsStickerGroupActive() const { return isOpen_; }
    void ShowStickerGroup();
    void HideStickerGroup();
    void OnBtnStickerSet();  // puts the row of sets away, or brings it back
    void DisplayStickerDisplay(bool isHome, const Sticker& sticker);

    void Describe(Fields& f) override;
    void Start() override;

private:
    void StickerGroupInitialize();
    void StickerAvatarGroupInitialize();
    void ScaleGUIForIpadResolution();
    void RefreshStickerSetGroup();
    void ShowChoice(bool hasChoice);
    void ReloadStickerSetButton(STICKER_SET setID);
    void ShowStickerAvatarGroup(STICKER_SET setID);
    void ReloadNewSticker(STICKER_SET setID);  // the old ones sink, the new ones rise
    Routine SwapAvatars();
    static void Fill(const std::vector<Ref<StickerAvatarGUISlot>>& slots, STICKER_SET setID);
    std::vector<Ref<StickerAvatarGUISlot>> AddSlots(const Template* slot, const Ref<Object>& parent, size_t count);

    Ref<Group> panel_, setRow_;
    Ref<UiRect> line_;  // between the sets and the stickers of one
    Ref<Object> avatars_, texts_;
    Ref<StickerDisplayController> player_, enemy_;
    const Template *slot_ = nullptr, *textSlot_ = nullptr;
    std::vector<Ref<StickerAvatarGUISlot>> sets_, avatarSlots_, textSlots_;
    STICKER_SET shownSet_{};
    Vec2 place_;  // of the panel, when open
    Vec2 avatarsPlace_;
    Tween motion_;
    float fullHeight_ = 0;
    bool isOpen_ = false, hasChoice_ = true;
};
