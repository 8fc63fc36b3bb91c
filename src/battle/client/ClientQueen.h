// The queen on her castle: gives orders, cheers and weeps with her kingdom.
#pragma once

#include "engine/core/Routine.h"
#include "engine/draw/SkeletonRenderer.h"
#include "foundation/Enums.h"
#include "foundation/VellGameObject.h"

class ClientQueen : public VellGameObject {
public:
    std::string ClientID;
    Ref<SkeletonRenderer> QueenSkeleton;

    void Initialize(const std::string& clientID);
    void PlayStandAnimation();
    void PlayOrderAnimation();
    void PlayWinAnimation(bool isLoop);
    void PlayDeathAnimation();  // she weeps, for good
    void PlayInjureAnimation();
    void RefreshSpineQueen(MINI_MAP mapID);

    void Created() override;

private:
    void SetAnimation(std::string_view name, bool isLoop);
    void State_End(const TrackEntry& entry);
    Routine StandSoon();
};
