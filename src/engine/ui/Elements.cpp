/*
 * Flattens the trees below the canvases into one list, parents before children, and draws or
 * searches it by layers. Now() collects again when the tree or the canvases changed, so indexes
 * into the list hold just until then. Before drawing, group alphas are multiplied down the list;
 * DrawLayer then walks a range and uses a stack to close groups and masks where their elements
 * end. The touch test climbs the parent indexes instead.
 */
#include "engine/ui/Elements.h"

#include <algorithm>
#include <tuple>

#include "engine/core/World.h"
#include "engine/draw/Picture.h"
#include "engine/draw/Renderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"

Elements& Elements::Now() {
    static Elements elements;
    const uint64_t version = uint64_t(World::TreeVersion()) << 32 | Canvas::Version();
    if (elements.version_ != version) {
        elements.version_ = version;
        elements.Collect();
    }
    return elements;
}

void Elements::Collect() {
    all_.clear();
    layers_.clear();
    for (Canvas* canvas : Canvas::All()) {
        if (!canvas->object().IsActive()) continue;
        const Ref<Object> parent = canvas->object().Parent();
        // Reached from the outer canvas instead, as part of its layer or lifted out of it.
        if (parent && parent->GetInParents<Canvas>()) continue;
        AddLayer(canvas->object(), -1, *canvas);
        // What was lifted out of it, and what out of that.
        for (size_t i = 0; i < lifted_.size(); ++i) AddLayer(*lifted_[i].object, lifted_[i].parent, *lifted_[i].canvas);
        lifted_.clear();
    }
    // World canvases come first, so the search from the back meets the screen ones before them.
    // Equal orders keep the order of collection.
    std::ranges::sort(layers_, {}, [](const Layer& layer) {
        return std::tuple(!layer.canvas->IsInWorld(), layer.canvas->Order(), layer.first);
    });
}

void Elements::AddLayer(Object& object, int parent, Canvas& canvas) {
    const int first = int(all_.size());
    Add(object, parent, canvas);
    layers_.push_back({&canvas, first, int(all_.size())});
}

void Elements::Add(Object& object, int parent, Canvas& canvas) {
    Element element;
    element.object = &object;
    element.parent = parent;
    element.canvas = &canvas;
    for (const auto& component : object.Components()) {
        if (auto* part = dynamic_cast<UiPart*>(component.get())) {
            if (auto* own = dynamic_cast<Canvas*>(part);
                own && own != &canvas && own->IsEnabled() && !canvas.IsInWorld()) {
                // The index of the outer parent is kept for fading and touches. Without the test
                // for own != &canvas the object would be lifted again when its own layer is added.
                lifted_.push_back({&object, parent, own});
                return;
            }
            part->Join(element);
        } else if (auto* rect = dynamic_cast<UiRect*>(component.get())) {
            element.rect = rect;
        } else if (auto* group = dynamic_cast<Group*>(component.get())) {
            element.group = group;
        } else if (auto* renderer = dynamic_cast<Renderer*>(component.get()); renderer && parent != -1) {
            // The test for parent != -1 keeps out a renderer on a top object, such as the one that
            // draws a world canvas and would end up calling itself.
            element.renderer = renderer;
            renderer->drawnByCanvas = World::TreeVersion();
        }
    }
    const int index = int(all_.size());
    all_.push_back(element);
    for (Object* child : object.Children())
        if (child->IsActive()) Add(*child, index, canvas);
    // Indexed anew, since adding the children may have moved the vector's storage. A panel at 3
    // with two childless children at 4 and 5 gets end 6.
    all_[size_t(index)].end = int(all_.size());
}

void Elements::FadeWithGroups(int first, int end, float outer) {
    for (int i = first; i < end; ++i) {
        Element& element = all_[size_t(i)];
        // The parent stands earlier in the list, so one pass forward is enough. Two nested groups
        // at 0.5 give 0.25.
        element.alpha = element.parent < 0 ? outer : all_[size_t(element.parent)].alpha;
        if (element.group && element.group->IsEnabled()) element.alpha *= Clamp01(element.group->alpha);
    }
}

void Elements::Draw(DrawList& list) {
    // Over the whole list at once, since a lifted layer takes its alpha from a parent in another
    // layer.
    FadeWithGroups(0, int(all_.size()), 1);
    for (const Layer& layer : layers_)
        if (!layer.canvas->IsInWorld() && layer.canvas->IsEnabled()) DrawLayer(list, layer);
}

void Elements::DrawInWorld(DrawList& list, const Canvas& canvas) {
    for (const Layer& layer : layers_) {
        if (layer.canvas != &canvas) continue;
        const Ref<Object> parent = canvas.object().Parent();
        FadeWithGroups(layer.first, layer.end, parent ? GroupAlpha(*parent) : 1);
        return DrawLayer(list, layer);
    }
}

void Elements::DrawLayer(DrawList& list, const Layer& layer) {
    const auto close = [&](int at) {
        for (; !open_.empty() && open_.back().end <= at; open_.pop_back())
            open_.back().mask ? open_.back().mask->End(list) : list.EndGroup();
    };
    for (int i = layer.first; i < layer.end;) {
        close(i);
        const Element& element = all_[size_t(i)];
        // Skips the whole branch, which also keeps the division below from meeting a parent with
        // alpha 0.
        if (element.alpha <= 0) {
            i = element.end;
            continue;
        }
        const bool isFirst = i == layer.first;
        // The parent's share is already applied by its open group: for 0.5 inside 0.5, 0.25 / 0.5
        // leaves 0.5. For the first element no outer group is open in this layer, so it takes its
        // full alpha.
        const float above = isFirst ? 1 : all_[size_t(element.parent)].alpha, own = element.alpha / above;
        ++i;
        // A panel fades as one picture, or what it holds would show through.
        if (own < 1 && element.end > i) {
            list.BeginGroup(own);
            open_.push_back({element.end, nullptr});
            DrawElement(list, element, 1);
        } else {
            DrawElement(list, element, own);
        }
        // Begun after the element was drawn, so a mask does not cut its own picture. Pushed after
        // the group, it is closed before it.
        if (element.mask && element.mask->IsEnabled() && element.end > i) {
            element.mask->Begin(list, element.object->transform.ToWorld());
            open_.push_back({element.end, element.mask});
        }
    }
    close(layer.end);
}

void Elements::DrawElement(DrawList& list, const Element& element, float alpha) const {
    Picture::Guarded(list, element.object->Name(), [&] {
        if (element.renderer && element.renderer->IsEnabled()) element.renderer->DrawFaded(list, alpha);
        if (!element.graphic || !element.graphic->IsEnabled()) return;
        if (alpha < 1) list.PushTint({1, 1, 1, alpha});
        element.graphic->Draw(list, element.object->transform.ToWorld());
        if (alpha < 1) list.PopTint();
    });
}

bool Elements::IsHit(const Element& element, Vec2 screen) const {
    if (!element.graphic || !element.graphic->takesTouches || !element.graphic->IsEnabled()) return false;
    if (!element.rect || !element.canvas->IsEnabled()) return false;
    const Vec2 point = element.canvas->FromScreen(screen);
    if (!element.rect->Contains(point)) return false;
    bool isCut = true;  // by the masks above, up to where it was lifted out of them
    for (const Element* above = &element;;) {
        if (above->group && above->group->IsEnabled() && !above->group->blocksTouches) return false;
        // Cleared after a mask on the canvas object had its turn, so that one still cuts what is
        // below it; masks further up do not. Groups go on counting to the top.
        if (&above->canvas->object() == above->object) isCut = false;
        if (above->parent < 0) return true;
        above = &all_[size_t(above->parent)];
        if (isCut && above->mask && above->mask->IsEnabled() && !above->rect->Contains(point)) return false;
    }
}
