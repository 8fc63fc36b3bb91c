#include "menu/Matchmaking.h"

#include "app/audio/AudioController.h"
#include "app/loading/LoadingController.h"
#include "battle/online/NetworkManager.h"
#include "cards/rules/Decks.h"
#include "dialogs/DialogController.h"
#include "dialogs/DialogQueueManagerController.h"
#include "engine/core/Random.h"
#include "foundation/EventSystemService.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/StoredSettings.h"
#include "menu/MenuController.h"
#include "menu/rules/BattleEntry.h"
#include "menu/rules/Payout.h"
#include "online/RemoteConfigController.h"

using Gate = DialogQueueManagerController;

REGISTER_COMPONENT(Matchmaking);

constexpr int AI_WAIT_SECONDS = 3;
constexpr float IDENTITY_SECONDS = 3;
constexpr float GUEST_SECONDS = 8;  // for the host to lead into the battle
constexpr std::string_view IDENTITY_EVENT = NetworkManager::RECEIVED_ENEMY_IDENTITY;

void Matchmaking::StartFindingMatchProcessing() {
    const RemoteConfigController::FindMatchInfos band = RemoteConfigController::GetFindMatchInfos();
    DELAY_CONNECT_TO_SERVER_DURATION_ = band.onlineTimeOut;
    const int roll = Random::Shared().Int(1, 101);
    const bool isAi = BattleEntry::MeetsAI(band.aiPecent, roll);
    Log::Info("<>==### aiPercent: " + std::to_string(band.aiPecent) + " isAi: " + (isAi ? "True" : "False") +
              " Random: " + std::to_string(roll));
    isAi ? ConnectToServerToPlayOffline(AI_WAIT_SECONDS, AI_WAIT_SECONDS) : ConnectToServer();
}

void Matchmaking::ConnectToServerToPlayOffline(int minFindMatchTime, int maxFindMatchTime) {
    if (IsConnecting()) return;
    search_ = Search::ForAI;
    PLAYER_SCENE_DATA::setup.mode = GAME_MODE::OFFLINE;
    GAME_SETTING::IS_FAKE_ONLINE = true;
    UpdatePlayerSceneData();
    searchWait_ = StartRoutine(*this, WaitForAI(Random::Shared().Int(minFindMatchTime, maxFindMatchTime)));
}

Routine Matchmaking::WaitForAI(int seconds) {
    Log::Info("<>==### OFFLINE delayTime: " + std::to_string(seconds));
    co_await Seconds{float(seconds)};
    PlayOfflineMode(GAME_SETTING::IS_FAKE_ONLINE);
}

void Matchmaking::ConnectToServer() {
    if (IsConnecting()) return;
    search_ = Search::Online;
    PLAYER_SCENE_DATA::setup.mode = GAME_MODE::ONLINE;
    GAME_SETTING::IS_FAKE_ONLINE = false;
    UpdatePlayerSceneData();
    const auto matchFound = [search = Ref(this)](bool isOnline) { search->OnMatchFound(isOnline); };
    const auto playOffline = [search = Ref(this)] { search->PlayOfflineMode(false); };
    if (NetworkManager::Instance) NetworkManager::Instance->ConnectToServer(matchFound, playOffline);
    Log::Info("Connect to server with Time out: " + std::to_string(DELAY_CONNECT_TO_SERVER_DURATION_));
    searchWait_ = StartRoutine(*this, ProcessSearchOnline(DELAY_CONNECT_TO_SERVER_DURATION_));
}

Routine Matchmaking::ProcessSearchOnline(int seconds) {
    Log::Info("<>==### ProcessSearchOnline duration: " + std::to_string(seconds));
    co_await Seconds{float(seconds)};
    if (Gate::Now() != Gate::Moment::Loading) FallBackToAI();
}

void Matchmaking::FallBackToAI() {
    CancelFindingOnlineMatch();
    PlayOfflineMode(true);
}

void Matchmaking::PlayOfflineMode(bool isFakeOnline) {
    GAME_SETTING::IS_FAKE_ONLINE = isFakeOnline;
    PLAYER_SCENE_DATA::setup.mode = GAME_MODE::OFFLINE;
    if (!isFakeOnline) UpdatePlayerSceneData();
    OnMatchFound(false);
}

void Matchmaking::OnMatchFound(bool isOnline) {
    searchWait_.Stop();
    if (Gate::Now() == Gate::Moment::Loading) return;  // the menu is being left already
    Log::Info(isOnline ? "OnMatchFound ONLINE" : "OnMatchFound OFFLINE");
    if (isOnline) NetworkManager::Instance->SendCompareIdentityCommand();
    Payout::PayAll();
    // A match that falls through is found a second time, with an AI. A training costs nothing to give up: it counts
    // once it has been fought to its end.
    if (std::exchange(search_, Search::Found) != Search::Found && GAME_SETTING::GAME_MODE != GAME_MODE::TUTORIAL) {
        if (!PLAYER_SCENE_DATA::IS_PLAY_TRAINNING) BattleEntry::CountBattle();
        Log::Info("<>==### MATCH FOUND ENTER: " + std::string(NameOf(GAME_SETTING::GAME_MODE)));
    }
    MatchFound();
    StopWaitingForIdentity();
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_FINDING_MATCH_ENTER_LOADING, 1);
    if (!isOnline)
        searchWait_ = StartRoutine(*this, LoadBattle(false));
    else if (IsHost())
        WaitForIdentity();
    else
        timeOutGoBack = GUEST_SECONDS;
    if (NetworkManager::Instance) NetworkManager::Instance->ClearTimeoutOffline();
}

bool Matchmaking::IsHost() const {
    return NetworkManager::Instance->IsHost();
}

void Matchmaking::WaitForIdentity() {
    if (NetworkManager::Instance->HasEnemyIdentity()) return OnReceiveIdentity();
    Log::Info(" === >Start Wait For Identity 3 seconds");
    timeOutGoBack = IDENTITY_SECONDS;
    EventSystemService::Instance->AddListener(nullptr, IDENTITY_EVENT, this, &Matchmaking::OnReceiveIdentity);
}

void Matchmaking::StopWaitingForIdentity() {
    timeOutGoBack = -1;
    EventSystemService::Instance->RemoveListener(nullptr, IDENTITY_EVENT, this, &Matchmaking::OnReceiveIdentity);
}

void Matchmaking::OnReceiveIdentity() {
    StopWaitingForIdentity();
    Log::Info(" OnReceiveIdentity <===");
    searchWait_ = StartRoutine(*this, LoadBattle(true));
}

// Whoever has searched reads first that somebody was found.
Routine Matchmaking::LoadBattle(bool isInRoom) {
    constexpr float SECONDS_TO_READ = 0.5f;
    if (DialogController::Instance->IsADialogBeingActive(DIALOG_MENU_GUI::SEARCH_BATTLE_DIALOG))
        co_await Seconds{SECONDS_TO_READ};
    LoadingController::Instance->LoadingScene(SCENE_NAME::GAMEPLAY, isInRoom);
}

void Matchmaking::Update(float dt) {
    if (timeOutGoBack <= 0) return;
    timeOutGoBack -= dt;
    if (timeOutGoBack > 0 || Gate::Now() == Gate::Moment::Loading) return;
    Log::Warning(" === > Error Wait For Identity: Switch to Offline");
    FallBackToAI();
}

bool Matchmaking::EndSearch() {
    if (search_ == Search::None || search_ == Search::Found) return false;
    CancelFindingMatch();
    Ended();
    MenuController::Instance->SetMainListTouchable(true);
    DialogController& dialogs = *DialogController::Instance;
    if (const auto dialog = dialogs.GetDialogByID(DIALOG_MENU_GUI::SEARCH_BATTLE_DIALOG)) dialogs.Dismiss(*dialog);
    return true;
}

void Matchmaking::CancelFindingMatch() {
    search_ = Search::None;
    CancelFindingOnlineMatch();
    searchWait_.Stop();
    AudioController::Instance->PlayMusic(AudioClipDefines::Instance->BG_INGAME_MAIN_MENU, true, 0.2f, 0.25f);
}

void Matchmaking::CancelFindingOnlineMatch() {
    StopWaitingForIdentity();
    if (NetworkManager::Instance) NetworkManager::Instance->CancelFindMatch();
}

void Matchmaking::UpdatePlayerSceneData() {
    Decks::HandOverToBattle();
}
