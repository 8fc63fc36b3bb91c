#include "Subject.h"

#include <cstdio>
#include <sstream>

#include "engine/core/Input.h"
#include "engine/core/World.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DebugDraw.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"

namespace {

std::vector<std::string> Split(const std::string& list) {
    std::vector<std::string> parts;
    std::istringstream in(list);
    for (std::string part; std::getline(in, part, ',');) parts.push_back(part);
    return parts;
}

}  // namespace

bool Subject::Take(const std::string& option, const std::string& value) {
    if (option == "--look") look_ = value;
    else if (option == "--anim") animations_ = value;
    else if (option == "--zoom") zoom_ = std::strtof(value.c_str(), nullptr);
    else if (option == "--show") DebugDraw::Show(value);
    else return false;
    return true;
}

bool Subject::Start() {
    const bool isThere = kind_ == "scene" ? StartScene() : kind_ == "template" ? StartTemplate() : kind_ == "sprite" && StartSprites();
    if (!isThere) std::fprintf(stderr, "no %s is called %s\n", kind_.c_str(), name_.c_str());
    return isThere;
}

void Subject::Look() const {
    const Ref<Camera> camera = Object::Create("ViewCamera")->Add<Camera>();
    camera->size /= std::max(zoom_, 0.01f);
    camera->background = Color::Hex(0x6fae4e);  // grass, on which most things are seen
}

bool Subject::StartScene() const {
    Scenes::Load(name_);
    World::Step();
    return Scenes::IsLoaded(name_);
}

bool Subject::StartTemplate() const {
    const Template* kind = Template::Find(name_);
    if (kind == nullptr) return false;
    Look();
    const Ref<Object> object = Instantiate(kind);
    // An element of the interface needs a canvas to stand on.
    if (object->Get<UiRect>() && !object->Get<Canvas>()) {
        const Ref<Object> canvas = Object::Create("ViewCanvas");
        canvas->Add<Canvas>();
        canvas->transform.SetLocalScale({zoom_, zoom_, 1});
        object->SetParent(canvas);
    }
    return true;
}

// In rows, as large as drawn.
bool Subject::StartSprites() const {
    Look();
    const Vec2 room = Input::ScreenSize() / (100 * zoom_);
    Vec2 corner{-room.x / 2, room.y / 2};
    float height = 0;
    for (const std::string& name : Split(name_)) {
        const Ref<SpriteRenderer> renderer = Object::Create(name)->Add<SpriteRenderer>();
        renderer->SetSprite(name);
        const Sprite& sprite = *renderer->GetSprite();
        const Vec2 size = sprite.size / 100, pivot = sprite.pivot / 100;
        if (corner.x + size.x > room.x / 2) {
            corner = {-room.x / 2, corner.y - height - 0.1f};
            height = 0;
        }
        renderer->transform().SetLocalPosition(corner + Vec2{pivot.x, pivot.y - size.y});
        corner.x += size.x + 0.1f;
        height = std::max(height, size.y);
    }
    return true;
}
