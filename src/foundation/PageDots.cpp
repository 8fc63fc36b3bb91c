/*
 * Keeps a row of dots in step with a pager, and fades lines while the list is away from its page's
 * place. RefreshPage builds the dots, and Update recolours them when the pager's page differs from
 * the one last seen.
 */
#include "foundation/PageDots.h"

#include <cmath>

#include "foundation/FBUtils.h"

REGISTER_COMPONENT(ScrollViewSnapPagingController);
REGISTER_COMPONENT(StateSpacingLineController);

void ScrollViewSnapPagingController::Describe(Fields& f) {
    f("pager", ScrollSnap_GC);
    f("dot", PagePrefab, Needed);
    f("dots", firstDots);
    f("activeColor", ActiveColor);
    f("inactiveColor", InActiveColor);
}

void ScrollViewSnapPagingController::Start() {
    // If Initialize has already built the dots, firstDots is 0 by now, and they are not built
    // again.
    if (firstDots > 0) RefreshPage(firstDots);
}

void ScrollViewSnapPagingController::Update(float) {
    if (!ScrollSnap_GC || ScrollSnap_GC->Page() == currentPageIndex_) return;
    currentPageIndex_ = ScrollSnap_GC->Page();
    SetPageColor();
}

void ScrollViewSnapPagingController::Initialize(Ref<Pager> scrollsnap, int lengthPage) {
    ScrollSnap_GC = scrollsnap;
    RefreshPage(lengthPage);
}

void ScrollViewSnapPagingController::RefreshPage(int lengthPage) {
    if (!ScrollSnap_GC) return;
    firstDots = 0;
    pages_.clear();
    FBUtils::destroyChildren(object());
    for (int i = 0; i < lengthPage; ++i) {
        const Ref<Object> dot = Instantiate(PagePrefab, &object());
        // A single page gets its dot too, only inactive, so pages_ has one entry for each page.
        dot->SetActive(lengthPage > 1);
        pages_.push_back(dot->Get<Image>());
    }
    // Update waits for a change of page, so new dots need their colours here.
    SetPageColor();
}

void ScrollViewSnapPagingController::ClearPages() {
    for (const Ref<Image>& page : pages_)
        if (page) page->object().Destroy();
    pages_.clear();
}

void ScrollViewSnapPagingController::ForceScrollNextTo(int num) {
    if (num > 0) ScrollSnap_GC->Next();
    if (num < 0) ScrollSnap_GC->Previous();
}

void ScrollViewSnapPagingController::SetPageColor() {
    for (int i = 0; i < static_cast<int>(pages_.size()); ++i)
        pages_[static_cast<size_t>(i)]->color = i == currentPageIndex_ ? ActiveColor : InActiveColor;
}

void StateSpacingLineController::Update(float) {
    constexpr float GONE_AT = 30;  // units from the page's place
    const float distance = std::abs(ScrollSnap_GC->WayTo(ScrollSnap_GC->Page()).x);
    // At rest the alpha is 1, at 15 units 0.5, and from 30 units on 0. Without the lower bound, 45
    // units would give -0.5.
    if (const Ref<Image> line = Get<Image>()) line->SetAlpha(std::max(0.0f, 1 - distance / GONE_AT));
}
