/*
 * Keeps one element of the menu touchable while a full-screen image takes the other touches, and
 * sends the hand to it. Show and Hide only set the state; Update compares it each frame with
 * dialogs, reach and the element's activity, and calls Lift or Lower on a change. Lift starts the
 * routine that dims and then points. Lower undoes all of this from the stored step, so it has to
 * run before that step is replaced.
 */
#include "tutorial/menu/StepHighlight.h"

#include "cards/collection/CardTouches.h"
#include "dialogs/DialogController.h"
#include "engine/core/Input.h"
#include "engine/core/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "menu/MenuGUIController.h"
#include "menu/home/StartBattleTabGUINew.h"
#include "menu/tabs/MenuSelectTab.h"
#include "tutorial/menu/MenuPointer.h"

REGISTER_COMPONENT(StepHighlight);

constexpr float DIM = 0.8f, FADE_SECONDS = 0.15f, LONGEST_PAYOUT = 5;

static bool IsPayingOut() {
    return StartBattleTabGUINew::Instance && StartBattleTabGUINew::Instance->IsPayingOut();
}

static MenuPointer& Hand() {
    return *MenuGUI().TutHand->Get<MenuPointer>();
}

// A tab's button is as wide as when it is open.
static Ref<UiRect> TouchablePartOf(Ref<UiRect> element) {
    const Ref<MenuSelectTab> tab = element->Get<MenuSelectTab>();
    return tab ? tab->TabButton->Get<UiRect>() : element;
}

void StepHighlight::Describe(Fields& f) {
    f("FillImg", FillImg, Needed);
    f("liftOrder", liftOrder_, Needed);
}

void StepHighlight::Show(const Step& step) {
    // Lower still needs the old step, to switch off the highlight of its card.
    Lower();
    step_ = step;
    secondsOutOfReach_ = 0;
    isOpen_ = bool(step.element);  // with nothing to point at, nobody is locked in
    FillImg->SetAlpha(0);
    // Applied at once, so that touches are blocked, or freed, without waiting for the next frame.
    Update(0);
}

void StepHighlight::Hide(std::function<void()> then) {
    Lower();
    step_ = {};
    secondsOutOfReach_ = 0;
    // Open without an element: the image stays active and takes touches even when it has faded
    // out.
    isOpen_ = true;
    Update(0);
    FillImg->FadeTo(0, FADE_SECONDS).Then(std::move(then));
}

void StepHighlight::Close() {
    Show({});
}

void StepHighlight::Update(float dt) {
    // Time behind a dialog does not count as out of reach.
    if (step_.element && !IsBehindDialog()) WatchReach(dt);
    const bool isAside = isOpen_ && (IsBehindDialog() || IsLost());
    FillImg->object().SetActive(isOpen_ && !isAside);
    if (!step_.element) return;
    const bool isUp = !isAside && Lifted()->IsActive();
    if (isUp && !isUp_) Lift();
    if (isUp || !isUp_) return;
    // Lower drops the image's tweens, so the fade has to come after it. The step is kept, and the
    // element is lifted again when it is back.
    Lower();
    FillImg->FadeTo(0, FADE_SECONDS);  // what the touch has set off is seen
}

// Counts the time in which a finger on the element would meet only the dimming, or be off the screen.
void StepHighlight::WatchReach(float dt) {
    const UiRect& target = *PointedAt();
    const Vec2 middle = target.transform().ToWorld(target.Local().Center()), screen = Input::ScreenSize();
    const Ref<Object> top = Rect{0, 0, screen.x, screen.y}.Contains(middle) ? Pointer::TopAt(middle) : nullptr;
    // Something else on top, such as a passing card, leaves the count as it is; only the lifted
    // object or a part of it resets it. Once the image has stepped aside it no longer covers the
    // element, so the count can return to zero and the highlight come back.
    if (!top || top == &FillImg->object()) secondsOutOfReach_ += dt;
    for (Ref<Object> part = top; part; part = part->Parent())
        if (part == Lifted()) secondsOutOfReach_ = 0;
}

bool StepHighlight::IsLost() const {
    constexpr float PATIENCE = 3;  // longer than a card flies or a page slides
    return secondsOutOfReach_ > PATIENCE;
}

bool StepHighlight::IsBehindDialog() const {
    const DialogController& dialogs = *DialogController::Instance;
    if (!step_.element || !dialogs.IsDialogActive()) return false;
    const Ref<IDialogGUIPanel> own = step_.element->object().GetInParents<IDialogGUIPanel>();
    // An element on a page has no dialog of its own, so any active dialog stands in front of it.
    // One inside a dialog is hidden only when its own is not active.
    return !own || !dialogs.CheckIDialogActive(own->DialogID);
}

Ref<Object> StepHighlight::Lifted() const {
    // A card's highlight is switched off until the hand comes, so the card around it is what gets
    // raised and tested for activity.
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
        co_await Seconds{step_.delay};
        float waited = 0;
        // Whoever touches something meanwhile learns at once what is asked of him.
        while (step_.followsPayout && IsPayingOut() && waited < LONGEST_PAYOUT && Input::Touches().empty()) {
            co_await NextFrame{};
            waited += World::DeltaTime();
        }
        FillImg->FadeTo(step_.isCard ? 0 : DIM, FADE_SECONDS);
        // Time spent on the payout counts towards the hand's delay: with handDelay 2 and 1.5 s
        // waited, 0.5 s remains after the fade; with 3 s waited, none.
        co_await Seconds{FADE_SECONDS + std::max(0.0f, step_.handDelay - waited)};
    }
    // The element may have gone during the waits above.
    if (!step_.element) co_return;
    if (step_.isCard) step_.element->object().SetActive(true);
    isPointing_ = true;
    Hand().DisplayCardTutHandAnimation(true, TouchablePartOf(PointedAt()), step_.isHandTurned ? 180 : 0,
                                       !step_.isHandTurned);
}

void StepHighlight::Lower() {
    StopRoutines(*this);
    Tween::DropAll(*FillImg);
    // Without a lift the shared hand is left alone, as something else may be using it. Routine and
    // fade are stopped before this test because Hide fades with nothing lifted.
    if (!std::exchange(isUp_, false)) return;
    isPointing_ = false;
    Hand().HideCardTutHandAnim();
    if (lift_) lift_->Remove();
    if (heldDrag_) heldDrag_->SetEnabled(true);
    if (step_.isCard && step_.element) step_.element->object().SetActive(false);
}
