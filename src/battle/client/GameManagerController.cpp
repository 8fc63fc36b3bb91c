#include "battle/client/GameManagerController.h"

#include "app/audio/AudioController.h"
#include "app/loading/LoadingController.h"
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
#include "engine/scene/Scenes.h"
#include "foundation/Guarded.h"
#include "foundation/LocalizeService.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/StoredSettings.h"
#include "foundation/VellUtil.h"
#include "menu/rules/Settlement.h"
#include "online/AnalyticGoogleController.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(GameManagerController);

constexpr std::string_view OWN_ID_WITHOUT_CONNECTION = "1";
constexpr float TITAN_PLACE_X = 5;
constexpr int WINNER_SCORE = 3;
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
    Instance = this;
    keepTables_ = std::make_unique<design::KeepTables>();
}

void GameManagerController::Start() {
    Device::Get().SetSleepTimeout(SCREEN_SLEEP_SECONDS);
    Device::Get().SetWatched(true);
    const uint64_t seed = PLAYER_SCENE_DATA::BATTLE_SEED;
    chance_ = Random(seed != 0 ? seed : uint64_t(World::Now()));
    arrivalChance = Random(~chance_.State());
    if (seed != 0) Random::Shared() = Random(seed);  // the hand is dealt from it
    StatisticsController::Instance->SetReady(false);
    const Ref<NetworkManager> room = NetworkManager::Instance;
    const bool isInRoom = room && room->IsLoadingBattle();
    if (isInRoom) PlayOnline(*room);
    PipeCommand_GC = std::make_unique<PipeCommandController>();
    NetworkServer_GC =
        std::make_unique<NetworkServerController>(*this, *PipeCommand_GC, OuterDelayMethod_GC, chance_, connection_);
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
    if (isInRoom) room->EnterBattle(*this);
}

void GameManagerController::Destroyed() {
    if (Instance == this) Instance = nullptr;
    Device::Get().SetWatched(false);
    OuterDelayMethod_GC.Clear();
    // However it was left: what burnt in it must not be heard any longer.
    if (const auto audio = AudioController::Instance) {
        audio->ResetAudioInGame();
        audio->StopCastleBreakFireSound();
    }
    if (!IsAtStake() || !PlayerData::Instance) return;
    Log::Info("Quitter AddImmediateBonusAfterBattle");
    Settlement::Forfeit();
}

bool GameManagerController::IsAtStake() const {
    return HasStartFight && !IsCompleteBattle && !IsIntoReplayMode() && GAME_SETTING::GAME_MODE != GAME_MODE::TUTORIAL;
}

void GameManagerController::ReturnToMenuFromGoToBackgroundState() {
    if (IsAtStake()) {
        Log::Info("ReturnToMenuFromGoToBackgroundState AddImmediateBonusAfterBattle");
        Settlement::Forfeit();
    }
    IsCompleteBattle = true;
    Spawner_GC->ClearSpawnningSoldier();
    GUIController::Instance->ResetSlots(Client_GC->GetClientID());
    Guarded("<>===### Return from background Error", [this] { NetworkServer_GC->StopConnecting(); });
    StartRoutine(*this, LeaveWhenDisconnected());
}

// ---- the frame ----

void GameManagerController::Update(float dt) {
    if (IsPausedEntireGame) return;
    if (!IsIntoReplayMode()) Guarded("battle: match", [&] { NetworkServer_GC->UpdateNetworkServerController(dt); });
    Guarded("battle: views", [&] { Client_GC->UpdateClient(dt); });
    Guarded("battle: deploy input", [&] { Spawner_GC->UpdateSpawnController(dt); });
    Guarded("battle: delayed actions", [&] { OuterDelayMethod_GC.UpdateDelayMethod(dt); });
    Guarded("battle: field", [&] { Field_GC->UpdateFieldController(dt); });
    Guarded("battle: field overlay", [&] { FieldGUI_GC->UpdateFieldGUI(dt); });
    Guarded("battle: projectiles", [&] { UpdateFreeObjects(dt); });
    if (IsOnline() && NetworkNotification_GC)
        NetworkNotification_GC->UpdateNetworkNotification(dt, IsCompleteBattle ? 0 : connection_->CurrentPing());
}

void GameManagerController::UpdateFreeObjects(float dt) {
    // What is added meanwhile is reached, too.
    for (size_t i = 0; i < freeObjects_.size();) {
        const FreeObject entry = freeObjects_[i];
        const bool isOver = !entry.owner || entry.object->CanDestroy();
        if (!isOver) {
            ++i;
            entry.object->IUpdate(dt);
            continue;
        }
        freeObjects_.erase(freeObjects_.begin() + ptrdiff_t(i));
        if (entry.owner) entry.object->IDestroy(0);
    }
}

void GameManagerController::SendCommand(COMMAND_ID id, std::initializer_list<Parameter> parameters) {
    NetworkServer_GC->SendCommandToServerPipeCommand(id, parameters);
}

// ---- what the views ask ----

bool GameManagerController::GetIsHome(std::string_view clientID) {
    if (!Instance || !Instance->Client_GC) return false;
    const std::string& own = Instance->Client_GC->GetClientID();
    return !own.empty() && own == clientID;
}

bool GameManagerController::GetIsHost() {
    return Instance && Instance->NetworkServer_GC && Instance->NetworkServer_GC->Role() == NETWORK_ROLE::HOST;
}

bool GameManagerController::IsIntoReplayMode() {
    return GAME_SETTING::GAME_MODE == GAME_MODE::REPLAY;
}

Vec3 GameManagerController::GetFlipFromWorld() {
    return Instance && Instance->Client_GC ? Instance->Client_GC->WorldScale : Vec3{1, 1, 1};
}

// ---- stickers ----

constexpr double SHORTEST_STICKER_PAUSE = 0.5;

void GameManagerController::PlayOnline(MatchConnection& connection) {
    connection_ = &connection;
    connection.StickerArrived.Add(this, &GameManagerController::OnPlayerRecieveSticker);
}

void GameManagerController::ForgetConnection() {
    connection_ = nullptr;
    if (NetworkServer_GC != nullptr) NetworkServer_GC->ForgetConnection();
    if (NetworkNotification_GC) NetworkNotification_GC->Hide();
}

void GameManagerController::SendPlayerSticker(const Sticker& sticker) {
    if (connection_ != nullptr) connection_->OnPhotonSendSticker(int(sticker.SetID), sticker.AnimNameID);
}

// Anything can come from outside, and as often as it likes.
void GameManagerController::OnPlayerRecieveSticker(int stickerID, const std::string& stickerAnimName) {
    const Sticker sticker{static_cast<STICKER_SET>(stickerID), stickerAnimName};
    if (!StickerHelper::IsKnown(sticker) || World::Time() - lastSticker_ < SHORTEST_STICKER_PAUSE) return;
    lastSticker_ = World::Time();
    GUIController::Instance->ShowEnemySticker(sticker);
}

void GameManagerController::RandomBotSticker(BotMood botMood) {
    if (GAME_SETTING::GAME_MODE != GAME_MODE::OFFLINE) return;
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

void GameManagerController::OnExecuteCommands(int32_t, const Command& command) {
    Client_GC->ExecuteCommand(command);
}

// ---- titans, the end ----

// The host's views of both sides see every level-up, so it calls both sides' titans.
void GameManagerController::SpawnTitanAfterUpgrade(const ClientKingdom& kingdom, int titanLevel) {
    if (!GetIsHost()) return;
    const float x = GetIsHome(kingdom.ClientID) ? -TITAN_PLACE_X : TITAN_PLACE_X;
    TitanSpawnController(*NetworkServer_GC).SpawnTitan(kingdom.MiniMap, kingdom.ClientID, {x, 0}, titanLevel);
}

void GameManagerController::SwitchOnlineBattleToOffline() {
    if (IsCompleteBattle || !IsOnline()) return;
    if (!HasStartBattle) return ForceOffline();
    NetworkServer_GC->StopConnecting();
    ForgetConnection();
    Log::Info("NetworkServer_GC.Role = NETWORK_ROLE." + std::string(NameOf(NetworkServer_GC->Role())));
    if (!GetIsHost()) {
        NetworkServer_GC->SwitchToHost(FakingHostHelper::CloneHost);
        Spawner_GC->AskForPendingTeams();
    }
    StartRoutine(*this, HandEnemyToAI());
}

// Not before the player can act: the start screen may still be there.
Routine GameManagerController::HandEnemyToAI() {
    while (!Client_GC->HomeKingdom()->StaminaManager.Running) co_await NextFrame{};
    const std::string enemyID = Client_GC->EnemyKingdom()->ClientID;
    if (!NetworkServer_GC->HostGameManager()->GetKingdom(enemyID)->StaminaManager.Running)
        NetworkServer_GC->ExecuteInput(COMMAND_ID::READY_TO_FIGHT, {enemyID});
    if (!AIOpponent::Instance->TakeOver(enemyID)) BackToMainMenu(true);
}

void GameManagerController::ForceOffline() {
    Log::Info("GameManagerController ForceOffline");
    if (!NetworkManager::Instance) return BackToMainMenu(true);
    NetworkManager::Instance->ForceOffline();
}

void GameManagerController::BuildNewClientHost() {
    NetworkServer_GC->BuildFakeHost(FakingHostHelper::CloneHost);
}

void GameManagerController::OnPlayerDisconnect() {
    Log::Info("OnPlayerDisconnect");
    BreakOff(LocalizeService::Instance->GetText("battle_text_2"), &GameManagerController::AcceptOwnLoss);
}

void GameManagerController::OnOtherPlayerDisconnect() {
    Log::Info("OnOtherPlayerDisconnect");
    const Ref<ClientKingdom> enemy = Client_GC->EnemyKingdom();
    const LocalizeService& texts = *LocalizeService::Instance;
    BreakOff(texts.Join({enemy ? enemy->KingdomName : "", " ", texts.GetText("battle_text_1")}),
             &GameManagerController::AcceptOthersLoss);
}

void GameManagerController::BreakOff(const std::string& message, void (GameManagerController::*accept)()) {
    if (IsCompleteBattle) return;
    IsCompleteBattle = IsPausedEntireGame = true;
    GUIController::Instance->showPopUpDialog(message, [self = Ref<GameManagerController>(this), accept] {
        if (self) (self.get()->*accept)();
    });
}

void GameManagerController::AcceptOwnLoss() {
    AnalyticGoogleController::LogEventDisconnectedLose();
    Log::Info("OnPlayerDisconnect AddImmediateBonusAfterBattle");
    Settlement::LoseByDisconnect();
    BackToMainMenu(false);
}

void GameManagerController::AcceptOthersLoss() {
    AnalyticGoogleController::LogEventDisconnectedWin();
    const Ref<ClientKingdom> home = Client_GC->HomeKingdom(), enemy = Client_GC->EnemyKingdom();
    if (!home || !enemy) {
        Log::Info("OnOtherPlayerDisconnect AddImmediateBonusAfterBattle");
        Settlement::WinByDisconnect();
        return BackToMainMenu(false);
    }
    IsCompleteBattle = IsPausedEntireGame = false;
    if (HostServerGameManager* const match = NetworkServer_GC->HostGameManager()) match->IsCompleteBattle = true;
    Client_GC->EndGameProcess(enemy->ClientID, enemy->Scores, home->ClientID, WINNER_SCORE, true);
}

void GameManagerController::ResetGame() {
    NetworkServer_GC->StopConnecting();
    StartRoutine(*this, LeaveWhenDisconnected());
}

Routine GameManagerController::LeaveWhenDisconnected() {
    constexpr int LONGEST_WAIT = 5 * 60;  // frames; a line that does not close keeps nobody here
    for (int frame = 0; frame < LONGEST_WAIT && connection_ != nullptr && connection_->IsConnected(); ++frame)
        co_await NextFrame{};
    BackToMainMenu(false);
}

void GameManagerController::BackToMainMenu(bool showReason) {
    if (showReason) IsCompleteBattle = true;  // cancelled: nobody loses trophies
    NetworkServer_GC->StopConnecting();
    ForgetConnection();
    if (NetworkManager::Instance) NetworkManager::Instance->DestroyGameObject();
    constexpr float MUSIC_SECONDS = 3;
    AudioController::Instance->PlayMusicFadeIn(AudioClipDefines::Instance->BG_INGAME_LOADING, MUSIC_SECONDS);
    LoadingController::Instance->LoadingScene(SCENE_NAME::MENU, false,
                                              showReason ? "OPPONENT DISCONNECTED, MATCH CANCEL." : "");
}

void GameManagerController::ForceEndGameFromMenu(int otherScore) {
    const Ref<ClientKingdom> home = Client_GC->HomeKingdom(), enemy = Client_GC->EnemyKingdom();
    if (!home || !enemy) return BackToMainMenu(false);
    const bool isWin = otherScore == -1;
    const ClientKingdom &crushed = isWin ? *enemy : *home, &winner = isWin ? *home : *enemy;
    int crushedScore = 0;
    if (HostServerGameManager* const match = NetworkServer_GC->HostGameManager()) {
        if (const ServerKingdom* const side = match->GetKingdom(crushed.ClientID)) crushedScore = side->NumberScore;
        match->IsCompleteBattle = true;
    }
    Client_GC->EndGameProcess(crushed.ClientID, crushedScore, winner.ClientID, WINNER_SCORE, otherScore != 0);
}
