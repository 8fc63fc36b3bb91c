#include "foundation/PageDots.h"

#include <cmath>

REGISTER_COMPONENT(ScrollViewSnapPagingController);
REGISTER_COMPONENT(StateSpacingLineController);

void ScrollViewSnapPagingController::Describe(Fields& f) {
    f("pager", ScrollSnap_GC);
    f("dot", PagePrefab, Needed);
    f("activeColor", ActiveColor);
    f("inactiveColor", InActiveColor);
}

void ScrollViewSnapPagingController::Start() {
    if (ScrollSnap_GC && pages_.empty()) RefreshPage(ScrollSnap_GC->PageCount());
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
    ClearPages();
    for (int i = 0; i < lengthPage; ++i) pages_.push_back(Instantiate(PagePrefab, &object())->Get<Image>());
    if (lengthPage == 1) pages_[0]->object().SetActive(false);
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
    if (const Ref<Image> line = Get<Image>()) line->SetAlpha(std::max(0.0f, 1 - distance / GONE_AT));
}
