// Base of the views of castle and wall. They show what the host tells: hits, the fall, levels.
#pragma once

#include <string>

#include "battle/client/IClientBattleObject.h"
#include "design/Ser_Pillar.h"
#include "foundation/VellGameObject.h"

class ClientKingdom;
struct PillarJSONData;

class ClientPillar : public VellGameObject, public IClientBattleObject {
public:
    std::string ClientID;
    int PillarID = 0;  // 0: the castle, 1: the wall
    Ser_Pillar Design_Data;
    PILLAR_STATE State = PILLAR_STATE::LIVE;
    bool IsMainPillar = false;
    int MaxHp = 0;
    int UpgradePointReward = 0;  // what its fall gives the other side

    void IBattleObjectInjure(int) override {}  // hit points change by command only
    bool IBattleObjectIsDead() const override { return State == PILLAR_STATE::DEATH; }
    Ref<Object> GetTransform() const override { return &object(); }
    Vec2 Place() const override { return transform().Position().xy(); }
    Vec3 GetModelCenterPos() const override { return transform().Position(); }
    Vec3 GetBoundOffset() const override { return {Design_Data.BoundOffsetX, Design_Data.BoundOffsetY, 0}; }
    float GetBoundRange() const override { return Design_Data.BoundRange; }

    virtual void Initialize(const Ser_Pillar& pillarData);
    void UpdatePillar(float updateTime);
    // The own side rises before the match does, and is told of blows to the smaller building meanwhile.
    int OnOwnScale(int hp, int ofMaxHp) const;
    virtual void Injure(int attackPower, int currentHp, int maxHp, SOLDIER_RACE enemyRace, SOLDIER_CLASS enemyClass);
    virtual void Upgrade(int level, int playerLevel) { ShowLevelUpEffect(); }
    virtual void RefreshSpinePillar() {}  // the look of its owner's arena
    void Die();
    void FoundTargetEnemy(const BattleTarget& target) { EnemyTarget_ = target; }
    void ImportNetworkData(const PillarJSONData& data);

    struct Properties {
        PILLAR_STATE state;
        int currentHp;
        float attackLimitTime, attackTime;
    };
    Properties GetPillarProperties() const { return {State, currentHp_, attackLimitTime_, attackTime_}; }
    bool isInjured() const { return isInjured_; }

protected:
    virtual void UpdatePillarLive(float updateTime);
    virtual void UpdatePillarDeath(float) {}
    virtual void Attack() {}  // of archers and cannon, who have views of their own
    virtual void Death() {}
    virtual void ShowLevelUpEffect() {}

    bool IsHome() const;
    Ref<ClientKingdom> Kingdom() const;
    MINI_MAP Arena() const;
    void RaiseMaxHp(int maxHp);  // what part of the hit points is left stays the same

    BattleTarget EnemyTarget_;
    int currentHp_ = 0;
    float attackLimitTime_ = 0, attackTime_ = 0;
    bool isInjured_ = false;
};
