/*
 * Lays cards out on a sideways scrolling content and keeps active the ones that overlap the
 * window. Show takes a new list and places it, then LateUpdate works out from the scroll position
 * which cards to switch on; it goes back through Show when the window has changed size. Places
 * follow from index, window_ and cell_, so FitToWindow has to store the window before PlaceOf is
 * used.
 */
#include "cards/collection/ScrollRectCardDesk.h"

#include <algorithm>

REGISTER_COMPONENT(ScrollRectCardDesk);

constexpr float MARGIN = 14, GLIDE_SECONDS = 0.3f;

void ScrollRectCardDesk::Describe(Fields& f) {
    ScrollView::Describe(f);
    f("cell", cell_);
    f("LeftIndicatorImg", LeftIndicatorImg, Needed);
    f("RightIndicatorImg", RightIndicatorImg, Needed);
}

size_t ScrollRectCardDesk::Rows() const {
    return size_t(std::max(1.0f, window_.y / cell_.y));
}

// From the content's upper left corner to the card's middle.
Vec2 ScrollRectCardDesk::PlaceOf(size_t index) const {
    // With a window 600 high and cells of 200 by 272 there are 2 rows. Index 3 then falls into
    // column 1, row 1, at x = 14 + 1.5 * 200 = 314 and y = -1.5 * 600 / 2 = -450.
    const size_t column = index / Rows(), row = index % Rows();
    return {MARGIN + (float(column) + 0.5f) * cell_.x, -(float(row) + 0.5f) * window_.y / float(Rows())};
}

void ScrollRectCardDesk::FitToWindow() {
    window_ = ViewSize();
    content->SetSize({cards_.empty() ? 0 : PlaceOf(cards_.size() - 1).x + cell_.x / 2 + MARGIN, window_.y});
}

void ScrollRectCardDesk::Show(std::vector<Ref<UiRect>> cards, bool glide) {
    const std::vector<Ref<UiRect>> before = std::exchange(cards_, std::move(cards));
    for (const Ref<UiRect>& card : before)
        if (card && std::ranges::find(cards_, card) == cards_.end()) card->object().SetActive(false);
    FitToWindow();
    for (size_t i = 0; i < cards_.size(); ++i) {
        UiRect& card = *cards_[i];
        card.object().SetSiblingIndex(i);
        Tween::DropAll(card);
        if (glide && std::ranges::find(before, cards_[i]) != before.end())
            card.MoveTo(PlaceOf(i), GLIDE_SECONDS).Ease(Ease::InOutCubic).Of(card);
        else
            card.SetAnchoredPosition(PlaceOf(i));
    }
    LateUpdate(0);
}

void ScrollRectCardDesk::LateUpdate(float) {
    // Show stores the new size before it calls back here, so this goes one level deep.
    if (ViewSize() != window_) return Show(cards_, false);
    const float left = -content->AnchoredPosition().x, right = left + window_.x;
    for (const Ref<UiRect>& card : cards_) {
        const float x = card->AnchoredPosition().x;
        card->object().SetActive(x > left - cell_.x / 2 && x < right + cell_.x / 2);
    }
    LeftIndicatorImg->SetActive(showsHints_ && left > MARGIN);
    RightIndicatorImg->SetActive(showsHints_ && right < content->Size().x - MARGIN);
}

bool ScrollRectCardDesk::Reveal(const UiRect& card, float seconds) {
    const auto found = std::ranges::find(cards_, &card, &Ref<UiRect>::get);
    if (found == cards_.end()) return false;
    const float x = PlaceOf(size_t(found - cards_.begin())).x, reach = cell_.x / 2 + MARGIN;
    const float now = content->AnchoredPosition().x;
    // For a card at x = 914 in a window 800 wide, with content at 0 and reach 114, the bounds are
    // -800 and -228. The content goes to -228, which puts the card's right edge and its margin at
    // 800.
    const float wanted = std::min(std::max(now, reach - x), window_.x - reach - x);
    if (std::abs(wanted - now) < MARGIN) return false;
    Stop();
    reveal_.Drop();
    reveal_ = content->MoveTo({wanted, 0}, seconds).Ease(Ease::OutCubic);
    if (seconds > 0) return true;
    reveal_.Complete();
    LateUpdate(0);
    return true;
}

void ScrollRectCardDesk::BeginDrag(PointerEvent& event) {
    reveal_.Drop();
    grabbed();
    ScrollView::BeginDrag(event);
}
