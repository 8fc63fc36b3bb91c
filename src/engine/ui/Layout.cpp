/*
 * Computes sizes and places for the children of layouts, and fits rectangles to their content. The
 * same Arrange serves both: without placing it only measures, for ContentSize and so for a
 * ContentFitter; with placing it also sets sizes and positions. ArrangeAll repeats this over all
 * elements until the size and tree versions stand still, while Rebuild does it at once for one
 * branch. The y axis points up, so lines and columns run towards smaller y.
 */
#include "engine/ui/Layout.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/ui/Elements.h"

REGISTER_COMPONENT(HorizontalLayout);
REGISTER_COMPONENT(VerticalLayout);
REGISTER_COMPONENT(GridLayout);
REGISTER_COMPONENT(ContentFitter);

void Layout::Describe(Fields& f) {
    f("align", align);
    f("spacing", spacing);
    // The Rect only carries four numbers through the field: its width and height hold right and
    // bottom. They are copied back afterwards, in case the field was read.
    Rect edges{padding.left, padding.top, padding.right, padding.bottom};
    f("padding", edges);
    padding = {edges.x, edges.y, edges.width, edges.height};
}

void Layout::Join(Element& element) {
    element.layout = this;
}

// The list is one reused member, so the returned reference holds only until the next call on this
// layout.
const std::vector<UiRect*>& Layout::Children() const {
    children_.clear();
    for (Object* child : object().Children())
        if (child->IsActiveSelf())
            if (UiRect* rect = child->Get<UiRect>().get(); rect && rect->InLayout()) children_.push_back(rect);
    return children_;
}

Vec2 Layout::ContentSize() const {
    const Vec2 content = Arrange(Children(), false);
    return {content.x + padding.left + padding.right, content.y + padding.top + padding.bottom};
}

void Layout::ArrangeNow() {
    Arrange(Children(), true);
}

Vec2 Layout::FreeSize() const {
    const Vec2 size = rect().Size();
    return {size.x - padding.left - padding.right, size.y - padding.top - padding.bottom};
}

Vec2 Layout::CornerOf(Vec2 content) const {
    const Rect own = rect().Local();
    // Negative when the content is larger than the room; a centred content then sticks out on both
    // sides. With 80 to spare in width, centre alignment moves it 40 from the left padding.
    const Vec2 free = FreeSize() - content;
    const Vec2 at = PivotOf(align);
    return {own.x + padding.left + free.x * at.x, own.yMax() - padding.top - free.y * (1 - at.y)};
}

// Its transform counts from the parent's pivot, whatever its anchors are.
void Layout::Put(UiRect& child, Vec2 upperLeft) {
    const Rect local = child.Local();
    // Local counts from the child's pivot: a child 100 wide with a central pivot has x at -50, so
    // a left edge at 10 needs position 60.
    const Vec2 place{upperLeft.x - local.x, upperLeft.y - local.yMax()};
    const Vec3 now = child.transform().LocalPosition();
    // Writes only a real change, and keeps the depth.
    if (now.xy() != place) child.transform().SetLocalPosition({place, now.z});
}

void RowLayout::Describe(Fields& f) {
    Layout::Describe(f);
    f("share", share);
    f("stretch", stretch);
    f("reversed", reversed);
}

Vec2 RowLayout::Arrange(const std::vector<UiRect*>& children, bool place) const {
    const bool isRow = axis_ == Horizontal;
    const auto along = [&](Vec2 v) { return isRow ? v.x : v.y; };
    const auto across = [&](Vec2 v) { return isRow ? v.y : v.x; };
    const auto combine = [&](float length, float breadth) {
        return isRow ? Vec2{length, breadth} : Vec2{breadth, length};
    };
    // Without this, the gaps would be minus one spacing and sharing would divide by zero.
    if (children.empty()) return {};

    const float gaps = spacing * float(children.size() - 1);
    // Only placing changes sizes; measuring takes the children as they are. With 320 free, three
    // children and spacing 10, each share is (320 - 20) / 3 = 100.
    if (place && (share || stretch)) {
        const Vec2 free = FreeSize();
        for (UiRect* child : children)
            child->SetSize(combine(share ? (along(free) - gaps) / float(children.size()) : along(child->Size()),
                                   stretch ? across(free) : across(child->Size())));
    }
    // Measured after the step above, so the new sizes count.
    float length = gaps, breadth = 0;
    for (const UiRect* child : children) {
        length += along(child->Size());
        breadth = std::max(breadth, across(child->Size()));
    }
    if (!place) return combine(length, breadth);

    Vec2 corner = CornerOf(combine(length, breadth));
    // For a row 0 is the top and 1 the bottom, for a column 0 is left and 1 right. A child 30 high
    // in a row 50 high stands 10 lower when centred.
    const float rest =
        isRow ? 1 - PivotOf(align).y : PivotOf(align).x;  // how far narrow ones stand from the first edge
    for (size_t i = 0; i < children.size(); ++i) {
        UiRect& child = *children[reversed ? children.size() - 1 - i : i];
        const float aside = (breadth - across(child.Size())) * rest;
        Put(child, isRow ? Vec2{corner.x, corner.y - aside} : Vec2{corner.x + aside, corner.y});
        (isRow ? corner.x : corner.y) += (isRow ? 1 : -1) * (along(child.Size()) + spacing);
    }
    return combine(length, breadth);
}

void GridLayout::Describe(Fields& f) {
    Layout::Describe(f);
    f("cell", cell);
    f("lineSpacing", lineSpacing);
    f("columns", columns);
}

Vec2 GridLayout::Arrange(const std::vector<UiRect*>& children, bool place) const {
    if (children.empty()) return {};
    // n cells have n - 1 gaps, so one spacing is added to the room: 320 free with cells of 100 and
    // spacing 10 gives 330 / 110 = 3. The 0.01 keeps a rounding error from losing the last cell,
    // and the lower bound prevents division by zero.
    const int fitting = int((FreeSize().x + spacing + 0.01f) / std::max(1.0f, cell.x + spacing));
    const int count = int(children.size()), inLine = std::max(1, columns > 0 ? columns : fitting);
    // Lines round up: 7 children at 3 in a line make 3 lines. Fewer children than a line holds
    // narrow the content, so that it is aligned by what is there.
    const int used = std::min(inLine, count), lines = (count + inLine - 1) / inLine;
    const Vec2 content{float(used) * (cell.x + spacing) - spacing, float(lines) * (cell.y + lineSpacing) - lineSpacing};
    if (!place) return content;

    const Vec2 start = CornerOf(content);
    for (int i = 0; i < count; ++i) {
        children[size_t(i)]->SetSize(cell);
        Put(*children[size_t(i)],
            {start.x + float(i % inLine) * (cell.x + spacing), start.y - float(i / inLine) * (cell.y + lineSpacing)});
    }
    return content;
}

void ContentFitter::Describe(Fields& f) {
    f("width", width);
    f("height", height);
    f("extra", extra);
}

void ContentFitter::Join(Element& element) {
    element.fitter = this;
}

// Takes the largest width and the largest height among the enabled parts, which may come from
// different ones. A side that is switched off keeps its present size.
void ContentFitter::FitNow() {
    Vec2 content;
    for (const auto& component : object().Components())
        if (const auto* part = dynamic_cast<const UiPart*>(component.get()); part && part->IsEnabled()) {
            const Vec2 needed = part->ContentSize();
            content = {std::max(content.x, needed.x), std::max(content.y, needed.y)};
        }
    const Vec2 now = rect().Size();
    rect().SetSize({width ? content.x + extra.x : now.x, height ? content.y + extra.y : now.y});
}

void Layout::ArrangeAll() {
    static uint32_t sizes = 0;
    static uint64_t tree = 0;
    Elements& elements = Elements::Now();
    // A size may depend on another that was given in the same pass; a few passes settle every sane nesting.
    for (int pass = 0; pass < 5 && (sizes != UiRect::SizeVersion() || tree != elements.Version()); ++pass) {
        // Noted before the pass, so that a size changed during it calls for another. If five
        // passes are not enough, the difference remains and the next call goes on.
        sizes = UiRect::SizeVersion();
        tree = elements.Version();
        const std::vector<Element>& all = elements.All();
        // Backwards, to reach inner elements before those around them, whose size may depend on
        // them.
        for (size_t i = all.size(); i-- > 0;) {
            // The fitter goes first, so that the layout places its children in the new size.
            if (all[i].fitter && all[i].fitter->IsEnabled()) all[i].fitter->FitNow();
            if (all[i].layout && all[i].layout->IsEnabled()) all[i].layout->ArrangeNow();
        }
    }
}

// Children come first here too, but fitter and layout of one object run in the order of its
// components.
static void ArrangeBelow(Object& object) {
    for (Object* child : object.Children())
        if (child->IsActiveSelf()) ArrangeBelow(*child);
    for (const auto& component : object.Components()) {
        if (!component->IsEnabled()) continue;
        if (auto* fitter = dynamic_cast<ContentFitter*>(component.get())) fitter->FitNow();
        if (auto* layout = dynamic_cast<Layout*>(component.get())) layout->ArrangeNow();
    }
}

void Layout::Rebuild(Object& object) {
    ArrangeBelow(object);
    ArrangeBelow(object);  // sizes that came from above in the first pass
}
