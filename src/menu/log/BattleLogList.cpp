/*
 * Rebuilds the list from the battles saved in the data folder: records are loaded and sorted, old
 * rows cleared and new ones made, so a repeated call adds no doubles. Without records a text takes
 * the place of the scroll bar.
 */
#include "menu/log/BattleLogList.h"

#include "engine/core/Files.h"
#include "engine/scene/Template.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "foundation/FBUtils.h"
#include "menu/log/BattleContentLogSlotNew.h"
#include "save/BattleFolders.h"

REGISTER_COMPONENT(BattleLogList);

void BattleLogList::Describe(Fields& f) {
    f("BattleLogScrollView", BattleLogScrollView, Needed);
    f("BattleContentScrollViewSlots", BattleContentScrollViewSlots, Needed);
    f("BattleContentLogSlotPrefab", BattleContentLogSlotPrefab, Needed);
    f("BattleContentLogSpacingLinePrefabs", BattleContentLogSpacingLinePrefabs);
    f("scrollBar", scrollBar_, Needed);
    f("textDesc", textDesc, Needed);
}

void BattleLogList::InitializeBattleLog() {
    using Record = userdata::SavedBattleResultData;
    std::vector<Record> records = BattleFolders(Files::DataFolder()).LoadDataBattleResults();
    // Equal times are settled by the higher id: (100, 4), (100, 7), (90, 9) become 7, 4, 9.
    std::ranges::sort(records, std::greater(),
                      [](const Record& record) { return std::pair(record.creationtime(), record.savegameid()); });

    const Ref<Object> rows = BattleContentScrollViewSlots;
    FBUtils::destroyChildren(*rows);
    for (const Record& record : records) {
        // Three records give three rows and two lines, none above the first.
        if (BattleContentLogSpacingLinePrefabs && rows->ChildCount() > 0)
            Instantiate(BattleContentLogSpacingLinePrefabs, rows);
        Instantiate(BattleContentLogSlotPrefab, rows)->Get<BattleContentLogSlotNew>()->Initialize(record);
    }
    scrollBar_->SetActive(!records.empty());
    textDesc->SetActive(records.empty());
}

void BattleLogList::ScrollTo(float offset) {
    // The position is a share of the content's height, so new rows must be laid out first.
    Layout::Rebuild(*BattleContentScrollViewSlots);
    BattleLogScrollView->SetVertical(offset);
}
