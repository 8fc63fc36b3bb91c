// While one lives there is a profile: that of a new player, in a folder of its own.
#pragma once

#include "engine/core/Files.h"
#include "engine/core/World.h"
#include "profile/ChangeProfile.h"

class FreshProfile {
public:
    FreshProfile() { Object::Create("profile")->Add<PlayerData>()->Initialize(); }
    ~FreshProfile() { World::Clear(); }

    userdata::SavedPlayerData* operator->() const { return &ChangeProfile(); }

private:
    Files::ScratchFolder folder_;
};
