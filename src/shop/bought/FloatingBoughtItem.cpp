/*
 * Shows a short-lived copy of an icon or a text over a place in the menu. Created makes it
 * invisible, AssignData or AssignSkeleton puts it in place and fills it, and StartAnimation moves
 * and fades it until it destroys itself. The assigning has to come first, because the rise starts
 * from the position at that moment.
 */
#include "shop/bought/FloatingBoughtItem.h"

#include "engine/draw/Group.h"
#include "engine/draw/SkeletonRenderer.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "menu/MenuGUIController.h"

REGISTER_COMPONENT(FloatingBoughtItem);
REGISTER_COMPONENT(FloatingTextBoughtItem);
REGISTER_COMPONENT(FloatingTextBonusItem);

void FloatingItem::Created() {
    VellGameObject::Created();
    CanvasGroup_GC = object().GetOrAdd<Group>();
    CanvasGroup_GC->alpha = 0;
    // It floats over the menu, whose buttons must stay usable meanwhile.
    CanvasGroup_GC->blocksTouches = false;
}

void FloatingItem::PlaceOver(const UiRect& source) {
    object().SetParent(&MenuGUI().object());
    const std::array<Vec2, 4> corners = source.WorldCorners();
    // Corners 0 and 2 are taken as opposite ones, so half their sum is the middle: (0, 0) and (40,
    // 20) give (20, 10).
    transform().SetPosition((corners[0] + corners[2]) / 2);
    transform().SetScale(source.transform().Scale());
}

void FloatingItem::StartAnimation() {
    constexpr float RISE = 80, RISE_SECONDS = 1.35f, FADE_IN_SECONDS = 0.2f, FADE_OUT_SHARE = 0.3f, LIFE = 1.45f;
    CanvasGroup_GC->FadeTo(1, FADE_IN_SECONDS).Ease(Ease::Linear);
    Tween::PositionY(&object(), transform().Position().y + RISE, RISE_SECONDS).Ease(Ease::Linear);
    // The fade-out waits 1.35 * 0.7 = 0.945 s and takes 0.405 s, so it ends together with the
    // rise. LIFE leaves another 0.1 s before the object goes.
    CanvasGroup_GC->FadeTo(0, RISE_SECONDS * FADE_OUT_SHARE)
        .Delay(RISE_SECONDS * (1 - FADE_OUT_SHARE))
        .Ease(Ease::Linear);
    object().After(LIFE, [this] { DestroyFloatingItem(); });
}

void FloatingBoughtItem::Describe(Fields& f) {
    f("DisplayImg", DisplayImg, Needed);
    f("badge", badge_, Needed);
    f("quantity", quantity_, Needed);
    f("FireworkDusk", FireworkDusk, Needed);
}

void FloatingBoughtItem::AssignData(const Sprite* displaySprite, int quantity, const UiRect& positionObject) {
    PlaceOver(positionObject);
    DisplayImg->SetSprite(displaySprite);
    DisplayImg->rect().SetSize(positionObject.Size());
    quantity_->SetText("+" + std::to_string(quantity));
    // A quantity of 0 still writes "+0", but the hidden badge keeps it from showing.
    badge_->SetActive(quantity >= 1);
}

SkeletonRenderer& FloatingBoughtItem::AssignSkeleton(const UiRect& positionObject) {
    AssignData(nullptr, 0, positionObject);
    // The image is only switched off: its object, already placed and sized by AssignData, carries
    // the skeleton.
    DisplayImg->SetEnabled(false);
    return *DisplayImg->object().Add<SkeletonRenderer>();
}

void FloatingBoughtItem::StartAnimation() {
    FireworkDusk->Play();
    FloatingItem::StartAnimation();
}

void FloatingTextBoughtItem::Describe(Fields& f) {
    f("CostText", CostText, Needed);
    f("GemImg", GemImg, Needed);
}

// Common to paid and gained texts: both appear over the label and in its style.
void FloatingTextBoughtItem::Write(const std::string& text, Label& like) {
    PlaceOver(like.rect());
    CostText->SetStyle(like.Style());
    CostText->SetText(text);
}

void FloatingTextBoughtItem::AssignData(const std::string& text, Label& positionObject, bool isGem) {
    // "80" with a gem becomes "-80", "4.99" without one "-$ 4.99".
    Write((isGem ? "-" : "-$ ") + text, positionObject);
    // Measured after Write, as the size depends on the new text.
    CostText->rect().SetSize(CostText->ContentSize() + Vec2{8, 8});  // the gem hangs on its edge
    GemImg->SetAlpha(isGem ? 1 : 0);
}

void FloatingTextBonusItem::AssignData(const std::string& text, Label& positionObject, bool) {
    Write(text, positionObject);
    // The label's own size is used here, with no fitting to the text, since no gem has to follow
    // the edge.
    CostText->rect().SetSize(positionObject.rect().Size());
}

void FloatingTextBonusItem::AssignData(const std::string& text, Label& positionObject, Color color) {
    // The bool selects the other overload, which ignores its value.
    AssignData(text, positionObject, false);
    CostText->color = color;
}
