// The hit points over a soldier: a bar that shows itself when they change, flashes, and fades away with the last of
// them.
#pragma once

#include "engine/draw/Renderer.h"
#include "engine/draw/Text.h"

class HealthDisplay : public Renderer {
public:
    std::string fill = "health_blue";  // the sprite of what is left
    float length = 24;                 // of the whole bar, in design pixels; a soldier's grows with its hit points

    void Initialize(int maxHP);  // hidden until the first change
    // Animates to this part of the whole. The flash stands for damage.
    void UpdateHealthCoreByTween(float percent, bool isDisplay, bool isDisplayEffect);
    void DisplayHealth(bool isDisplay, bool isAnim);
    void Reset();

    void Describe(Fields& f) override;
    void Created() override;
    void Animate(float dt) override;
    void Draw(DrawList& list) override;

protected:
    Affine ReadablePlace() const;  // from left to right, also over a mirrored owner
    virtual bool FadesWhenEmpty() const { return true; }
    float Alpha() const { return alpha_; }
    float Part() const { return to_; }

private:
    const Sprite *frame_ = nullptr, *fill_ = nullptr, *flash_ = nullptr;
    float width_ = 0;          // of this owner's bar
    float from_ = 1, to_ = 1;  // parts of the whole
    float secondsSinceChange_ = 1000;
    float alpha_ = 0;
    bool flashes_ = false, isFading_ = false;
};

// With the number, over castles and the archers on a wall. It stays when nothing is left.
class HealthTextDisplay : public HealthDisplay {
public:
    float letterSize = 24;  // design pixels

    void Initialize(int health);
    void UpdateHealthCoreByTween(int currentHP, int maxHP, bool isDisplay);
    void Upgrade(int currentHp);  // the next level's

    void Describe(Fields& f) override;
    void Animate(float dt) override;
    void Draw(DrawList& list) override;

private:
    bool FadesWhenEmpty() const override { return false; }
    void Show(int health);
    void Pop(float seconds);
    bool IsInDanger() const { return Part() > 0 && Part() < 0.25f; }

    TextBlock text_;
    float popLeft_ = 0, popSeconds_ = 1, beat_ = 0;
};
