/*
 * Sets up a battle scene, steps it once a frame and links the views with the match. Start builds
 * the services and initializes the controllers in an order they depend on; Update then runs the
 * match, the views, the input and the rest, each guarded against the failure of the others.
 * Commands go out through NetworkServer_GC and come back through OnExecuteCommands to the views.
 * When the other player is lost, the connection is dropped, this machine becomes host if it was
 * not, and an AI takes his side.
 */
#include "battle/client/GameManagerController.h"

#include "app/audio/AudioController.h"
#include "battle/client/AIOpponent.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/FakingHostHelper.h"
#include "battle/client/FieldController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/client/SpawnController.h"
#include "battle/hud/BattleLesson.h"
#include "battle/hud/FieldGUI.h"
#include "battle/hud/GUIController.h"
#include "battle/hud/StatisticsController.h"
#include "battle/hud/StickerHelper.h"
#include "battle/net/MatchConnection.h"
#include "battle/net/NetworkServerController.h"
#include "battle/online/NetworkManager.h"
#include "battle/online/NetworkNotificationHelperController.h"
#include "battle/sim/BattlefieldLayout.h"
#include "battle/units/TitanSpawnController.h"
#include "engine/core/Device.h"
#include "engine/core/World.h"
#include "foundation/Guarded.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/VellUtil.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(GameManagerController);

constexpr std::string_view OWN_ID_WITHOUT_CONNECTION = "1";
constexpr float TITAN_PLACE_X = 5;
constexpr float SCREEN_SLEEP_SECONDS = 600;

GameManagerController::GameManagerController() = default;
GameManagerController::~GameManagerController() = default;

void GameManagerController::Describe(Fields& f) {
    f("client", Client_GC, Needed);
    f("spawner", Spawner_GC, Needed);
    f("field", Field_GC, Needed);
    f("fieldOverlay", FieldGUI_GC, Needed);
    f("connectionNotice", NetworkNotification_GC);
}

void GameManagerController::Created() {
    // Set before Start, because the static questions and other components reach the battle through
    // it.
    Instance = this;
    Setup = PLAYER_SCENE_DATA::setup;
    keepTables_ = std::make_unique<design::KeepTables>();
}

void GameManagerController::Start() {
    Device::Get().SetSleepTimeout(SCREEN_SLEEP_SECONDS);
    Device::Get().SetWatched(true);
    const uint64_t seed = Setup.seed;
    // A seed of 0 means that none was given, and the clock is used instead.
    chance_ = Random(seed != 0 ? seed : uint64_t(World::Now()));
    // Seeded from the inverted state, so it gets a sequence of its own without drawing a number
    // from the match's chance.
    arrivalChance = Random(~chance_.State());
    if (seed != 0) Random::Shared() = Random(seed);  // the hand is dealt from it
    // SaveFinishedBattle keeps nothing while this is false, so a battle left before it begins is
    // not logged.
    StatisticsController::Instance->SetReady(false);
    const Ref<NetworkManager> room = NetworkManager::Instance;
    const bool isInRoom = room && room->IsLoadingBattle();
    // Must come before the NetworkServerController is made: that takes connection_ as it is at
    // that moment.
    if (isInRoom) PlayOnline(*room);
    PipeCommand_GC = std::make_unique<PipeCommandController>();
    NetworkServer_GC = std::make_unique<NetworkServerController>(Setup, *this, *PipeCommand_GC, OuterDelayMethod_GC,
                                                                 chance_, connection_);
    // In a room the ID is not set here; alone the player needs a fixed one, by which GetIsHome can
    // tell the sides apart.
    if (connection_ == nullptr) NetworkServer_GC->SetClientID(std::string(OWN_ID_WITHOUT_CONNECTION));
    botStickerSet_ = DorrUtility::RandomStickerSet();
    if (GUIController::Instance) {
        GUIController::Instance->InitializeStartBattleAnim();
        GUIController::Instance->InitializeGUIStars();
    }
    Client_GC->Initialize();
    Spawner_GC->Initialize();
    Field_GC->Initialize();
    FieldGUI_GC->Initialize();
    if (NetworkNotification_GC) NetworkNotification_GC->Initialize(GUIController::Instance->object());
    // Last, since the room may only meet a battle whose controllers are all initialized.
    if (isInRoom) room->EnterBattle(*this);
}

void GameManagerController::Destroyed() {
    // The next battle's controller may have taken the place already and must not be cleared away.
    if (Instance == this) Instance = nullptr;
    Device::Get().SetWatched(false);
    // Waiting actions are dropped here so that none runs against a scene that is being taken down.
    OuterDelayMethod_GC.Clear();
    // However it was left: what burnt in it must not be heard any longer.
    if (const auto audio = AudioController::Instance) {
        audio->ResetAudioInGame();
        audio->StopCastleBreakFireSound();
    }
    Exit.OnSceneLeft();
}

// ---- the frame ----

void GameManagerController::Update(float dt) {
    if (PlayerData::Instance && !IsCompleteBattle() && !IsIntoReplayMode()) PlayerData::Instance->TellOfBattle();
    // An interrupted battle stops altogether, the match as well as the views.
    if (IsPausedEntireGame()) return;
    // The match goes before the views, so that they show what it has done in this same frame. In a
    // replay this step is left out.
    if (!IsIntoReplayMode()) Guarded("battle: match", [&] { NetworkServer_GC->UpdateNetworkServerController(dt); });
    // The views run on the time that the server controller hands back, while input, delayed
    // actions and projectiles below take the plain dt.
    const float viewTime = NetworkServer_GC->PassTime(dt, CurrentPhase() == Phase::Fighting);
    Guarded("battle: views", [&] { Client_GC->UpdateClient(viewTime); });
    Guarded("battle: deploy input", [&] { Spawner_GC->UpdateSpawnController(dt); });
    Guarded("battle: delayed actions", [&] { OuterDelayMethod_GC.UpdateDelayMethod(dt); });
    Guarded("battle: field", [&] { Field_GC->UpdateFieldController(dt); });
    Guarded("battle: field overlay", [&] { FieldGUI_GC->UpdateFieldGUI(dt); });
    Guarded("battle: projectiles", [&] { UpdateFreeObjects(dt); });
    // IsOnline makes sure that connection_ is there to be asked. Once the battle is over a ping of
    // 0 is passed, so a line that is closing is not reported as slow.
    if (IsOnline() && NetworkNotification_GC)
        NetworkNotification_GC->UpdateNetworkNotification(dt, IsCompleteBattle() ? 0 : connection_->CurrentPing());
}

void GameManagerController::UpdateFreeObjects(float dt) {
    // What is added meanwhile is reached, too.
    for (size_t i = 0; i < freeObjects_.size();) {
        // A copy, because IUpdate may add objects, and a growing vector would leave a reference
        // dangling.
        const FreeObject entry = freeObjects_[i];
        // The owner is tested first: the object pointer leads into it and must not be used once it
        // is gone.
        const bool isOver = !entry.owner || entry.object->CanDestroy();
        if (!isOver) {
            ++i;
            entry.object->IUpdate(dt);
            continue;
        }
        // The index stays where it is, since the next entry moves up: of A, B, C with B over, C is
        // at 1 after the erase and still gets its turn. The entry is out of the list before
        // IDestroy runs, so it cannot be released twice.
        freeObjects_.erase(freeObjects_.begin() + ptrdiff_t(i));
        if (entry.owner) entry.object->IDestroy(0);
    }
}

void GameManagerController::SendCommand(COMMAND_ID id, std::span<const Parameter> parameters) {
    NetworkServer_GC->SendCommandToServerPipeCommand(id, parameters);
}

// ---- what the views ask ----

bool GameManagerController::GetIsHome(std::string_view clientID) {
    if (!Instance || !Instance->Client_GC) return false;
    const std::string& own = Instance->Client_GC->GetClientID();
    // As long as the own ID is empty nobody is home, not even a kingdom whose ID is empty too.
    return !own.empty() && own == clientID;
}

bool GameManagerController::GetIsHost() {
    // False until Start has made the server controller. After a takeover the former guest gets
    // true here.
    return Instance && Instance->NetworkServer_GC && Instance->NetworkServer_GC->Role() == NETWORK_ROLE::HOST;
}

bool GameManagerController::IsIntoReplayMode() {
    return Instance && Instance->Setup.IsReplay();
}

Vec3 GameManagerController::GetFlipFromWorld() {
    return Instance && Instance->Client_GC ? Instance->Client_GC->WorldScale : Vec3{1, 1, 1};
}

// ---- stickers ----

constexpr double SHORTEST_STICKER_PAUSE = 0.5;

void GameManagerController::PlayOnline(MatchConnection& connection) {
    // Only a pointer is kept: whoever owns the connection must have ForgetConnection called before
    // it goes. IsOnline goes by this pointer alone and stays true on a broken line, which
    // IsLineOpen tells.
    connection_ = &connection;
    connection.StickerArrived.Add(this, &GameManagerController::OnPlayerRecieveSticker);
}

bool GameManagerController::IsLineOpen() const {
    return connection_ != nullptr && connection_->IsConnected();
}

void GameManagerController::ForgetConnection() {
    connection_ = nullptr;
    // The server controller was given its own pointer in Start, so both have to be cleared.
    if (NetworkServer_GC != nullptr) NetworkServer_GC->ForgetConnection();
    if (NetworkNotification_GC) NetworkNotification_GC->Hide();
}

void GameManagerController::SendPlayerSticker(const Sticker& sticker) {
    if (connection_ != nullptr) connection_->OnPhotonSendSticker(int(sticker.SetID), sticker.AnimNameID);
}

// Anything can come from outside, and as often as it likes.
void GameManagerController::OnPlayerRecieveSticker(int stickerID, const std::string& stickerAnimName) {
    // The number is cast unchecked here; IsKnown on the next line decides whether such a sticker
    // exists before anything is shown.
    const Sticker sticker{static_cast<STICKER_SET>(stickerID), stickerAnimName};
    // After a sticker at 10.0 seconds one at 10.3 is dropped and one at 10.6 is shown. Dropped
    // ones do not set lastSticker_, so a flood cannot hold back the next allowed one.
    if (!StickerHelper::IsKnown(sticker) || World::Time() - lastSticker_ < SHORTEST_STICKER_PAUSE) return;
    lastSticker_ = World::Time();
    GUIController::Instance->ShowEnemySticker(sticker);
}

void GameManagerController::RandomBotSticker(BotMood botMood) {
    if (Setup.mode != GAME_MODE::OFFLINE) return;
    if (const std::optional<Sticker> sticker = StickerHelper::ChooseForBot(botStickerSet_, botMood))
        GUIController::Instance->ShowEnemySticker(*sticker);
}

// ---- what the simulation asks ----

bool GameManagerController::CheckLineIntersectWithFence(Vec2 from, Vec2 to) const {
    return Field_GC->CheckLineIntersectWithFence(from, to);
}
bool GameManagerController::CheckSoldierIntersectWithFence(Vec2 position, float side) const {
    return Field_GC->CheckSoldierIntersectWithFence(position, side);
}
// Only a lesson can hold the squads; without one they are never paused from here.
bool GameManagerController::IsPausingSquads() const {
    return BattleLesson::Current != nullptr && BattleLesson::Current->HoldsSquads();
}
float GameManagerController::MaxCastleLimitX() const {
    return BattlefieldLayout::Get().maxCastleLimitX;
}
float GameManagerController::MaxHomeLimitX() const {
    return BattlefieldLayout::Get().maxHomeLimitX;
}

void GameManagerController::InitializeKingdom(const std::string& clientID, bool isHost) {
    Client_GC->InitializeKingdom(clientID, isHost);
}

// The frame index is not used: the views carry out a command as soon as it is handed over.
void GameManagerController::OnExecuteCommands(int32_t, const Command& command) {
    Client_GC->ExecuteCommand(command);
}

// ---- titans, going on alone ----

// The host's views of both sides see every level-up, so it calls both sides' titans.
void GameManagerController::SpawnTitanAfterUpgrade(const ClientKingdom& kingdom, int titanLevel) {
    if (!GetIsHost()) return;
    // The own titan appears at x = -5, the other player's at x = 5, both at mid-height 0.
    const float x = GetIsHome(kingdom.ClientID) ? -TITAN_PLACE_X : TITAN_PLACE_X;
    TitanSpawnController(*NetworkServer_GC).SpawnTitan(kingdom.MiniMap, kingdom.ClientID, {x, 0}, titanLevel);
}

// Can be called more than once: the first call clears the connection, so a later one finds
// IsOnline false and returns.
void GameManagerController::SwitchOnlineBattleToOffline() {
    if (IsCompleteBattle() || !IsOnline()) return;
    // Without a started battle there is nothing to carry on, so another one takes its place.
    if (!HasStartBattle()) return ForceOffline();
    NetworkServer_GC->StopConnecting();
    ForgetConnection();
    Log::Info("NetworkServer_GC.Role = NETWORK_ROLE." + std::string(NameOf(NetworkServer_GC->Role())));
    if (!GetIsHost()) {
        // A guest has no match of his own, only views, from which CloneHost fills an empty one. A
        // host already runs it and skips this.
        NetworkServer_GC->SwitchToHost(FakingHostHelper::CloneHost);
        // Only after the switch, so that the squads still waiting are asked of the new match and
        // not of the host who is gone.
        Spawner_GC->AskForPendingTeams();
    }
    // A routine, because the AI may have to wait many frames until the player can act.
    StartRoutine(*this, HandEnemyToAI());
}

// Not before the player can act: the start screen may still be there.
Routine GameManagerController::HandEnemyToAI() {
    while (!Client_GC->HomeKingdom()->StaminaManager.Running) co_await NextFrame{};
    const std::string enemyID = Client_GC->EnemyKingdom()->ClientID;
    // The lost player can no longer report himself ready, so it is done in his name, but only if
    // his stamina is not running yet.
    if (!NetworkServer_GC->HostGameManager()->GetKingdom(enemyID)->StaminaManager.Running)
        NetworkServer_GC->ExecuteInput(COMMAND_ID::READY_TO_FIGHT, {enemyID});
    // If no AI can take the side, the battle is left for the main menu.
    if (!AIOpponent::Instance->TakeOver(enemyID)) Exit.BackToMainMenu(true);
}

void GameManagerController::ForceOffline() {
    Log::Info("GameManagerController ForceOffline");
    // Without a NetworkManager there is nobody to arrange another battle, so only the main menu is
    // left.
    if (!NetworkManager::Instance) return Exit.BackToMainMenu(true);
    NetworkManager::Instance->ForceOffline();
}

void GameManagerController::BuildNewClientHost() {
    // Unlike SwitchOnlineBattleToOffline, this leaves the connection alone and calls no AI.
    NetworkServer_GC->BuildFakeHost(FakingHostHelper::CloneHost);
}
