// The whole state of a battle in one compact record: what a guest asks for when it has lost the thread. Field names are
// those of its text. Positions and times are hundredths, cut towards zero; -1 stands for "none".
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class HostServerGameManager;

struct SoldierJSONData {
    uint8_t SoldierID = 0, State = 0;
    int16_t CurrentHP = 0;
    int16_t PositionX = 0, PositionY = 0, PositionZ = 0;
    int16_t DirectionX = 0, DirectionY = 0, DirectionZ = 0;  // not filled
    int16_t FrameToAttack = 0;                               // the attack timer
    std::string EnemyTargetClientID;
    int8_t EnemyTargetPillarID = -1, EnemyTargetTeamID = -1, EnemyTargetSoldierID = -1;
};

struct TeamJSONData {
    uint8_t TeamID = 0, State = 0;
    int16_t DeployingTime = 0;  // not filled
    int16_t PositionX = 0, PositionY = 0, PositionZ = 0;
    std::vector<std::optional<SoldierJSONData>> soldiers;  // empty: dead
};

struct PillarJSONData {
    uint8_t PillarID = 0, State = 0;
    int16_t CurrentHp = 0;
    int16_t AttackLimitTime = 0, AttackTime = 0;
    std::string EnemyTargetClientID;
    int8_t EnemyTargetTeamID = -1, EnemyTargetSoldierID = -1;
};

struct StaminaJSONData {
    uint8_t CurrentStamina = 0, MaxStamina = 0;
    int16_t StaminaPerTotalTime = 0;  // ten thousandths
    int16_t TotalTimeUpdate = 0;      // whole seconds
    int16_t EnergyPerTime = 0;        // not filled
};

struct KingdomJSONData {
    std::string ClientID;
    uint8_t KingdomID = 0;
    float CurrentTime = 0;  // not filled
    StaminaJSONData stamina;
    std::vector<std::optional<TeamJSONData>> TeamSoldiers;  // empty: dead
    std::vector<PillarJSONData> Pillars;
};

struct KingdomManagerJSONData {
    std::vector<KingdomJSONData> Kingdoms;
};

// Nothing when a value does not fit into its field.
std::optional<std::string> WriteState(const HostServerGameManager& match);
// Missing fields keep their defaults; nothing for a text that is damaged.
std::optional<KingdomManagerJSONData> ReadState(std::string_view text);
