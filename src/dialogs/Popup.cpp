#include "dialogs/Popup.h"

#include <utility>

#include "engine/core/Tween.h"
#include "engine/draw/Group.h"

void Popup::Describe(Fields& f) {
    f("box", box_, Needed);
    f.Operation("Cancel", [this] { Cancel(); });
}

void Popup::Created() {
    object().SurviveSceneLoads();
    const Ref<Group> group = object().GetOrAdd<Group>();
    group->alpha = 0;
    group->FadeTo(1, 0.12f);
    Tween::Scale(box_, 1, 0.18f).From(0.85f).Ease(Ease::OutBack);
}

void Popup::Close() {
    if (std::exchange(isClosing_, true)) return;
    Get<Group>()->interactable = false;
    Tween::Scale(box_, 0.85f, 0.12f);
    Get<Group>()->FadeTo(0, 0.12f).Then([this] { object().Destroy(); });
}
