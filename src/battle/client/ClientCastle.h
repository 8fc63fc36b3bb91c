// The castle with its queen: its fall ends the battle.
#pragma once

#include "battle/client/ClientPillar.h"
#include "battle/client/ClientQueen.h"

class CastleLevelUp;
class ClientCannon;
class HealthTextDisplay;
class LevelUpSpineEff;
class PillarDamageEffectController;

struct PILLAR_ANIMATION_NAME {
    static constexpr std::string_view STAND = "01_castle_stay", BREAK = "02_castle_break";
    static constexpr std::string_view HURT = "01_castle_hurt_1",
                                      NEAR_ITS_END = "01_castle_hurt_2";  // it stands, with breaches
};

// ClientKingdom keeps the castle as the first of its Pillars, and GetMainCastle casts that entry
// back to this type, so the castle must be the first building a side creates.
class ClientCastle : public ClientPillar {
public:
    // ClientKingdom and ClientTeamSoldier use it without a null check, when a squad deploys and
    // when the battle ends, so it must be set before either happens.
    Ref<ClientQueen> Queen;
    Ref<HealthTextDisplay> HealthDisplayController;
    Ref<Effect> BreakExplosionEff, BreakSmokeEff, BreakingPillarDamageEffect;  // play when it falls

    Rect BoundBox() const;  // its footprint, for the rules of placement

    void Initialize(const Ser_Pillar& pillarData) override;
    void Injure(int attackPower, int currentHp, int maxHp, SOLDIER_RACE enemyRace, SOLDIER_CLASS enemyClass) override;
    void Upgrade(int level, int playerLevel) override;
    void RefreshSpinePillar() override;

    void Describe(Fields& f) override;
    void Created() override;

protected:
    // Die sets State to DEATH before it calls this, so IBattleObjectIsDead already answers true in
    // here.
    void Death() override;
    void ShowLevelUpEffect() override;

private:
    void SetPlayAnimation(std::string_view animationName, bool isLoop);
    void ShowDamage(float percentLeft);
    void InjureAnimation();
    Ref<ClientCannon> Cannon() const;

    Ref<SkeletonRenderer> castle_;
    Ref<CastleLevelUp> levelUp_;
    Ref<LevelUpSpineEff> levelUpLight_;
    Ref<PillarDamageEffectController> damageEffect_;
    float percentToDisplayFire_ = 0;
};
