// Every widget of the toolkit on one screen: for the eyes of those who change it.
#pragma once

#include "engine/core/Routine.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ListView.h"

class Effect;

class Gallery : public Component {
public:
    void Describe(Fields& f) override;
    void Start() override;

    void Celebrate();  // the chest jumps, and its coins fly to the purse

private:
    void ShowArena(int page);
    void SendCoin(float delay);
    void AddCoins(int coins);
    Routine Talk();

    int coins_ = 25840;
    Ref<Label> purse_, speech_, arenaName_;
    Ref<Image> progress_;
    Ref<Object> chest_, purseIcon_, fliers_;
    Ref<Effect> sparks_;
    Ref<Pager> arenas_;
    Ref<ListView> list_;
    const Template* coin_ = nullptr;
};

// A card that can be dragged from place to place.
class GalleryCard : public Component, public PointerHandler {
public:
    void Created() override { scale_ = transform().LocalScale(); }
    bool Handles(PointerKind kind) const override;
    void OnPointer(PointerEvent& event) override;
    void GlideHome();  // to the middle of the place that it belongs to

private:
    Vec3 scale_;
    Vec2 grip_;  // from the finger to the card's middle
};

// Takes a card; the one that lay here goes where that came from.
class GalleryPlace : public Component, public PointerHandler {
public:
    bool Handles(PointerKind kind) const override { return kind == PointerKind::Drop; }
    void OnPointer(PointerEvent& event) override;
};
