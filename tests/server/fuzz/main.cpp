// Throws sound, bent and broken messages at the core, from several lines at once: fuzz_server [STEPS [SEED]].
// It fails when the core crashes or logs a fault, says what is no message, or shows a record to whom it does not
// belong.
#include <cstdio>
#include <cstdlib>
#include <random>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "online/link/online.pb.h"
#include "server/Core.h"
#include "server/Secrets.h"

namespace {

[[noreturn]] void Fail(std::string_view what) {
    std::fprintf(stderr, "fuzz_server: %.*s\n", int(what.size()), what.data());
    std::abort();
}

// What the lines have learnt, so that later messages can get past the first checks.
struct Known {
    // The callers share one of these beside their own, and the latest answer wins, so the requests
    // of one often name the user, token or room of another.
    std::string user = "user-none", session, token, room;
};

struct Seen {
    long successes = 0, refusals = 0, changes = 0, joins = 0, packets = 0;
};

// One connection as the core sees it: the constructor opens a line and the destructor closes it.
// Open receives *this before all, own and seen are set up, so it must not call Send yet.
struct Caller final : server::Peer {
    Caller(server::Core& core, Known& all, Seen& seen, const std::string& origin)
        : core(core), line(core.Open(*this, origin)), all(all), seen(seen) {}
    ~Caller() { core.Close(line); }

    void Send(std::string bytes) override {
        wire::ToGame message;
        if (isDropped || !message.ParseFromString(bytes)) Fail("this should not have been sent");
        const wire::Reply& reply = message.reply();
        if (reply.has_standing()) {
            all.user = own.user = reply.standing().user();
            all.session = reply.standing().session();
        }
        // A value 64 long is taken for a token. Should it be something else, it only makes a wrong
        // secret in a later Credential.
        if (reply.value().size() == 64) all.token = own.token = reply.value();
        if (message.room().has_joined()) all.room = message.room().joined().room(), ++seen.joins;
        seen.successes += message.has_reply() && !reply.has_failure();
        seen.refusals += reply.has_failure();
        seen.changes += message.has_change();
        seen.packets += message.has_packet();
        // Private records are written with their path in them; see Fuzzer::Write.
        const size_t mark = bytes.find("\"private\":\"");
        // A private record may reach only the user it names. An empty own.user would be found in
        // any text, hence the test before the search. Packets are left out, since they are what
        // callers send each other.
        if (mark != std::string::npos && !message.has_packet() &&
            (own.user.empty() || bytes.find(own.user, mark) == std::string::npos))
            Fail("a record was shown to a stranger");
    }
    size_t UnreadBytes() const override { return unread; }
    // Only marks the caller, since the core is still inside this call; Step replaces it when it is
    // next chosen.
    void Close(const std::string&) override { isDropped = true; }

    server::Core& core;
    server::Line& line;
    Known &all, own;
    Seen& seen;
    std::string device;
    // Reported to the core as not yet read. Step raises it to 5,000,000 and nothing lowers it, so
    // the caller stays slow until it is replaced.
    size_t unread = 0;
    bool isDropped = false, isInRooms = false;
};

// Every choice is drawn from one generator with a given seed, and both clocks move only in Step.
// Each step picks a caller by chance, and what Send learns from the answers feeds the requests
// that follow.
class Fuzzer {
public:
    explicit Fuzzer(unsigned seed) : chance_(seed) {}

    void Step() {
        std::unique_ptr<Caller>& caller = callers_[Below(callers_.size())];
        if (caller == nullptr || caller->isDropped || OneIn(150)) {
            // The new caller is opened before the old one is destroyed, so the core holds both
            // lines for a moment. The first thing a caller says is its greeting.
            caller = std::make_unique<Caller>(core_, known_, seen, Any({"", "192.0.2.1", "192.0.2.2"}));
            return Say(*caller, Greeting(*caller));
        }
        if (OneIn(2000)) caller->unread = 5'000'000;
        if (OneIn(50)) core_.Tick(seconds_ += OneIn(30) ? 20 : 0.3);
        if (OneIn(3000)) now_ += 100'000;
        if (OneIn(20)) return Get();
        // The != swaps the kind once in a hundred: a caller in rooms mostly gets true != false, a
        // room request, and rarely true != true, an ordinary one.
        Say(*caller, caller->isInRooms != OneIn(100) ? RoomRequest() : Request(*caller));
    }

    Seen seen;

private:
    // The count must not be 0, as nothing can be divided by it. Bent therefore passes size() + 1,
    // which also allows the place behind the last byte.
    size_t Below(size_t count) { return chance_() % count; }
    bool OneIn(size_t count) { return Below(count) == 0; }
    // Mostly 0 to 3, so that numbers meet, such as a listener and the one to stop; one in eight is
    // any int, negative ones too.
    int Number() { return OneIn(8) ? int(chance_()) : int(Below(4)); }
    std::string Any(std::initializer_list<std::string> texts) { return texts.begin()[Below(texts.size())]; }
    std::string Text(std::initializer_list<std::string> texts) { return OneIn(12) ? Bent(Any(texts)) : Any(texts); }

    std::string Bent(std::string bytes) {
        do {
            const size_t at = Below(bytes.size() + 1);
            switch (Below(5)) {
                case 0: bytes.insert(at, 1, char(chance_())); break;
                case 1: bytes.erase(at, Below(8)); break;
                case 2: bytes.replace(at, 1, 1, char(chance_())); break;
                case 3: bytes.insert(at, Below(300), "[{/a"[Below(4)]); break;
                default:
                    // The braces around '\0' make a string of one zero byte, where "\0" would give
                    // an empty one. The last entry is half of a surrogate pair, which is not valid
                    // UTF-8.
                    bytes.insert(at,
                                 Any({"..", "'", "\"", "$1", "/", {'\0'}, "\\u0000", "-", "1e999", "\xed\xa0\x80"}));
            }
        } while (OneIn(2));
        return bytes;
    }

    void Say(Caller& caller, const wire::ToServer& message) {
        const std::string bytes = message.SerializeAsString();
        // A private record goes out unbent, because a changed id in its text would make Send take
        // the owner for a stranger.
        const bool isPrivate = bytes.find("private") != std::string::npos;
        core_.Receive(caller.line, OneIn(25) && !isPrivate ? Bent(bytes) : bytes);
        if (OneIn(2)) core_.Pump();  // else more comes while this is under way
    }

    void Get() {
        const std::string function = Any({"/deleteBan", "/deleteGift", "/removeLeaderboard", "/health", "/country"});
        core_.Get(Any({"", "192.0.2.1"}), Text({function + "?uid=" + known_.user, function + "?gift=1&"}),
                  Text({known_.session}), [](auto&) {});
    }

    wire::ToServer Greeting(Caller& caller) {
        wire::ToServer message;
        wire::Hello& hello = *message.mutable_hello();
        hello.set_protocol(wire::PROTOCOL);
        // Forty numbers and one secret for them all, so that devices come back and can prove to be
        // the same.
        hello.set_device(caller.device = Text({"device-number-" + std::to_string(Below(40))}));
        hello.set_secret(std::string(32, 's'));
        hello.set_signs_out(OneIn(9));
        if ((caller.isInRooms = OneIn(2))) hello.set_rooms_version(Text({"v1"}));
        return message;
    }

    // The caller's own user is listed twice and so makes up half of the draws. It is empty until a
    // reply has told the caller who it is.
    std::string Id(const Caller& caller) { return Any({caller.own.user, caller.own.user, known_.user, caller.device}); }
    std::string Group() { return Text({"USER_DATA", "USERS", "LEADERBOARDS", "LEADERBOARDS_ANTIHACK", "GIFT_USER"}); }
    std::string File(const Caller& caller) {
        return Text({"USERS/" + Id(caller) + "/", "USER_REPORT/", "DESIGNS/3/"}) + std::to_string(Below(30));
    }

    void Credential(wire::Credential& credential, const Caller& caller) {
        credential.set_kind(wire::Credential::Kind(Below(6)));
        credential.set_name(Text({"a@b.c", "d@e.f"}));
        credential.set_secret(Text({"long enough", caller.own.token, known_.token}));
    }

    void Write(wire::Record& write, const Caller& caller) {
        const std::string id = Id(caller);
        // With an empty id the record would name nobody, and whoever read it would look like a
        // stranger.
        const bool isPrivate = OneIn(2) && !id.empty();
        write.set_path(isPrivate ? "USER_DATA/" + id : Group() + "/" + id);
        if (OneIn(9)) write.set_seen(server::Sha256(Text({""})));
        // For the id u and the number 2 this gives {"private":"u","n":2}, from which Send can tell
        // the owner by the bytes alone.
        write.set_json(isPrivate ? R"({"private":")" + id + R"(","n":)" + std::to_string(Number()) + "}"
                                 : Text({R"({"UserID":")" + id + R"(","PlayerName":"A","Score":5,"CountIAP":0})",
                                         R"({"UserID":[],"PlayerName":{},"Score":null,"CountIAP":"1"})"}));
    }

    wire::ToServer Request(const Caller& caller) {
        wire::ToServer message;
        message.set_number(Number());
        // 0 to 11 have a case each, and 12 to 15 fall to the default, so a quarter of the requests
        // are writes and there is something to read.
        switch (Below(16)) {
            case 0: Credential(*message.mutable_sign_in(), caller); break;
            case 1: Credential(*message.mutable_link_credential(), caller); break;
            case 2:
                message.mutable_log_in_social()->set_name(Text({"Ann", "Bob"}));
                message.mutable_log_in_social()->set_password(Text({"long enough"}));
                message.mutable_log_in_social()->set_is_new(OneIn(3));
                break;
            case 3: OneIn(3) ? message.mutable_sign_out() : message.mutable_refresh_session(); break;
            case 4: message.set_read(Group() + "/" + Id(caller)); break;
            case 5:
                message.mutable_find()->set_group(Group());
                if (OneIn(2)) message.mutable_find()->set_equal_to_key(Id(caller));
                message.mutable_find()->set_order_by_child(Text({"Score"}));
                message.mutable_find()->set_start_at(Number());
                message.mutable_find()->set_first(Number());
                message.mutable_find()->set_last(Number());
                break;
            case 6:
                message.mutable_listen()->set_listener(Number());
                message.mutable_listen()->set_path(Group() + "/" + Id(caller));
                break;
            case 7: message.set_stop_listening(Number()); break;
            case 8:
                message.mutable_upload()->set_key(File(caller));
                message.mutable_upload()->set_value(Bent("bytes"));
                break;
            case 9:
                message.mutable_download()->set_path(File(caller));
                message.mutable_download()->set_most_bytes(Number());
                break;
            case 10: OneIn(2) ? message.mutable_fetch_settings() : message.mutable_ping(); break;
            case 11: {
                // The events are serialized into a field of their own, so Text can bend them while
                // the message around them stays sound.
                wire::Events events;
                for (size_t i = Below(4); i > 0; --i) events.add_events()->set_name(Text({"battle"}));
                message.set_events(Text({events.SerializeAsString()}));
                break;
            }
            default: Write(*message.mutable_write(), caller);
        }
        return message;
    }

    wire::ToServer RoomRequest() {
        wire::ToServer message;
        wire::RoomRequest& request = *message.mutable_room();
        // 7 to 9 fall to the default, so three in ten are packets, which main wants to see passed
        // on.
        switch (Below(10)) {
            case 0:
            case 1:
                request.mutable_search()->set_lobby(Text({"lobby"}));
                // Of the usual values for c0, 1 and 2 match this filter, 0 and 3 do not.
                request.mutable_search()->set_filter(Text({"", "C0 <= 2 AND C0 >= 1"}));
                request.mutable_search()->set_or_create(OneIn(2));
                request.mutable_search()->set_c0(Number());
                break;
            case 2:
                request.mutable_enter()->set_room(Text({known_.room}));
                request.mutable_enter()->set_own_seat(Number());
                break;
            case 3: request.mutable_leave(); break;
            case 4: OneIn(2) ? request.set_open(!OneIn(3)) : request.set_visible(!OneIn(3)); break;
            case 5:
                request.mutable_time_to_live()->set_empty_room(Number());
                request.mutable_time_to_live()->set_leaver(Number());
                break;
            case 6:
                request.mutable_score()->set_number(Number());
                request.mutable_score()->set_score(Number());
                break;
            default: message.set_packet(Bent("line"));
        }
        return message;
    }

    // Members are destroyed from the last to the first: callers_ close their lines while core_
    // still lives, and core_ goes before its folder.
    const Files::ScratchFolder scratch_;
    std::mt19937 chance_;
    int64_t now_ = 1'800'000'000;
    double seconds_ = 0;
    Known known_;
    server::Core core_{{.storage = server::SqliteStorage(scratch_.path, server::Durability::InMemory),
                        .now = [this] { return now_; },
                        .hasThreads = false,
                        .passwordCost = server::PasswordCost::Least}};
    std::array<std::unique_ptr<Caller>, 12> callers_;
};

}  // namespace

int main(int argc, char** argv) {
    const long steps = argc > 1 ? std::atol(argv[1]) : 20'000;
    // Set before the fuzzer is built and removed after it is gone, so a fault while the core
    // starts or ends counts as well.
    const Log::SinkGuard guard([](LogLevel level, std::string_view line) {
        if (level == LogLevel::Error) Fail(line);  // that somebody has to wait is none
    });
    Fuzzer fuzzer(argc > 2 ? unsigned(std::atol(argv[2])) : 1);
    for (long step = 0; step < steps; ++step) fuzzer.Step();
    const Seen& seen = fuzzer.seen;
    std::printf(
        "%ld steps: %ld requests done, %ld refused, %ld changes heard, %ld rooms joined, %ld packets passed on\n",
        steps, seen.successes, seen.refusals, seen.changes, seen.joins, seen.packets);
    return seen.changes > 0 && seen.packets > 0 ? 0 : 1;  // else it never got in
}
