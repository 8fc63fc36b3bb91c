// One player's machine without a screen: the protocol, and what the views would report, at their real times. It plays
// on the host and on a guest; HeadlessBattle puts a whole battle on one machine.
#pragma once

#include <functional>
#include <string>

#include "battle/net/CommandValues.h"
#include "battle/net/KingdomJoin.h"
#include "battle/net/NetworkServerController.h"
#include "battle/sim/BattleField.h"
#include "battle/sim/BattlefieldLayout.h"
#include "battle/sim/KingdomGrowth.h"
#include "battle/sim/LossRewards.h"
#include "foundation/BattleSetup.h"

class HeadlessPeer final : public BattleField {
public:
    HeadlessPeer(KingdomJoin player, const BattleSetup& setup, MatchConnection* connection = nullptr);

    void Step(float updateTime);

    // What the player does. Positions are the host's. False: not enough stamina.
    bool Deploy(const CharacterSoldierKind& card, Vec2 position, int targetTeamId = -1, int targetSoldierId = -1);
    void Upgrade();
    bool CanUpgrade() const { return growth_.UpgradeManager.ReadyToUpgradeOnlyPoint(); }

    bool HasStarted() const { return hasStarted_; }
    int Level() const { return growth_.Level; }
    const StaminaObject& Stamina() const { return growth_.StaminaManager; }
    StaminaObject& Stamina() { return growth_.StaminaManager; }
    UpgradeObject& Points() { return growth_.UpgradeManager; }
    const KingdomJoin& Player() const { return player_; }
    bool OtherWallStands() const { return otherWallStands_; }
    struct Prey {
        int teamID, soldierID;
        Vec2 place;
    };
    std::optional<Prey> AnyPrey() const;  // one of the other side, for a spell that needs a victim

    struct Result {
        std::string winner, loser;
        int winnerScore = 0, loserScore = 0;
    };
    const std::optional<Result>& End() const { return end_; }

    // An AI plays this side, too: it pays and levels up with the meters of the match.
    bool isPlayedByMatch = false;

    // Everything that this peer's views are told.
    std::function<void(int32_t frameIndex, const Command& command)> onCommand;

    bool CheckLineIntersectWithFence(Vec2 from, Vec2 to) const override;
    bool CheckSoldierIntersectWithFence(Vec2 position, float side) const override {
        return layout_.TouchesFence(position, side);
    }
    float MaxCastleLimitX() const override { return layout_.maxCastleLimitX; }
    float MaxHomeLimitX() const override { return layout_.maxHomeLimitX; }
    void InitializeKingdom(const std::string& clientID, bool isHost) override;
    void OnExecuteCommands(int32_t frameIndex, const Command& command) override;

private:
    bool IsOwn(const Command& command) const { return command.Is(0, player_.clientID); }
    void StartFight();
    Ser_Soldier RecordOf(const Values::TeamStartDeploy& deploy) const;
    void ShowArrival(const Values::TeamStartDeploy& deploy);
    void ReportArrival(int teamID, const std::string& clientID, float delay);
    void ShowDeath(const Values::Soldier& fallen);
    void ShowFall(const Values::Pillar& fallen);
    void Earn(int points);

    const BattleSetup setup_;
    KingdomJoin player_;
    const BattlefieldLayout& layout_;
    Random seen_;  // chance of what is only seen
    std::vector<KingdomJoin> joins_;
    struct Squad {
        int worth = 0;  // of each unit
        bool leads = false;
        Vec2 place;
    };
    std::array<std::vector<Squad>, 2> squads_;  // by their numbers; the own ones, the other's
    int pendingID_ = 0;
    bool hasStarted_ = false;
    bool ownWallStands_ = true, otherWallStands_ = true;
    KingdomGrowth growth_;
    LossRewards rewards_;
    std::optional<Result> end_;

public:
    Random random;  // the match's own
    OuterDelayMethodController delays;
    PipeCommandController pipe;
    NetworkServerController network;
};
