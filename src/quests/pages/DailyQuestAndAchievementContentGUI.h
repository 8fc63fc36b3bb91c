// What the page of the daily quests and that of the achievements share: they begin hidden and slide like any side
// panel, and list first what can be claimed.
#pragma once

#include <utility>
#include <vector>

#include "menu/tabs/StartBattleContentGUI.h"

class DailyQuestAndAchievementContentGUI : public StartBattleContentGUI {
public:
    using StartBattleContentGUI::Initialize;
    void Initialize() override {
        StartBattleContentGUI::Initialize();
        SetActiveTabGUI(false);
    }
};

// Highest key first. Rows with equal keys end up as these exchanges leave them, on every platform.
template <class Row, class Key>
void SortByExchange(std::vector<Row>& rows, Key key) {
    for (size_t i = 0; i + 1 < rows.size(); ++i)
        for (size_t j = i + 1; j < rows.size(); ++j)
            if (key(rows[i]) < key(rows[j])) std::swap(rows[i], rows[j]);
}
