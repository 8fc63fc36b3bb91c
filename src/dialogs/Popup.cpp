/*
 * Keeps the boxes in the order in which they were opened and moves each through Away, Open and
 * Leaving. SetState enters a box into the shared list; leaving it needs no call, since every look
 * at the list first clears out what is gone or away. PopIn and PopOut animate the box and its
 * group.
 */
#include "dialogs/Popup.h"

#include <vector>

#include "engine/draw/Group.h"
#include "engine/ui/Pointer.h"

// In the order in which they came.
static std::vector<Ref<Popup>>& InSight() {
    static std::vector<Ref<Popup>> popups;
    std::erase_if(popups, [](const Ref<Popup>& popup) { return !popup || !popup->IsInSight(); });
    return popups;
}

Ref<Popup> Popup::Front() {
    const std::vector<Ref<Popup>>& popups = InSight();
    const auto last = std::find_if(popups.rbegin(), popups.rend(), [](const auto& popup) { return popup->IsOpen(); });
    return last == popups.rend() ? nullptr : *last;
}

bool Popup::IsAnyInSight() {
    return !InSight().empty();
}

void Popup::WithdrawAll() {
    // Walks a copy, because withdrawing a popup can change the list itself.
    for (const Ref<Popup>& popup : std::vector(InSight()))
        if (popup && popup->IsOpen()) popup->Withdraw();
}

void Popup::Describe(Fields& f) {
    f("SubPnl", SubPnl, Needed);
    f.Operation("Cancel", [this] { Cancel(); });
}

void Popup::SetState(State state) {
    if (IsOpen() && state != State::Open) Pointer::TellClosed();
    if (!IsOpen() && state == State::Open) Pointer::TellMoving(object(), 0);
    state_ = state;
    if (state != State::Open) return;
    std::vector<Ref<Popup>>& popups = InSight();
    // A popup that is opened again moves to the back of the list, and so to the front of the
    // screen's order.
    std::erase(popups, Ref<Popup>(this));
    popups.push_back(this);
}

void Popup::PopIn(const Motion& from) {
    object().SetActive(true);
    SetState(State::Open);
    Group& group = *object().GetOrAdd<Group>();
    // A fade-out still running would otherwise end in Away and OnGone while the box is open again.
    Tween::DropAll(group);
    Tween::DropAll(SubPnl->transform);
    group.interactable = true;
    group.alpha = 0;
    group.FadeTo(1, 0.12f);
    Tween::Scale(SubPnl, 1, from.seconds).From(from.scale).Delay(from.delay).Ease(from.ease);
}

void Popup::PopOut(const Motion& to) {
    if (!IsOpen()) return;
    SetState(State::Leaving);
    Group& group = *Get<Group>();
    Tween::DropAll(group);
    Tween::DropAll(SubPnl->transform);
    group.interactable = false;
    Tween::Scale(SubPnl, to.scale, to.seconds).Ease(to.ease);
    group.FadeTo(0, to.seconds).Then([this] {
        // Set before OnGone, which may destroy the object.
        SetState(State::Away);
        OnGone();
    });
}

void Sheet::Created() {
    Popup::Created();
    object().SurviveSceneLoads();
    PopIn({0.85f, 0.18f, Ease::OutBack});
}
