// Battles between two people.
#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <cstdio>
#include <thread>

#include "HandPlayer.h"
#include "MenuTour.h"
#include "Rival.h"
#include "Script.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/net/PipeCommandController.h"
#include "battle/online/NetworkManager.h"
#include "cards/rules/Decks.h"
#include "engine/core/World.h"
#include "menu/Matchmaking.h"
#include "online/RemoteConfigController.h"
#include "online/ServerConnection.h"
#include "profile/ChangeProfile.h"
#include "save/BattleFolders.h"

namespace {

// Keeps the frames of two processes together, however busy the machine is, and near enough to real time for a real
// server. They count them in one small file.
class Lockstep : public Outsider {
public:
    // Side must be 0 or 1, as it picks the own counter and, through 1 - side_, the other one.
    // Bytes that ftruncate adds read as zero, so both counts begin at 0 in a new file. The second
    // process to come sets the same size again, which leaves the first one's count alone. The
    // mapping stays valid after the handle is closed.
    Lockstep(const std::string& file, int side) : side_(side) {
        const int handle = open(file.c_str(), O_RDWR | O_CREAT, 0600);
        if (handle < 0 || ftruncate(handle, BYTES) != 0) throw Driver::Failure("cannot open " + file);
        frames_ = static_cast<Counter*>(mmap(nullptr, BYTES, PROT_READ | PROT_WRITE, MAP_SHARED, handle, 0));
        close(handle);
    }
    // The largest count makes the other process's test for being too far ahead fail from then on.
    // It has to be written before munmap, which takes the counters out of reach.
    ~Lockstep() override {
        frames_[side_] = INT32_MAX;  // the other one goes on alone
        munmap(frames_, BYTES);
    }
    // Divides the shortest time between two frames, so 2 halves it. The step pace sets it.
    float speed = 1;

    // Counts this frame first, then holds it back for the pace, and last waits while this process
    // is more than LEAD frames ahead. With own at 10 the loop goes on while the other stands at 6,
    // as 7 > 6, and ends when it reaches 7. Whoever is behind passes straight through, so the two
    // cannot block each other.
    void Update(float) override {
        using namespace std::chrono;
        constexpr int LEAD = 3;
        const int own = ++frames_[side_];
        std::this_thread::sleep_until(last_ + duration<float>(FRAME_SECONDS / speed));
        for (const auto patience = steady_clock::now() + 60s; own - LEAD > frames_[1 - side_];) {
            // After a minute in a single wait the other process counts as gone. The largest count
            // ends this loop and keeps later frames from waiting a minute each.
            if (steady_clock::now() > patience) frames_[1 - side_] = INT32_MAX;
            std::this_thread::sleep_for(200us);
        }
        // Taken after the wait for the other process, so time lost there is not made up by a burst
        // of quick frames.
        last_ = steady_clock::now();
    }

private:
    using Counter = std::atomic<int32_t>;
    static constexpr size_t BYTES = 2 * sizeof(Counter);
    const int side_;
    // Points to both counters in the shared file. They are atomic because each process writes its
    // own while the other one reads it.
    Counter* frames_;
    std::chrono::steady_clock::time_point last_;
};

// The games that follow in this process have their own server again.
struct RouteLease : Component {
    ~RouteLease() override { ServerConnection::route = nullptr; }
    // Only the step rival fills this: its server was given the folder's path, so the folder must
    // last as long as the game uses that server. Members are destroyed after the destructor's
    // body, so the route is cleared before the folder goes.
    std::unique_ptr<Files::ScratchFolder> folder;
};

// The component gets an object of its own that scene loads leave alone. On an ordinary object of
// the menu, it would be gone as soon as the battle's scene replaced the menu's.
template <class Kind, class... Arguments>
Ref<Kind> AddLasting(Arguments... arguments) {
    const Ref<Object> object = Object::Create("Online");
    object->SurviveSceneLoads();
    return object->Add<Kind>(arguments...);
}

// The route has to be in place before the menu starts, since the game connects by it. The lease
// goes back to the caller, who may hand it things that must live as long.
Ref<RouteLease> StartInMenuOn(Driver& game, std::shared_ptr<online::Route> route) {
    ServerConnection::route = std::move(route);
    MenuTour::StartInMenu(game);
    return AddLasting<RouteLease>();
}

}  // namespace

// Throws instead of returning null, so steps can use the result at once. The message tells a game
// on some other server from one that has not begun.
online::LocalServer& Script::OwnServer() {
    if (online::LocalServer* const server = ServerConnection::OwnServer()) return *server;
    throw Driver::Failure(ServerConnection::Instance ? "this game plays on another server than its own"
                                                     : "no game has begun yet: \"menu\" begins one");
}

PLAY_STEP(rival, "hosts|joins [DELAY]: from the menu into a battle with a player without a screen") {
    // Noted before the scratch folder is made and set again right after, so the game keeps its own
    // data folder and only the rival's server works in the scratch one.
    const std::filesystem::path gamesFolder = Files::DataFolder();
    auto folder = std::make_unique<Files::ScratchFolder>();
    Files::UseDataFolder(gamesFolder);
    const auto server = std::make_shared<online::LocalServer>(folder->path, online::LocalServer::Pace::Stepped);
    server->Operate({"set", "Find_match_bot_low_level", "0"});
    const auto route = std::make_shared<online::DirectRoute>(server);
    StartInMenuOn(game, route)->folder = std::move(folder);
    // Any word but "hosts" makes him join. He is searching before the player starts to, so the
    // player's search can find him.
    const Ref<Rival> rival = Rival::Come(server, words[0] == "hosts");
    rival->deploys = true;
    rival->Search();
    Matchmaking::Instance->StartFindingMatchProcessing();
    game.WaitUntil([] { return bool(GameManagerController::Instance); }, "the battle");
    // The delay begins only once the battle is there, so that the menu and the search run without
    // it.
    if (words.Count() > 1) route->trouble.delay = words.Seconds(1);
}

// TIMES counts per frame, and SECONDS become frames at 60 a second: 3 and 2 send 3 lines in each
// of 120 frames, 360 in all. Without them a single line goes out in one frame.
PLAY_STEP(rival_says, "LINE [TIMES SECONDS]: he sends any line, so often a frame; HOME is this player's id") {
    const Ref<Rival> rival = World::FindComponent<Rival>();
    if (!rival) throw Driver::Failure("there is no rival");
    std::string line = words[0];
    // Each search starts from the front again. That ends, because the number put in never contains
    // HOME.
    for (size_t at; (at = line.find("HOME")) != std::string::npos;)
        line.replace(at, 4, std::to_string(NetworkManager::Instance->IdentifyID()));
    const int times = words.Count() > 1 ? words.Int(1) : 1;
    const int frames = words.Count() > 2 ? int(words.Seconds(2) * 60) : 1;
    for (int frame = 0; frame < frames; ++frame, game.Step())
        for (int i = 0; i < times; ++i) rival->OnPhotonSendMessage(line);
}

PLAY_STEP(outage, "own|his SECONDS: of the two players' lines, after \"rival\"") {
    const Ref<Rival> rival = World::FindComponent<Rival>();
    const auto own = std::dynamic_pointer_cast<online::DirectRoute>(ServerConnection::route);
    if (!rival || !own) throw Driver::Failure("there is no rival");
    // A reference, so the same flag is raised before the wait and lowered after it. Any word but
    // "own" means the rival's line.
    bool& isGone = (words[0] == "own" ? *own : *rival->route).trouble.isGone;
    isGone = true;
    game.Wait(words.Seconds(1));
    isGone = false;
}

// A bad address fails before the route is touched. The lockstep is handed over as a callback, not
// added after the start has returned, and the mask keeps its side to 0 or 1.
PLAY_STEP(beside, "ADDRESS FILE 0|1: starts in the menu on a real server, in step with another process") {
    const auto route = online::RouteTo(words[0]);
    if (!route.Ok()) throw Driver::Failure(route.message);
    ServerConnection::route = route.value;
    MenuTour::StartInMenu(game, [&] { AddLasting<Lockstep>(words[1], words.Int(2) & 1); });
    AddLasting<RouteLease>();
}

PLAY_STEP(anybody, ": the player is of any level, in any arena, with any cards, talents and skins") {
    // The seed comes from the options, so a run with the same seed can meet the same player again.
    Random random(game.options.seed);
    const KingdomJoin join = HandPlayer::Anybody(random);
    PlayerData& profile = *PlayerData::Instance;
    ChangeProfile().set_level(join.playerLevel);
    profile.SetCurrentMap(join.miniMap);
    for (int slot = 0; slot < PLAYER_SCENE_DATA::DECK_MAX_CARD; ++slot) {
        const CharacterSoldierKind& card = join.cards[size_t(slot)];
        // The piece comes first, because the next line dereferences what FindCard returns and so
        // needs a card that the profile has.
        profile.UnlockCharacterCardPiece(card, 1);
        ChangePart(*profile.FindCard(card.SoldierRace, card.SoldierClass)).set_cardupgradelevel(card.CardUpgradeLevel);
        profile.UnlockTalentTreeForSoldier(card.SoldierRace, card.SoldierClass, card.TalentBranchSelectedIndices);
        profile.ChangeDataSoldierSkin(card.SoldierRace, card.SoldierClass, card.SoldierSkinType);
        // A card already in its slot stays. One that sits elsewhere in the deck changes places, so
        // with place 5 and slot 2 those two are swapped. One that is in no slot is equipped.
        const std::optional<int> place = Decks::SlotOf(card);
        if (place != slot && !(place ? Decks::Swap(*place, slot) : Decks::Equip(slot, card)))
            throw Driver::Failure("no deck takes " + std::string(NameOf(card.SoldierClass)));
    }
}

PLAY_STEP(distant, "SECONDS: starts again, until the next start on a server that is so far away") {
    // Quitting comes before the new route is set. A lease left by an earlier step clears the route
    // when it is destroyed, and would otherwise wipe out the new one.
    game.Quit();
    const auto route = std::make_shared<online::DirectRoute>(
        std::make_shared<online::LocalServer>(Files::DataFolder() / "server", online::LocalServer::Pace::Stepped));
    route->trouble.delay = words.Seconds(0);
    ServerConnection::route = route;
    game.Restart();
    AddLasting<RouteLease>();
}

PLAY_STEP(pace, "N: after \"beside\", so many times faster than real time at most") {
    // Without a lockstep, so without "beside", this does nothing.
    if (const Ref<Lockstep> lockstep = World::FindComponent<Lockstep>()) lockstep->speed = float(words.Int(0));
}

PLAY_STEP(fight, "[SECONDS]: plays the battle by hand, to its end at most") {
    game.WaitUntil([] { return bool(GameManagerController::Instance); }, "the battle");
    FightByHand(game, words.Count() > 0 ? words.Seconds(0) : 900);
}

PLAY_STEP(outcome, ": waits for the battle's end; prints its role, both sides, and what it brings") {
    // A reference to the static member, not a copy, so the wait also sees a battle that begins
    // after this step has started.
    const auto& battle = GameManagerController::Instance;
    game.WaitUntil([&] { return battle && battle->IsCompleteBattle(); }, "the battle's end", 900);
    std::printf("%s\n", !battle->IsOnline() ? "alone" : GameManagerController::GetIsHost() ? "host" : "guest");
    // Pillar 0 is the castle and pillar 1 the wall. A last blow may take hit points below zero,
    // which is printed as 0.
    for (const Ref<ClientKingdom>& side : {battle->Client_GC->HomeKingdom(), battle->Client_GC->EnemyKingdom()})
        std::printf("%d stars, level %d, castle %d, wall %d\n", side->Scores, side->Level,
                    std::max(side->Pillars[0]->GetPillarProperties().currentHp, 0),
                    std::max(side->Pillars[1]->GetPillarProperties().currentHp, 0));
    const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
    // The number of log entries is read back from the data folder, so the save has to be finished
    // before it is counted.
    battle->PipeCommand_GC->WaitForSave();
    std::printf("%+d trophies, %+d coins, %+d stars, %zu in the log\n", player.bonustrophy(), player.bonuscoin(),
                player.bonuswallbreaks(), BattleFolders(Files::DataFolder()).LoadDataBattleResults().size());
}
