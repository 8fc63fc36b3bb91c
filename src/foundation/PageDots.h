// What goes with lists that snap to pages: a row of dots, and lines between the pages.
#pragma once

#include <vector>

#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "foundation/VellGameObject.h"

// One dot a page; the current one's is lit. A single page shows none.
class ScrollViewSnapPagingController : public VellGameObject {
public:
    Color ActiveColor{0, 1, 0, 1}, InActiveColor{1, 1, 1, 1};
    Ref<Pager> ScrollSnap_GC;
    const Template* PagePrefab = nullptr;  // of a dot
    int firstDots = 0;                     // where no code calls Initialize

    void Describe(Fields& f) override;
    void Start() override;
    void Update(float dt) override;

    void Initialize(Ref<Pager> scrollsnap, int lengthPage);
    void RefreshPage(int lengthPage);  // when pages have come or gone; nothing without a pager
    void ClearPages();

    int GetCurrentPage() const { return ScrollSnap_GC->Page(); }
    void ForceScrollNextTo(int num);  // above 0 the next page, below 0 the previous one, round and round
    bool HasJustScrollByTouch() const { return ScrollSnap_GC->WasMovedByTouch(); }
    void ClearJustScrollByTouch() { ScrollSnap_GC->ForgetTouch(); }

private:
    void SetPageColor();
    std::vector<Ref<Image>> pages_;
    int currentPageIndex_ = 0;
};

using HorizonScrollSnapPagingController = ScrollViewSnapPagingController;

// A line that is seen while a page rests in its place, and fades as soon as the list moves.
class StateSpacingLineController : public VellGameObject {
public:
    Ref<Pager> ScrollSnap_GC;

    void Describe(Fields& f) override { f("pager", ScrollSnap_GC, Needed); }
    void Update(float dt) override;
};
