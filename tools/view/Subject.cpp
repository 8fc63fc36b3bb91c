/*
 * Builds the thing to be looked at from the options of the command line. Describe ties the options
 * to members, then Start picks a builder by kind. Some builders load a scene; the others create
 * objects and get a camera from Look. A name that can't be found makes Start return false, and
 * Missing words the message for it, while a wrong act or look of a unit throws.
 */
#include "Subject.h"

#include <algorithm>
#include <array>
#include <sstream>

#include "battle/client/GameManagerController.h"
#include "battle/net/PipeCommandController.h"
#include "debug/UnitGallery.h"
#include "engine/core/Input.h"
#include "engine/core/World.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DebugDraw.h"
#include "engine/draw/SkeletonRenderer.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/StoredSettings.h"

namespace {

// An empty list gives no parts at all, which callers use as "nothing was given". Two commas in a
// row give an empty part between them.
std::vector<std::string> Split(const std::string& list) {
    std::vector<std::string> parts;
    std::istringstream in(list);
    for (std::string part; std::getline(in, part, ',');) parts.push_back(part);
    return parts;
}

}  // namespace

// The options write into members and one handler keeps this, so the subject must still exist when
// the line is parsed.
void Subject::Describe(CommandLine& line) {
    line.Option("kind", kind_, "scene, template, skeleton, field, unit, replay, sprite");
    line.Option("name", name_, "of what is looked at");
    line.Require("kind");
    line.Require("name");
    line.Option("--look", look_, "skeleton, unit: red+golden");
    line.Option("--anim", animations_, "skeleton, field: a,b");
    line.Option("--units", units_, "field: a,b,... on both sides");
    line.Option("--act", act_, "unit: AttackWall, Stand, Walk, Bound, Death ...");
    line.Option("--zoom", zoom_, "template, sprite: larger");
    // The comma operator sets the color and then gives back whether the answer was yes; another
    // answer returns false.
    const auto darken = [this](const std::string& answer) { return color_ = Color::Hex(0x000000), answer == "yes"; };
    line.Option("--dark", darken, "field: yes shows the units as shapes");
    line.Option(
        "--show", [](const std::string& layer) { return DebugDraw::Show(layer), true; }, "a layer of debug drawing");
}

// An unknown kind ends in false as well, just like a name that isn't found.
bool Subject::Start() {
    return kind_ == "scene"      ? StartScene()
           : kind_ == "template" ? StartTemplate()
           : kind_ == "skeleton" ? StartSkeleton()
           : kind_ == "unit"     ? StartUnits()
           : kind_ == "replay"   ? StartReplay()
           : kind_ == "field"    ? StartField()
                                 : kind_ == "sprite" && StartSprites();
}

std::string Subject::Missing() const {
    return "no " + kind_ + " is called " + name_;
}

void Subject::Look() const {
    const Ref<Camera> camera = Object::Create("ViewCamera")->Add<Camera>();
    // A smaller size shows less of the world and so makes things larger: zoom 2 halves it. The
    // lower bound keeps a zoom of zero or less from dividing by zero or turning the view over.
    camera->size /= std::max(zoom_, 0.01f);
    camera->background = Color::Hex(0x6fae4e);  // grass, on which most things are seen
}

bool Subject::StartScene() const {
    Scenes::Load(name_);
    // The world takes one step before the scene is asked for.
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
        // The canvas gets the zoom as its own scale.
        canvas->transform.SetLocalScale({zoom_, zoom_, 1});
        object->SetParent(canvas);
    }
    return true;
}

// In rows, as large as drawn.
bool Subject::StartSprites() const {
    Look();
    // 100 pixels make one unit, so a screen of 1920 x 1080 at zoom 1 has room for 19.2 x 10.8
    // units, centered on the origin.
    const Vec2 room = Input::ScreenSize() / (100 * zoom_);
    Vec2 corner{-room.x / 2, room.y / 2};
    float height = 0;
    for (const std::string& name : Split(name_)) {
        const Ref<SpriteRenderer> renderer = Object::Create(name)->Add<SpriteRenderer>();
        renderer->SetSprite(name);
        const Sprite& sprite = *renderer->GetSprite();
        const Vec2 size = sprite.size / 100, pivot = sprite.pivot / 100;
        // A sprite that would pass the right edge starts a new row, 0.1 below the tallest one of
        // the row before. One wider than the screen is still placed and sticks out.
        if (corner.x + size.x > room.x / 2) {
            corner = {-room.x / 2, corner.y - height - 0.1f};
            height = 0;
        }
        // corner is the upper left of the free place, while the pivot counts from the sprite's
        // lower left. A sprite of 2 x 1 with its pivot in the middle, at corner (-9.6, 5.4), goes
        // to (-8.6, 4.9).
        renderer->transform().SetLocalPosition(corner + Vec2{pivot.x, pivot.y - size.y});
        corner.x += size.x + 0.1f;
        height = std::max(height, size.y);
    }
    return true;
}

// A row for each animation, eight moments of it side by side.
bool Subject::StartSkeleton() const {
    constexpr int MOMENTS = 8;
    const SkeletonData* data = SkeletonData::Find(name_);
    if (data == nullptr) return false;
    std::vector<std::string> names = Split(animations_);
    if (names.empty())
        for (const SkeletonClip& clip : data->clips) names.emplace_back(data->Name(clip.name));

    std::vector<Ref<SkeletonRenderer>> all;
    Vec2 low, high;
    for (const std::string& name : names)
        for (int i = 0; i < MOMENTS; ++i) {
            const Ref<SkeletonRenderer> figure = Object::Create(name)->Add<SkeletonRenderer>();
            figure->Show(name_, look_);
            TrackEntry& entry = figure->SetAnimation(name, true);
            // A loop is divided by 8, as its end would repeat its start; other clips by 7, so that
            // the last picture shows the end. For 2 seconds the last moment is about 1.75 or just
            // under 2. The factor keeps the time short of the full length.
            entry.trackTime =
                entry.Length() * float(i) / float(entry.clip && entry.clip->loops ? MOMENTS : MOMENTS - 1) * 0.9999f;
            // Stops the clip at this moment; the Advance(0) after it applies the pose, so that
            // Bounds measures it and not an earlier one.
            entry.timeScale = 0;
            figure->skeleton.Advance(0);
            Rect bounds = figure->Bounds();
            if (bounds.width == 0) bounds = {-1.2f, -0.6f, 2.4f, 1.2f};  // only something on the ground
            low = {std::min(low.x, bounds.x), std::min(low.y, bounds.y)};
            high = {std::max(high.x, bounds.xMax()), std::max(high.y, bounds.yMax())};
            all.push_back(figure);
        }
    // One cell size for all figures keeps them comparable: they share a scale, and their origins
    // line up along each row.
    const Vec2 cell = high - low + Vec2{0.1f, 0.1f}, sheet{cell.x * MOMENTS, cell.y * float(names.size())};
    for (size_t i = 0; i < all.size(); ++i) {
        const Vec2 corner{float(i % MOMENTS) * cell.x - sheet.x / 2, sheet.y / 2 - float(i / MOMENTS + 1) * cell.y};
        // Taking away low puts the lower left of the joined bounds, not the figure's origin, on
        // the corner of the cell.
        all[i]->transform().SetLocalPosition(corner - low);
    }
    Look();
    // The size is half the visible height, so the sheet's width is converted by the shape of the
    // screen and the larger need wins. A sheet of 16 x 4 on 1920 x 1080 needs a height of 9, which
    // gives 4.5 at zoom 1.
    Camera::Main()->size = std::max(sheet.y, sheet.x * Input::ScreenSize().y / Input::ScreenSize().x) / 2 / zoom_;
    return true;
}

// On a battlefield, doing what a battle would make them do.
bool Subject::StartUnits() const {
    UnitGallery::Show show;
    for (const std::string& name : Split(name_)) {
        const std::optional<SOLDIER_CLASS> unit = FromName<SOLDIER_CLASS>(name);
        if (!unit) return false;
        show.units.push_back(*unit);
    }
    const std::optional<UNIT_ACT> act = FromName<UNIT_ACT>(act_);
    if (!act) {
        std::string acts;
        for (const EnumName& known : EnumNames<UNIT_ACT>::All()) acts.append(" ").append(known.name);
        throw std::invalid_argument("--act is one of:" + acts);
    }
    // The order carries meaning: odd places are red, and half the index is the skin. "red+golden"
    // is at 3, so it is red with skin 1. A new look has to keep this pattern.
    constexpr std::array LOOKS = {"blue", "red", "blue+golden", "red+golden", "blue+ultimate", "red+ultimate"};
    const auto look = std::ranges::find(LOOKS, look_) - LOOKS.begin();
    if (look == std::ssize(LOOKS))
        throw std::invalid_argument("--look is blue or red, or one of these +golden or +ultimate");
    show.role.act = *act;
    show.role.isRed = look % 2 == 1;
    show.role.skin = SOLDIER_SKIN_TYPE(look / 2);
    // The scene gets its orders through this static member, so it must be set before the scene is
    // loaded.
    UnitGallery::Wanted = show;
    Scenes::Load("UnitGallery");
    World::Step();
    Camera::Main()->size /= zoom_;
    return true;
}

// A battle plays by itself to its end; then it is opened again.
bool Subject::StartReplay() const {
    // The name of a replay is the seed of its battle, so anything but digits is refused.
    if (name_.find_first_not_of("0123456789") != name_.npos) return false;
    PLAYER_SCENE_DATA::setup.seed = std::strtoull(name_.c_str(), nullptr, 10);
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = true;
    Scenes::Load(SCENE_NAME::GAMEPLAY);
    // Steps once before the first look at Instance, then plays on within this call until the
    // battle is complete.
    do World::Step();
    while (!GameManagerController::Instance->IsCompleteBattle());
    // Saving has to be finished before the replay scene is opened.
    GameManagerController::Instance->PipeCommand_GC->WaitForSave();
    Scenes::Load(SCENE_NAME::REPLAY);
    World::Step();
    return true;
}

// A battlefield of two arenas, and units as large as in a battle: blue ones on the left, the same in red on the right.
bool Subject::StartField() const {
    // One arena is enough: front and back are then the same name, which fills both halves and
    // leaves out the seam.
    const std::vector<std::string> arenas = Split(name_), units = Split(units_), animations = Split(animations_);
    const auto scenery = [](const std::string& name, float z) {
        const Ref<SpriteRenderer> renderer = Object::Create(name)->Add<SpriteRenderer>();
        renderer->SetSprite(name);
        renderer->transform().SetPosition({0, 0, z});
    };
    // Checked before anything is created, so a wrong arena leaves no half-built field behind.
    if (!HasSprite("field_" + arenas.front() + "_left") || !HasSprite("field_" + arenas.back() + "_right"))
        return false;
    scenery("field_" + arenas.front() + "_left", 20);
    scenery("field_" + arenas.back() + "_right", 19);
    if (arenas.front() != arenas.back()) scenery("field_seam", 18);
    scenery("field_" + arenas.front() + "_front_left", -8);
    scenery("field_" + arenas.back() + "_front_right", -8);
    constexpr int COLUMNS = 7;
    for (int i = 0; i < int(units.size()); ++i)
        for (const bool isRed : {false, true}) {
            const Ref<SkeletonRenderer> unit = Object::Create(units[size_t(i)])->Add<SkeletonRenderer>();
            std::string look = look_;
            // Changes just the color: "blue+golden" becomes "red+golden". A look that doesn't
            // start with blue is the same on both sides.
            if (isRed && look.starts_with("blue")) look.replace(0, 4, "red");
            unit->Show(units[size_t(i)], look);
            unit->color = color_;
            // Takes the first animation in the list that this unit has, so one list can serve
            // units whose animations have different names.
            const auto known = std::ranges::find_if(
                animations, [&](const std::string& animation) { return unit->skeleton.HasAnimation(animation); });
            if (known != animations.end()) {
                TrackEntry& entry = unit->SetAnimation(*known, true);
                // Each unit starts 0.07 seconds after the one before, so they don't move in step;
                // a blue unit and its red twin do. Without mixing, the pose holds from the first
                // frame.
                entry.trackTime = 0.07f * float(i);
                entry.mixDuration = 0;
                unit->skeleton.Advance(0);
            } else if (!animations.empty()) {
                Log::Once(LogLevel::Warning, units[size_t(i)] + " has no animation " + animations_);
            }
            // Seven to a row. Unit 8 is in column 1, row 1: x = -6.98, y = 0.85, and its red twin
            // stands at x = 6.98. Depth follows y, so lower rows stand in front of higher ones,
            // and all of them between the back scenery and the front.
            const Vec2 place{-8.1f + 1.12f * float(i % COLUMNS), 2.2f - 1.35f * float(i / COLUMNS)};
            unit->transform().SetPosition({isRed ? -place.x : place.x, place.y, place.y / 10});
            // A negative width mirrors the red units, so that the two sides face each other.
            if (isRed) unit->transform().SetScale({-1, 1, 1});
        }
    Look();
    // Replaces the size that Look has set, so that the field has the same scale whatever the
    // camera's default.
    Camera::Main()->size = 5 / std::max(zoom_, 0.01f);
    return true;
}
