// "Level up": a plate pops up, and its crown flies to the side's level flag.
#pragma once

#include "engine/ui/Image.h"
#include "foundation/VellGameObject.h"

class Group;

class LevelUpGUI : public VellGameObject {
public:
    void ShowLevelUpAnimation();
    void HideLevelUpAnimation();

    void Describe(Fields& f) override;
    void Created() override;

private:
    void FlyToFlag();
    void Land();

    Ref<Object> parentPanel_;
    Ref<Group> plate_;
    Ref<Image> crown_;
    Ref<Object> crownHome_;  // on the plate
    Ref<Object> crownDestination_;
};
