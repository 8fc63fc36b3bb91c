// What the host knows that his guest has: cards, titans, level, stamina. It is kept at the door, because the match
// executes a move some frames after it has come, and a guest may send any number meanwhile.
#pragma once

#include <string_view>
#include <vector>

#include "battle/net/KingdomJoin.h"
#include "battle/sim/StaminaObject.h"

class ServerKingdom;
namespace Values {
struct SpawnArmy;
}

class GuestAccount {
public:
    // What he may owe: his meters start and fill a little before ours.
    static constexpr float STAMINA_MARGIN = 2;
    static constexpr int POINT_MARGIN = 2;

    explicit GuestAccount(KingdomJoin join);
    const std::string& ClientID() const { return join_.clientID; }
    void StartFight() { stamina_.StartRunning(); }
    void Update(float dt) { stamina_.UpdateStamina(dt); }

    // Both book the move, or say what is wrong with it.
    std::string_view Deploy(const Values::SpawnArmy& spawn, bool hostWallStands);
    std::string_view LevelUp(const ServerKingdom& his);
    void LevelUpExecuted() { ++levelUpsExecuted_; }

private:
    int Level() const;

    KingdomJoin join_;
    std::vector<CharacterSoldierKind> titans_;  // each can be played once
    StaminaObject stamina_;
    int levelUps_ = 0, levelUpsExecuted_ = 0;
};
