/*
 * Keeps the list of all living renderers and animates the active ones once in each animation
 * stage. Drawing goes through DrawFaded, which lays the tint and the alpha of the groups above
 * around whichever draw method it is given.
 */
#include "engine/draw/Renderer.h"

#include "engine/core/Event.h"
#include "engine/core/World.h"

namespace {
std::vector<Renderer*>& all = *new std::vector<Renderer*>;  // never destroyed: some may end with the program
uint64_t lastSerial = 0;

[[maybe_unused]] const bool added = (World::AddStage(World::Stage::Animation,
                                                     [](float dt) {
                                                         // Those made by a notice meanwhile begin with the next frame;
                                                         // nothing ends before this frame does.
                                                         for (size_t i = 0, count = all.size(); i < count; ++i) {
                                                             if (!all[i]->IsActive()) continue;
                                                             try {
                                                                 all[i]->Animate(dt);
                                                             } catch (...) {
                                                                 LogFailure(all[i]->object().Name());
                                                             }
                                                         }
                                                     }),
                                     true);

}  // namespace

Renderer::Renderer() : index_(all.size()), serial_(++lastSerial) {
    all.push_back(this);
}

Renderer::~Renderer() {
    // The last one fills the gap, so nothing has to be searched: of five, when number 1 goes,
    // number 4 moves there and takes 1 as its index_. The list is therefore not in the order of
    // making; the serial keeps that.
    all[index_] = all.back();
    all[index_]->index_ = index_;
    all.pop_back();
}

const std::vector<Renderer*>& Renderer::All() {
    return all;
}

void Renderer::Describe(Fields& f) {
    f("order", order);
    f("tint", tint);
    f("fadesAsOne", fadesAsOne);
}

bool Renderer::IsInInterface() const {
    return drawnByCanvas == World::TreeVersion();
}

Affine Renderer::SpritePlace() const {
    return IsInInterface() ? transform().ToWorld() : transform().ToWorld() * DESIGN_PIXEL;
}

void Renderer::DrawFaded(DrawList& list, float alpha, void (Renderer::*draw)(DrawList&)) {
    if (alpha <= 0 || tint.a <= 0) return;
    const bool asOne = fadesAsOne && alpha * tint.a < 1;
    // The whole alpha goes to the group and the parts are drawn at full tint alpha, so they cover
    // each other: 0.5 from the groups and a tint alpha of 0.5 make one group at 0.25. Otherwise
    // each part gets the 0.25 itself.
    if (asOne) list.BeginGroup(alpha * tint.a);
    const Color over = asOne ? tint.WithAlpha(1) : tint.WithAlpha(tint.a * alpha);
    list.PushTint(over);
    (this->*draw)(list);
    list.PopTint();
    if (asOne) list.EndGroup();
}
