// A long list of equal rows that makes only as many as are seen: a row that leaves the view comes back with another
// entry.
//
//     list->fill = [this](Object& row, int index) { row.Get<PlayerRow>()->Show(players_[size_t(index)]); };
//     list->SetCount(1000);
#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/ScrollView.h"

class ListView : public ScrollView {
public:
    void Describe(Fields& f) override;
    void LateUpdate(float dt) override;

    std::function<void(Object& row, int index)> fill;
    int Count() const { return count_; }
    void SetCount(int count);  // fills all rows again
    void Refresh();            // fills those that are seen again
    void ShowRow(int index);   // at the upper edge, as far as the list goes

    const Template* row = nullptr;
    float spacing = 0;

private:
    struct Row {
        Ref<Object> object;
        int index;  // that it shows; -1: none
    };
    float Step() const;
    void PlaceRows();

    std::vector<Row> rows_;
    int count_ = 0;
};
