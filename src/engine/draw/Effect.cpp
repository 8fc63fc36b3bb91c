/*
 * Passes Play, Stop, Clear and Restart on from one effect to those on the objects below it, where
 * the Self methods of each kind do the work; IsAlive asks the same effects whether one still
 * lives.
 */
#include "engine/draw/Effect.h"

namespace {

// The effect itself first, then all effects of the objects below, inactive ones too.
template <class Action>
void ForEach(const Effect& effect, Below below, Action action) {
    action(const_cast<Effect&>(effect));
    if (below == Below::LeftOut) return;
    for (const Object* child : effect.object().Children()) child->ForEachInChildren<Effect>(action, Inactive::Included);
}

}  // namespace

void Effect::Describe(Fields& f) {
    Renderer::Describe(f);
    f("playsAtOnce", playsAtOnce);
    f.Operation("Play", [this] { Play(); });
    f.Operation("Stop", [this] { Stop(); });
    f.Operation("Restart", [this] { Restart(); });
}

void Effect::Enabled() {
    // Effects below decide by their own playsAtOnce.
    if (playsAtOnce) Restart(Below::LeftOut);
}

void Effect::Play(Below below) {
    ForEach(*this, below, [](Effect& effect) { effect.PlaySelf(); });
}

void Effect::Stop(Below below) {
    ForEach(*this, below, [](Effect& effect) { effect.StopSelf(); });
}

void Effect::Clear(Below below) {
    ForEach(*this, below, [](Effect& effect) { effect.ClearSelf(); });
}

void Effect::Restart(Below below) {
    ForEach(*this, below, [](Effect& effect) {
        // The stop comes first: a kind such as Particles ignores PlaySelf while it plays, and
        // would not go through its start again.
        effect.StopSelf();
        effect.ClearSelf();
        effect.PlaySelf();
    });
}

bool Effect::IsAlive(Below below) const {
    bool alive = false;
    ForEach(*this, below, [&](const Effect& effect) { alive |= effect.IsSelfAlive(); });
    return alive;
}
