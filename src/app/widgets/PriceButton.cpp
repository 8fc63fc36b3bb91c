/*
 * Writes a price with its currency icon, or plain words without one, and keeps the colour in step
 * with the player's purse. Every way of showing something ends in Write, which lays out the
 * caption and calls Tint; LateUpdate repeats Tint, so a changed balance shows without another
 * call.
 */
#include "app/widgets/PriceButton.h"

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "foundation/VellUtil.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(PriceButton);

void PriceButton::Describe(Fields& f) {
    f("icon", icon_, Needed);
    f("caption", caption_, Needed);
}

void PriceButton::Show(Currency currency, int price) {
    currency_ = currency;
    price_ = price;
    icon_->SetSprite(currency == Currency::Coins ? "coin_icon" : "gem");
    Write(VellUtil::ConvertMoney(price, ',', true));
}

void PriceButton::ShowText(std::string_view text) {
    // Set before Write, which reads it to hide the icon; without a currency nothing is too dear.
    currency_ = Currency::None;
    Write(text);
}

void PriceButton::ShowFree() {
    ShowText(LocalizeService::Instance->GetText("price_free"));
}

// The row's layout keeps icon and words together in the middle; words too long for it shrink.
void PriceButton::Write(std::string_view text) {
    const bool hasIcon = currency_ != Currency::None;
    icon_->object().SetActive(hasIcon);
    caption_->SetText(text);
    // With a parent 200 wide and an icon of 50, the caption may take 150: words of 100 get 108,
    // words of 180 get 150.
    const float room = caption_->object().Parent()->Get<UiRect>()->Size().x - (hasIcon ? icon_->rect().Size().x : 0);
    caption_->rect().SetWidth(std::min(caption_->ContentSize().x + 8, room));
    Tint();
}

bool PriceButton::IsTooDear() const {
    if (currency_ == Currency::None || !PlayerData::Instance) return false;
    const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
    return price_ > (currency_ == Currency::Coins ? player.coin() : player.money());
}

// Red needs a light outline to be read on gold and on green.
void PriceButton::Tint() {
    // The style is touched only when the answer flips, which keeps the check cheap in each frame.
    if (isRed_ == IsTooDear()) return;
    isRed_ = !isRed_;
    caption_->color = isRed_ ? Color::Hex(0xD4141E) : Color{};
    TextStyle style = caption_->Style();
    style.outlineColor = isRed_ ? Color::Hex(0xFFFAF0) : TextStyle{}.outlineColor;
    caption_->SetStyle(style);
}
