// Who has won, and a new battle.
#pragma once

#include <string>
#include <vector>

#include "engine/draw/SkeletonRenderer.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

class Group;

class GUIEndBattle : public Component {
public:
    struct Player {
        std::string name;
        int stars = 0;
    };
    void Show(bool isWin, const Player& home, const Player& visitor);

    void Describe(Fields& f) override;

private:
    struct Side {
        Ref<UiRect> plate;
        Ref<Label> name;
        std::vector<Ref<Image>> stars;
        void Describe(Fields& f);
    };
    void ShowSide(Side& side, const Player& player, float comesFromX);

    Ref<Group> group_;
    Ref<SkeletonRenderer> banner_;
    Ref<Label> title_;
    Ref<UiRect> buttons_;
    Ref<Object> confetti_;
    Side home_, visitor_;
};
