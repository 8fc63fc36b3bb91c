// Gives the components of freshly built objects the fields that a scene or template file sets.
#pragma once

#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "engine/scene/Plan.h"

// Fill can be called again and again for components of the same plan, but for one at a time, since
// component_ and the scopes belong to the call that is running.
class PlanReader : public Fields {
public:
    explicit PlanReader(const Plan& plan) : plan_(plan) {}

    void Fill(Component& component, const PlanValue& fields);
    void Complain(PlanPlace place, const std::string& what) const;

    using Fields::operator();
    void operator()(std::string_view name, bool& value, FieldNeed need) override;
    void operator()(std::string_view name, int& value, FieldNeed need) override;
    void operator()(std::string_view name, float& value, FieldNeed need) override;
    void operator()(std::string_view name, std::string& value, FieldNeed need) override;
    void operator()(std::string_view name, Vec2& value, FieldNeed need) override;
    void operator()(std::string_view name, Vec3& value, FieldNeed need) override;
    void operator()(std::string_view name, Color& value, FieldNeed need) override;
    void operator()(std::string_view name, Rect& value, FieldNeed need) override;
    void operator()(std::string_view name, Ref<Object>& value, FieldNeed need) override;
    void operator()(std::string_view name, const Template*& value, FieldNeed need) override;
    void operator()(std::string_view name, std::vector<Binding>& value, FieldNeed need) override;
    // A plan only sets fields, so operations that a component offers are passed over. Bind checks
    // them by name with HasOperation.
    void Operation(std::string_view, std::function<void()>) override {}

protected:
    void ComponentField(std::string_view name, Ref<Component>& value, bool (*fits)(Component&),
                        FieldNeed need) override;
    void EnumField(std::string_view name, int& value, const EnumName* names, size_t count, FieldNeed need) override;
    size_t BeginList(std::string_view name, size_t present, FieldNeed need) override;
    void BeginItem(size_t index) override;
    // Each Begin call pushes exactly one scope, even for a value that is absent, so the End calls
    // can pop without asking.
    void EndItem() override { Leave(); }
    void EndList() override { Leave(); }
    void BeginRecord(std::string_view name, FieldNeed need) override { Enter(Take(name, need)); }
    void EndRecord() override { Leave(); }

private:
    // A record or list whose fields are being asked for. No value: the file says nothing of it.
    struct Scope {
        // Points into the plan and is not owned.
        const PlanValue* value;
        // Keeps Leave from checking names here. A single record given in place of a list is
        // entered twice, as the list and as its item, and only the item can tell which fields were
        // asked for.
        bool isList = false;
        uint64_t asked = 0;  // a bit for each field
    };
    const PlanValue* Take(std::string_view name, FieldNeed need);
    void Enter(const PlanValue* value, bool isList = false) { scopes_.push_back({value, isList}); }
    void Leave();
    bool Numbers(const PlanValue& value, float* numbers, size_t least, size_t most, size_t& count) const;
    Object* Named(const PlanValue& value) const;
    bool Bind(const PlanValue& value, Binding& binding) const;

    // Only a reference: the plan has to outlive the reader.
    const Plan& plan_;
    // Null until the first Fill; Take, Leave, Named and Bind depend on it.
    Component* component_ = nullptr;
    std::vector<Scope> scopes_;
};
