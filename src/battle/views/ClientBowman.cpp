// The archers on the walls. They carry the hit points of their wall and fall with it.
#include "battle/client/CameraFixSize.h"
#include "battle/views/Aiming.h"
#include "battle/views/ClientShooter.h"
#include "battle/views/HealthDisplay.h"
#include "battle/views/HitFlash.h"
#include "foundation/ExtensionHelper.h"
#include "foundation/PreDefinePosition.h"

namespace {

using Animation = SOLDIER_ANIMATION_NAME;

class ClientBowman : public ClientShooter {
    static constexpr FlightTime ARROW{
        .nearUpTo = 1.75f, .closeUpTo = 0, .fromFar = 0.2f, .fromNear = 0.1f, .fromClose = 0.1f};
    static constexpr float LEVEL_SHOT = 0.2f;     // up to this much lower a target is shot at straight ahead
    static constexpr float BEFORE_TOWER = 0.02f;  // nearer than the foot of his tower and its smoke, so far below him:
    static constexpr float HEIGHT_OF_TOWER = 0.972f;
    static constexpr Vec3 BELOW_HIS_FEET{0, -0.45f, -0.1f};

public:
    ClientBowman() : ClientShooter({Animation::ATTACK_1, "Arrow", ARROW, BEFORE_GROUND_UNITS}) {}

    void Created() override {
        ClientShooter::Created();
        number_ = GetInChildren<HealthTextDisplay>();
        if (CameraFixSize::IsScreenVeryWide()) number_->transform().SetLocalPosition(BELOW_HIS_FEET);
    }

    bool StandsOnWall() const override { return true; }

    void Initialize(const Ser_Soldier& soldierData, Ref<ClientTeamSoldier> team) override {
        Ser_Soldier alone = soldierData;
        alone.PositionX = alone.PositionY = 0;  // on his post
        ClientShooter::Initialize(alone, team);
    }

    void UpdateSoldier(float updateTime) override {
        ClientShooter::UpdateSoldier(updateTime);
        SetZLayerForSoldier();
    }

    void SetZLayerForSoldier() override {
        ExtensionHelper::SetPositionZ(transform(), DepthAt(transform().Position().y - HEIGHT_OF_TOWER) - BEFORE_TOWER);
    }

    void Attack() override {
        const Ref<Object> target = EnemyTarget_ ? EnemyTarget_->GetTransform() : nullptr;
        const float below = target ? transform().Position().y - target->transform.Position().y : 0;
        SetPlayAnimation(target && IsFlying(EnemyTarget_) ? Animation::ATTACK_2
                         : below > LEVEL_SHOT             ? Animation::ATTACK_3
                                                          : Animation::ATTACK_1,
                         false);
    }

    // His post is where this player sees it: a guest's walls are not quite the host's.
    void SetAttackState(const BattleTarget& target, Vec3, bool isHookAttack, int currentNumBullet) override {
        ClientShooter::SetAttackState(target, Place(), isHookAttack, currentNumBullet);
    }

    void OnServerSoldierDoneAttack() override {
        ClientShooter::OnServerSoldierDoneAttack();
        FaceTarget();
    }

    // He keeps his last pose until the next shot.
    void State_Complete(const TrackEntry& entry) override {
        if (Animation::IsDeath(entry.Name())) DestroySoldier();
    }

    void OnDeath() override {
        skeleton_->color.a = 0;  // buried under his tower
        ClientShooter::OnDeath();
    }

    // ---- the wall's hit points ----

    void Injure(int currentHp, int maxHp, bool isDisplay) override {
        InjureAnimation();
        showsNumber_ = isDisplay;
        UpdateHealthCoreByTween(currentHp, maxHp, isDisplay, true);
    }
    void InjureAnimation() override { FlashRed(*skeleton_); }  // it was his wall that was hit
    void UpgradeHpText(int newCurrentHp) override { number_->Upgrade(newCurrentHp); }
    void InitializeHealthDisplay() override { number_->Initialize(MaxHp()); }
    void UpdateHealthCoreByTween(int currentHP, int maxHP, bool isDisplay, bool) override {
        number_->UpdateHealthCoreByTween(currentHP, maxHP, isDisplay && (currentHP > 0 || showsNumber_));
    }

private:
    Ref<HealthTextDisplay> number_;
    bool showsNumber_ = false;  // one of them does for all; the others don't begin with a zero as they fall
};
REGISTER_COMPONENT(ClientBowman);

}  // namespace
