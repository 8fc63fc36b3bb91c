// One unit kind at one level: identity, statistics, special abilities, views.
#pragma once

#include <array>
#include <cassert>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "foundation/Enums.h"

struct SimpleSoldierTalentDesign;  // design/Talents.h

// What the upgrades of a card add. Readers add it to the statistics themselves.
struct CharacterCardUpgradeData {
    int Level = 0;  // of the card; a titan's is that of the player
    int PieceRequire = 0, CoinRequire = 0, XpGain = 0;
    int AddHitPoint = 0;
    int AddDamage = 0;
    float ReduceAtkSpeed = 0;  // to be subtracted from Attack_Speed
    int AddMoveSpeed = 0;
    int AddRange = 0;  // design pixels, 100 to a world unit
    float ReduceDeployTime = 0;
    int AddAreaDamage = 0;
    int AddSpecialDamge = 0;
    float AddRangeBack = 0;  // design pixels
    float AddLifeTime = 0;
    float AddDamagePerSecond = 0;

    bool operator==(const CharacterCardUpgradeData&) const = default;
};

// The kinds of unit that a unit attacks, in the order in which the tables name them.
class TargetTypes {
public:
    void Add(SOLDIER_TYPE type) {
        assert(count_ < types_.size());
        types_[count_++] = type;
    }
    bool Contains(SOLDIER_TYPE type) const {
        for (const SOLDIER_TYPE own : *this)
            if (own == type) return true;
        return false;
    }
    const SOLDIER_TYPE* begin() const { return types_.data(); }
    const SOLDIER_TYPE* end() const { return types_.data() + count_; }
    size_t size() const { return count_; }
    SOLDIER_TYPE operator[](size_t index) const { return types_[index]; }
    bool operator==(const TargetTypes&) const = default;

private:
    std::array<SOLDIER_TYPE, 4> types_{};
    uint8_t count_ = 0;
};

// Distances and speeds are in world units, times in seconds, changes in whole percent. Statistics are those of card
// level 1 with the chosen talents; CardUpgradeData comes on top.
struct Ser_Soldier {
    // Set when the unit is deployed.
    std::string ClientID;
    int KingdomID = 0, TeamID = 0, SoldierID = 0;

    std::string_view SoldierNameTxtID, SoldierDescriptionTxtID;  // keys of texts
    std::string_view SoldierName;
    int Level = 0;
    SOLDIER_TYPE SoldierType{};
    std::string_view Unit;
    int StarLevel = 0;

    int Hp = 0;
    int MinDamage = 0, MaxDamage = 0;
    int SpecialDamge = 0;
    float Attack_Speed = 0;  // the pause after an attack's animation; below 0 the next attack cuts it short
    int Area_Damage = 0;
    float Speed = 0;
    float Range = 0, RangeFind = 0, RangeBack = 0;
    float Deploy_Time = 0;
    int Size = 0;  // soldiers in a team; of a minion: minions in one summoning
    TargetTypes Target_Types;
    int Cost = 0;
    float Cooldown = 0;
    float Duration = 0;

    float Attack_Buff = 0, Attack_Speed_Buff = 0;
    float Reduce_Damage_Per_Second = 0;
    float Burning_Damage_Range = 0, Burning_Damage_Range_Width = 0, Burning_Damage_Range_Height = 0;
    float Burning_Damage_Duration_Unit = 0;
    float Reduce_Damage_On_Tower_Percent = 0, Reduce_Damage_On_Gate_Percent = 0, Reduce_Damage_On_Castle_Percent = 0;
    float Stuning_Damage_Range = 0;
    float Burning_Hit_Rate = 0;
    float Regen_hp = 0;
    float Hook_Speed_Multiply = 0, Hook_Throw_Time = 0;
    int Dragon_Max_Aoe_Targets = 0;
    float Dragon_chain_duration = 0, Dragon_chain_delay = 0, Dragon_Aoe_Range = 0;
    float Speed_Buff = 0;
    float StunTime = 0;
    float RangeBomb = 0;
    int NumberShoots = 0, NumberTargets = 0;
    int SubSize = 0;  // bats in a bomb ship; minions that talents add
    float ChainCooldown = 0;
    float Speed_Spell = 0;  // of the Defending Wave, in table units

    float Mass = 0, PhysicsBodySizeRadius = 0;
    float Area_Attack_Radius = 0;  // 0: a single target
    SOLDIER_RARITY_TYPE Rarity{};
    // For the record only: they name no template. PoolingSystemHelper finds the view of a unit.
    std::string_view pathToLoadBluePrefab, pathToLoadRedPrefab;
    float PositionX = 0, PositionY = 0, PositionZ = 0;  // set when the unit is deployed
    float BoundOffsetX = 0, BoundOffsetY = 0, BoundRange = 0;
    float AoeDamageRange = 0;
    float AttackFrames = 0;                // seconds of the attack's animation
    float AttackDealDamageFrameIndex = 0;  // seconds into it at which the hit lands
    float RaiseFrameTimes = 0;             // seconds in which a summoned minion rises

    SOLDIER_RACE Race{};  // of titans and castle archers: NoneRace
    SOLDIER_CLASS JobClass{};
    SOLDIER_STATE State{};
    int UpgradePointReward = 0;  // what the other kingdom's upgrade meter gains by this unit's death
    float Lifetime = 0;

    std::shared_ptr<const SimpleSoldierTalentDesign> TalentDesign;  // none: the card has no talents
    CharacterCardUpgradeData CardUpgradeData;

    bool SpawnMaxField = false;  // may be placed anywhere on the field
    bool CanSpawnOnCastle = false;
    int DamageStackOnSoldierIncrease = 0, DamageStackOnCastleIncrease = 0;
    int MaxNumAmmo = 0;
    float ReloadTime = 0;
};
