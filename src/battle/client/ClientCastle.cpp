/*
 * Shows a castle's health, wounds, new levels and fall, together with its queen and the kingdom's
 * cannon. Injure lets ClientPillar take the hit first, then flashes all three, moves the number
 * and picks the look of the wounds. The cannon belongs to the kingdom and is looked up at each
 * use, because either may be missing. Upgrade and RefreshSpinePillar both dress the castle through
 * CastleLevelUp, the first with a show and the second at level 1 without one.
 */
#include "battle/client/ClientCastle.h"

#include "app/audio/AudioController.h"
#include "battle/client/CameraFixSize.h"
#include "battle/client/CameraShake.h"
#include "battle/client/ClientCannon.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/PillarDamageEffect.h"
#include "battle/client/StructureLevelUp.h"
#include "battle/views/HealthDisplay.h"
#include "battle/views/HitFlash.h"
#include "design/Structures.h"
#include "foundation/GameSetting.h"
#include "foundation/PreDefinePosition.h"

REGISTER_COMPONENT(ClientCastle);

using Animation = PILLAR_ANIMATION_NAME;

// Above the cannon, below the kings' plates.
constexpr Vec3 NUMBER_ON_WIDE_SCREENS{0.47f, 2.05f, 0};
constexpr float SECONDS_OF_SHAKING = 0.9f, SECONDS_TO_BURN_OUT = 1.8f;

void ClientCastle::Describe(Fields& f) {
    f("breakExplosion", BreakExplosionEff, Needed);
    f("breakSmoke", BreakSmokeEff, Needed);
    f("breaking", BreakingPillarDamageEffect, Needed);
}

void ClientCastle::Created() {
    ClientPillar::Created();
    castle_ = Get<SkeletonRenderer>();
    levelUp_ = Get<CastleLevelUp>();
    damageEffect_ = Get<PillarDamageEffectController>();
    levelUpLight_ = GetInChildren<LevelUpSpineEff>();
    Queen = GetInChildren<ClientQueen>();
    HealthDisplayController = GetInChildren<HealthTextDisplay>();
    // Asked once, at creation. Without a fitted camera the ratio is 0 and the number stays where
    // the template has it, so CameraFixSize has to come first.
    if (CameraFixSize::IsScreenVeryWide())
        HealthDisplayController->transform().SetLocalPosition(NUMBER_ON_WIDE_SCREENS);
}

void ClientCastle::Initialize(const Ser_Pillar& pillarData) {
    ClientPillar::Initialize(pillarData);
    SetPlayAnimation(Animation::STAND, true);
    HealthDisplayController->Initialize(pillarData.MaxHp);
    const Vec3 place = transform().Position();
    // Depth follows from height, as for the decorations of the field.
    transform().SetPosition({place.xy(), DepthAt(place.y)});
    Queen->Initialize(ClientID);
    percentToDisplayFire_ = DesignHelper::GetDesignHpPercentCastleDisplayFire();
    damageEffect_->Initialize();
}

Rect ClientCastle::BoundBox() const {
    const Vec3 center = transform().Position() + GetBoundOffset();
    const float range = GetBoundRange();
    // A square around the shifted centre, given by its lowest corner and its sides: centre (-5, 1)
    // with range 1.5 gives (-6.5, -0.5) and sides of 3.
    return {center.x - range, center.y - range, 2 * range, 2 * range};
}

Ref<ClientCannon> ClientCastle::Cannon() const {
    const Ref<ClientKingdom> kingdom = Kingdom();
    return kingdom ? kingdom->Cannon : nullptr;
}

void ClientCastle::SetPlayAnimation(std::string_view animationName, bool isLoop) {
    castle_->SetAnimation(animationName, isLoop);
}

// ---- hits ----

void ClientCastle::Injure(int attackPower, int currentHp, int maxHp, SOLDIER_RACE enemyRace, SOLDIER_CLASS enemyClass) {
    ClientPillar::Injure(attackPower, currentHp, maxHp, enemyRace, enemyClass);
    InjureAnimation();
    HealthDisplayController->UpdateHealthCoreByTween(currentHp, MaxHp, true);
    // The state is read after the base has taken the hit, so a castle that is no longer LIVE keeps
    // its breaking look. The second condition keeps the division from a zero maximum.
    if (State == PILLAR_STATE::LIVE && maxHp > 0) ShowDamage(float(currentHp) / float(maxHp));
}

void ClientCastle::InjureAnimation() {
    FlashRed(*castle_);
    Queen->PlayInjureAnimation();
    if (const Ref<ClientCannon> cannon = Cannon()) cannon->PlayInjureAnimation();
}

void ClientCastle::ShowDamage(float percentLeft) {
    // With a limit of 0.5, a share of 0.6 shows nothing, 0.4 burns with HURT, and 0.2, below half
    // the limit, burns with NEAR_ITS_END.
    if (percentLeft >= percentToDisplayFire_) return;
    damageEffect_->ShowDamageEffect(true, false, true);
    const std::string_view wounds = percentLeft < percentToDisplayFire_ / 2 ? Animation::NEAR_ITS_END : Animation::HURT;
    const TrackEntry* shown = castle_->skeleton.Current();
    // Set only when it changes; otherwise each hit would start the loop from its beginning.
    if (shown == nullptr || shown->Name() != wounds) SetPlayAnimation(wounds, true);
}

void ClientCastle::Death() {
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_DESTROY_TOWER, 1);
    Queen->PlayDeathAnimation();
    if (const Ref<ClientCannon> cannon = Cannon()) {
        // The order matters: SetDeathState drops the tweens, and then the opacity of 0 can hold.
        // The losing animation runs on unseen, and its end is what removes the cannon.
        cannon->SetDeathState();
        cannon->SetOpacity(0);
    }
    HealthDisplayController->UpdateHealthCoreByTween(0, MaxHp, true);
    BreakExplosionEff->Play();
    BreakSmokeEff->Play();
    SetPlayAnimation(Animation::BREAK, false);
    Queen->QueenSkeleton->color.a = 0;
    // The fire of the wounds ends here, and the effects of the breaking take its place while the
    // castle darkens.
    damageEffect_->StopDamageEffect();
    castle_->ColorTo(CUSTOME_COLOR::WallBreak, SECONDS_TO_BURN_OUT).Ease(Ease::InQuad);
    BreakingPillarDamageEffect->Play();
    // A scene without a shaking camera still lets the castle fall.
    if (CameraShake::instance) CameraShake::instance->ShakeCamera(SECONDS_OF_SHAKING);
}

// ---- levels ----

void ClientCastle::ShowLevelUpEffect() {
    levelUpLight_->PlaySpineAnimation("light_castle", false);
    levelUpLight_->Sparkle();
}

void ClientCastle::Upgrade(int level, int playerLevel) {
    // Raised before the display is renewed, which is given currentHp_ as it stands after the
    // raise.
    RaiseMaxHp(HitPointsOf(DesignHelper::GetDesignPillarMain(level, playerLevel)));
    ShowLevelUpEffect();
    Queen->PlayWinAnimation(false);
    levelUp_->LevelUpCastle(IsHome(), level, Arena(), true);
    HealthDisplayController->Upgrade(currentHp_);
}

void ClientCastle::RefreshSpinePillar() {
    // Back to the look of level 1 in the current arena; the last argument is false, where Upgrade
    // passes true.
    levelUp_->LevelUpCastle(IsHome(), 1, Arena(), false);
    Queen->RefreshSpineQueen(Arena());
    if (const Ref<ClientCannon> cannon = Cannon()) cannon->LevelUpCannon(1);
}
