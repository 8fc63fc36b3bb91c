// The stamina of one side: what its cards are paid with.
#pragma once

#include <string>
#include <vector>

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/VellGameObject.h"

class GUIStamina : public VellGameObject {
public:
    std::string ClientID;

    virtual void Initialize(std::string_view clientID);
    virtual void UpdateGUIStamina(float currentEnergy, float maxEnergy, float updateTime);

    void Describe(Fields& f) override;
    void Created() override;
    void Enabled() override;

protected:
    virtual void RefreshSpacingLines();
    virtual std::string MaxText() const;
    void ShowLines(int count);
    void HideLines() { ShowLines(0); }
    void ShowTexts(float currentEnergy, float maxEnergy);
    float FullWidth() const { return energyCore_->rect().Size().x; }

    Ref<Image> energyCore_;  // the part of it that is filled is the stamina
    Ref<Label> currentText_, maxText_;
    Ref<Object> lineGroup_;
    std::vector<Ref<UiRect>> lines_;
    float maxEnergy_ = 0;
    std::string maxWord_;
};

// The player's own: whole units bounce into place over the exact fill, a light sweeps along while it is full, and the
// price of a card that is being placed is marked.
class GUIStaminaType2 : public GUIStamina {
public:
    bool IsFull() const { return isFull_; }

    void Initialize(std::string_view clientID) override;
    void UpdateGUIStamina(float currentEnergy, float maxEnergy, float updateTime) override;
    void DisplayConsumeArea(int consumedEnergy);
    void HideConsumeArea();

    void Describe(Fields& f) override;
    void Start() override;

protected:
    void RefreshSpacingLines() override;
    std::string MaxText() const override;

private:
    void UpdateWhenFullStamina(float updateTime);
    void ShowSweep(float x, float width, float alpha);

    Ref<Image> exactFill_, costMark_, costEndLine_, costEndCurve_, tip_, sweep_;
    Ref<UiRect> icon_, cards_;  // the cards stand on the bar, and move with it
    int wholeUnits_ = 0;
    float sweepWidth_ = 0, sweepSpeed_ = 1000;  // interface units, and those a second
    bool isFull_ = false;
};
