// The window onto the collection. It lays its cards out column by column, in as many rows as fit, scrolls sideways, and
// switches off the cards that cannot be seen.
#pragma once

#include <vector>

#include "engine/ui/ScrollView.h"

class ScrollRectCardDesk : public ScrollView {
public:
    void Describe(Fields& f) override;
    void LateUpdate(float) override;

    // These and no others, in this order. Those that were there before glide to their new places.
    void Show(std::vector<Ref<UiRect>> cards, bool glide);
    const std::vector<Ref<UiRect>>& Shown() const { return cards_; }

    bool Reveal(const UiRect& card, float seconds);  // scrolls until all of it is seen; false: it was
    void SetHintsShown(bool areShown) { showsHints_ = areShown; }
    Event<> grabbed;  // a finger begins to scroll

protected:
    void BeginDrag(PointerEvent& event) override;

private:
    Vec2 PlaceOf(size_t index) const;
    size_t Rows() const;
    void FitToWindow();

    std::vector<Ref<UiRect>> cards_;
    Vec2 cell_{200, 272}, window_;
    Ref<Object> LeftIndicatorImg, RightIndicatorImg;
    bool showsHints_ = true;
    Tween reveal_;
};
