// A button that says what it costs. A price above the purse turns red, and back, by itself; the button can still be
// pressed, so that its owner can say what is missing. Templates: "PriceButton" (blue; another colour by its Image),
// "TitledPriceButton" with a word above the price, "PriceTag" without the button.
#pragma once

#include "engine/core/Object.h"

class Image;
class Label;

class PriceButton : public Component {
public:
    void Describe(Fields& f) override;
    void LateUpdate(float) override { Tint(); }

    void ShowCoins(int price) { Show(Currency::Coins, price); }
    void ShowGems(int price) { Show(Currency::Gems, price); }
    void ShowText(std::string_view text);  // real money as the store writes it, "Sold", ...
    void ShowFree();

    bool IsTooDear() const;
    int Price() const { return currency_ == Currency::None ? 0 : price_; }  // in coins or gems, as it is shown

private:
    enum class Currency { None, Coins, Gems };
    void Show(Currency currency, int price);
    void Write(std::string_view text);
    void Tint();

    Currency currency_ = Currency::None;
    int price_ = 0;
    bool isRed_ = false;
    Ref<Image> icon_;
    Ref<Label> caption_;
};
