// Rigs and key frames, as they are written and as the game takes them.
#pragma once

#include <nlohmann/json.hpp>

#include "Art.h"

using Json = nlohmann::ordered_json;

// Design pixels a unit of drawing. The battle shows 17.8 world units, of 100 design pixels each, across 1920 canvas
// pixels.
constexpr double UNIT = 0.56 / 1.08, BUILDING = 0.7 / 1.08;

Json ReadJson(const fs::path& path);
// Each adds the files that it read.
Json ReadRig(const fs::path& art, const std::string& name, std::vector<fs::path>& files);
Json ReadAnimations(const fs::path& art, const std::string& unit, const Json& rig, std::vector<fs::path>& files);

// The skeleton file of the game, see SkeletonFile.h.
std::string CompileSkeleton(const Json& rig, const Json& animations, double unit, const fs::path& source);
