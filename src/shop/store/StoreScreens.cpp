/*
 * Joins the till's events to what the player sees. The store's question opens a sheet and its
 * answer closes it, at once; deliveries go through the dialog queue, which runs them when the
 * player is in the menu. Those callbacks may run much later, so they hold copies of what they show
 * and look up the menu's parts only then.
 */
#include "shop/store/StoreScreens.h"

#include "app/audio/AudioController.h"
#include "dialogs/DialogController.h"
#include "dialogs/DialogQueueManagerController.h"
#include "engine/scene/Template.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeDialog.h"
#include "menu/MenuGUIController.h"
#include "menu/top/MenuTopPanelController.h"
#include "shop/offers/PackArrival.h"
#include "shop/page/GoodsSlots.h"
#include "shop/page/ShopTabGUI.h"
#include "shop/rules/IAPManagerController.h"
#include "shop/rules/PackGrant.h"
#include "shop/store/StoreSheet.h"

REGISTER_COMPONENT(StoreScreens);

static DialogQueueManagerController& Gate() {
    return *DialogQueueManagerController::Instance;
}

static void ToastOfStore(std::string_view key) {
    NativeDialog::Toast(LocalizeService::Instance->GetText(key));
}

// Whoever has left the shop is told why something comes.
static void AnnounceLateGoods() {
    if (!MenuGUI().CheckActiveTab(TAB_GUI::SHOP)) ToastOfStore("store_arrived");
}

void StoreScreens::Initialize() {
    IAPManagerController& till = *IAPManagerController::Instance;
    till.Store->Asking.Add(this, &StoreScreens::ShowSheet);
    till.Store->Answered.Add(this, &StoreScreens::ShowAnswer);
    till.GemsDelivered.Add(this, &StoreScreens::ShowGems);
    till.StickersDelivered.Add(this, &StoreScreens::ShowStickers);
    till.PackDelivered.Add(this, &StoreScreens::ShowPack);
    // Captures nothing, as the toast is the same for any such order.
    till.UnknownOrderKept.Add([] { Gate().WhenInMenu([] { ToastOfStore("store_unknown"); }); });
    SingleService::Initialize();
}

void StoreScreens::ShowSheet(const StoreOrder& order) {
    // Remembered, because the answer arrives as a separate event and has to close this very sheet.
    sheet_ = Instantiate(Template::Find("StoreSheet"))->Get<StoreSheet>();
    sheet_->Show(order);
}

void StoreScreens::ShowAnswer(const StoreOrder&, StoreAnswer answer) {
    // There may be no sheet: the store refuses some purchases without asking. Payment and
    // cancelling need no toast; only the two refusals are explained.
    if (sheet_) sheet_->Close();
    if (answer == StoreAnswer::Failed) ToastOfStore("store_failed");
    if (answer == StoreAnswer::StillOnItsWay) ToastOfStore("store_on_its_way");
}

void StoreScreens::ShowGems(int gems) {
    Gate().WhenInMenu([gems] {
        using Top = MenuTopPanelController;
        AnnounceLateGoods();
        AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFECT_TAP_ON_BUTTON_SHOP_BUY, 1);
        MenuGUI().TopGUIPanel_GC->AnimateIconToTopPnl(IAPManagerController::Instance->selectedPackPosition, gems,
                                                      Top::DropType::Gem, Top::ApproximateLevel::Approximate);
        // The gems are in the profile by now, so the panel is told not to add them a second time.
        MenuGUI().ProcessGainGem(gems, Top::ALREADY_ADDED);
    });
}

void StoreScreens::ShowStickers(STICKER_SET set) {
    Gate().WhenInMenu([set] {
        AnnounceLateGoods();
        const Ref<ShopItemGroupGUI> stall = MenuGUI().GetTabShopGUI()->GetShopItemGroup(SHOP_GROUP::STICKER);
        // Without the stall only the display is skipped; the stickers have been delivered.
        if (!stall) return;
        for (const Ref<IShopItemElement>& slot : stall->ShopItems)
            if (slot->GetInfomation<StickerShopItem>().StickerSetID == set) slot->OnConfirmBuyItem();
    });
}

void StoreScreens::ShowPack(const BoughtPack& pack) {
    // The pack is copied, since the reference need not outlive the event.
    Gate().WhenInMenu([pack] {
        // With the offers' holder still open the player sees where the pack comes from, so no
        // toast is needed.
        if (!MenuGUI().OfferHolder->object().IsActive()) AnnounceLateGoods();
        ShowPackArrival(pack);
        Gate().HoldNews(SOLD_PACK_STAYS);  // its chest opens then
    });
}
