/*
 * Turns requests from the lessons into squads on the field. Select looks a card up in the deck,
 * and HandleSpawnSoldier deploys it once stamina and delay allow. Delayed squads and whole attacks
 * wait in one list, which UpdateAI counts down before the opponent's own spawning gets its turn.
 * Both paths share the selected card, the delay and the position, so a squad sent for a lesson
 * also moves the place of those it later sends by itself.
 */
#include "ai/ZavudireAI_Tut.h"

#include <algorithm>

#include "ai/AILevels.h"
#include "ai/AIManager.h"
#include "battle/sim/ServerKingdom.h"
#include "engine/draw/Camera.h"

constexpr CharacterSoldierKind SWORDMAN{SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman};

void ZavudireAI_Tut::Initialize() {
    ZavudireAI::Initialize();
    const AIReaction reaction = DesignHelper::GetDesignAIReactionSlowLimits(1, Manager().Player().CurrentTutorialStep);
    DELAY_SPAWN_MIN_TIME_ = reaction.minReaction;
    DELAY_SPAWN_MAX_TIME_ = DelaySpawnTime_ = reaction.maxReaction;
}

void ZavudireAI_Tut::UpdateAI(float updateTime) {
    SpawnPlanned(updateTime);
    if (isOnItsOwn_) SpawnUnitWhenDoneTut(updateTime);
}

void ZavudireAI_Tut::SpawnUnitWhenDoneTut(float updateTime) {
    // A card that lacked the stamina when a lesson asked for it is still selected and goes first.
    if (SelectedIndex_ < 0) Select(SWORDMAN);
    HandleSpawnSoldier(updateTime);
}

bool ZavudireAI_Tut::Select(const CharacterSoldierKind& card) {
    const auto own =
        std::ranges::find_if(EquippedSlots, [&](const CharacterSoldierKind& other) { return other.IsSameCard(card); });
    // On false the earlier selection stays as it was.
    if (own == EquippedSlots.end() || card.SoldierClass == SOLDIER_CLASS::NoneClass) return false;
    SelectedIndex_ = int(own - EquippedSlots.begin());
    return true;
}

void ZavudireAI_Tut::SpawnTutorialUnit() {
    SpawnTutorialUnit(SWORDMAN.SoldierRace, SWORDMAN.SoldierClass);
}

void ZavudireAI_Tut::SpawnTutorialUnit(SOLDIER_RACE race, SOLDIER_CLASS unitClass) {
    SpawnTutorialUnit(race, unitClass, TUTORIAL_POSITION);
}

void ZavudireAI_Tut::SpawnTutorialUnit(SOLDIER_RACE race, SOLDIER_CLASS unitClass, Vec2 startPos) {
    if (!AreKingdomsThere() || !Select({race, unitClass})) return;
    TUTORIAL_POSITION = startPos;
    // Passing the longest delay as elapsed time uses up any wait that is left: with 4 to 10
    // seconds, 7 left becomes -3. Only stamina can still hold the squad back.
    HandleSpawnSoldier(DELAY_SPAWN_MAX_TIME_);
}

void ZavudireAI_Tut::SpawnTutorialUnitDelay(SOLDIER_RACE race, SOLDIER_CLASS unitClass, Vec2 startPos, float delay) {
    planned_.push_back({{race, unitClass, startPos}, delay, false});
}

void ZavudireAI_Tut::SetEnemyPlay_Tut3(const std::vector<EnmeyDeployer>& attack) {
    if (attackSecondsLeft_ > 0) return;
    for (const EnmeyDeployer& squad : attack) {
        // Delays of 2 and 3 seconds give the squads 0 and 2, and attackSecondsLeft_ ends at 5.
        planned_.push_back({squad, attackSecondsLeft_, true});
        attackSecondsLeft_ += squad.delay;
    }
}

Vec2 ZavudireAI_Tut::GetRandomTutPos(Vec2 pos) const {
    Random& chance = Manager().Chance();
    return {chance.Real(pos.x - 1, pos.x + 1), chance.Real(pos.y - 1, pos.y + 1)};
}

Vec2 ZavudireAI_Tut::GetGUIDeployPosition(Vec2 pos) {
    return Camera::Main()->ToScreen({pos.x, pos.y, 0});
}

void ZavudireAI_Tut::SpawnPlanned(float updateTime) {
    attackSecondsLeft_ = std::max(0.0f, attackSecondsLeft_ - updateTime);
    for (Planned& planned : planned_) planned.secondsLeft -= updateTime;
    for (size_t i = 0; i < planned_.size();) {
        if (planned_[i].secondsLeft > 0) {
            ++i;
            continue;
        }
        // Copied because the erase moves the later entries down. The index stays, as the next
        // entry now stands there.
        const Planned due = planned_[i];
        planned_.erase(planned_.begin() + ptrdiff_t(i));
        // A full meter keeps the cost from holding back an attack; squads from
        // SpawnTutorialUnitDelay must find the stamina there.
        if (due.isPaid) Kingdom().StaminaManager.SetCurrentStamina(Kingdom().StaminaManager.GetMaxStamina());
        SpawnTutorialUnit(due.squad.race, due.squad.soldierClass, due.squad.startPos);
    }
}

void ZavudireAI_Tut::HandleSpawnSoldier(float updateTime) {
    if (DelaySpawnTime_ > 0) DelaySpawnTime_ -= updateTime;
    if (SelectedIndex_ < 0) return;
    const CharacterSoldierKind& card = EquippedSlots[size_t(SelectedIndex_)];
    const int cost = AIManager::GetSoldierDesign(card, Kingdom().Level).Cost;
    if (Stamina() < float(cost) || DelaySpawnTime_ > 0) return;
    DeployArmy(card, cost, TUTORIAL_POSITION);
    SelectedIndex_ = -1;
    DelaySpawnTime_ = Manager().Chance().Real(DELAY_SPAWN_MIN_TIME_, DELAY_SPAWN_MAX_TIME_);
}
