// Kinds of objects that can be made again and again: assets/templates/NAME.yaml.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/Object.h"
#include "engine/scene/Plan.h"

class Template {
public:
    // By the file's name; folders before it are ignored. Null when there is none, which is logged once.
    static const Template* Find(std::string_view name);
    // The same for names that may well be missing: logs nothing.
    static const Template* FindIfAny(std::string_view name);

    const std::string& Name() const { return name_; }
    const Plan& GetPlan() const { return plan_; }

private:
    std::string name_;
    Plan plan_;
};

// A new object with all its parts, named like the template, at the template's place below the parent. The created and
// enabled hooks run inside the call. No template: no object.
Ref<Object> Instantiate(const Template* kind, Ref<Object> parent = nullptr);

// A copy of a living object with its children and all fields that its components describe; what referred to a part of
// the original refers to that part of the copy.
Ref<Object> Instantiate(Ref<Object> original, Ref<Object> parent = nullptr);
