// What passes the guest's door is well formed, but need not be true: the real views must bear all of it, and so must
// the match that is rebuilt from them when the liar leaves.
#include <cstdlib>

#include "BattleScene.h"
#include "GuestBattle.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/net/CommandText.h"
#include "design/EditedTables.h"
#include "engine/core/Log.h"

namespace {

// A command that the host really sent. The values are kept as text, so that a lie can replace one
// whatever its type was.
struct Told {
    COMMAND_ID id;
    std::vector<std::string> values;
};

// Random::Int leaves out its upper bound, so the index stays inside the list. The list must not be
// empty.
template <class List>
auto AnyOf(const List& list, Random& random) {
    return list[size_t(random.Int(0, int(std::size(list))))];
}

// A join whose deck and numbers are drawn at random, with zero, negative values and both ends of
// the int range among them.
KingdomJoin Boast(Random& random) {
    constexpr int NUMBERS[] = {1, 0, -1, 14, 9999, INT32_MAX, INT32_MIN};
    KingdomJoin join = GuestBattle::UsualHost();
    join.cards = RandomDeck(random);
    join.playerLevel = AnyOf(NUMBERS, random);
    join.trophy = AnyOf(NUMBERS, random);
    return join;
}

// Something that the host has said before, with other values or under another number. Empty if it would be found out.
std::string Lie(const std::vector<Told>& said, Random& random) {
    constexpr const char* VALUES[] = {"0",   "1",   "2",    "3",    "4",     "7",         "8",         "-1",
                                      "-10", "0.5", "True", "9999", "-9999", "100000000", "-100000000"};
    // Needs at least one recorded command. The test sees to that by listening from the start and
    // lying from the ninth second on.
    Told told = AnyOf(said, random);
    // The rare commands as often as the common ones.
    const auto wanted = COMMAND_ID(random.Int(0, 60));
    // Each command of the wanted kind replaces the pick with a chance of one in three, so later
    // ones win more often. With three of them the last is taken in 9 of 27 cases, the second in 6,
    // the first in 4, and in 8 the first random pick stays. It stays too if the host never sent
    // that kind.
    for (const Told& other : said)
        if (other.id == wanted && random.Int(0, 2) == 0) told = other;
    // Zero to two changes, and two may hit the same place. With none, the lie can be a true
    // command told again at the wrong time.
    for (int changes = random.Int(0, 3); changes > 0 && !told.values.empty(); --changes)
        told.values[size_t(random.Int(0, int(told.values.size())))] =
            random.Int(0, 4) == 0 ? std::to_string(random.Int(0, 60)) : AnyOf(VALUES, random);
    if (random.Int(0, 4) == 0) told.id = COMMAND_ID(random.Int(0, 60));
    // Has to come after the number was changed, since that too can produce this command.
    if (told.id == COMMAND_ID::CLIENT_SET_PILLAR_MAIN_DESTROYED) told.id = COMMAND_ID::CLIENT_SET_PILLAR_LOST_TARGET;

    PipeCommand batch{1, {}};
    batch.CommandListInFrame.Add(told.id, std::vector<Parameter>(told.values.begin(), told.values.end()));
    // The lie is tried on a door of its own first. One that is noticed there comes back as an
    // empty string, and the test doesn't send it.
    GuestDoor door = GameManagerController::Instance->NetworkServer_GC->DoorOfGuest();
    door.Admit(batch.CommandListInFrame[0]);
    if (door.IsLiedTo()) return "";
    std::string line = "3 ";
    CommandText::AppendBatch(line, batch);
    return line;
}

}  // namespace

TEST_F(BattleScene, BearsALyingHostAndGoesOnWithoutHim) {
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
    // The environment can ask for more rounds than the usual four. Both seeds come from the round
    // number, so a round that failed plays the same way again.
    const char* const wanted = std::getenv("FUZZ_ROUNDS");
    for (int round = 0; round < (wanted != nullptr ? std::atoi(wanted) : 4); ++round) {
        std::vector<std::string> errors;
        const Log::SinkGuard sink([&](LogLevel level, std::string_view line) {
            if (level == LogLevel::Error) errors.emplace_back(line);
        });
        Random random{uint64_t(round)};
        Open(uint64_t(round) + 1);
        GuestBattle battle{.join = Boast(random)};
        std::vector<Told> said;
        // Set before Start, so that the commands of the opening are recorded as well.
        battle.host.onCommand = [&](int32_t, const Command& command) {
            Told& told = said.emplace_back(Told{command.CommandID, {}});
            for (size_t i = 0; i < command.Count(); ++i) told.values.push_back(command.Text(i));
        };
        battle.Start(true);
        size_t nextCard = 0;
        for (int second = 0; second < 24; ++second) {
            // The next card comes up only when this one was accepted. A refused card is tried
            // again a second later.
            if (battle.host.Deploy(battle.host.Player().cards[nextCard % 8], {-1, 0.5f})) ++nextCard;
            if (second % 3 == 0) {
                Game().SendCommand(COMMAND_ID::SPAWN_ARMY,
                                   {"8", 0, SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman, 1, 1, 1.0f, 0.5f, 0.0f});
            }
            // Asked one second before the first lies, so that whatever the host answers is
            // recorded and can be twisted too.
            if (second == 7) Game().NetworkServer_GC->SendImmediateNeedUpdate();
            for (int tenth = 0; tenth < 10; ++tenth) {
                // Five tries every tenth of a second over the last 16 seconds make 800 a round,
                // less those that Lie gives up.
                for (int lie = 0; lie < (second < 8 ? 0 : 5); ++lie) {
                    const std::string line = Lie(said, random);
                    if (!line.empty())
                        Game().NetworkServer_GC->OnReceiveMessageFromServer(line,
                                                                            NetworkServerController::Sender::Other);
                }
                battle.RunFor(0.1f);
            }
        }
        Game().SwitchOnlineBattleToOffline();
        RunFor(6);
        // A battle that is already decided has no running match whose links could be checked.
        if (!Game().IsCompleteBattle()) Match().CheckLinks();
        // The message is put together only after the check has failed, so errors[0] exists by
        // then.
        EXPECT_TRUE(errors.empty()) << "round " << round << ": " << errors.size() << " errors, first " << errors[0];
    }
}

// He tells of the blow, but not of the end; or has ours fall after it, and calls that the end.
TEST_F(BattleScene, AHostCannotHideTheFallOfHisCastle) {
    const EditedTables frail({{"Main_Tower", 0, "_tower_hp", "10"}, {"Main_Base", 0, "base_hp", "100"}});
    const std::vector<std::string> endings[] = {
        {}, {"15 7 0"}, {"15 7 0", "19 8 0 100 True 1 2 0 100", "15 8 0", "16 8 0 7 2"}};
    for (const std::vector<std::string>& ending : endings) {
        Open(1);
        GuestBattle battle;
        battle.Start(true);
        Game().SendCommand(COMMAND_ID::SPAWN_ARMY,
                           {"8", 0, SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman, 1, 1, 1.0f, 0.5f, 0.0f});
        battle.host.Deploy(battle.host.Player().cards[0], {-1, 0.5f});
        battle.RunFor(2);
        // Everything told below carries the host's current key frame, so the blow and the ending
        // belong to the same moment of the match.
        const std::string frame = "2 " + std::to_string(battle.host.network.KeyFrameIndex()) + " ";
        for (const char* const told : {"19 7 1 10 True 1 2 0 10", "15 7 1", "19 7 0 100 True 1 2 0 100"})
            battle.line.second->OnPhotonSendMessage(frame + told);
        for (const std::string& told : ending) battle.line.second->OnPhotonSendMessage(frame + told);
        battle.RunFor(0.1f);
        // The guest must not take the host's word for the end. The decision has to come from the
        // match that goes on offline.
        ASSERT_FALSE(Game().IsCompleteBattle());
        Game().SwitchOnlineBattleToOffline();
        RunFor(1);
        EXPECT_TRUE(Game().IsCompleteBattle());
        // Whichever ending was told, the guest wins by three to nothing.
        EXPECT_EQ(Game().Client_GC->HomeKingdom()->Scores, 3);
        EXPECT_EQ(Game().Client_GC->EnemyKingdom()->Scores, 0);
    }
    World::Clear();  // before its tables go
}
