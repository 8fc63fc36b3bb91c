// The box of one talent option: what it does, and the button that buys it.
#pragma once

#include "cards/rules/CardTexts.h"
#include "cards/rules/TalentChoice.h"
#include "foundation/VellGameObject.h"

enum class SIMPLE_TALENT_ID;
class Button;
class Effect;
class Image;
class Label;
class PriceButton;
class TalentDetailGUIController;

class InfoSpellDetail : public VellGameObject {
public:
    enum class StateButtonBuy { NoMoney, AlreadyBuy, Free, Normal };  // NoMoney: locked by the tree

    void Describe(Fields& f) override;
    // Has to come before a look setter: a look that shows coins takes the price stored here.
    void Show(TalentOption option, SIMPLE_TALENT_ID kind, const CardTexts::Talent& texts, int price);
    void SetDisableButtonActiveSpellNoMoney() { SetLook(StateButtonBuy::NoMoney); }
    void SetDisableButtonActiveSpell() { SetLook(StateButtonBuy::AlreadyBuy); }
    void SetAnableButtonActiveSpell() { SetLook(StateButtonBuy::Normal); }
    void SetAnableButtonActiveFree() { SetLook(StateButtonBuy::Free); }
    void SetActiveSpell();

    // Records the last look that was set. Writing to it directly changes neither the button nor
    // the texts.
    StateButtonBuy ButtonStateBuyStatus = StateButtonBuy::NoMoney;

private:
    void SetLook(StateButtonBuy look);

    Ref<Image> Icon;
    Ref<Label> InfoNameSpellTxt, InfoDecSpellTxt, NotEnoughTxt;
    Ref<Button> BtnActive;
    Ref<PriceButton> price_;
    Ref<Effect> sparkles_;
    Ref<TalentDetailGUIController> talentDetailController;
    // Set by Show and handed to the controller on a press, so the box must have been shown first.
    TalentOption option_;
    // Reaches the button in the Normal and NoMoney looks; the other two show a text or a free
    // price instead.
    int priceUnlockSpell = 0;
};
