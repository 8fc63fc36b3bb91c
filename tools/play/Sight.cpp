/*
 * Finds objects by name, works out where they lie on the screen and tells whether a finger would
 * hit them. Named walks the object tree along a path, while Reach and Touchable ask Pointer what
 * lies on top at a point. Everything is read from the live World and nothing is kept, so an answer
 * holds only until the game moves on.
 */
#include "Sight.h"

#include "engine/core/Input.h"
#include "engine/core/Text.h"
#include "engine/core/World.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Group.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"

namespace {

// Visits a parent before its children. With Inactive::LeftOut an inactive object hides all that is
// below it too, since its children are not walked.
template <class Visit>
void ForEachObject(const std::vector<Object*>& objects, Inactive inactive, const Visit& visit) {
    for (Object* object : objects) {
        if (inactive == Inactive::LeftOut && !object->IsActive()) continue;
        visit(*object);
        ForEachObject(object->Children(), inactive, visit);
    }
}

// After "text:" the whole caption must match, not a part of it; an object without a Label does not
// fit.
bool Fits(const Object& object, std::string_view name) {
    if (!name.starts_with("text:")) return object.Name() == name;
    const Ref<Label> label = object.Get<Label>();
    return label && label->Text() == name.substr(5);
}

// Climbs from the object until it meets top. Past the root the reference is null, which gives
// false, as does a null object to begin with.
bool IsAtOrBelow(Ref<Object> object, const Object& top) {
    while (object && object.get() != &top) object = object->Parent();
    return bool(object);
}

// Shares of its rectangle: 0.5, 0.5 is the middle.
Vec2 PointOf(const Object& object, Vec2 share) {
    // Without a UiRect the object stands in the world: its position goes through the camera and
    // the share plays no part, so every share gives the same point.
    const Ref<UiRect> rect = object.Get<UiRect>();
    if (!rect) {
        const Ref<Camera> camera = World::FindComponent<Camera>();
        return camera ? camera->ToScreen(object.transform.Position()) : object.transform.Position().xy();
    }
    const Rect local = rect->Local();
    return object.transform.ToWorld({local.x + local.width * share.x, local.y + local.height * share.y});
}

bool IsOnScreen(Vec2 point) {
    const Vec2 size = Input::ScreenSize();
    return point.x >= 0 && point.y >= 0 && point.x <= size.x && point.y <= size.y;
}

}  // namespace

// Each part between slashes is looked for at any depth below what the part before it has found.
// "Shop/Card#2" is the second Card below Shop, in the order of the tree. An empty target finds
// nothing.
std::vector<Ref<Object>> Sight::Named(const std::string& target, Inactive inactive) {
    std::vector<Ref<Object>> found;
    for (size_t begin = 0; begin < target.size();) {
        // A caption may itself hold "/" or "#", so "text:" takes all the rest of the target and
        // must be its last part.
        const bool isText = target.compare(begin, 5, "text:") == 0;
        const size_t end = isText ? target.size() : std::min(target.find('/', begin), target.size());
        const std::string_view step = std::string_view(target).substr(begin, end - begin);
        const size_t mark = isText ? std::string::npos : step.find('#');
        std::vector<Ref<Object>> next;
        const auto take = [&](Object& object) {
            if (Fits(object, step.substr(0, mark))) next.emplace_back(&object);
        };
        // Only the first part starts at the roots. Later parts start from what was found, so once
        // a part matches nothing the result stays empty.
        if (begin == 0) ForEachObject(World::Roots(), inactive, take);
        for (const Ref<Object>& above : found) ForEachObject(above->Children(), inactive, take);
        if (mark != std::string::npos) {
            // Numbers count from 1, so "#2" takes index 1. "#0" wraps round to the largest size_t,
            // which is past the end and finds nothing.
            const size_t index = size_t(Text::ToInt(step.substr(mark + 1), 0)) - 1;
            next = index < next.size() ? std::vector{next[index]} : std::vector<Ref<Object>>{};
        }
        found = std::move(next);
        begin = end + 1;
    }
    return found;
}

Vec2 Sight::Middle(const Object& object) {
    return PointOf(object, {0.5f, 0.5f});
}

bool Sight::IsSeen(const Object& object) {
    float alpha = 1;
    for (const Object* above = &object; above != nullptr; above = above->Parent().get()) {
        if (const Ref<Group> group = above->Get<Group>()) alpha *= group->alpha;
        if (const Ref<Canvas> canvas = above->Get<Canvas>(); canvas && !canvas->IsEnabled()) return false;
    }
    const Vec3 scale = object.transform.Scale();
    return object.IsActive() && alpha > 0.1f && scale.x * scale.y != 0 && IsOnScreen(Middle(object));
}

// Tries the middle first and then points nearer the edges, so an object that is partly covered can
// still be touched. The result is empty when none of the points is free.
std::optional<Vec2> Sight::Reach(Object& object) {
    constexpr Vec2 SHARES[] = {{0.5f, 0.5f}, {0.25f, 0.5f}, {0.75f, 0.5f}, {0.5f, 0.25f}, {0.5f, 0.75f},
                               {0.1f, 0.5f}, {0.9f, 0.5f},  {0.5f, 0.05f}, {0.5f, 0.95f}};
    const Ref<Object> button = Pointer::FindHandler(&object, PointerKind::Click);  // a caption is part of its button
    for (const Vec2 share : SHARES) {
        const Vec2 point = PointOf(object, share);
        if (!IsOnScreen(point)) continue;
        const Ref<Object> top = Pointer::TopAt(point);
        if (!top) {
            if (!object.Get<UiRect>()) return point;  // it stands in the world, and nothing lies over it
            continue;
        }
        const Ref<Object> taker = Pointer::FindHandler(top, PointerKind::Click);
        // An object that takes clicks itself must be the one to get this one, so a smaller button
        // lying on it does not count. For other objects the top one must belong to them or lead to
        // the same button.
        if (button == &object ? taker == button : IsAtOrBelow(top, object) || (button && taker == button)) return point;
    }
    return std::nullopt;
}

std::string Sight::PathOf(const Object& object) {
    return object.Parent() ? PathOf(*object.Parent()) + "/" + object.Name() : object.Name();
}

std::string Sight::TextBelow(const Object& object) {
    std::string text;
    object.ForEachInChildren<Label>([&](Label& label) {
        if (!label.IsActive() || label.Text().empty() || !IsSeen(label.object())) return;
        text += (text.empty() ? "" : "\n") + label.Text();
    });
    return text;
}

std::vector<Ref<Object>> Sight::Touchable() {
    std::vector<Ref<Object>> found;
    ForEachObject(World::Roots(), Inactive::LeftOut, [&](Object& object) {
        if (!object.Get<UiRect>()) return;
        // The handler must be the object itself; otherwise the captions and pictures within a
        // button would be listed beside it.
        const bool takesTaps = Pointer::FindHandler(&object, PointerKind::Click) == &object ||
                               Pointer::FindHandler(&object, PointerKind::Down) == &object;
        if (takesTaps && Reach(object)) found.emplace_back(&object);
    });
    return found;
}
