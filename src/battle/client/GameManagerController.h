// The root of a battle scene: holds its controllers, sets them up in a fixed order and drives all of the battle from
// one step a frame. Answers what every view asks: whose side is this, who simulates, is the view mirrored.
#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "battle/client/BattleExit.h"
#include "battle/client/IFreeGameObject.h"
#include "battle/net/Command.h"
#include "battle/sim/BattleField.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Routine.h"
#include "foundation/BattleSetup.h"
#include "foundation/OuterDelayMethodController.h"

class ClientKingdom;
class FieldController;
class FieldGUI;
class KingdomManagerClient;
class MatchConnection;
class NetworkNotificationHelperController;
class NetworkServerController;
class PipeCommandController;
class SpawnController;
struct Sticker;
enum class BotMood;
namespace design {
class KeepTables;
}

class GameManagerController : public Component, public BattleField {
public:
    static inline Ref<GameManagerController> Instance;

    GameManagerController();
    ~GameManagerController() override;

    BattleSetup Setup;  // of this battle, whatever is put together for the next one

    // The scene's controllers.
    Ref<KingdomManagerClient> Client_GC;
    Ref<SpawnController> Spawner_GC;
    Ref<FieldController> Field_GC;
    Ref<FieldGUI> FieldGUI_GC;
    Ref<NetworkNotificationHelperController> NetworkNotification_GC;  // only where two people may play
    // The battle's own services. Delayed actions end before what they point to.
    std::unique_ptr<PipeCommandController> PipeCommand_GC;
    std::unique_ptr<NetworkServerController> NetworkServer_GC;
    OuterDelayMethodController OuterDelayMethod_GC;

    // Arriving: not all are there. Opening: the start screen. Fighting: the player can act, and it costs trophies to
    // leave. Interrupted: it stands still behind a message, and ends when that is read.
    enum class Phase { Arriving, Opening, Fighting, Interrupted, Over };
    void Enter(Phase next) { phase_ = std::max(phase_, next); }  // there is no way back
    Phase CurrentPhase() const { return phase_; }
    bool HasStartBattle() const { return phase_ != Phase::Arriving; }
    bool IsPausedEntireGame() const { return phase_ == Phase::Interrupted; }
    bool IsCompleteBattle() const { return phase_ >= Phase::Interrupted; }  // for the players
    BattleExit Exit{*this};

    Random arrivalChance;  // the match waits for arrivals: no spark may change how long they take

    // Before the scene's first frame; one that has been loaded in a room takes the NetworkManager by itself. Without a
    // connection the other side is played on this machine.
    void PlayOnline(MatchConnection& connection);
    void ForgetConnection();
    bool IsOnline() const { return connection_ != nullptr; }
    bool IsLineOpen() const;  // what is sent still arrives

    void SendPlayerSticker(const Sticker& sticker);  // to the other player, if there is one
    void RandomBotSticker(BotMood botMood);          // of an opponent on this machine
    // To the host's match, wherever it runs.
    void SendCommand(COMMAND_ID id, std::span<const Parameter> parameters);
    void SendCommand(COMMAND_ID id, std::initializer_list<Parameter> parameters) {
        SendCommand(id, std::span(parameters.begin(), parameters.size()));
    }
    // Moves and releases it from now on.
    template <class FreeObject>
    void AddFreeGameObject(FreeObject& thing) {
        freeObjects_.push_back({&thing, &thing});
    }

    static bool GetIsHome(std::string_view clientID);  // of the player at this device
    static bool GetIsHost();
    static bool IsIntoReplayMode();
    static int GetFlipFromSide(std::string_view clientID) { return GetIsHome(clientID) ? 1 : -1; }
    static Vec3 GetFlipFromWorld();  // (-1, 1, 1) for a guest, who sees the battle mirrored

    void SpawnTitanAfterUpgrade(const ClientKingdom& kingdom, int titanLevel);
    // The other player is gone for good: an AI goes on for him, and this machine runs the match.
    void SwitchOnlineBattleToOffline();
    void ForceOffline();  // before the start: another battle takes this one's place
    void BuildNewClientHost();

    void Describe(Fields& f) override;
    void Created() override;
    void Start() override;
    void Update(float dt) override;
    void Destroyed() override;

    // BattleField: what the simulation asks of the scene.
    bool CheckLineIntersectWithFence(Vec2 from, Vec2 to) const override;
    bool CheckSoldierIntersectWithFence(Vec2 position, float side) const override;
    bool IsPausingSquads() const override;
    float MaxCastleLimitX() const override;
    float MaxHomeLimitX() const override;
    void InitializeKingdom(const std::string& clientID, bool isHost) override;
    void OnExecuteCommands(int32_t frameIndex, const Command& command) override;

private:
    void OnPlayerRecieveSticker(int stickerID, const std::string& stickerAnimName);
    struct FreeObject {
        Ref<Component> owner;
        IFreeGameObject* object;
    };
    void UpdateFreeObjects(float dt);
    Routine HandEnemyToAI();

    Phase phase_ = Phase::Arriving;
    std::unique_ptr<design::KeepTables>
        keepTables_;  // host and views count with the same numbers until the battle is left
    std::vector<FreeObject> freeObjects_;
    MatchConnection* connection_ = nullptr;
    STICKER_SET botStickerSet_{};
    double lastSticker_ = 0;  // from the other player
    Random chance_;           // the match's own
};

// The battle that is being shown.
inline GameManagerController& Game() {
    return *GameManagerController::Instance;
}
