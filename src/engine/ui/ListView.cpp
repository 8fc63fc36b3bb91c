/*
 * Shows a long list with a small ring of row objects. PlaceRows runs after each change and in
 * every LateUpdate: it makes the rows the view needs, sizes the content for the whole list, and
 * moves and fills just those rows whose index changed.
 */
#include "engine/ui/ListView.h"

REGISTER_COMPONENT(ListView);

void ListView::Describe(Fields& f) {
    ScrollView::Describe(f);
    f("row", row, Needed);
    f("spacing", spacing);
}

void ListView::LateUpdate(float) {
    PlaceRows();
}

void ListView::SetCount(int count) {
    count_ = std::max(0, count);
    Refresh();
}

void ListView::Refresh() {
    // Forgetting the indices makes PlaceRows fill every row again.
    for (Row& row : rows_) row.index = -1;
    PlaceRows();
}

void ListView::ShowRow(int index) {
    PlaceRows();
    Stop();
    const Gaps gaps = FindGaps();
    // The length that does not fit the view, which is as far as scrolling can go.
    const float hidden = std::max(0.0f, -gaps.top - gaps.bottom);
    MoveContent({0, gaps.top + std::clamp(float(index) * Step(), 0.0f, hidden)});
    PlaceRows();
}

float ListView::Step() const {
    // The first row speaks for all, so rows must be equally high.
    return rows_.empty() ? 0 : rows_[0].object->Get<UiRect>()->Size().y + spacing;
}

void ListView::PlaceRows() {
    if (!content || row == nullptr) return;
    const auto add = [&] { rows_.push_back({Instantiate(row, &content->object()), -1}); };
    // One row must exist before Step can measure it.
    if (rows_.empty()) add();
    const float step = Step();
    if (step <= 0) return;
    // Two more for rows cut at the edges: 300 / 40 gives 7 + 2 = 9.
    for (const size_t needed = size_t(ViewSize().y / step) + 2; rows_.size() < needed;) add();

    // The content grows and shrinks at its lower end.
    const float top = FindGaps().top;
    content->SetHeight(std::max(0.0f, float(count_) * step - spacing));
    MoveContent({0, FindGaps().top - top});

    const int slots = int(rows_.size()), first = std::max(0, int(-top / step));
    const Rect area = content->Local();
    for (int index = first; index < first + slots; ++index) {
        // With 9 slots, entry 12 takes over the slot of entry 3, and the others stay untouched.
        Row& place = rows_[size_t(index % slots)];
        if (place.index == index) continue;
        place.index = index;
        place.object->SetActive(index < count_);
        if (index >= count_) continue;
        const Rect own = place.object->Get<UiRect>()->Local();
        place.object->transform.SetLocalPosition({area.x - own.x, area.yMax() - float(index) * step - own.yMax(), 0});
        if (fill) fill(*place.object, index);
    }
}
