// The store's question: names the product and its price, and says that no money is charged.
#pragma once

#include "dialogs/Popup.h"

class Label;
class PriceButton;
class RewardView;
class SkeletonRenderer;
struct StoreOrder;

namespace userdata {
class OrderTerms;
}

class StoreSheet : public Sheet {
public:
    void Describe(Fields& f) override;
    void Show(const StoreOrder& order);
    void Cancel() override;

private:
    std::string ShowGoods(const userdata::OrderTerms& terms);  // returns their name

    Ref<Label> name_;
    Ref<RewardView> goods_;
    Ref<SkeletonRenderer> sticker_;
    Ref<PriceButton> price_;
};
