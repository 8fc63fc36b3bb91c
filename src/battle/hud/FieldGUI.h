// While a card is dragged: the ground where its squad may be put, and the ground where it may not.
#pragma once

#include "engine/ui/Image.h"
#include "foundation/VellGameObject.h"

class FieldGUI : public VellGameObject {
public:
    void Initialize();
    void UpdateFieldGUI(float updateTime);
    void DisplayRedArea();
    void HideRedArea();
    void SetRefusing(bool isRefusing);  // the finger is over forbidden ground

    void Describe(Fields& f) override;

private:
    void UpdateBlueAreaSize(float limitX);
    void UpdateRedAreaSize(float limitX);

    Ref<Image> blueArea_, redArea_;  // they grow from the left and from the right end of the field
    bool isDisplay_ = false;
};
