/*
 * Shows one side's stickers one at a time by scaling the whole object between 0 and 1. Show puts
 * the request in next_; if a bubble is up, it is shrunk first, and the end of that motion calls
 * ShowSticker, which takes whatever next_ holds by then. Requests made in the meantime overwrite
 * each other, so the latest wins.
 */
#include "battle/hud/StickerDisplayController.h"

REGISTER_COMPONENT(StickerDisplayController);

constexpr float SHOWN_SECONDS = 5, MOTION_SECONDS = 0.25f;

static float PlaceOfWords(std::string_view sticker) {
    constexpr std::pair<std::string_view, float> PLACES[] = {{"goodgame", 25}, {"goodluck", -70},  {"lol", 88},
                                                             {"okay", 74},     {"wellplayed", 25}, {"Whoops", 46}};
    for (const auto& [name, x] : PLACES)
        if (name == sticker) return x;
    return 0;
}

void StickerDisplayController::Describe(Fields& f) {
    f("picture", picture_, Needed);
    f("bubble", bubble_, Needed);
    f("textInset", textInset_);
}

// Place works from these two values, so they are read before it first moves the picture.
void StickerDisplayController::Start() {
    place_ = picture_->transform().LocalPosition();
    size_ = picture_->transform().LocalScale();
    transform().SetLocalScale({0, 0, 1});
}

void StickerDisplayController::Show(const Sticker& sticker) {
    next_ = sticker;
    if (isShowing_)
        HideSticker();
    else
        ShowSticker();
}

// Texts bring a bubble of their own.
void StickerDisplayController::Place(const Sticker& sticker) {
    constexpr float TEXT_SIZE = 0.81f, QUEEN_Y = -50;
    const bool isText = sticker.SetID == STICKER_SET::Text;
    Vec3 place = place_;
    if (isText) place.x = textInset_ + PlaceOfWords(sticker.AnimNameID);
    if (sticker.SetID == STICKER_SET::StickerQueen) place.y = QUEEN_Y;
    bubble_->SetAlpha(isText ? 0 : 1);
    picture_->transform().SetLocalPosition(place);
    picture_->transform().SetLocalScale(isText ? size_ * TEXT_SIZE : size_);
}

void StickerDisplayController::ShowSticker() {
    // Nothing waits when a sticker has simply had its time; the bubble then stays at scale 0.
    if (!next_) return;
    Place(*next_);
    StickerHelper::Play(*picture_, *next_);
    next_.reset();
    isShowing_ = true;
    transform().SetLocalScale({0, 0, 1});
    motion_ = Tween::Scale(&object(), 1, MOTION_SECONDS).Ease(Ease::OutBounce);
    // Counted from the start of the growth: 0.25 + 5 = 5.25 seconds.
    stay_ = object().After(MOTION_SECONDS + SHOWN_SECONDS, [this] { HideSticker(); });
}

void StickerDisplayController::HideSticker() {
    // A timer left running would hide the next sticker too early.
    object().CancelAfter(stay_);
    motion_.Drop();
    motion_ = Tween::Scale(&object(), 0, MOTION_SECONDS).Ease(Ease::InBack).Then([this] {
        isShowing_ = false;
        ShowSticker();
    });
}
