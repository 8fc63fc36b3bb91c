// The root of a battle scene: holds its controllers, sets them up in a fixed order and drives all of the battle from one
// step a frame. Answers what every view asks: whose side is this, who simulates, is the view mirrored.
#pragma once

#include <memory>
#include <vector>

#include "battle/client/IFreeGameObject.h"
#include "battle/net/NetworkServerController.h"
#include "battle/sim/BattleField.h"
#include "design/Tables.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "foundation/OuterDelayMethodController.h"

class FieldController;
class FieldGUI;
class KingdomManagerClient;
class ClientKingdom;
class SpawnController;

class GameManagerController : public Component, public BattleField {
public:
    static inline Ref<GameManagerController> Instance;

    // The scene's controllers.
    Ref<KingdomManagerClient> Client_GC;
    Ref<SpawnController> Spawner_GC;
    Ref<FieldController> Field_GC;
    Ref<FieldGUI> FieldGUI_GC;
    // The battle's own services. Free objects and delayed actions end before what they point to.
    OuterDelayMethodController OuterDelayMethod_GC;
    PipeCommandController PipeCommand_GC;
    std::unique_ptr<NetworkServerController> NetworkServer_GC;

    bool IsCompleteBattle = false;
    bool HasStartBattle = false;
    bool IsPausedEntireGame = false;

    void AddFreeGameObject(Ref<Component> owner, IFreeGameObject& freeObject);

    static bool GetIsHome(std::string_view clientID);  // of the player at this device
    static bool GetIsHost();
    static bool IsIntoReplayMode();
    static Vec3 GetFlipFromWorld();  // (-1, 1, 1) for a guest, who sees the battle mirrored

    void SpawnTitanAfterUpgrade(ClientKingdom& kingdom, int titanLevel);
    void BackToMainMenu(bool showReason);
    void ForceEndGameFromMenu(int otherScore);  // 0: this player gives up

    void Describe(Fields& f) override;
    void Created() override;
    void Start() override;
    void Update(float dt) override;
    void Destroyed() override;

    // BattleField: what the simulation asks of the scene.
    bool CheckLineIntersectWithFence(Vec2 from, Vec2 to) const override;
    bool CheckSoldierIntersectWithFence(Vec2 position, float side) const override;
    float MaxCastleLimitX() const override;
    float MaxHomeLimitX() const override;
    void InitializeKingdom(const std::string& clientID, bool isHost) override;
    void OnExecuteCommands(int32_t frameIndex, const Command& command) override;

private:
    struct FreeObject {
        Ref<Component> owner;
        IFreeGameObject* object;
    };
    void UpdateFreeObjects(float dt);
    const design::KeepTables keepTables_;  // host and views count with the same numbers until the battle is left
    std::vector<FreeObject> freeObjects_;
    Random chance_{1};
};
