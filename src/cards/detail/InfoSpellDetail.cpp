/*
 * Fills the box of one talent option and turns a press on its button into a purchase through the
 * talent controller. Show sets the content and stores the price but leaves the button as it was,
 * so one of the four look setters has to follow it. SetActiveSpell buys, and on success puts the
 * button into its bought look.
 */
#include "cards/detail/InfoSpellDetail.h"

#include "app/audio/AudioController.h"
#include "app/widgets/PriceButton.h"
#include "cards/detail/TalentDetailGUIController.h"
#include "design/ResourceManager.h"
#include "dialogs/DialogController.h"
#include "engine/draw/Effect.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"

REGISTER_COMPONENT(InfoSpellDetail);

using enum InfoSpellDetail::StateButtonBuy;

void InfoSpellDetail::Describe(Fields& f) {
    f("Icon", Icon, Needed);
    f("InfoNameSpellTxt", InfoNameSpellTxt, Needed);
    f("InfoDecSpellTxt", InfoDecSpellTxt, Needed);
    f("NotEnoughTxt", NotEnoughTxt, Needed);
    f("BtnActive", BtnActive, Needed);
    f("price", price_, Needed);
    f("sparkles", sparkles_, Needed);
    f("talentDetailController", talentDetailController, Needed);
    f.Operation("SetActiveSpell", [this] { SetActiveSpell(); });
}

void InfoSpellDetail::Show(TalentOption option, SIMPLE_TALENT_ID kind, const CardTexts::Talent& texts, int price) {
    option_ = option;
    priceUnlockSpell = price;
    object().SetActive(true);
    Icon->SetSprite(ResourceManager::GetIconSkillTalent(false, kind));
    InfoNameSpellTxt->SetText(texts.name);
    InfoDecSpellTxt->SetText(texts.description);
}

void InfoSpellDetail::SetLook(StateButtonBuy look) {
    const LocalizeService& words = *LocalizeService::Instance;
    ButtonStateBuyStatus = look;
    // Normal stays pressable even when the coins are short, so the press still reaches
    // SetActiveSpell, which can open the coin notice.
    BtnActive->SetInteractable(look == Normal || look == Free);
    if (look == AlreadyBuy)
        price_->ShowText(words.GetText("info_text_activated"));
    else if (look == Free)
        price_->ShowFree();
    else
        price_->ShowCoins(priceUnlockSpell);

    // Despite its name, NoMoney shows the text about another choice. Short coins are reported in
    // the other looks, by a question to the button that has just been given its price above.
    if (look == NoMoney)
        NotEnoughTxt->SetText(words.GetText("talent_other_chosen"));
    else
        NotEnoughTxt->SetText(price_->IsTooDear() ? words.GetText("talent_not_enough_coins") : "");
}

void InfoSpellDetail::SetActiveSpell() {
    const Payment purchase = talentDetailController->Choose(option_, price_->Price());
    if (purchase == Payment::TooDear) DialogController::Instance->ShowNotEnoughNotify(DialogNavigationEnum::COIN);
    // After a failed purchase the look stays unchanged, so the button can be pressed again.
    if (purchase != Payment::Done) return AudioController::Instance->PlayButtonSound();

    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_UPGRADE_CARD_SKILL, 1);
    sparkles_->Restart();
    // A punch still running is ended first, so that the new one starts from the icon's resting
    // scale.
    Tween::CompleteAll(Icon->transform());
    Tween::PunchScale(&Icon->object(), {0.3f, 0.3f, 0}, 0.4f, 4);
    SetDisableButtonActiveSpell();
}
