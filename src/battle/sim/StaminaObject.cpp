/*
 * Keeps a kingdom's stamina, which grows with time up to a maximum and is spent on cards, and its
 * progress towards the next level. Growth and cooldown advance only while Running is set, whereas
 * the report timer always runs. One side's report, due when UpdateSyncStamina says so, is taken in
 * by RefreshStamina on the other.
 */
#include "battle/sim/StaminaObject.h"

#include <algorithm>

#include "battle/net/StateSnapshot.h"

constexpr float START_STAMINA = 5;
constexpr float REPORT_SECONDS = 1.5f;
constexpr float REPORT_DELAY = 0.3f;  // what a report has taken to arrive

StaminaObject::StaminaObject(std::string clientID, int level, float maxStamina, float staminaPerTotalTime,
                             float totalTimeUpdate)
    : ClientID(std::move(clientID)), currentStamina_(START_STAMINA) {
    Upgrade(level, maxStamina, staminaPerTotalTime, totalTimeUpdate);
}

// Leaves the current stamina alone, even above the new maximum. The total time is a divisor later
// on and must not be 0.
void StaminaObject::Upgrade(int level, float maxStamina, float staminaPerTotalTime, float totalTimeUpdate) {
    Level = level;
    maxStamina_ = maxStamina;
    staminaPerTotalTime_ = staminaPerTotalTime;
    totalTimeUpdate_ = totalTimeUpdate;
}

bool StaminaObject::SpendStamina(int cost) {
    if (currentStamina_ < float(cost)) return false;
    currentStamina_ -= float(cost);
    return true;
}

void StaminaObject::PayFor(int cost) {
    currentStamina_ = std::max(0.0f, currentStamina_ - float(cost));
}

void StaminaObject::UpdateStamina(float updateTime) {
    if (!Running || currentStamina_ >= maxStamina_) return;
    // At 10 stamina per 20 seconds, a step of 0.5 seconds adds 0.25.
    currentStamina_ = std::min(maxStamina_, currentStamina_ + updateTime / totalTimeUpdate_ * staminaPerTotalTime_);
}

bool StaminaObject::UpdateSyncStamina(float updateTime) {
    reportStaminaTime_ += updateTime;
    if (reportStaminaTime_ < REPORT_SECONDS) return false;
    // Subtracting keeps the surplus: 1.4 plus 0.2 reports and leaves 0.1, so the rhythm does not
    // drift.
    reportStaminaTime_ -= REPORT_SECONDS;
    return true;
}

void StaminaObject::RefreshStamina(float stamina) {
    currentStamina_ = std::min(maxStamina_, stamina + REPORT_DELAY / totalTimeUpdate_ * staminaPerTotalTime_);
}

void StaminaObject::ImportNetworkData(const StaminaJSONData& data) {
    currentStamina_ = data.CurrentStamina;
    maxStamina_ = data.MaxStamina;
    // The rate travels in ten-thousandths: 25000 stands for 2.5.
    staminaPerTotalTime_ = float(data.StaminaPerTotalTime) / 10000;
    if (data.TotalTimeUpdate > 0) totalTimeUpdate_ = data.TotalTimeUpdate;
}

UpgradeObject::UpgradeObject(std::string clientID, int level, int pointUpgrade)
    : ClientID(std::move(clientID)), Level(level), PointUpgrade(pointUpgrade) {}

void UpgradeObject::AssignValues(int level, int pointUpgrade, int currentPointUpgrade) {
    Level = level;
    PointUpgrade = pointUpgrade;
    CurrentPointUpgrade = currentPointUpgrade;
    CooldownUpgrade = 0;
    EnergyUpgrade = 0;
}

void UpgradeObject::AssignValuesForTut(int level, float cooldown, int pointUpgrade) {
    // Must come first, because it clears the cooldown.
    AssignValues(level, pointUpgrade, 0);
    CooldownUpgrade = cooldown;
}

void UpgradeObject::UpdateUpgradeObject(float updateTime) {
    constexpr float LOWEST = -100000;
    if (Running && CooldownUpgrade > LOWEST) CooldownUpgrade = std::max(CooldownUpgrade - updateTime, LOWEST);
}
