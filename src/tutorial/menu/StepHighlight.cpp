#include "tutorial/menu/StepHighlight.h"

#include "cards/collection/CardTouches.h"
#include "dialogs/DialogController.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "menu/MenuGUIController.h"
#include "tutorial/menu/MenuPointer.h"

REGISTER_COMPONENT(StepHighlight);

constexpr float DIM = 0.8f, FADE_SECONDS = 0.15f;

static MenuPointer& Hand() {
    return *MenuGUI().TutHand->Get<MenuPointer>();
}

void StepHighlight::Describe(Fields& f) {
    f("FillImg", FillImg, Needed);
    f("liftOrder", liftOrder_, Needed);
}

void StepHighlight::Show(const Step& step) {
    Lower();
    step_ = step;
    isOpen_ = bool(step.element);  // with nothing to point at, nobody is locked in
    FillImg->SetAlpha(0);
    Update(0);
}

void StepHighlight::Hide(std::function<void()> then) {
    Lower();
    step_ = {};
    isOpen_ = true;
    Update(0);
    FillImg->FadeTo(0, FADE_SECONDS).Then(std::move(then));
}

void StepHighlight::Close() {
    Show({});
}

void StepHighlight::Update(float) {
    const bool isAside = isOpen_ && IsBehindDialog();
    FillImg->object().SetActive(isOpen_ && !isAside);
    if (!step_.element) return;
    const bool isUp = !isAside && Lifted()->IsActive();
    if (isUp && !isUp_) Lift();
    if (isUp || !isUp_) return;
    Lower();
    FillImg->FadeTo(0, FADE_SECONDS);  // what the touch has set off is seen
}

bool StepHighlight::IsBehindDialog() const {
    const DialogController& dialogs = *DialogController::Instance;
    if (!step_.element || !dialogs.IsDialogActive()) return false;
    const Ref<IDialogGUIPanel> own = step_.element->object().GetInParents<IDialogGUIPanel>();
    return !own || !dialogs.CheckIDialogActive(own->DialogID);
}

Ref<Object> StepHighlight::Lifted() const {
    return step_.isCard || step_.liftsParent ? step_.element->object().Parent() : &step_.element->object();
}

Ref<UiRect> StepHighlight::PointedAt() const {
    return step_.isCard ? Lifted()->Find("Content")->Get<UiRect>() : step_.element;
}

void StepHighlight::Lift() {
    isUp_ = true;
    lift_ = Lifted()->Add<Canvas>();
    lift_->SetOrder(liftOrder_);
    // A card that is carried off would change the deck that the next battle's lesson counts on.
    heldDrag_ = Lifted()->Get<DragHandelerCollection>();
    if (heldDrag_) heldDrag_->SetEnabled(false);
    StartRoutine(*this, Appear());
}

Routine StepHighlight::Appear() {
    if (step_.isAtOnce) {
        FillImg->SetAlpha(DIM);
    } else {
        FillImg->FadeTo(step_.isCard ? 0 : DIM, FADE_SECONDS).Delay(step_.delay);
        co_await Seconds{step_.delay + FADE_SECONDS + step_.handDelay};
    }
    if (!step_.element) co_return;
    if (step_.isCard) step_.element->object().SetActive(true);
    isPointing_ = true;
    Hand().DisplayCardTutHandAnimation(true, PointedAt(), step_.isHandTurned ? 180 : 0, !step_.isHandTurned);
}

void StepHighlight::Lower() {
    StopRoutines(*this);
    Tween::DropAll(*FillImg);
    if (!std::exchange(isUp_, false)) return;
    isPointing_ = false;
    Hand().HideCardTutHandAnim();
    if (lift_) lift_->Remove();
    if (heldDrag_) heldDrag_->SetEnabled(true);
    if (step_.isCard && step_.element) step_.element->object().SetActive(false);
}
