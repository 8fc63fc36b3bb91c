#include "battle/net/GuestAccount.h"

#include <algorithm>

#include "battle/net/CommandValues.h"
#include "battle/sim/BattlefieldLayout.h"
#include "battle/sim/ServerKingdom.h"
#include "battle/units/TitanSpawnController.h"
#include "design/DesignHelper.h"
#include "foundation/PlayerSceneData.h"

GuestAccount::GuestAccount(KingdomJoin join) : join_(std::move(join)) {
    const Ser_OverallParameters overall = DesignHelper::GetDesignOverall(1);
    stamina_ = {join_.clientID, 1, float(overall.MaxStamina), overall.StaminaOneRound, overall.StaminaRegenerate};
}

int GuestAccount::Level() const {
    return std::min(1 + levelUps_, GAME_SETTING::MAX_LEVEL);
}

std::string_view GuestAccount::Deploy(const Values::SpawnArmy& spawn, bool hostWallStands) {
    const auto isMeant = [&](const CharacterSoldierKind& card) {
        return card.SoldierRace == spawn.race && card.SoldierClass == spawn.soldierClass;
    };
    const auto titan = std::ranges::find_if(titans_, isMeant);
    const auto ofDeck = std::ranges::find_if(join_.cards, isMeant);
    const bool isTitan = spawn.race == SOLDIER_RACE::Titan;
    if (isTitan ? titan == titans_.end() : ofDeck == join_.cards.end()) return "not his card";
    CharacterSoldierKind card = isTitan ? *titan : *ofDeck;
    if (spawn.level > Level() || spawn.cardUpgradeLevel > std::max(card.CardUpgradeLevel, 1)) return "not his level";

    card.CardUpgradeLevel = spawn.cardUpgradeLevel;
    const Ser_Soldier record = DesignHelper::GetDesignSoldierData(card, spawn.level);
    constexpr float ROUNDING = 0.001f;
    const Vec2 place{-spawn.position.x, spawn.position.y};  // as he sees it
    if (!record.SpawnMaxField &&
        Distance(BattlefieldLayout::Get().NearestDeployPlace(place, hostWallStands), place) > ROUNDING)
        return "not his ground";
    const float left = stamina_.GetCurrentStamina() - float(record.Cost);
    if (left < -STAMINA_MARGIN) return "he cannot pay";

    stamina_.SetCurrentStamina(left);
    if (isTitan) titans_.erase(titan);
    return {};
}

// At the last level each further one costs as much as the one that led there.
static int PointsOfLevelUp(int levelUpsBefore) {
    return DesignHelper::GetDesignOverall(std::min(1 + levelUpsBefore, GAME_SETTING::MAX_LEVEL - 1)).PointToNextUpgrade;
}

std::string_view GuestAccount::LevelUp(const ServerKingdom& his) {
    int left = his.UpgradeManager.CurrentPointUpgrade;
    for (int before = levelUpsExecuted_; before <= levelUps_; ++before) left -= PointsOfLevelUp(before);
    if (left < -POINT_MARGIN) return "too few points";

    ++levelUps_;
    const Ser_OverallParameters overall = DesignHelper::GetDesignOverall(Level());
    stamina_.Upgrade(Level(), float(overall.MaxStamina), overall.StaminaOneRound, overall.StaminaRegenerate);
    if (PLAYER_SCENE_DATA::IS_PLAY_TITAN_TYPE_B)
        titans_.push_back({.SoldierRace = SOLDIER_RACE::Titan,
                           .SoldierClass = TitanSpawnController::GetTitanSoldierClass(join_.miniMap, Level())});
    return {};
}
