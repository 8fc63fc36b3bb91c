/*
 * Shows one offer's time, saving and icon, and decides where a touch on it leads. The starter
 * offer opens a dialog of its own; another offer opens the shop tab, once the open dialogs are
 * hidden. How far the shop then scrolls comes from the button's place in MenuPromotionManager's
 * list.
 */
#include "shop/offers/MenuPromotionController.h"

#include <algorithm>

#include "app/audio/AudioController.h"
#include "dialogs/DialogController.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "shop/offers/MenuPromotionManager.h"
#include "shop/page/ShopTabGUI.h"

REGISTER_COMPONENT(MenuPromotionController);

namespace {

void WriteOnPlate(Label& label, std::string_view text) {
    label.SetText(text);
    // The parent is switched as a whole, so each label needs a plate of its own above it.
    label.object().Parent()->SetActive(!text.empty());
}

// The later an offer came, the further back it is in the strip and the further in front on the shop's page.
void OpenShopAtOffer(MenuPromotionController::enumPromotionId id) {
    // -1 comes back when the offer has no button any more, as may happen while dialogs close; it
    // counts as 0 below.
    const int fromBack = MenuController::Instance->menuPromotionManager->GetItemIndexByID(id, true);
    MenuGUI().SelectShopTab();
    ShopTabGUI& shop = *MenuGUI().GetTabShopGUI();
    // The target is a share of the page's groups: 2 from the back among 8 groups gives 2 / 8 =
    // 0.25. With no groups it divides by 1, not by 0.
    shop.ScrollHorizontalToItems(float(std::max(0, fromBack)) / float(std::max<size_t>(1, shop.ItemGroups.size())));
}

}  // namespace

void MenuPromotionController::Describe(Fields& f) {
    f("timeText", timeText, Needed);
    f("saleOffText", saleOffText, Needed);
    f("iconImage", iconImage, Needed);
    f.Operation("OnButtonTouch", [this] { OnButtonTouch(); });
}

void MenuPromotionController::Initialized(enumPromotionId id, std::string_view timeTxt, std::string_view saleTxt,
                                          std::string_view icon) {
    proId = id;
    SetTimeRemain(timeTxt);
    SetSaleOffText(saleTxt);
    iconImage->SetSprite(icon);
}

void MenuPromotionController::SetTimeRemain(std::string_view text) {
    WriteOnPlate(*timeText, text);
}

void MenuPromotionController::SetSaleOffText(std::string_view text) {
    WriteOnPlate(*saleOffText, text);
}

void MenuPromotionController::OnButtonTouch() {
    DialogController& dialogs = *MenuGUI().DialogPnl;
    // The call that waits for the dialogs holds a copy of the id, so it does not need this button
    // to live that long.
    if (proId == PROMOTION_ID_STARTER)
        dialogs.ShowUltimateThankYouDialog(true);
    else if (dialogs.IsDialogActive())
        dialogs.HideAllDialog([id = proId] { OpenShopAtOffer(id); }, true);
    else
        OpenShopAtOffer(proId);
    AudioController::Instance->PlayButtonSound();
}
