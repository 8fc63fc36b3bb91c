/*
 * Leads a player from the search for an opponent into a battle of two, and keeps the battle going
 * when a line fails. stage_ moves from Idle through Searching, Matched and Loading to Fighting,
 * and its order matters, as the room's reports are judged by comparing it. Update drives the
 * clocks, while lines_ numbers the parcels so that lost ones can be sent again after a rejoin. If
 * a player stays away too long, the AI takes over a started battle, and one not yet started is
 * begun anew offline. Forget returns the state to Idle before each search and on leaving.
 */
#include "battle/online/NetworkManager.h"

#include <random>

#include "app/loading/LoadingController.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/net/NetworkServerController.h"
#include "battle/net/RoomSearch.h"
#include "design/GameDesignScriptableObject.h"
#include "design/TablesMark.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/draw/Text.h"
#include "foundation/EventSystemService.h"
#include "foundation/GameSetting.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeDialog.h"
#include "foundation/NativeService.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/StoredSettings.h"
#include "foundation/TutorialSteps.h"
#include "online/CountryLookup.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/FirebaseStorageController.h"
#include "online/link/Link.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(NetworkManager);

using online::RoomClient;
using online::RoomPlayer;

constexpr float SECONDS_FOR_READY = 10, SECONDS_BEFORE_AI = 0.3f;
constexpr int SECONDS_TO_KEEP_SEAT = 5;
constexpr float SECONDS_BETWEEN_TRIES = 0.3f;
constexpr float SHORTEST_ABSENCE = 2, LONGEST_SILENCE = 12;  // a peer who plays reports his stamina every 1.5 seconds
constexpr int SCORE_OF_LOSER = -1;

// ---- life ----

void NetworkManager::Created() {
    // A second manager removes itself. StopListening compares with Instance, so its end leaves the
    // first one in place.
    if (Instance) return object().Destroy();
    Instance = this;
    object().SurviveSceneLoads();
    const Ref<LoadingController> loading = LoadingController::Instance;
    if (!loading) return;
    loadingInRoom_ = loading->LoadingInRoom.Add(this, &NetworkManager::LoadSceneInRoom);
    restarting_ = loading->Restarting.Add(this, &NetworkManager::DestroyGameObject);
}

// Does nothing until the player is past the first battle of the tutorial. ConnectToServer calls it
// at each search, and a number once drawn is kept for the later ones.
void NetworkManager::Initialize() {
    if (isInit || PlayerData::Instance->PlayerDataFile->currenttutorialstep() <= TUTORIAL_MAIN_STEP::BATTLE_1) return;
    // Not from the game's chance: two games with one seed must still tell each other apart.
    IdentifyID_ = Random(std::random_device()()).Int(11, 2147483645);
    isInit = true;
}

// Says true at each call once the time is used up, so callers either test for a running clock
// first or set it anew.
static bool RunsOut(float& secondsLeft, float dt) {
    secondsLeft -= dt;
    return secondsLeft <= 0;
}

void NetworkManager::Update(float dt) {
    if (room_ == nullptr) return;
    // Lines gather until a packet is due and are handed over just before the room's own update.
    if (room_->IsPacketDue()) SendWaitingLines();
    room_->Update();
    lines_.Update(dt);
    // The clock for readiness stands still while the one for an opponent runs.
    if (timeoutWaitOpponnent > 0) {
        if (RunsOut(timeoutWaitOpponnent, dt)) PlayOffline();
    } else if (timeOutWaitForReady > 0 && RunsOut(timeOutWaitForReady, dt)) {
        ForceOffline();
    }
    // The seat is kept after the end until the other has heard of it or the time is up. Nothing
    // below may run after that, because Disconnect has let go of the battle.
    if (secondsToStay_ > 0 && (RunsOut(secondsToStay_, dt) || !OwesTheEnd())) return Disconnect();
    // During an own absence the silence says nothing about the other player, so he is not watched.
    if (rejoin) return ComeBack(dt);
    if (IsBattleRunning()) WatchOther(dt);
}

void NetworkManager::Quitting() {
    // The score has to reach the room before the line is cut: the other game reads it in
    // OnPlayerLeft and takes this as a defeat.
    SetLocalScore(SCORE_OF_LOSER);
    Disconnect();
}

void NetworkManager::DestroyGameObject() {
    constexpr float SECONDS = 0.1f;
    Disconnect();
    // Done at once and not left to Destroyed, which comes later, so that Instance is free for a
    // successor in the meantime.
    StopListening();
    object().Destroy(SECONDS);
}

void NetworkManager::Destroyed() {
    Forget();
    room_.reset();
    StopListening();
}

void NetworkManager::StopListening() {
    if (Instance == this) Instance = nullptr;
    if (!LoadingController::Instance) return;
    LoadingController::Instance->LoadingInRoom.Remove(loadingInRoom_);
    LoadingController::Instance->Restarting.Remove(restarting_);
}

// Whatever the room still reports concerns nobody.
void NetworkManager::Forget() {
    // With Idle set, reports such as OnPlayerLeft, OnDisconnected and OnPhotonMatchFound return
    // without effect.
    stage_ = Stage::Idle;
    rejoin = isOtherFalse_ = hasOtherGone_ = owesLostLines_ = false;
    absences_ = 0;
    score_ = 0;
    secondsToStay_ = OFF;
    OnMatchFoundSuccessCallback_ = nullptr;
    playOffline_ = nullptr;
    ClearTimeoutOffline();
    WaitPlayerReConnectCoroutine_.Stop();
    // battle_ is emptied before the call, so whatever comes back here from the battle finds none.
    if (const Ref<GameManagerController> battle = std::exchange(battle_, nullptr)) battle->ForgetConnection();
}

void NetworkManager::StopConnecting() {
    const bool isOver = battle_ && battle_->IsCompleteBattle();
    if (!isOver || !OwesTheEnd()) return Disconnect();
    // The clock is started once; asking again does not lengthen the stay.
    if (secondsToStay_ == OFF) secondsToStay_ = SECONDS_TO_KEEP_SEAT;
}

// Between whom a line is lost when the battle ends, one has not heard of it yet. Nobody may have noticed; but a loser
// who has heard has a score. Who leaves as the loser says it by that.
bool NetworkManager::OwesTheEnd() const {
    // CloseRoom sets the scores to 0 at the start, so 0 means that this player has not yet
    // reported an end.
    const auto hasNotHeard = [](const RoomPlayer& player) { return !player.isLocal && player.score == 0; };
    return owesLostLines_ || (score_ > 0 && std::ranges::any_of(room_->Players(), hasNotHeard));
}

void NetworkManager::Disconnect() {
    // Comes first, so that reports during the disconnect meet the Idle stage. It leaves lines_
    // alone, which is why the last lines can still be sent below.
    Forget();
    if (room_ == nullptr) return;
    SendWaitingLines();
    room_->Disconnect();
}

bool NetworkManager::IsConnected() const {
    return room_ != nullptr && room_->IsConnected();
}

int NetworkManager::CurrentPing() const {
    if (room_ == nullptr) return 0;
    // A silence shows as a growing ping once it passes two seconds: after 3.5 seconds at least
    // 3500 is returned, after 1.5 the ping of the room alone. During an own absence its whole
    // length counts.
    const float unheard = rejoin ? secondsAway_ : silence_ > SHORTEST_ABSENCE ? silence_ : 0;
    return std::max(room_->Ping(), int(unheard * 1000));
}

std::string NetworkManager::StateName() const {
    return room_ != nullptr ? std::string(room_->StateName()) : "Disconnected";
}

// ---- the search ----

void NetworkManager::ConnectToServer(std::function<void(bool)> matchFound, std::function<void()> playOffline) {
    Log::Info(std::string("<>=+### Connected: ") + (IsConnected() ? "True" : "False"));
    Initialize();
    Forget();
    if (online::Link::Current == nullptr) return;
    stage_ = Stage::Searching;
    OnMatchFoundSuccessCallback_ = std::move(matchFound);
    playOffline_ = std::move(playOffline);
    // The designs may arrive late. The reference covers a manager that is gone, the number a newer
    // search, and the stage one that was cancelled; without the number, an old answer would also
    // connect for the search that followed it.
    const auto connect = [self = Ref<NetworkManager>(this), search = ++searches_] {
        if (!self || self->searches_ != search || self->stage_ != Stage::Searching) return;
        // Has to precede ConnectToRooms, whose version text contains the mark of the tables.
        if (GameDesignScriptableObject::Instance) GameDesignScriptableObject::Instance->TakeWaiting();
        self->ConnectToRooms();
    };
    const Ref<FirebaseModuleManagerController> services = FirebaseModuleManagerController::Instance;
    services && services->Storage_GC ? services->Storage_GC->RefreshDesigns(connect) : connect();
}

std::string NetworkManager::RoomsVersion() {
    constexpr std::string_view LANGUAGE = ".2.";  // counts up when two games say things to each other in a new way
    return std::string(RELEASE_VERSION_APP) + std::to_string(GAME_SETTING::LASTEST_VERSION) + std::string(LANGUAGE) +
           design::TablesMark();
}

void NetworkManager::ConnectToRooms() {
    if (room_ == nullptr)
        room_ = std::make_unique<RoomClient>(*online::Link::Current, static_cast<RoomReports&>(*this));
    // The room object outlives a search, so a later one may find it in a state where Connect
    // refuses.
    if (!room_->Connect(RoomsVersion())) room_->Reconnect();
}

void NetworkManager::CancelFindMatch() {
    Disconnect();
}

void NetworkManager::ClearTimeoutOffline() {
    timeoutWaitOpponnent = timeOutWaitForReady = OFF;
}

// Region "eu" looks for "wait_time_eu", and an unlisted region for "wait_time_us". The fixed 35
// seconds apply when the configuration has no entry for the key.
float NetworkManager::GetConfigWaitingDurationInRegion() const {
    constexpr std::string_view REGIONS[] = {"eu", "us", "asia", "jp", "au", "usw", "sa", "cae", "kr", "in"};
    constexpr float UNLISTED_SECONDS = 35;
    const bool isKnown = room_ != nullptr && std::ranges::count(REGIONS, room_->Region()) != 0;
    const std::string key = "wait_time_" + (isKnown ? room_->Region() : "us");
    for (const auto& [region, seconds] : RemoteConfigController::GetWaitingBattleTimeInRegions())
        if (region == key) return seconds;
    return UNLISTED_SECONDS;
}

static RoomSearch::Seeker ThisPlayer() {
    const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
    return {player.level(), player.trophyexp()};
}

void NetworkManager::OnConnectedToMaster() {
    if (stage_ != Stage::Searching) return;
    // A new opponent begins with no identity heard and parcels counted from the start. The test
    // above keeps a return to a running battle from coming here, where it would lose the lines
    // still to be sent again.
    receivedIdentity = hasHeardIdentity_ = false;
    CachedState = NETWORK_STATE::WAITING;
    lines_ = {};
    JoinCustomRandomRoom();
}

void NetworkManager::JoinCustomRandomRoom() {
    const RemoteConfigController::FindMatchInfos rules = RemoteConfigController::GetFindMatchInfos();
    const std::string country = CountryLookup::GetDeviceCountry();
    // False for whoever goes on to search, until OnCreatedRoom makes him host. A restricted player
    // stays host of his offline game.
    isRoomHost = RoomSearch::IsCountryRestricted(country, rules.photon_country_restrict);
    if (isRoomHost) {
        Log::Info("Country Restricted :" + country + " List[" + rules.photon_country_restrict + "]");
        return PlayOffline();
    }
    const int roll = Random::Shared().Int(1, 101);
    room_->JoinRandomRoom(std::string(RoomSearch::LOBBY),
                          RoomSearch::Filter(rules, ThisPlayer(), room_->CountOfRooms(), roll));
}

void NetworkManager::OnJoinRoomFailed() {
    if (stage_ >= Stage::Loading) return ForceOffline();  // his seat is gone
    // No room suited the search, so this player opens one and waits in it.
    CreateCustomRoom();
}

void NetworkManager::CreateCustomRoom() {
    if (stage_ != Stage::Searching) return;
    const auto [level, trophies] = ThisPlayer();
    if (!room_->CreateRoom(std::string(RoomSearch::LOBBY), level, trophies)) PlayOffline();
}

void NetworkManager::PlayOffline() {
    Log::Info("<>===###PlayOffline!!!!");
    // Taken out before LeaveRoom, whose Forget would clear it, and called last, when nothing of
    // the search is left to disturb what it starts.
    const std::function<void()> playOffline = std::move(playOffline_);
    LeaveRoom();
    if (playOffline) playOffline();
}

void NetworkManager::LeaveRoom() {
    Forget();
    room_->LeaveRoom();
}

// ---- the room ----

void NetworkManager::OnCreatedRoom() {
    // The same five seconds bound ComeBack, so nobody tries to return for longer than his seat is
    // kept.
    room_->SetTimeToLive(SECONDS_TO_KEEP_SEAT, SECONDS_TO_KEEP_SEAT);
    isRoomHost = true;
    // When this runs out in Update, PlayOffline ends the search.
    timeoutWaitOpponnent = float(RemoteConfigController::GetFindMatchInfos().secondsAlone);
}

void NetworkManager::OnJoinedRoom() {
    if (Ping_ < 1) Ping_ = room_->Ping();
    const bool isFull = room_->Players().size() == 2;
    rejoin = false;
    // The score may have changed while there was no room to tell, so it is reported again after a
    // return.
    if (score_ != 0) SetLocalScore(score_);
    // Lines that arrive before there is a battle would be dropped, so calls are held back until
    // EnterBattle.
    if (stage_ == Stage::Loading) room_->HoldCalls(true);
    if (!isFull) return;
    // From Loading on, this is a return to a seat and not a new match. The room is already closed,
    // and only the lines lost on both sides are missing.
    if (stage_ >= Stage::Loading) return AskForLostLines();
    CloseRoom();
    room_->Call(RoomClient::To::All, RoomCall::MATCH_FOUND);
}

void NetworkManager::OnPlayerEntered(const RoomPlayer&) {
    // The match itself is announced by the player who joins, from OnJoinedRoom; the one who waited
    // just closes the room and stops his clock.
    if (stage_ == Stage::Searching) return CloseRoom();
    if (stage_ != Stage::Fighting) return;
    WaitPlayerReConnectCoroutine_.Stop();  // he is back in time
    AskForLostLines();
}

void NetworkManager::CloseRoom() {
    ClearTimeoutOffline();
    room_->SetVisible(false);
    room_->SetOpen(false);
    for (const RoomPlayer& player : room_->Players()) room_->SetScore(player.number, 0);
}

void NetworkManager::OnPhotonMatchFound() {
    if (stage_ != Stage::Searching) return;
    WaitPlayerReConnectCoroutine_.Stop();
    stage_ = Stage::Matched;
    playOffline_ = nullptr;
    // The callback is taken out before it runs, so it is called once. It must be set, as calling
    // an empty function throws.
    std::exchange(OnMatchFoundSuccessCallback_, nullptr)(true);
    // The callback may already have led to LoadSceneInRoom, and then the stage is Loading and
    // needs no clock.
    if (stage_ == Stage::Matched) StartWaitForAllReady();  // nobody waits for ever to be led into the battle
}

void NetworkManager::LoadSceneInRoom(std::string_view sceneName) {
    if (stage_ != Stage::Matched) return;
    stage_ = Stage::Loading;
    StopWaitForAllReady();
    PLAYER_SCENE_DATA::setup.mode = GAME_MODE::ONLINE;
    GAME_SETTING::IS_FAKE_ONLINE = false;
    // The host names the scene, and the other game follows through OnFollowScene.
    if (isRoomHost) room_->LeadToScene(std::string(sceneName));
}

void NetworkManager::OnFollowScene(const std::string& scene) {
    // If the scene is not followed, no EnterBattle will release the calls, so they are let go
    // here.
    if (stage_ != Stage::Matched || scene != SCENE_NAME::GAMEPLAY) return room_->HoldCalls(false);
    LoadingController::Instance->LoadingScene(scene, true);
}

void NetworkManager::EnterBattle(GameManagerController& battle) {
    stage_ = Stage::Fighting;
    battle_ = &battle;
    silence_ = 0;
    // An identity heard before the battle existed has its role passed on now; one heard later is
    // passed on by TakeIdentity. The held calls are released last, since they need battle_ and the
    // role.
    if (CachedState == NETWORK_STATE::CONNECTED) battle.NetworkServer_GC->SetDataRole(CachedRole);
    room_->HoldCalls(false);
}

void NetworkManager::StartWaitForAllReady() {
    timeOutWaitForReady = SECONDS_FOR_READY;
}

void NetworkManager::SetLocalScore(int score) {
    // Remembered even without a room, so that OnJoinedRoom can report it later.
    score_ = score;
    if (room_ != nullptr && room_->LocalPlayer() != nullptr) room_->SetScore(room_->LocalPlayer()->number, score);
}

// ---- what the two say ----

void NetworkManager::SendCompareIdentityCommand() {
    OnPhotonSendMessage(PeerIdentity{IdentifyID_, GetPing()}.Write());
}

void NetworkManager::OnPhotonSendMessage(std::string_view line) {
    if (room_ != nullptr) lines_.Add(line);
}

void NetworkManager::SendWaitingLines() {
    lines_.SendWaiting(std::bind_front(&NetworkManager::SendParcel, this));
}

void NetworkManager::SendParcel(int number, const std::string& parcel) {
    room_->Call(RoomClient::To::Other, RoomCall::MESSAGE, number, parcel);
}

void NetworkManager::OnPhotonSendSticker(int stickerID, std::string_view stickerAnimName) {
    // Stickers bypass lines_ and have no number, so one that is lost is not sent again.
    if (room_ != nullptr) room_->Call(RoomClient::To::Other, RoomCall::STICKER, stickerID, stickerAnimName);
}

void NetworkManager::AskForLostLines() {
    // The debt is mutual: this side tells how many parcels have arrived, and owes its own lost
    // ones until the other's count comes in OnCall.
    owesLostLines_ = true;
    room_->Call(RoomClient::To::Other, RoomCall::RESUME, lines_.Received());
}

void NetworkManager::OnCall(const std::string& name, int number, const std::string& text) {
    if (name == RoomCall::MATCH_FOUND) {
        OnPhotonMatchFound();
    } else if (name == RoomCall::MESSAGE) {
        const auto lines = lines_.Open(number, text);
        if (!lines) return DistrustOther();
        for (const std::string& line : *lines) OnPhotonRecieveMessage(line);
    } else if (name == RoomCall::STICKER) {
        if (battle_) StickerArrived(number, text);
    } else if (name == RoomCall::RESUME && std::exchange(owesLostLines_, false)) {
        // The flag was cleared in the condition, so one interruption is answered once. If the
        // missing parcels cannot be sent again, the two battles would drift apart, and the AI
        // takes over.
        if (!lines_.SendAgain(number, std::bind_front(&NetworkManager::SendParcel, this))) SwitchToOfflineMode();
    }
}

void NetworkManager::OnPhotonRecieveMessage(const std::string& line) {
    // Any line counts as a sign of life, an identity too, which is used up here and not passed to
    // the battle.
    silence_ = 0;
    if (const std::optional<PeerIdentity> identity = PeerIdentity::Read(line)) return TakeIdentity(*identity);
    if (battle_) battle_->NetworkServer_GC->OnReceiveMessageFromServer(line, NetworkServerController::Sender::Other);
}

// He says it once: the door knows him by it.
void NetworkManager::TakeIdentity(PeerIdentity other) {
    if (std::exchange(hasHeardIdentity_, true)) return;
    if (!other.IsOfAnother(IdentifyID_)) return ForceOffline();
    receivedIdentity = true;
    otherIdentifyID_ = other.identifyID;
    // Each game works this out for itself with the two pairs swapped, so the rule has to give
    // opposite answers on both sides: one host and one client.
    const bool hosts = IsElectedHost(GetPing(), IdentifyID_, other.ping, other.identifyID, isRoomHost);
    CachedRole = hosts ? NETWORK_ROLE::HOST : NETWORK_ROLE::CLIENT;
    CachedState = NETWORK_STATE::CONNECTED;
    // Role and state are set before this, so that listeners find them ready.
    EventSystemService::Instance->DispatchAll(RECEIVED_ENEMY_IDENTITY);
    if (battle_) battle_->NetworkServer_GC->SetDataRole(CachedRole);
}

// ---- the line is lost ----

bool NetworkManager::IsBattleRunning() const {
    return battle_ && !battle_->IsCompleteBattle();
}

void NetworkManager::OnConnectAttemptFailed(online::Disconnect) {
    Log::Warning("the rooms of the server cannot be reached");
}

void NetworkManager::OnConnectionFailed(online::Disconnect) {
    Log::Warning("the line to the rooms of the server is lost");
    // A search ends by the menu's clock. Once two have met, nothing else would go on.
    if (stage_ == Stage::Matched) ForceOffline();
}

// Also after a try to come back that has failed.
void NetworkManager::OnDisconnected() {
    // A failed try reports here again. The exchange lets the first report alone pass; otherwise
    // secondsAway_ would start from zero each time and the absence would never end.
    if (stage_ < Stage::Loading || std::exchange(rejoin, true)) return;
    owesLostLines_ = true;
    secondsAway_ = secondsToNextTry_ = 0;
    WaitPlayerReConnectCoroutine_.Stop();  // whether the other one is there is heard on return
}

void NetworkManager::ComeBack(float dt) {
    // A try starts when the line is down, and at most every 0.3 seconds. The first comes with the
    // next Update, as OnDisconnected sets this clock to zero.
    if (room_->GetState() == RoomClient::State::Disconnected && RunsOut(secondsToNextTry_, dt)) {
        secondsToNextTry_ = SECONDS_BETWEEN_TRIES;
        if (!room_->ReconnectAndRejoin()) Log::Warning("<>### Error trying to reconnect and rejoin ###<>");
    }
    // Time spent in a running try counts as well. After five seconds a battle goes over to the AI,
    // and without one ForceOffline decides.
    if ((secondsAway_ += dt) <= SECONDS_TO_KEEP_SEAT) return;
    rejoin = false;
    battle_ ? void(CheckLastTimeOut(true)) : ForceOffline();
}

// ---- the other player is lost ----

// His line may live while his game says nothing. And who is away again and again must not wear this player out.
void NetworkManager::WatchOther(float dt) {
    constexpr float MOST_ABSENCES = 15, TO_BE_FORGOTTEN = 6;
    const bool hasToSpeak = battle_->CurrentPhase() == GameManagerController::Phase::Fighting;
    silence_ = hasToSpeak ? silence_ + dt : 0;
    const bool isAway = room_->Players().size() < 2 || silence_ > SHORTEST_ABSENCE;
    // Absence adds up in full and fades at a sixth of the speed: 10 seconds away and 12 present
    // leave 8. Several short absences can thus pass 15 where no single silence reaches 12.
    absences_ = isAway ? absences_ + dt : std::max(absences_ - dt / TO_BE_FORGOTTEN, 0.0f);
    if (silence_ > LONGEST_SILENCE || absences_ > MOST_ABSENCES || std::exchange(isOtherFalse_, false))
        SwitchToOfflineMode();
}

// He has given up, or ended the game: that is his loss. That he has won he cannot just say: where it is true, this
// battle has seen the castle fall as well. Before the first card it costs him nothing, and is no victory either.
void NetworkManager::OnPlayerLeft(const RoomPlayer& player) {
    if (stage_ == Stage::Idle) return;
    if (stage_ == Stage::Searching) return void(room_->LeaveRoom());  // no match was found yet: searches on
    Log::Info("<>==### ONE PLAYER DISCONNECT and it is ME? : False");
    PlayerData::Instance->isOpponentDisconnect = true;
    const bool isFighting = battle_ && battle_->CurrentPhase() == GameManagerController::Phase::Fighting;
    if (player.score != SCORE_OF_LOSER || !isFighting) {
        hasOtherGone_ = player.isGone;
        owesLostLines_ = !player.isGone;
        // A player whose seat is gone is waited for just 0.3 seconds. One who may return to a
        // fight has five, and OnPlayerEntered stops that wait.
        return player.isGone || stage_ != Stage::Fighting ? ForceOffline() : WaitForOther(SECONDS_TO_KEEP_SEAT);
    }
    // A wait begun earlier would otherwise hand a battle that is already decided to the AI.
    WaitPlayerReConnectCoroutine_.Stop();
    NativeDialog::Toast(AboutOther("battle_text_1"));
    battle_->Exit.ForceEndGameFromMenu(player.score);
}

void NetworkManager::ForceOffline() {
    Log::Info("Network Manager ForceOffline");
    WaitForOther(SECONDS_BEFORE_AI);
}

// Who asks again, in each frame perhaps, does not make it longer.
void NetworkManager::WaitForOther(float seconds) {
    const double end = World::Time() + seconds;
    // The earliest end wins. A wait begun at 100 for five seconds ends at 105; ForceOffline at 101
    // replaces it with 101.3, and a further call at 101.1, which would end at 101.4, is ignored.
    if (WaitPlayerReConnectCoroutine_.IsRunning() && end >= endOfWait_) return;
    endOfWait_ = end;
    WaitPlayerReConnectCoroutine_.Stop();
    WaitPlayerReConnectCoroutine_ = StartRoutine(*this, WaitingDisconnectedOtherPlayer(seconds));
}

Routine NetworkManager::WaitingDisconnectedOtherPlayer(float seconds) {
    co_await Seconds{seconds};
    // Asked after the wait, since the battle may have started in the meantime.
    if (battle_ && battle_->HasStartBattle())
        SwitchToOfflineMode();
    else
        BeginAnewOffline();
}

// Nothing has been played yet: a battle against the AI takes this one's place, and is shown as if online.
void NetworkManager::BeginAnewOffline() {
    // Read before CancelFindMatch, which sets the stage to Idle and lets go of battle_.
    const bool isOnItsWay = stage_ == Stage::Loading;
    const char* const stage = battle_ ? "SwitchOnlineBattleToOffline" : isOnItsWay ? "Offline 1" : "Offline 2";
    Log::Info(std::string("<>==### WaitingDisconnectedOtherPlayer: ") + stage);
    CancelFindMatch();
    PLAYER_SCENE_DATA::setup.mode = GAME_MODE::OFFLINE;
    GAME_SETTING::IS_FAKE_ONLINE = true;
    // A scene that is already loading picks up the mode set above, so loading it again is not
    // needed.
    if (!isOnItsWay) LoadingController::Instance->LoadingSceneImmediate(SCENE_NAME::GAMEPLAY);
}

void NetworkManager::SwitchToOfflineMode() {
    Log::Info("SwitchToOfflineMode");
    if (!battle_) return;
    // The message is made before the switch, while the room and hasOtherGone_ still tell who was
    // lost. A battle that is over or not yet begun gets none.
    if (IsBattleRunning() && battle_->HasStartBattle()) TellThatTheAITakesOver();
    battle_->SwitchOnlineBattleToOffline();
}

void NetworkManager::TellThatTheAITakesOver() const {
    const LocalizeService& texts = *LocalizeService::Instance;
    // Without a local player in the room it is this game's own line that failed; otherwise the
    // text names the opponent.
    const bool isOwnLoss = room_->LocalPlayer() == nullptr;
    const std::string loss =
        isOwnLoss ? texts.GetText("battle_text_2") : AboutOther(hasOtherGone_ ? "battle_text_1" : "battle_text_3");
    NativeDialog::Toast(texts.Join({loss, " ", texts.GetText("battle_ai_goes_on")}));
}

std::string NetworkManager::AboutOther(std::string_view text) const {
    const LocalizeService& texts = *LocalizeService::Instance;
    // Needs battle_. If the opponent's kingdom is not there, the name stays empty and the rest of
    // the text is still shown.
    const Ref<ClientKingdom> enemy = battle_->Client_GC->EnemyKingdom();
    return texts.Join({enemy ? DisplayOrder(enemy->KingdomName) : "", " ", texts.GetText(text)});
}

void NetworkManager::CancelBattleAndGoBack() {
    Log::Info("CancelBattleAndGoBack");
    if (const Ref<GameManagerController> battle = GameManagerController::Instance) battle->Exit.BackToMainMenu(false);
}

// Returns true if the battle goes on against the AI, false if it was left for the menu. The menu
// is chosen when the network can be reached and the caller does not insist on going on.
bool NetworkManager::CheckLastTimeOut(bool forceOffline) {
    const bool isReachable = NativeService::NetworkConnectivity();
    Log::Info(std::string("Check LAST TIMEOUT CALLED FROM FAKE COVER, internetReachability: ") +
              (isReachable ? "True" : "False"));
    if (!forceOffline && isReachable) {
        CancelBattleAndGoBack();
        return false;
    }
    // With a working network of his own, the player's battle is noted as one whose opponent was
    // disconnected.
    if (isReachable) PlayerData::Instance->isOpponentDisconnect = true;
    SwitchToOfflineMode();
    return true;
}
