// All elements of the interface as one flat list in drawing order. It is collected again only when something in the
// tree of objects has changed; drawing, layout and the search under a finger walk it.
#pragma once

#include <vector>

#include "engine/draw/DrawList.h"
#include "engine/draw/Group.h"
#include "engine/ui/UiRect.h"

class Canvas;
class ContentFitter;
class Graphic;
class Layout;
class Mask;
class Renderer;

struct Element {
    Object* object = nullptr;
    UiRect* rect = nullptr;
    Graphic* graphic = nullptr;
    Renderer* renderer = nullptr;  // skeletons, particles and the like
    Group* group = nullptr;
    Mask* mask = nullptr;
    Layout* layout = nullptr;
    ContentFitter* fitter = nullptr;
    Canvas* canvas = nullptr;
    int parent = -1;
    int end = 0;      // behind the last element below this one, without those lifted out of it
    float alpha = 1;  // of all groups down to here; 0: not seen
};

class Elements {
public:
    // Brought up to date by the call.
    static Elements& Now();

    void Draw(DrawList& list);  // all that stands on the screen
    void DrawInWorld(DrawList& list, const Canvas& canvas);
    // Front to back; the test returns true to end the search.
    template <class Test>
    void FindAt(Vec2 screen, Test test);
    const std::vector<Element>& All() const { return all_; }
    uint64_t Version() const { return version_; }

private:
    // What is drawn in one go: a canvas, without what was lifted out of it.
    struct Layer {
        Canvas* canvas;
        int first, end;
    };
    struct Lifted {
        Object* object;
        int parent;
        Canvas* canvas;
    };
    void Collect();
    void AddLayer(Object& object, int parent, Canvas& canvas);
    void Add(Object& object, int parent, Canvas& canvas);
    void FadeWithGroups(int first, int end, float outer);
    void DrawLayer(DrawList& list, const Layer& layer);
    void DrawElement(DrawList& list, const Element& element, float alpha) const;
    bool IsHit(const Element& element, Vec2 screen) const;

    std::vector<Element> all_;
    std::vector<Layer> layers_;
    std::vector<Lifted> lifted_;
    // What is open while a layer is drawn: a mask, or a group that fades as one picture.
    struct Open {
        int end;
        const Mask* mask;
    };
    std::vector<Open> open_;
    uint64_t version_ = 0;
};

template <class Test>
void Elements::FindAt(Vec2 screen, Test test) {
    for (size_t layer = layers_.size(); layer-- > 0;)
        for (int i = layers_[layer].end; i-- > layers_[layer].first;)
            if (IsHit(all_[size_t(i)], screen) && test(all_[size_t(i)])) return;
}
