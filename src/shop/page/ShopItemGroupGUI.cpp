/*
 * Keeps the slots of one stall: AddItem makes a slot inside the container, fills it and lists it,
 * and RemoveItem takes it off the list and destroys its object. Initialize has to run first, since
 * it sets the id and empties the list.
 */
#include "shop/page/ShopItemGroupGUI.h"

#include "engine/scene/Template.h"

REGISTER_COMPONENT(ShopGemsGroupController);
REGISTER_COMPONENT(ShopCoinsGroupController);
REGISTER_COMPONENT(ShopStickersGroupController);
REGISTER_COMPONENT(ShopRoyalChestsGroupController);

void ShopItemGroupGUI::Describe(Fields& f) {
    f("ShopGroupName", ShopGroupName);
    f("ShopGroupItem", ShopGroupItem);
}

void ShopItemGroupGUI::Created() {
    VellGameObject::Created();
    if (!ShopGroupName) ShopGroupName = object().Find("Title")->Get<UiRect>();
    if (!ShopGroupItem) ShopGroupItem = object().Find("Slots")->Get<UiRect>();
}

void ShopItemGroupGUI::Initialize(SHOP_GROUP id) {
    ID = id;
    ShopItems.clear();
}

Ref<IShopItemElement> ShopItemGroupGUI::MakeSlot(const Template* kind) {
    object().SetActive(true);  // out of view it is switched off, and a slot would not come to life
    return Instantiate(kind, &ShopGroupItem->object())->Get<IShopItemElement>();
}

void ShopItemGroupGUI::RemoveItem(int index) {
    RemoveItem(ShopItems.at(size_t(index)), 0);
}

void ShopItemGroupGUI::RemoveItem(Ref<IShopItemElement> item, float seconds) {
    // Only an item that was still listed is destroyed, so removing the same slot twice does
    // nothing the second time.
    if (std::erase(ShopItems, item) > 0 && item) item->GetGameObject()->Destroy(seconds);
}

void ShopItemGroupGUI::Destroy() {
    ShopGroupItem->object().Destroy();
}
