// A stall of the shop page: a title and its slots. Templates extend "ShopGroup", those of timed offers
// "ShopOfferGroup".
#pragma once

#include <string>
#include <vector>

#include "shop/page/IShopItemElement.h"

class MenuPromotionController;

enum class SHOP_GROUP {
    MAP = 0,
    PREMIUM = 1,
    XP_TOME_BOOK = 2,
    TROPHY_TOME_BOOK = 3,
    STICKER = 4,
    TREASURE_TOME_BOOK = 5,
    GOLDEN_AVATAR_SKIN = 6,
    PREMIUM_TRADING = 7,
    DAILY_DEAL = 8,
    PROMOTION_PACK = 9,
    PROMOTION_LAND_PACK = 10,
    PROMOTION_LEVEL_PACK = 11,
    ROYAL_CHEST = 12,
    PROMOTION_COIN = 13,
    PROMOTION_GEM = 14,
};

class ShopItemGroupGUI : public VellGameObject {
public:
    SHOP_GROUP ID = SHOP_GROUP::MAP;
    Ref<UiRect> ShopGroupName;  // "Title", unless the template names another
    Ref<UiRect> ShopGroupItem;  // "Slots", likewise
    std::vector<Ref<IShopItemElement>> ShopItems;

    void Describe(Fields& f) override;
    void Created() override;

    virtual void Initialize() = 0;   // calls the other with the class's own id
    void Initialize(SHOP_GROUP id);  // forgets the slots, but leaves their objects

    template <class Record>
    Ref<IShopItemElement> AddItem(const Template* kind, const Record& record, Ref<ShopTabGUI> shop,
                                  bool isFirstTime = false) {
        const Ref<IShopItemElement> slot = MakeSlot(kind);
        slot->Initialize(record, shop, isFirstTime);
        ShopItems.push_back(slot);
        return slot;
    }
    void RemoveItem(int index);                                         // its object goes at once
    void RemoveItem(Ref<IShopItemElement> item, float seconds = 0.2f);  // its object lingers
    void Destroy();                                                     // the container with all slots

private:
    Ref<IShopItemElement> MakeSlot(const Template* kind);
};

// A group that adds nothing but its id.
template <SHOP_GROUP Id>
class PlainShopGroup : public ShopItemGroupGUI {
public:
    void Initialize() override { ShopItemGroupGUI::Initialize(Id); }
};
class ShopGemsGroupController : public PlainShopGroup<SHOP_GROUP::PREMIUM> {};
class ShopCoinsGroupController : public PlainShopGroup<SHOP_GROUP::PREMIUM_TRADING> {};
class ShopStickersGroupController : public PlainShopGroup<SHOP_GROUP::STICKER> {};
class ShopRoyalChestsGroupController : public PlainShopGroup<SHOP_GROUP::ROYAL_CHEST> {};

// The group of a timed offer. It holds one slot, and has a button on the menu's strip while it is on the page.
class ShopOfferGroupGUI : public ShopItemGroupGUI {
public:
    struct ButtonFace {
        std::string time, sale, sprite;
    };

    Ref<MenuPromotionController> StripButton;

    virtual void OnSlotAdded() {}  // the group shows its part of the offer: a sale text, a preview
    virtual ButtonFace Face() const = 0;

protected:
    template <class Slot>
    Slot& SlotAs() const {
        return dynamic_cast<Slot&>(*ShopItems.at(0));
    }
};
