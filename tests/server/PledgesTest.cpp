// Who meets whom, when some do not stay: on simulated time, by real callers of the core.
#include "RawCallers.h"

namespace online {
namespace {

namespace limits = server::limits;

class Pledges : public RawCallers {
protected:
    using Player = std::unique_ptr<Caller>;
    enum class Parting { Leaves, Blames, IsLost };

    // A player has one device, and a new line for each search.
    struct Person {
        std::string home, device;
        Player line = nullptr;
    };
    Person NewPerson(const std::string& home) { return {home, "person-number-" + std::to_string(++devices)}; }
    Person Stranger() { return NewPerson("198.51.100." + std::to_string(++strangers)); }

    // The device keeps its name while the line is new, so the core can recognise a player who
    // comes back. The new line is made before the old one, if there is still one, is given up.
    void Search(Person& person, const std::string& filter = "") {
        person.line = Greeted(person.home, "v1", person.device);
        person.line->Ask(server::Creating("lobby", filter));
    }
    // One of two who meet was waiting and hears that somebody has entered; the other hears on
    // joining that somebody is there. Only the last message is looked at, so this has to be asked
    // before any further one arrives.
    static bool HasMet(const Person& person) {
        return person.line->last.room().has_other_entered() || person.line->last.room().joined().has_other();
    }

    static void Part(Person& person, Parting how) {
        wire::ToServer leave;
        leave.mutable_room()->mutable_leave()->set_blames(how == Parting::Blames);
        // A lost line says nothing to the core, which sees only that it ends. In the other two
        // cases the leave is sent first and the line ends after it.
        if (how != Parting::IsLost) person.line->Ask(leave);
        person.line.reset();
    }

    void Stay(double duration, std::initializer_list<Person*> people) {
        wire::ToServer packet;
        packet.set_packet("I play");
        // Time moves in steps of five seconds, so a stay is rounded up: 12 becomes 15, and 0 sends
        // nothing. Only the ticking time advances here; the clock in now stands still, and tests
        // that need an hour to pass move it themselves.
        for (const double end = seconds + duration; seconds < end;) {
            core.Tick(seconds += 5);
            for (Person* person : people) person->line->Ask(packet);
        }
    }

    void StayMute(double duration, std::vector<Person>& some, std::vector<Person>& others) {
        wire::ToServer ping;
        // A ping keeps the line alive without counting as play. A duration of 4 gives one step and
        // 12 gives three.
        ping.mutable_ping();
        for (const double end = seconds + duration; seconds < end;) {
            core.Tick(seconds += 4);
            for (std::vector<Person>* people : {&some, &others})
                for (Person& person : *people) person.line->Ask(ping);
        }
    }

    // Says whether they have met. The first goes first.
    bool Meet(Person& first, Person& second, double stay, Parting how = Parting::Leaves) {
        Search(first);
        Search(second);
        // This is asked before they play, because the packets that follow would replace the last
        // message. Whoever comes first also parts first, so in a short meeting he is the one who
        // breaks it off.
        const bool haveMet = HasMet(first) && HasMet(second);
        Stay(stay, {&first, &second});
        Part(first, how);
        Part(second, Parting::Leaves);
        return haveMet;
    }

    int strangers = 0;
    static constexpr double LONG = limits::SECONDS_TO_STAY + 5, SHORT = 5;
};

// Each opens a room like a player, and spoils the battle of whoever enters it.
TEST_F(Pledges, HoweverManyDevicesAnAddressHasItRobsFewOfTheirOpponents) {
    const struct {
        const char* trick;
        Parting lure;
        double secondsMute = 0;
        Parting victim = {};
    } CASES[] = {
        {"he leaves", Parting::Leaves},
        {"he blames his victim", Parting::Blames},
        {"his line vanishes", Parting::IsLost},
        {"he plays so falsely that the victim's game goes", Parting::Leaves, 4, Parting::Blames},
        {"he says nothing until the victim ends his game", Parting::Leaves, 12, Parting::IsLost},
    };
    int den = 0;
    for (const auto& c : CASES) {
        SCOPED_TRACE(c.trick);
        std::vector<Person> lures;
        // Each trick gets an address of its own, so the meetings that the last one used up do not
        // weigh on it.
        const std::string home = "192.0.2." + std::to_string(++den);
        while (lures.size() < 190) lures.push_back(NewPerson(home));
        int64_t robbed = 0;
        // Six rounds of 40 victims offer 240 meetings, and 190 devices wait for them. Whatever the
        // trick, exactly as many succeed as one address is allowed, so neither more devices nor
        // another way of parting gains anything.
        for (int round = 0; round < 6; ++round) {
            for (Person& lure : lures) Search(lure, "C0 <= -5 AND C0 >= -5");
            std::vector<Person> victims;
            while (victims.size() < 40) Search(victims.emplace_back(Stranger()));
            robbed += std::ranges::count_if(lures, HasMet);
            StayMute(c.secondsMute, lures, victims);
            // Where the lures play mute, the victims go first, and the blame must still not shift
            // to them. In the other cases they are not parted here but vanish at the end of the
            // round, after the lures.
            if (c.secondsMute > 0)
                for (Person& victim : victims) Part(victim, c.victim);
            for (Person& lure : lures) Part(lure, c.lure);
        }
        EXPECT_EQ(robbed, limits::MEETINGS_OF_ORIGIN.most);

        // A fresh device does not help, since the count belongs to the address. Its devices can
        // still meet each other, and an hour later strangers are open to them again.
        Person neighbour = NewPerson(home), stranger = Stranger();
        EXPECT_FALSE(Meet(neighbour, stranger, SHORT));
        EXPECT_TRUE(Meet(neighbour, lures[0], SHORT)) << "they have each other";
        now += limits::HOUR;
        EXPECT_TRUE(Meet(neighbour, stranger, SHORT));
    }
}

TEST_F(Pledges, WhoIsLeftOrStaysMayGoOn) {
    Person newcomer = NewPerson("192.0.2.1");
    // The newcomer comes second in Meet, so he is the one who is left each time, after stays from
    // 0 to 33 seconds. Being left must cost him nothing, however short the battle was.
    for (int battle = 0; battle < 12; ++battle) {
        Person quitter = Stranger();
        EXPECT_TRUE(Meet(quitter, newcomer, 3 * battle, battle % 2 ? Parting::Leaves : Parting::IsLost)) << battle;
    }
    Person friendly = Stranger();
    for (int battle = 0; battle < 12; ++battle) EXPECT_TRUE(Meet(friendly, newcomer, LONG)) << battle;
}

TEST_F(Pledges, WhoMissesAnotherByAMomentMayGoOn) {
    const wire::ToServer search = server::Creating("lobby");
    wire::ToServer leave;
    leave.mutable_room()->mutable_leave();
    // The late search goes into the core by Receive and not by Ask, so the leave that follows it
    // overtakes the news of the meeting. Neither side has then seen the other.
    const auto miss = [&](Person& early, Person& late) {
        Search(early);
        late.line = Greeted(late.home, "v1", late.device);
        core.Receive(late.line->line, search.SerializeAsString());  // the store has found it, but nobody knows yet
    };
    Person newcomer = NewPerson("192.0.2.1");
    // Each turn holds two misses, one with the newcomer coming late and one with him waiting, so
    // half as many turns use up the near misses that are free.
    for (int64_t time = 0; time < limits::NEAR_MISSES.most / 2; ++time) {
        Person other = Stranger();
        miss(other, newcomer);
        newcomer.line->Ask(leave);
        EXPECT_FALSE(other.line->last.room().has_other_entered());
        other.line.reset();

        miss(newcomer, other);
        newcomer.line->Ask(leave);
        EXPECT_FALSE(HasMet(other));
        other.line.reset();
    }
    Person other = Stranger();
    EXPECT_TRUE(Meet(newcomer, other, SHORT));
    // The count starts at 1 because the short meeting just before has already used one. From here
    // on a miss costs as much as a meeting, so he has none left after the loop.
    for (int64_t time = 1; time < limits::MEETINGS_OF_ORIGIN.most; ++time) {
        miss(newcomer, other);
        newcomer.line->Ask(leave);
        other.line.reset();
    }
    EXPECT_FALSE(Meet(newcomer, other, SHORT)) << "he makes a habit of it";
}

TEST_F(Pledges, WhoCannotReachTheOtherNodeMayGoOn) {
    const auto node = [&](const std::string& address) {
        return server::Core::Options{.storage = server::SqliteStorage(scratch.path, server::Durability::InMemory),
                                     .now = [this] { return now; },
                                     .hasThreads = false,
                                     .address = address};
    };
    // Both nodes use the same store but different addresses, so the newcomer on one finds the host
    // on the other and is told to go there.
    server::Core west(node("west:1")), east(node("east:1"));
    // He never arrives, and the time moves past the seat that was held for him. Two turns more
    // than the allowed meetings show that such failures are not charged to him.
    for (int64_t time = 0; time < limits::MEETINGS_OF_ORIGIN.most + 2; ++time) {
        Caller host(west, "198.51.100.1"), newcomer(east, "192.0.2.1");
        host.Ask(server::Greeting("the-hosts-device", "v1"));
        host.Ask(server::Creating("lobby"));
        newcomer.Ask(server::Greeting("the-newcomers-device", "v1"));
        newcomer.Ask(server::Creating("lobby"));
        EXPECT_TRUE(newcomer.last.room().has_elsewhere()) << time;
        now += limits::SEAT_HELD_SECONDS + 1;  // the host goes on against the AI
    }
}

// One has played with others before, the other one is new; their battles break off again and again.
TEST_F(Pledges, SiblingsOnABadLineAreNotKeptApart) {
    Person known = NewPerson("192.0.2.1"), isNew = NewPerson("192.0.2.1"), stranger = Stranger();
    for (int64_t name = 0; name < limits::GOOD_NAMES; ++name) {
        Person other = Stranger();
        EXPECT_TRUE(Meet(known, other, LONG));
    }
    // They take turns in leaving first, so the bad line strikes both. Their battles go on because
    // one of them has earned good names; the last check shows that the new one, with none, can no
    // longer meet a stranger.
    for (int battle = 0; battle < 12; ++battle)
        EXPECT_TRUE(battle % 2 ? Meet(known, isNew, SHORT) : Meet(isNew, known, SHORT)) << battle;
    EXPECT_FALSE(Meet(isNew, stranger, SHORT));
}

// They stay with each other to earn good names, and spend them on others.
TEST_F(Pledges, TwoAddressesThatWorkTogetherGainLittle) {
    std::vector<Person> east, west;
    while (east.size() < 60) east.push_back(NewPerson("192.0.2.1")), west.push_back(NewPerson("192.0.2.2"));
    // Sixty long battles between the two addresses earn good names for devices on both sides,
    // which could each be spent on robbing somebody.
    for (size_t pair = 0; pair < east.size(); ++pair) Meet(east[pair], west[pair], LONG);
    int robbed = 0;
    for (int round = 0; round < 4; ++round)
        for (std::vector<Person>* const side : {&east, &west})
            for (Person& lure : *side) {
                Person victim = Stranger();
                Search(victim);
                Search(lure);
                robbed += HasMet(victim);
                Part(lure, Parting::Leaves);
                victim.line.reset();
            }
    // Of 480 attempts, each address gets its ordinary share and, on top, only as many as the good
    // names that count for one address. The number of pairs that vouched for each other does not
    // enter into it.
    EXPECT_EQ(robbed, 2 * (limits::MEETINGS_OF_ORIGIN.most + limits::GOOD_NAMES_BY_ORIGIN.most));
}

}  // namespace
}  // namespace online
