#include "Rival.h"

#include "battle/client/ClientKingdom.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/net/RoomSearch.h"
#include "battle/online/NetworkManager.h"
#include "battle/sim/HeadlessBattle.h"
#include "engine/core/World.h"
#include "foundation/StoredSettings.h"
#include "online/link/Link.h"

using To = online::RoomClient::To;

Ref<Rival> Rival::Come(std::shared_ptr<online::LocalServer> server, bool hosts) {
    const Ref<Object> object = Object::Create("Rival");
    object->SurviveSceneLoads();
    return object->Add<Rival>(std::move(server), hosts);
}

Rival::Rival(std::shared_ptr<online::LocalServer> server, bool hosts) : hosts_(hosts) {
    Files::UseDataFolder(gamesFolder_);
    route = std::make_shared<online::DirectRoute>(std::move(server));
    link_ = std::make_unique<online::Link>(route, folder_.path.filename().string(), folder_.path);
    room = std::make_unique<online::RoomClient>(*link_, static_cast<RoomReports&>(*this));
}

Rival::~Rival() {
    room.reset();
}

void Rival::Search() {
    room->Connect(NetworkManager::RoomsVersion());
}

void Rival::Leave(int score) {
    lines_.SendWaiting(std::bind_front(&Rival::SendParcel, this));
    if (IsInRoom()) room->SetScore(room->LocalPlayer()->number, score);
    room->Disconnect();
}

bool Rival::Reach(Stage stage) {
    if (stage > goesUpTo) return false;
    reached_ = std::max(reached_, stage);
    return true;
}

void Rival::OnConnectedToMaster() {
    room->JoinRandomRoom(std::string(RoomSearch::LOBBY), "");
}

void Rival::OnRandomJoinFailed() {
    room->CreateRoom(std::string(RoomSearch::LOBBY), playerLevel, 0);
}

void Rival::OnCreatedRoom() {
    isCreator_ = true;
    room->SetTimeToLive(5, 5);
}

void Rival::OnJoinedRoom() {
    if (peer != nullptr) return room->Call(To::Other, RoomCall::RESUME, std::max(lines_.Received() - forgets, 0));
    if (room->Players().size() == 2 && Reach(Stage::Met)) room->Call(To::All, RoomCall::MATCH_FOUND);
}

void Rival::OnPlayerEntered(const online::RoomPlayer&) {
    if (peer != nullptr) room->Call(To::Other, RoomCall::RESUME, std::max(lines_.Received() - forgets, 0));
}

void Rival::OnCall(const std::string& name, int number, const std::string& text) {
    if (name == RoomCall::MATCH_FOUND && Reach(Stage::Met) && Reach(Stage::Known))
        OnPhotonSendMessage(PeerIdentity{IdentifyID(), GetPing()}.Write());
    if (name == RoomCall::STICKER) sticker = text;
    if (name == RoomCall::RESUME) lines_.SendAgain(number, std::bind_front(&Rival::SendParcel, this));
    if (name != RoomCall::MESSAGE) return;
    const std::vector<std::string> lines = lines_.Open(number, text).value();
    for (const std::string& line : lines) Hear(line);
}

void Rival::Hear(const std::string& text) {
    if (const std::optional<PeerIdentity> identity = PeerIdentity::Read(text)) {
        other_ = identity;
        if (!isCreator_ || goesUpTo < Stage::Loaded) return;
        room->LeadToScene(std::string(SCENE_NAME::GAMEPLAY));
        LoadBattle();
    } else if (peer != nullptr) {
        unheard_.push_back(text);
    }
}

// At once: he is always there before the game.
void Rival::LoadBattle() {
    room->HoldCalls(false);
    if (!Reach(Stage::Loaded)) return;
    KingdomJoin player;
    player.name = "Rival";
    player.playerLevel = playerLevel;
    player.cards = DeckOf("Swordman Huntress Giant Skeleton");
    peer = std::make_unique<HeadlessPeer>(player, BattleSetup{.seed = 1}, this);
    peer->network.SetDataRole(hosts_ ? NETWORK_ROLE::HOST : NETWORK_ROLE::CLIENT);
}

void Rival::OnPhotonSendMessage(std::string_view line) {
    lines_.Add(line);
}

void Rival::SendParcel(int number, const std::string& parcel) {
    room->Call(To::Other, RoomCall::MESSAGE, number, parcel);
}

void Rival::OnPhotonSendSticker(int stickerID, std::string_view stickerAnimName) {
    room->Call(To::Other, RoomCall::STICKER, stickerID, stickerAnimName);
}

void Rival::Update(float dt) {
    link_->Update();
    if (room->IsPacketDue()) lines_.SendWaiting(std::bind_front(&Rival::SendParcel, this));
    room->Update();
    lines_.Update(dt);
    if (peer == nullptr || !Reach(Stage::Playing)) return;
    if (sleeps) return void(lostTime_ += dt);
    const double gamesLostTime = std::exchange(LostTime::seconds, lostTime_);
    Play(dt);
    LostTime::seconds = gamesLostTime;
}

void Rival::Play(float dt) {
    for (const std::string& line : std::exchange(unheard_, {}))
        peer->network.OnReceiveMessageFromServer(line, NetworkServerController::Sender::Other);
    peer->Step(dt);
    if (peer->End() && IsInRoom() && room->LocalPlayer()->score == 0)
        room->SetScore(room->LocalPlayer()->number, peer->End()->winner == peer->Player().clientID ? 1 : -1);
    if (!deploys || !peer->HasStarted() || peer->End()) return;
    if (peer->Deploy(peer->Player().cards[nextCard_ % 4], {hosts_ ? -2.0f : 2.0f, 0.5f})) ++nextCard_;
}

void FightByHand(Driver& game, float seconds) {
    constexpr const char* CARDS[] = {"Hand/Cards/First", "Hand/Cards/Second", "Hand/Cards/Third", "Hand/Cards/Fourth"};
    const Ref<GameManagerController> battle = GameManagerController::Instance;
    Random chance(game.options.seed);
    for (const double end = World::Time() + seconds; World::Time() < end && !battle->IsCompleteBattle();
         game.Wait(0.2f)) {
        const Ref<ClientKingdom> home = battle->Client_GC->HomeKingdom();
        if (!home || !home->StaminaManager.Running) continue;
        const bool canRise = home->UpgradeManager.ReadyToUpgradeOnlyPoint();
        const char* const target = canRise ? "Hud/Kingdom" : CARDS[chance.Int(0, 4)];
        if (!game.Find(target)) continue;
        if (canRise)
            game.TapAt(game.Place(target));
        else
            game.DragAt(game.Place(target), {chance.Real(500, 1800), chance.Real(380, 800)}, chance.Real(0.05f, 0.3f));
    }
}
