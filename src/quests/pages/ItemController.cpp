/*
 * Shows an amount of coins as plain text or of gems as outlined text, and takes its data from
 * another item.
 */
#include "quests/pages/ItemController.h"

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

REGISTER_COMPONENT(ItemController);

void ItemController::Describe(Fields& f) {
    f("itemImg", itemImg, Needed);
    f("valueText", valueText, Needed);
    f("valueOutlineText", valueOutlineText, Needed);
}

void ItemController::Initialized(const ItemController& item) {
    itemType = item.itemType;
    value = item.value;
    valueText->SetText("+" + std::to_string(value));
}

// Call it after Initialized: the outlined text is made from what valueText shows, so "+50" becomes
// "50" for gems.
void ItemController::Refresh() {
    const bool isGem = itemType == ItemType::ITEM_TYPE_GEM;
    valueText->object().SetActive(!isGem);
    valueOutlineText->object().SetActive(isGem);
    if (!isGem) return;
    std::string text = valueText->Text();
    std::erase(text, '+');  // in Persian it comes last
    valueOutlineText->SetText(text);
}
