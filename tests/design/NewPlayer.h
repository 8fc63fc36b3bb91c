// A new profile, English texts and a seeded source of chance.
#pragma once

#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "engine/core/World.h"
#include "foundation/LocalizeService.h"
#include "profile/ChangeProfile.h"

class NewPlayer : public testing::Test {
protected:
    NewPlayer() {
        Object::Create("texts")->Add<LocalizeService>()->Initialize();
        Object::Create("profile")->Add<PlayerData>()->Initialize();
    }
    ~NewPlayer() override { World::Clear(); }
    static userdata::SavedPlayerData& Player() { return ChangeProfile(); }

    // The fixed seed gives every run the same draws.
    Random chance{7};

private:
    // Built before the constructor's body and removed after the destructor's, so the folder is
    // there for as long as the profile is.
    Files::ScratchFolder folder_;
};
