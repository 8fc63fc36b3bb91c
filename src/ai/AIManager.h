// Brings an AI opponent into a battle and lets it act there: it joins like a player from another machine, or takes over
// the kingdom of one who has left; then it decides once a frame, on the machine that runs the match.
//
//     AIManager opponent(network, views, record, seed);
//     opponent.StartOffline();
//     opponent.Update(dt);  // every frame, after the match
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "ai/PlayerRecord.h"
#include "design/Ser_Soldier.h"
#include "engine/core/Event.h"
#include "engine/core/Math.h"
#include "engine/core/Random.h"

class HostServerGameManager;
class NetworkServerController;
class ServerKingdom;
class StaminaObject;
class UpgradeObject;
class ZavudireAI;
namespace userdata {
class SavedPlayerData;
}

// What an AI asks of the views on its machine: they keep meters of their own.
class AIViews {
public:
    struct Meters {
        StaminaObject& stamina;
        UpgradeObject& upgrade;
    };
    virtual ~AIViews() = default;
    // Nothing before the views show this kingdom.
    virtual std::optional<Meters> MetersOf(std::string_view clientID) = 0;
};

class AIManager {
public:
    inline static bool ALLOW_DEPLOY_ARMY = true;  // the debug page's switch
    inline static bool IS_TRACED = false;         // opponents on screen log what they think

    // How battles move the player's win count, and with it the strength of his opponents: a step for each, more for the
    // last of a row. Once it has passed a limit it does not fall below it again. The lengths of the rows are drawn anew
    // for each battle against an AI.
    static constexpr int MIN_WIN_CONTINOUS_CHECK = 2, MAX_WIN_CONTINOUS_CHECK = 3;
    static constexpr int MIN_LOSE_CONTINOUS_CHECK = 2, MAX_LOSE_CONTINOUS_CHECK = 3;
    static constexpr int AI_WIN_CONTINUOUS_COUNT_DROP_LIMIT = 30, AI_WIN_CONTINUOUS_COUNT_DROP_LIMIT_2 = 70;
    static constexpr int BONUS_WIN_LOSE_COMBO_LEVEL = 5;
    inline static int MAX_AI_WINNING_COUNT = 118;
    inline static int CURRENT_AI_WIN_CONTINOUS_COUNT = 0, CURRENT_AI_LOSE_CONTINOUS_COUNT = 0;
    static void DrawComboLengths(Random& chance);
    static void CountBattle(userdata::SavedPlayerData& player, bool isWin);

    // What an AI is told; it chooses the rest by itself.
    struct Orders {
        int level = 0;
        Cards cards;
        std::optional<MINI_MAP> miniMap;
    };
    AIManager(NetworkServerController& network, AIViews& views, PlayerRecord player, uint64_t seed, Orders orders);
    ~AIManager();

    // The AI that players meet, if none is given.
    void StartOffline();
    void StartOffline(std::unique_ptr<ZavudireAI> ai);
    // A kingdom that is in the match already. False: there is none of this id.
    bool InitFakeAI(const std::string& clientId);
    bool InitFakeAI(const std::string& clientId, std::unique_ptr<ZavudireAI> ai);
    void Update(float updateTime);

    // ---- for the AI ----

    // False: not enough stamina or points. The position is the host's.
    bool DeployArmy(ServerKingdom& kingdom, const CharacterSoldierKind& card, int cost, Vec2 position, int targetTeamId,
                    int targetSoldierId);
    bool Upgrade(ServerKingdom& kingdom);
    void SpendStamina(int stamina);  // of the match and of the views; a meter with less keeps it
    static Ser_Soldier GetSoldierDesign(const CharacterSoldierKind& card, int level);

    HostServerGameManager& Match() const;
    const std::string& ClientID() const { return clientID_; }
    const PlayerRecord& Player() const { return player_; }
    Random& Chance() { return chance_; }
    ZavudireAI* AI() const { return ai_.get(); }

    Event<const std::string&> Thought;                    // what the AI thinks, a line each
    bool IsHeard() const { return Thought.Count() > 0; }  // else no line need be made

private:
    enum class Step { Idle, Join, ReadyToFight, Bind, WaitForPlayer, Play };

    int DrawLevel();
    void Join();
    void SetMeters(bool areRunning);
    void TellEvents();

    NetworkServerController& network_;
    AIViews& views_;
    const PlayerRecord player_;
    Random chance_;
    const Orders orders_;
    std::string clientID_ = "10";
    std::unique_ptr<ZavudireAI> ai_;
    int level_ = 0;
    Step step_ = Step::Idle;
    float secondsToWait_ = 0;
    size_t seenTeams_ = 0;                          // of the player
    bool hasOwnWall_ = true, hasEnemyWall_ = true;  // as the AI has been told
    bool isOffline_ = false;
};
