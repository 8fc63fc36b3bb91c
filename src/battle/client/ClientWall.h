// The wall: two columns, and a gate between them that opens for its own side's squads.
#pragma once

#include "battle/client/ClientPillar.h"
#include "engine/core/Routine.h"
#include "engine/draw/SkeletonRenderer.h"

class LevelUpSpineEff;
class PillarDamageEffectController;
class WallLevelUp;

// Gate_State_End tells OPEN and CLOSE apart by these names, so the two must stay different.
struct GATE_ANIMATION_NAME {
    static constexpr std::string_view STAND = "01_gate_blue_stay", OPEN = "02_gate_blue_open",
                                      CLOSE = "03_gate_blue_close", BREAK = "04_gate_blue_break";
};
struct COLUMN_ANIMATION_NAME {
    static constexpr std::string_view UP_STAND = "01_gate_up_stay", UP_BREAK = "02_gate_down_stay",
                                      DOWN_STAND = "01_gate_up_stay", DOWN_BREAK = "02_gate_down_stay";
    static constexpr std::string_view HURT = "01_gate_up_hurt";  // it stands, with breaches
};

class ClientWall : public ClientPillar {
public:
    // ANIMATING covers both directions; which one it was is known from the name of the animation
    // that ends.
    enum class GATE_STATE { OPEN, ANIMATING, CLOSE };

    // Parts of its template.
    Ref<SkeletonRenderer> Gate_SkeletonAnimation, UpColumn_SkeletonAnimation, DownColumn_SkeletonAnimation;
    Ref<PillarDamageEffectController> PillarDamageEffect;          // while it stands
    Ref<PillarDamageEffectController> BreakingPillarDamageEffect;  // on what remains of it
    Ref<Effect> BreakExplosion;
    Ref<SpriteRenderer> AshUp, AshBottom;

    void Initialize(const Ser_Pillar& pillarData) override;
    void Injure(int attackPower, int currentHp, int maxHp, SOLDIER_RACE enemyRace, SOLDIER_CLASS enemyClass) override;
    void Upgrade(int level, int playerLevel) override;
    void RefreshSpinePillar() override;
    void ShakeGate(float strength);  // a heavy blow
    GATE_STATE Gate() const { return gate_; }

    void Describe(Fields& f) override;
    void Created() override;

protected:
    void UpdatePillarLive(float updateTime) override;
    void Death() override;
    void ShowLevelUpEffect() override;

private:
    void PlaceParts();
    void MoveGate(std::string_view animation);
    // Called for each animation of the gate that completes, not just for its moves.
    void Gate_State_End(const TrackEntry& entry);
    // The test receives a soldier and the vector from him to the wall, and returns whether he
    // counts.
    template <class Test>
    bool AnySoldier(Test test) const;
    Routine OnDeathCoroutine();
    void clearUnecessary();

    // Changed by Initialize, MoveGate and Gate_State_End.
    GATE_STATE gate_ = GATE_STATE::CLOSE;
    Ref<WallLevelUp> levelUp_;
    std::vector<Ref<LevelUpSpineEff>> levelUpLights_;
    // Where the leaves rest within their frame; taken in PlaceParts.
    Vec3 gateOriginPosition_;
    // Kept so that ShakeGate can tell whether the last shake still runs.
    Tween shake_;
    // Shares of the maximum, not percentages: 0.5 means half of the hit points. At zero, as before
    // Initialize, no smoke or fire would show.
    float percentToDisplaySmoke_ = 0, percentToDisplayFire_ = 0;
};
