// The roots that hold a stunned unit. They grow from the ground, or around the body of one that flies, and stay with it
// for its next stun.
#pragma once

#include <string_view>

#include "design/Ser_Soldier.h"
#include "engine/draw/SkeletonRenderer.h"

class ClientSoldier;

class DruidMagicRope : public Component {
public:
    void Initialize(Vec3 position, SOLDIER_CLASS enemyJob, Ref<ClientSoldier> soldier);
    void SetAnimationType(SOLDIER_CLASS enemyJob);
    void ShowTieAnim();
    void ShowCheckTieAnim();  // unless it holds already
    void DieTieAnim();        // and unseen when they have let go
    void DelayHidden();       // unseen in a moment, unless it ties anew

    void Created() override;
    void LateUpdate(float dt) override;

private:
    struct Size {
        std::string_view animations;  // what their names end in
        bool followsBody = false;
        float belowBody = 0;
    };
    static Size SizeFor(SOLDIER_CLASS bound);
    void Appear();
    void Play(std::string_view what, bool isLoop);
    void OnCompleted(const TrackEntry& entry);

    Ref<SkeletonRenderer> skeleton_;
    Ref<ClientSoldier> bound_;
    Size size_;
    uint32_t hiding_ = 0;
};
