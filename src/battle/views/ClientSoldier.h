// The view of one soldier: shows what the host tells of it, moves and faces it, plays its effects and sounds. It
// decides nothing. Each unit kind's own view derives from it and overrides the steps in which it differs.
#pragma once

#include <string>
#include <vector>

#include "battle/client/IClientBattleObject.h"
#include "battle/sim/BuffEffect.h"
#include "battle/views/SoldierNames.h"
#include "design/Ser_Soldier.h"
#include "engine/draw/SkeletonRenderer.h"
#include "foundation/VellGameObject.h"

class ClientPillar;
class ClientTeamSoldier;
class DruidMagicRope;
class HealthDisplay;
class TwoPointElectricLight;
struct SoldierJSONData;

class ClientSoldier : public VellGameObject, public IClientBattleObject {
public:
    SOLDIER_RACE Race{};
    SOLDIER_CLASS JobClass{};
    SOLDIER_STATE State = SOLDIER_STATE::STAND;
    std::string ClientID;
    int KingdomID = 0, TeamID = -1, SoldierID = -1;
    Ser_Soldier Design_Data;
    SOLDIER_TYPE SoldierType{};

    // Set by its template. World units.
    Vec3 HealethDisplayControllerPosition;  // of its health bar, a part of the template
    Vec3 Debuff_Rope_Position, DruidRopeScale{1, 1, 1};
    std::string Bulleye = "bulleye";  // the bone where its shots start
    bool isDrawnLookingLeft = false;  // all others look to the right

    // IClientBattleObject
    void IBattleObjectInjure(int power) override;
    bool IBattleObjectIsDead() const override { return State == SOLDIER_STATE::DEATH; }
    Ref<Object> GetTransform() const override { return &object(); }
    Vec2 Place() const override { return Ground()->transform.Position().xy(); }
    Vec3 GetModelCenterPos() const override { return GetAttackModelCenterPos(); }
    Vec3 GetBoundOffset() const override { return {Design_Data.BoundOffsetX, Design_Data.BoundOffsetY, 0}; }
    float GetBoundRange() const override { return Design_Data.BoundRange; }

    // Its life, in order; each squad's view calls these.
    // `ground` is where the match has it, and all that rules and commands read and move. Its own object hangs below
    // and only draws: `elbowRoom` aside, so that no soldier hides the next one; falling, jumping, turning.
    void StandOn(Ref<Object> ground, Vec2 elbowRoom);
    Ref<Object> Ground() const { return ground_ ? ground_ : &object(); }
    virtual void Initialize(const Ser_Soldier& soldierData, Ref<ClientTeamSoldier> team);
    virtual void ChangeSkin(SOLDIER_SKIN_TYPE skinType);
    virtual void UpdateSoldier(float updateTime);
    virtual void Upgrade(const Ser_Soldier& upgradeData);
    virtual void Victory();
    virtual void Lose();
    void LeaveSquad();  // dead: it stays where it is seen
    virtual void PlayOnDeathAnim(bool isDestroy);
    virtual void DestroySoldier();  // back to its pool

    // What the host's commands call.
    virtual void SetTeamID(int teamID) { TeamID = teamID; }
    virtual void SetDeployState();
    virtual void OnDeployStateDone() {}
    virtual void SetMarchingState();
    virtual void SetFindState();
    virtual void SettleDown() { State = SOLDIER_STATE::STAND; }
    virtual void SetTarget(Vec3 targetPosition, Vec2 offsetTargetPosition, const BattleTarget& target);
    virtual void ChangeTarget(Ref<ClientSoldier> newTarget);
    virtual void SetOnLoseTarget();
    virtual void OnLoseEnemyTarget();  // and stands, looking for the next
    virtual void SetAttackState(const BattleTarget& target, Vec3 soldierPosition, bool isHookAttack,
                                int currentNumBullet);
    virtual void OnServerSoldierDoneAttack();
    virtual void SetAttackInjure(int power, bool isSoldier, SOLDIER_RACE race, SOLDIER_CLASS soldierClass,
                                 int currentHp, int maxHp);
    virtual void SetDeathState();
    virtual void StartSkill(Vec3) {}
    virtual void EndSkill(Vec3) {}
    virtual void RefreshHp(int currentHp);
    void BuffHp(int currentHp);  // healed, with a ring of light
    virtual void SetPositionAndVelocity(Vec3 position, Vec3 velocity);
    virtual void SetPushbackPosition(Vec3 position);
    virtual void ShotArrowToTargetPositions(Vec3) {}  // one arrow of a volley
    virtual void ResetChainsShot() {}
    virtual void ImportNetworkData(const SoldierJSONData& data);
    Ser_Soldier ExportData() const;  // its record, with who and where it is now
    // What the archers on a wall show of it.
    virtual void Injure(int currentHp, int maxHp, bool isDisplay) {}
    virtual void UpgradeHpText(int newCurrentHp) {}

    // The unit that gives the buff, and the one that passed it on (ids -1: none).
    struct BuffSource : BuffGiver {
        std::string clientID;
    };
    virtual void StartBuffEffect(BUFF_EFFECT_TYPE type, const BuffSource& source);
    virtual void RemoveBuffEffect(BUFF_EFFECT_TYPE type);
    bool IsHaveBuff(BUFF_EFFECT_TYPE type) const;

    // Animation. A finished attack returns to standing; the victory pose is never replaced.
    virtual void SetPlayAnimation(std::string_view name, bool isLoop);
    virtual void SetPlayAnimationImmediately(std::string_view name, bool isLoop);
    bool CheckIsPlayingAnimation(std::string_view name) const;
    void SetPauseAnimation(bool isPause) { skeleton_->timeScale = isPause ? 0 : 1; }
    SkeletonRenderer& GetSpineSkeleton() const { return *skeleton_; }

    virtual Vec3 GetAttackModelCenterPos() const;
    Vec3 BodyPoint() const;  // from its own position
    Vec2 BarPlace() const;   // too, and of its health bar, which may hang on a rider
    virtual Vec3 GetRopeLocalPosition() const { return Debuff_Rope_Position; }
    virtual void SetZLayerForSoldier();  // lower on the field is nearer
    virtual bool IsInStateNeedStopMarching() const { return false; }
    virtual bool StandsOnWall() const { return false; }
    Vec3 GetOriginLocalScale() const { return originalLocalScale_; }
    int GetCurrentHp() const { return currentHp_; }
    int MaxHp() const { return Design_Data.Hp + Design_Data.CardUpgradeData.AddHitPoint; }
    // The own side rises at once, its host a moment later: until he has, he tells hit points of the old level.
    int HostsMaxHp() const { return lastServerMaxHP_; }
    void RiseAtTheHost() { lastServerMaxHP_ = MaxHp(); }
    float GetSpeed() const { return speed_; }
    void Face(float direction);  // -1 or 1, as the player sees it

    void Describe(Fields& f) override;
    void Created() override;
    void Enabled() override;

protected:
    virtual void UpdateSoldierStand(float) {}
    virtual void UpdateSoldierMarching(float updateTime);
    virtual void UpdateSoldierFind(float updateTime);
    virtual void UpdateSoldierAttack(float updateTime);
    virtual void UpdateSoldierDeath(float) {}
    virtual bool IsHighAbove() const { return SoldierType == SOLDIER_TYPE::AIR; }  // drawn over all on the ground
    // Splashes in the river.
    virtual bool IsOnFoot() const { return SoldierType == SOLDIER_TYPE::GROUND && !IsHighAbove(); }
    void FaceTarget();           // if it has one
    void LookForTarget();        // and go on with what it plays
    void TakeOwnSize();          // whatever its arrival has left
    virtual void Attack();       // starts the animation of one attack
    virtual void ShotArrow() {}  // the moment of its hit, while it has a target: what it throws or shows there
    virtual void OnDeath();
    virtual void SetDeathAnimation();
    void FallOnItsBack();  // the other way to die
    virtual void InjureAnimation();
    virtual void Injure();
    virtual void State_End(const TrackEntry&) {}
    virtual void State_Complete(const TrackEntry& entry);
    virtual void State_Event(const TrackEntry& entry, std::string_view event);
    virtual void ShowUpgradeEffect();
    void CreateLevelUpEffect(Vec3 scale, Vec3 position);
    static constexpr Vec3 LIGHT_OF_A_MAN{0.25f, 0.2f, 1}, LIGHT_OF_A_TALL_ONE{0.25f, 0.25f, 1};
    static constexpr Vec3 LIGHT_OF_A_RIDER{0.4f, 0.35f, 1}, LIGHT_OF_A_FLYER{0.32f, 0.3f, 1};
    static constexpr Vec3 FLYERS_LIGHT_PLACE{0, 0.475f};
    static constexpr float BEFORE_ALL = -9, BEFORE_GROUND_UNITS = -3;  // where shots fly and burst: smaller is nearer
    virtual Vec3 GetAttackDownIconLocalPosition() const;
    virtual void InitializeHealthDisplay();
    virtual void UpdateHealthCoreByTween(int currentHP, int maxHP, bool isDisplay, bool isDisplayEffect);
    virtual void RefreshBuffEffect(const BuffEffect& buff);
    virtual void SplashUp(float height, float duration);
    virtual Ref<SkeletonRenderer> FindSkeleton() const { return Get<SkeletonRenderer>(); }  // the one that fights
    void FadeAway();       // instead of a death animation
    virtual void Reset();  // what the next user of this view must not find

    // Effects that it wears are pooled objects below it, found by their name. None when it wears that one already.
    Ref<Object> Wear(std::string_view effect, Vec3 place, float size = 1);
    void TakeOff(std::string_view effect);
    void WearSign(std::string_view sign);
    void ArrangeSigns();
    float Bulk() const;              // against a man's: what it wears grows with it
    float DistanceToTarget() const;  // on the ground, as the host counts it
    // Until what is thrown now hits in the match; `flight`: how long the match lets it fly.
    float SecondsToHit(float flight) const;
    Vec2 Muzzle() const;                                         // in the world: where its shots start
    std::string OfItsSide(std::string_view templateName) const;  // the blue or the red one

private:
    bool StepTowards(Vec2 goal, float step);  // false: it is there already
    void SlideBack(float updateTime);
    void UpdateWaterStepFoot();
    void Begin(TrackEntry& entry, std::string_view name);
    void OutOfStep(TrackEntry& entry) const;
    void HitStone(const ClientPillar& structure) const;
    void StunHold();
    void CreateStunRope();
    void ElectricLightEffect(const BuffSource& source);
    void UpdateDragonLightEffect();
    void UpdatePace();
    float PaceOf(std::string_view animation) const;

    Ref<Object> ground_;  // none outside a squad

protected:
    int FromHost(int hp) const;  // the same share of the own level's
    Ref<SkeletonRenderer> skeleton_;
    Ref<ClientTeamSoldier> team_;
    Ref<HealthDisplay> healthDisplay_;
    BattleTarget EnemyTarget_;
    Vec3 directionToTarget_, targetPosition_, pushBackDes_, originalLocalScale_{1, 1, 1};
    Vec2 enemyOffsetPosition_;
    std::vector<BuffEffect> BuffedList_;
    int currentHp_ = 0, lastServerMaxHP_ = 0, currentNumBullet_ = 0;
    float timeToAttack_ = 0, attackSpeed_ = 0, attackTimeScale_ = 1, speed_ = 0, speedScale_ = 1;
    bool isStunning_ = false, isPushBack_ = false, isCastSkill_ = false, isAttackOnce_ = false, isHookAttack_ = false;
    SOLDIER_SKIN_TYPE skinType_{};
    Ref<Object> waterFootStep_, goldenParticles_;  // none on templates without them
    Tween splashUp_;
    Ref<DruidMagicRope> rope_;
    Ref<TwoPointElectricLight> electricLight_;  // on its way to this unit
};
