// Shows where squads may be put while a card is dragged.
#pragma once

#include "engine/core/Object.h"

class FieldGUI : public Component {
public:
    void Initialize();
    void UpdateFieldGUI(float updateTime);
};
