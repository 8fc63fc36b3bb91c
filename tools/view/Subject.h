// What is looked at.
#pragma once

#include <string>

#include "engine/core/CommandLine.h"
#include "engine/core/Object.h"

class Subject {
public:
    void Describe(CommandLine& line);
    bool Start();  // false: not there
    std::string Missing() const;
    float UsualTime() const { return kind_ == "scene" || kind_ == "template" || kind_ == "unit" ? 1 : 0; }

private:
    bool StartScene() const;
    bool StartTemplate() const;
    bool StartSprites() const;
    bool StartSkeleton() const;
    bool StartUnits() const;
    bool StartReplay() const;
    bool StartField() const;
    void Look() const;  // at the world, from a camera of our own

    std::string kind_, name_, look_ = "blue", animations_, units_, act_ = "Stand";
    Color color_;
    float zoom_ = 1;
};
