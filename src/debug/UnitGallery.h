// Every unit of the game, chosen with the mouse: its colour, its skin, and what it does.
#pragma once

#include <optional>
#include <vector>

#include "debug/UnitActor.h"

class Label;

class UnitGallery : public Component {
public:
    // Set before the scene is loaded: these play side by side, without buttons. For pictures.
    struct Show {
        std::vector<SOLDIER_CLASS> units;
        UnitActor::Role role;
    };
    inline static std::optional<Show> Wanted;

    void Describe(Fields& f) override;
    void Created() override;
    void Start() override;

private:
    void BuildStructures();
    void BuildButtons();
    void FaceEnemyStructures();
    void PlayRole();

    const Template* card_ = nullptr;
    const Template* button_ = nullptr;
    Ref<Object> canvas_, cards_, acts_;
    Ref<Label> title_;
    Ref<ClientPillar> castles_[2], walls_[2];  // blue, red
    Ref<UnitActor> actor_;
    UnitActor::Role role_;
};
