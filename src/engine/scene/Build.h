// Objects out of plans. Only scene/ uses it.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"
#include "engine/scene/Plan.h"

// All objects of a plan with their components and fields, before any hook has run. WorldState::Place wakes them. Roots
// that are listed can refer to one another.
enum class Roots { Listed, Unlisted };
std::vector<Object*> Build(const Plan& plan, Roots roots, const Template* pool = nullptr);

// Reads a compiled plan; empty when there is none or when it cannot be read.
std::optional<Plan> LoadPlan(const std::string& file);
std::optional<Plan> DecodePlan(const std::string& file, std::string_view bytes);
