// What was bought or claimed shows once more over its place in the menu, rises, fades and ends. Each has a template of
// its name:
//
//     const auto icon = Instantiate(Template::Find("FloatingBoughtItem"))->Get<FloatingBoughtItem>();
//     icon->AssignData(sprite, 0, picture.rect());
//     icon->StartAnimation();
#pragma once

#include "foundation/VellGameObject.h"

class Group;
class Image;
class Label;
class SkeletonRenderer;
struct Sprite;

class FloatingItem : public VellGameObject {
public:
    void Created() override;
    virtual void StartAnimation();
    void DestroyFloatingItem() { DestroyVellGameObject(); }

protected:
    void PlaceOver(const UiRect& source);  // in front of the whole menu, as large as that is seen

private:
    Ref<Group> CanvasGroup_GC;
};

class FloatingBoughtItem : public FloatingItem {
public:
    void Describe(Fields& f) override;
    void AssignData(const Sprite* displaySprite, int quantity, const UiRect& positionObject);  // below 1: no badge
    SkeletonRenderer& AssignSkeleton(const UiRect& positionObject);  // for what is no sprite: the caller fills it
    void StartAnimation() override;

private:
    Ref<Image> DisplayImg;
    Ref<Object> badge_;
    Ref<Label> quantity_;
    Ref<Effect> FireworkDusk;
};

// A price that was paid: "-80" with a gem, or "-$ 4.99".
class FloatingTextBoughtItem : public FloatingItem {
public:
    void Describe(Fields& f) override;
    virtual void AssignData(const std::string& text, Label& positionObject, bool isGem);

protected:
    void Write(const std::string& text, Label& like);

    Ref<Label> CostText;
    Ref<Image> GemImg;
};

// An amount that was gained, as it is given.
class FloatingTextBonusItem : public FloatingTextBoughtItem {
public:
    void AssignData(const std::string& text, Label& positionObject, bool isGem) override;
    void AssignData(const std::string& text, Label& positionObject, Color color);
};
