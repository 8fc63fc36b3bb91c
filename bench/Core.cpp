/*
 * Measures the object world without drawing. Fill creates spinning objects, some with endless
 * tweens, for the two benchmarks that step the world. BigScene makes a plan in memory, which the
 * loading benchmark encodes once and then decodes, builds and places in each round. Spinner serves
 * both ways, as a component that works in each update and as one whose fields are read from a
 * plan.
 */
#include "Bench.h"
#include "engine/core/Tween.h"
#include "engine/core/World.h"
#include "engine/core/WorldState.h"
#include "engine/scene/Build.h"

namespace {
struct Spinner : Component {
    float speed = 90;
    std::string label;
    Ref<Object> next;
    void Update(float dt) override { transform().SetLocalAngle(transform().LocalAngle() + speed * dt); }
    // These names have to match the field names that BigScene writes into its plan.
    void Describe(Fields& f) override {
        f("speed", speed);
        f("label", label);
        f("next", next);
    }
};
REGISTER_COMPONENT(Spinner);

// Steps the world a hundred times before it returns, so that the cost of the first updates isn't
// measured.
void Fill(int count) {
    for (int i = 0; i < count; ++i) {
        const Ref<Object> object = Object::Create("spinner");
        object->Add<Spinner>();
        // Every tenth object also moves back and forth; the tweens never finish, so the load
        // doesn't shrink over the measured frames.
        if (i % 10 == 0) Tween::LocalMoveX(object, 5, 1).Loops(-1, Loop::BackAndForth);
    }
    for (int i = 0; i < 100; ++i) World::Step();
}

// 1,000 objects in groups of ten, each with a component, four fields and a reference.
Plan BigScene() {
    Plan plan;
    plan.files = {"big"};
    const auto text = [](std::string name, std::string value) {
        PlanValue field;
        field.name = std::move(name);
        field.text = std::move(value);
        return field;
    };
    for (int g = 0; g < 100; ++g) {
        PlannedObject group;
        group.name = "group" + std::to_string(g);
        for (int i = 0; i < 10; ++i) {
            PlannedObject object;
            object.name = "object" + std::to_string(i);
            object.components.push_back({});
            object.components[0].type = "Spinner";
            // The references form a ring within a group: object0 points to object1, and object9
            // back to object0. Names repeat from group to group.
            object.components[0].fields.items = {text("speed", "12.5"), text("label", "a label of some length"),
                                                 text("next", "object" + std::to_string((i + 1) % 10))};
            group.children.push_back(std::move(object));
        }
        plan.objects.push_back(std::move(group));
    }
    return plan;
}
}  // namespace

BENCH(core_update_ms, "ms") {  // 2,000 objects, 200 of them moved by tweens
    Fill(2000);
    return Median(200, [] { World::Step(); });
}

BENCH(core_frame_allocations, "allocations") {
    Fill(2000);
    const size_t before = Allocations();
    for (int i = 0; i < 100; ++i) World::Step();
    return double(Allocations() - before) / 100;
}

BENCH(scene_load_ms, "ms") {  // 1,100 objects, from the file's bytes to the enabled hooks
    Plan plan = BigScene();
    // Encoding happens once and outside the clock; the rounds only read the bytes.
    PlanWriter writer;
    writer(plan);
    return Median(20, [&] {
        // Removes what the round before has placed, so that scenes don't pile up. Its time is part
        // of the sample.
        World::Clear();
        const std::optional<Plan> read = DecodePlan("big", writer.bytes);
        State().Place(Build(*read, Roots::Listed), nullptr);
    });
}
