/*
 * Registers the two reward tiles and binds their image and label fields by name, each of them
 * marked as needed.
 */
#include "shop/page/PackRewardViews.h"

REGISTER_COMPONENT(CardItemController);
REGISTER_COMPONENT(CurentCItemConrtoller);

void CardItemController::Describe(Fields& f) {
    f("cardImg", cardImg, Needed);
    f("valueText", valueText, Needed);
    f("cardType", cardType, Needed);
}

void CurentCItemConrtoller::Describe(Fields& f) {
    f("icon", icon, Needed);
    f("valueText", valueText, Needed);
}
