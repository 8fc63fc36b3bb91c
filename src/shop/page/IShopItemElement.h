// One thing for sale on the shop page. A slot's class derives from ShopSlotOf<its record>; its template extends
// "ShopSlot", "ShopRowSlot" or "ShopOfferSlot".
#pragma once

#include <string>

#include "foundation/VellGameObject.h"
#include "save/userdata.pb.h"

class ShopTabGUI;
template <class Record>
class ShopSlotOf;

class IShopItemElement : public VellGameObject {
public:
    // Both throw std::bad_cast for another record than the slot's own.
    template <class Record>
    void Initialize(const Record& parameter, Ref<ShopTabGUI> shopController, bool isFirstTime) {
        dynamic_cast<ShopSlotOf<Record>&>(*this).Item = parameter;
        ShopTabParent_ = shopController;
        OnInitialize(isFirstTime);
    }
    template <class Record>
    const Record& GetInfomation() const {
        return dynamic_cast<const ShopSlotOf<Record>&>(*this).Item;
    }

    virtual void Refresh(bool isFirstTime) = 0;            // true: the form for a first purchase
    virtual std::string GetStoreId() const { return {}; }  // empty: paid with coins or gems
    virtual void OnConfirmBuyItem() = 0;
    virtual userdata::SHOP_ITEM_ID GetShopItemID() const = 0;
    virtual std::string GetShopItemName() const = 0;
    virtual bool IsOutOfStock() const { return false; }
    Ref<Object> GetGameObject() const { return &object(); }

protected:
    virtual void OnInitialize(bool isFirstTime) { Refresh(isFirstTime); }  // the record is in place

    Ref<ShopTabGUI> ShopTabParent_;
};

// The record is one of shop/rules/ShopItems.h, or a message of the save.
template <class Record>
class ShopSlotOf : public IShopItemElement {
public:
    Record Item{};

    userdata::SHOP_ITEM_ID GetShopItemID() const override {
        if constexpr (IS_MESSAGE)
            return Item.shopitemid();
        else
            return Item.ShopItemID;
    }
    std::string GetShopItemName() const override {
        if constexpr (IS_MESSAGE)
            return Item.name();
        else
            return Item.Name;
    }

private:
    static constexpr bool IS_MESSAGE = requires(const Record& record) { record.shopitemid(); };
};
