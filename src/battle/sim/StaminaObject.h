// The two meters of a kingdom. The host and each peer's views keep copies of their own; the views exchange stamina.
#pragma once

#include <string>

struct StaminaJSONData;

// What a player spends to deploy cards.
class StaminaObject {
public:
    StaminaObject() = default;
    explicit StaminaObject(std::string clientID) : ClientID(std::move(clientID)) {}
    StaminaObject(std::string clientID, int level, float maxStamina, float staminaPerTotalTime, float totalTimeUpdate);

    std::string ClientID;
    int Level = 0;
    bool Running = false;

    float GetCurrentStamina() const { return currentStamina_; }
    void SetCurrentStamina(float stamina) { currentStamina_ = stamina; }
    float GetMaxStamina() const { return maxStamina_; }
    float GetStaminaPerTotalTime() const { return staminaPerTotalTime_; }
    float GetTotalTimeUpdate() const { return totalTimeUpdate_; }
    float GetStaminaPerSecond() const { return staminaPerTotalTime_ / totalTimeUpdate_; }

    bool SpendStamina(int cost);  // false and unchanged when it is short
    void PayFor(int cost);        // what has been deployed: a copy that runs behind goes down to 0
    void UpdateStamina(float updateTime);
    void Upgrade(int level, float maxStamina, float staminaPerTotalTime, float totalTimeUpdate);
    void StartRunning() { Running = true; }
    void StopRunning() { Running = false; }

    // The views' report: true in the frame in which one is due.
    bool UpdateSyncStamina(float updateTime);
    // The other side's report, a little later: adds what has grown on its way.
    void RefreshStamina(float stamina);
    void ImportNetworkData(const StaminaJSONData& data);

private:
    float currentStamina_ = 0;
    float maxStamina_ = 0;
    float staminaPerTotalTime_ = 0;
    float totalTimeUpdate_ = 1;
    float reportStaminaTime_ = 0;
};

// Points towards the kingdom's next level. Points alone limit a level-up: outside the tutorial there is neither a
// cooldown nor a stamina cost, whatever the tables say.
class UpgradeObject {
public:
    UpgradeObject() = default;
    UpgradeObject(std::string clientID, int level, int pointUpgrade);

    std::string ClientID;
    int Level = 0;
    float CooldownUpgrade = 0;
    int EnergyUpgrade = 0;
    int PointUpgrade = 0;  // needed
    int CurrentPointUpgrade = 0;
    bool Running = false;

    void AssignValues(int level, int pointUpgrade, int currentPointUpgrade);
    void AssignValuesForTut(int level, float cooldown, int pointUpgrade);
    void AddCooldownUpgrade(float seconds) { CooldownUpgrade += seconds; }
    void SetCooldownUpgrade(float seconds) { CooldownUpgrade = seconds; }
    void UpdateUpgradeObject(float updateTime);
    bool ReadyToUpgrade(float energy) const { return ReadyToUpgradeOnlyCooldown() && ReadyToUpgradeOnlyEnergy(energy); }
    bool ReadyToUpgradeOnlyCooldown() const { return CooldownUpgrade <= 0; }
    bool ReadyToUpgradeOnlyEnergy(float energy) const { return energy >= float(EnergyUpgrade); }
    bool ReadyToUpgradeOnlyPoint() const { return CurrentPointUpgrade >= PointUpgrade; }
    void AddUpgradePoint(int point) { CurrentPointUpgrade += point; }
    void StartRunning() { Running = true; }
    void StopRunning() { Running = false; }
};
