/*
 * Builds living objects from a plan in two passes. Make creates an object with its tags,
 * components and children and notes each component beside its planned fields; only when all top
 * objects are made does Fill hand those fields over. LoadPlan and DecodePlan supply the plan from
 * a file or from bytes, and answer with nothing when that fails.
 */
#include "engine/scene/Build.h"

#include "engine/core/Content.h"
#include "engine/core/Log.h"
#include "engine/core/WorldState.h"
#include "engine/scene/PlanReader.h"

namespace {
// Points into the plan, which must stay unchanged until Fill is done.
struct Unfilled {
    Component* component;
    const PlanValue* fields;
};

class Builder {
public:
    explicit Builder(const Plan& plan) : plan_(plan), reader_(plan) {}

    Object& Make(const PlannedObject& planned, Object* parent) {
        Object& object = WorldState::NewObject(planned.name, parent, planned.active != 0);
        object.SetLayer(planned.layer);
        for (const std::string& tag : planned.tags) object.AddTag(tag);
        const auto vector = [](const float(&v)[3]) { return Vec3(v[0], v[1], v[2]); };
        object.transform.SetLocalPosition(vector(planned.position));
        object.transform.SetLocalAngle(planned.angle);
        object.transform.SetLocalScale(vector(planned.scale));
        for (const PlannedComponent& part : planned.components) {
            // An unknown type costs only this component: the complaint names its place, and the
            // rest of the object is still built.
            std::unique_ptr<Component> component = MakeComponent(part.type);
            if (component == nullptr)
                reader_.Complain(part.fields.place, "there is no component called " + part.type);
            else
                unfilled_.push_back({&WorldState::NewPart(object, std::move(component)), &part.fields});
        }
        // Children follow the object's own components, so Fill goes through parents before
        // children, in the plan's order.
        for (const PlannedObject& child : planned.children) Make(child, &object);
        return object;
    }

    // After all objects exist, so that they can refer to one another.
    void Fill() {
        for (const Unfilled& part : unfilled_) {
            const WorldState::SetUp scope(part.component->object());
            WorldState::Call(*part.component, "Describe", [&](Component& c) { reader_.Fill(c, *part.fields); });
        }
    }

private:
    const Plan& plan_;
    PlanReader reader_;
    std::vector<Unfilled> unfilled_;
};
}  // namespace

std::vector<Object*> Build(const Plan& plan, Roots roots, const Template* pool) {
    Builder builder(plan);
    std::vector<Object*> tops;
    for (const PlannedObject& planned : plan.objects) {
        tops.push_back(&builder.Make(planned, nullptr));
        // Has to happen before Fill, where fields may refer to other listed roots.
        if (roots == Roots::Listed) State().ListRoot(*tops.back());
        WorldState::SetPool(*tops.back(), pool);
    }
    builder.Fill();
    return tops;
}

std::optional<Plan> DecodePlan(const std::string& file, std::string_view bytes) {
    // PlanBytes throws when the bytes run out. The half-read plan is dropped, and the log names
    // the file.
    try {
        Plan plan;
        PlanBytes reader(bytes);
        reader(plan);
        return plan;
    } catch (const std::exception& e) {
        Log::Error(file + ": " + e.what());
        return std::nullopt;
    }
}

std::optional<Plan> LoadPlan(const std::string& file) {
    const std::optional<std::string> bytes = Content::Read(file);
    // The plan copies its texts out of the bytes, so these may go when this returns.
    return bytes ? DecodePlan(file, *bytes) : std::nullopt;
}
