// A unit's view on its own, doing one thing over and over. No match runs: what a host would tell, it is told here.
#pragma once

#include "battle/client/IClientBattleObject.h"
#include "foundation/Enums.h"

class ClientPillar;
class ClientSoldier;

NAMED_ENUM(UNIT_ACT, Stand = 0, Walk = 1, AttackUnit = 2, AttackFlyer = 3, AttackWall = 4, AttackCastle = 5, Skill = 6,
           Deploy = 7, Bound = 8, Tossed = 9, Slowed = 10, Frozen = 11, Weakened = 12, Hurried = 13, Electrified = 14,
           LevelUp = 15, Victory = 16, Death = 17);

class UnitActor : public Component {
public:
    struct Role {
        SOLDIER_CLASS unit = SOLDIER_CLASS::Swordman;
        bool isRed = false;
        SOLDIER_SKIN_TYPE skin{};
        UNIT_ACT act{};
        Vec2 place;                      // of the unit, but before structures
        Ref<ClientPillar> castle, wall;  // that it attacks
    };
    void Play(const Role& role);  // instead of what it plays now

    void Update(float dt) override;
    void Destroyed() override { Clear(); }

private:
    void Begin();
    void Clear();
    void Act(float dt);
    void Fight(float dt);
    bool IsAttack() const { return role_.act >= UNIT_ACT::AttackUnit && role_.act <= UNIT_ACT::AttackCastle; }
    Ref<ClientSoldier> Enter(SOLDIER_CLASS unit, bool isRed, Vec2 place) const;
    void UpdateView(Ref<ClientSoldier>& view, float dt);

    Role role_;
    Ref<ClientSoldier> unit_, enemy_;
    BattleTarget target_;
    float time_ = 0, round_ = 0;
    bool hasHit_ = false, hasActed_ = false;
};
