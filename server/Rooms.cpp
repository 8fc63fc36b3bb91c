/*
 * Seats players in rooms kept in memory and has workers tell the store about them. Handle takes a
 * line's requests: Search asks the store for a seat, its reply goes to Searched or GoOn, and Enter
 * seats who comes. Leave and Tick run Settle, which frees seats and says when a room must be
 * erased. Replies come later, when the line may have called off its search or the room may be
 * gone, so they check again before they act. Waiting in memory is measured by seconds_, which Tick
 * sets; rows and pledges go by now_.
 */
#include "server/Rooms.h"

#include <utility>

#include "server/Pledges.h"
#include "server/Secrets.h"

namespace server {
namespace {

using wire::RoomRequest;

// A row runs out 15 seconds after its last renewal and is renewed about every 5, so a single
// failed renewal does not lose the rows of living rooms.
constexpr int64_t ROW_SECONDS = 15;
constexpr double RENEWAL_SECONDS = 5;

template <class Fill>
void Notify(Line* line, Fill fill) {
    // Callers may pass on what OtherOf returns, which is null while nobody is connected on the
    // other seat.
    if (line == nullptr) return;
    wire::ToGame message;
    fill(*message.mutable_room());
    line->Send(message);
}

void Refuse(Line& line, const Status& why) {
    Notify(&line, [&](wire::RoomNotice& notice) { Describe(why, *notice.mutable_refused()); });
}

void DescribeSeat(const Room& room, int seat, wire::Player* player) {
    // Seats count from 0 and players from 1, so seat 0 is player 1. A seat without a device also
    // reads as gone, as nobody can come back to it.
    player->set_number(seat + 1);
    player->set_score(room.seats[seat].score);
    player->set_is_gone(room.seats[seat].isGone || room.seats[seat].device.empty());
}

// The line must sit in a room.
Line* OtherOf(const Line& line) {
    return line.room->seats[1 - line.seat].line;
}

void TellJoined(Line& line, bool isCreated) {
    Notify(&line, [&](wire::RoomNotice& notice) {
        wire::RoomNotice::Joined& joined = *notice.mutable_joined();
        joined.set_room(line.room->id);
        joined.set_is_created(isCreated);
        DescribeSeat(*line.room, line.seat, joined.mutable_you());
        // An absent player is left out here; Enter tells of him with other_left instead.
        if (OtherOf(line)) DescribeSeat(*line.room, 1 - line.seat, joined.mutable_other());
    });
}

}  // namespace

// Takes exactly seven words with the same column twice: "C0 <= 9 AND C0 >= 2" gives c0 the range
// from 2 to 9. Empty text gives an untouched filter, while a malformed one gives nullopt, which
// Search refuses.
std::optional<Store::Filter> ParseFilter(std::string_view text) {
    Store::Filter filter;
    if (text.empty()) return filter;
    std::array<std::string_view, 7> words;
    for (std::string_view& word : words) std::tie(word, text) = Split(text, ' ');
    const std::optional<int64_t> most = WholeNumber(words[2]), least = WholeNumber(words[6]);
    if (!text.empty() || (words[0] != "C0" && words[0] != "C1") || words[1] != "<=" || !most || words[3] != "AND" ||
        words[4] != words[0] || words[5] != ">=" || !least)
        return std::nullopt;
    (words[0] == "C0" ? filter.c0 : filter.c1) = Store::Range{*least, *most};
    return filter;
}

Rooms::Rooms(Workers& workers, std::string address, std::function<int64_t()> now, int64_t crowd)
    : workers_(workers), node_(RandomToken(8)), address_(std::move(address)), now_(std::move(now)), crowd_(crowd) {}

// With an address, version 7 gives the pool "/7", which is the same on every node that has one.
// Without it the random node name stands in front and keeps the pool apart.
std::string Rooms::PoolOf(std::string_view version) const {
    return (address_.empty() ? node_ : "") + "/" + std::string(version);
}

void Rooms::Handle(Line& line, const RoomRequest& request) {
    if (!line.sentTo.empty()) ReleaseSeat(line, std::exchange(line.sentTo, ""));  // he is still here
    if (request.has_leave()) {
        // Set before Leave, because Unseat describes this seat to the other player, who then reads
        // that it was left on purpose.
        if (line.room != nullptr) line.room->seats[line.seat].isGone = true;
        Leave(line, request.leave().blames());
        return Notify(&line, [](wire::RoomNotice& notice) { notice.mutable_left(); });
    }
    if (!request.has_search() && !request.has_enter()) return Change(line, request);
    // Comes before MaySearch, so that a request refused here spends nothing of the search budget.
    if (line.room != nullptr || line.isSearching) return Refuse(line, {Error::TooMany, "one room at a time"});
    if (request.has_search() && !MaySearch(line.caller))
        return Refuse(line, {Error::TooMany, "ten searches a minute are enough"});
    request.has_search() ? Search(line, request.search())
                         : Enter(line, request.enter().room(), request.enter().own_seat());
}

void Rooms::PassOn(const Line& from, std::string message) {
    if (from.room == nullptr) return;
    // Noted even when nobody is there to receive the message, since LetOff judges by it whether
    // this player was mute.
    from.room->seats[from.seat].playedAt = seconds_;
    if (Line* other = OtherOf(from)) other->Send(std::move(message));
}

void Rooms::KeepOnly(const std::string& device, const std::string& room) {
    std::string& last = lastRooms_[device];
    // Only a seat without a line is freed: if the device still plays there on another line, it
    // stays. At the first call for a device the name is empty and no room is found.
    if (const auto left = rooms_.find(last); left != rooms_.end() && last != room)
        for (Room::Seat& seat : left->second.seats)
            if (seat.line == nullptr && seat.device == device) seat.device.clear();
    last = room;
}

bool Rooms::MaySearch(const Caller& caller) {
    // Callers without an origin have no limit. The others are counted by device, so a new line
    // does not bring a new budget.
    return caller.origin.empty() || searches_[caller.device].Spend(limits::SEARCHES_OF_DEVICE, seconds_);
}

void Rooms::Seat(Line& line, Room& room, int seat) {
    room.seats[seat].line = &line;
    room.seats[seat].device = line.caller.device;
    room.seats[seat].isGone = false;
    line.room = &room;
    line.seat = seat;
    KeepOnly(line.caller.device, room.id);
}

void Rooms::Unseat(Line& line) {
    Room& room = *line.room;
    // The other player is told while line.room is still set, as OtherOf needs it.
    Notify(OtherOf(line),
           [&](wire::RoomNotice& notice) { DescribeSeat(room, line.seat, notice.mutable_other_left()); });
    room.seats[line.seat].line = nullptr;
    // The device stays on the seat, which keeps it for a return; Settle counts from this moment
    // until it frees the seat.
    room.seats[line.seat].leftAt = seconds_;
    line.room = nullptr;
    // Must follow the clearing of the seat's line. If the device has since been in another room,
    // the seat kept there is given up for this one.
    KeepOnly(line.caller.device, room.id);
}

void Rooms::Search(Line& line, const RoomRequest::Search& search) {
    const std::optional<Store::Filter> filter = ParseFilter(search.filter());
    if (!filter || !IsKey(search.lobby())) return Refuse(line, {Error::Malformed, "this is no lobby and filter"});
    const bool mayCreate = search.or_create();
    if (mayCreate && rooms_.size() >= limits::ROOMS) return Refuse(line, {Error::TooMany, "this node is full"});
    if (mayCreate && isRetired_) return Refuse(line, {Error::Cancelled, "this node is about to stop"});
    line.isSearching = true;
    // One search at a time is in the store for a line. A newer one waits in next, replacing an
    // earlier one, until the reply reaches GoOn.
    if (line.isInStore) return void(line.next = search);

    Store::Room own{RandomToken(16), line.pool, search.lobby(), node_, address_, search.c0(), search.c1()};
    if (mayCreate) {  // the room stands before its row can lead anybody to it
        Room& room = rooms_[own.id];
        room.id = own.id;
        // Later changes to the row use the creator's turn too, so that none overtakes the search
        // that adds it.
        room.turn = line.turn;
        Seat(line, room, 0);
    }

    // Carries the result from look to then. As look runs later, it works on copies of the caller,
    // the filter and the time.
    const auto found = std::make_shared<std::optional<Store::Room>>();
    own.origin = line.caller.origin;
    own.device = line.caller.device;
    const auto look = [=, caller = line.caller, crowd = crowd_, now = now_()](Store& store) mutable {
        const int64_t shared = store.Now(now);
        pledges::Give(store, caller, crowd, shared, [&](pledges::Circle circle) -> std::string {
            // For origin A and pool P, Neighbours looks in P for rooms of A's neighbours, while
            // Alike looks in the pool P/A, apart from the rest.
            own.isForNeighbours = circle != pledges::Circle::Everybody;
            const std::string neighbours = own.isForNeighbours ? "/" + own.origin : "";
            if (circle == pledges::Circle::Alike) own.pool += neighbours;
            // Of two who create at once, the second finds the first.
            if (mayCreate) store.Lock(own.pool + "/" + own.lobby + neighbours);
            *found = store.TakeSeat(own, *filter, shared, shared + limits::SEAT_HELD_SECONDS);
            // The id returned is what the pledge is noted for. An empty one means that he meets
            // nobody, and Give takes the pledge back.
            if (*found) return (*found)->id;
            if (!mayCreate) return "";
            store.AddRoom(own, shared + ROW_SECONDS);
            return own.id;
        });
    };
    // Holding the line by shared_from_this keeps it alive until the reply. If the search was
    // called off, replaced or already ended by a joiner, GoOn cleans up instead of Searched.
    const auto then = [this, line = line.shared_from_this(), mayCreate, found](const Status& outcome) {
        line->isInStore = false;
        if (line->isSearching && !line->next && line->peer) return Searched(*line, mayCreate, outcome, *found);
        GoOn(*line, *found);
    };
    line.isInStore = true;
    workers_.InStore(line.turn, look, then);
}

// Gives up a seat that was held but not taken. The pledge goes through Excuse, so doing this too
// often costs it.
void Rooms::ReleaseSeat(const Line& line, const std::string& room) {
    workers_.InStore(line.turn, [device = line.caller.device, room, crowd = crowd_, now = now_()](Store& store) {
        store.ReleaseSeat(room);
        pledges::Excuse(store, device, room, crowd, store.Now(now));
    });
}

// He has called it off, or was found first.
void Rooms::GoOn(Line& line, const std::optional<Store::Room>& found) {
    if (found) ReleaseSeat(line, found->id);
    if (!line.next) return;
    // Search may refuse before it sets the flag again; left standing, it would block the line's
    // later requests.
    line.isSearching = false;
    Search(line, *std::exchange(line.next, {}));
}

void Rooms::Searched(Line& line, bool mayCreate, const Status& outcome, const std::optional<Store::Room>& found) {
    // Nothing found while creating means that the new row was added, so the room made in Search
    // stays. In the other cases Leave drops that room and ends the search before anything else is
    // answered.
    if (mayCreate && outcome.Ok() && !found) return Announce(*line.room);
    Leave(line);
    if (!outcome.Ok()) return Refuse(line, outcome);
    if (!found) return Notify(&line, [](wire::RoomNotice& notice) { notice.mutable_none_open(); });
    // A room on this node is entered at once as a newcomer; for one elsewhere the client must go
    // there himself, and sentTo remembers the seat until his next request here.
    if (found->node == node_) return Enter(line, found->id, 0);
    line.sentTo = found->id;
    Notify(&line, [&](wire::RoomNotice& notice) {
        notice.mutable_elsewhere()->set_room(found->id);
        notice.mutable_elsewhere()->set_node(found->address);
    });
}

void Rooms::Announce(Room& room) {
    // Both Searched and Enter come here, and the first one wins. Until then the creator is surely
    // seated, since a room that has seen no meeting ends when he leaves.
    if (std::exchange(room.isAnnounced, true)) return;
    Line& creator = *room.seats[0].line;
    creator.isSearching = false;
    TellJoined(creator, true);
}

void Rooms::Enter(Line& line, const std::string& id, uint32_t ownSeat) {
    const auto found = rooms_.find(id);
    if (found == rooms_.end() || ownSeat > 2) return Refuse(line, {Error::NotFound, "this room is gone"});
    Room& room = found->second;
    // An own seat of 0 is a newcomer, who gets the second seat; 1 or 2 is somebody coming back, so
    // 2 means index 1. He must be on the device that the seat is kept for.
    const int seat = ownSeat == 0 ? 1 : int(ownSeat) - 1;
    const bool mayEnter = ownSeat == 0 ? room.isOpen && room.seats[0].line != nullptr && room.seats[1].device.empty()
                                       : room.seats[seat].device == line.caller.device;
    if (!mayEnter) return Refuse(line, {Error::Denied, "this room has no seat for you"});

    Announce(room);  // the joiner may be faster than the store's word to the creator
    // Unseated before the drop, so that a later Leave of the old line finds no room and cannot
    // empty the seat that is taken over here.
    if (Line* earlier = room.seats[seat].line) {
        Unseat(*earlier);
        earlier->Drop({Error::Cancelled, "you have come back on another line"});
    }
    // Only a newcomer starts a new meeting. Silence is counted from now for both, or the creator's
    // time alone would make him look mute.
    if (ownSeat == 0) {
        room.metAt = room.seats[0].playedAt = room.seats[1].playedAt = seconds_;
        room.hasLasted = false;
    }
    Seat(line, room, seat);
    Notify(OtherOf(line), [&](wire::RoomNotice& notice) { DescribeSeat(room, seat, notice.mutable_other_entered()); });
    TellJoined(line, false);
    if (OtherOf(line) == nullptr)  // who has been away hears how he was left
        Notify(&line, [&](wire::RoomNotice& notice) { DescribeSeat(room, 1 - seat, notice.mutable_other_left()); });
    Settle(room);
}

void Rooms::Change(Line& line, const RoomRequest& request) {
    // Ignored without an answer while the search still runs, even though the creator already sits
    // in his room.
    if (line.room == nullptr || line.isSearching) return;
    Room& room = *line.room;
    if (request.has_open()) room.isOpen = request.open();
    if (request.has_visible()) room.isVisible = request.visible();
    if (request.has_score()) SetScore(line, request.score());
    // What the client asks for is cut to SEAT_KEPT_SECONDS, so that he cannot keep an empty room
    // for longer.
    if (request.has_time_to_live()) {
        room.emptySeconds = std::min<double>(request.time_to_live().empty_room(), limits::SEAT_KEPT_SECONDS);
        room.leaverSeconds = std::min<double>(request.time_to_live().leaver(), limits::SEAT_KEPT_SECONDS);
    }
    // The sender sits here, so the room cannot be over and the result needs no look.
    Settle(room);
}

// A leaver's score decides a battle: nobody gives one to the other.
void Rooms::SetScore(Line& line, const wire::Player& player) {
    if (player.number() != 1 && player.number() != 2) return;
    const int seat = int(player.number()) - 1;
    // The one thing allowed for the other seat is a reset: from player 1, a score of 5 for player
    // 2 is ignored, but 0 is taken.
    if (seat != line.seat && player.score() != 0) return;
    line.room->seats[seat].score = player.score();
    Notify(OtherOf(line), [&](wire::RoomNotice& notice) { DescribeSeat(*line.room, seat, notice.mutable_score()); });
}

void Rooms::Leave(Line& line, bool blames) {
    // With the flag and next cleared, the reply to a search still in the store goes to GoOn, which
    // releases a seat it may have found.
    line.isSearching = false;
    line.next.reset();
    Room* room = line.room;
    if (room == nullptr) return;
    if (!blames) LetOff(*room, room->seats[1 - line.seat]);
    Unseat(line);
    // After true from Settle the caller must erase the room. Nothing may use the pointer after
    // this.
    if (Settle(*room)) rooms_.erase(rooms_.find(room->id));
}

// Who is left has stayed for as long as he could. If he was mute, or is said to have been, it may be his fault or that
// of the one who goes: then both answer for it.
void Rooms::LetOff(const Room& room, const Room::Seat& left) {
    // Once the meeting has lasted, ReturnPledges has already seen to it. With a limit of 10
    // seconds, who last played at 100 would get his pledge back up to 110.
    if (left.line == nullptr || room.hasLasted || seconds_ > left.playedAt + limits::SILENT_SECONDS_OF_PLAYER) return;
    workers_.InStore(left.line->turn, [device = left.device, id = room.id, now = now_()](Store& store) {
        pledges::Return(store, device, id, store.Now(now));
    });
}

bool Rooms::Settle(Room& room) {
    auto& [first, second] = room.seats;
    // Before the first meeting no seat is kept: the room ends with its creator, and his device
    // goes along so that his pledge can be settled.
    if (!room.metAt && first.line == nullptr) {
        DeleteRow(room.turn, room.id, first.device);
        return true;
    }
    ReturnPledges(room);
    for (Room::Seat& seat : room.seats) {
        // A seat without a line is freed once leaverSeconds have passed since it was left, and its
        // score goes with it.
        if (seat.line != nullptr || seconds_ < seat.leftAt + room.leaverSeconds) continue;
        seat.device.clear();
        seat.score = 0;
    }
    const bool isEmpty = first.line == nullptr && second.line == nullptr;
    // Say they left at 100 and 110 and a leaver has 60 seconds. With 30 for an empty room it ends
    // at 140; with 90 it ends at 170, when the last seat is freed.
    const bool isAwaited = room.metAt && !(first.device.empty() && second.device.empty()) &&
                           seconds_ < std::max(first.leftAt, second.leftAt) + room.emptySeconds;
    if (isEmpty && !isAwaited) {
        DeleteRow(room.turn, room.id);
        return true;
    }
    TellRow(room);
    return false;
}

// Neighbours do not praise each other.
void Rooms::ReturnPledges(Room& room) {
    const Line *const first = room.seats[0].line, *const second = room.seats[1].line;
    // Counted from the meeting, not from a return, so a short absence does not start it again.
    // Both must be connected at this moment, though.
    if (room.hasLasted || !room.metAt || !first || !second || seconds_ < *room.metAt + limits::SECONDS_TO_STAY) return;
    // Set before the work is handed over, or each further Settle would return and praise again.
    room.hasLasted = true;
    for (const auto& [line, by] : {std::pair(first, second->caller.origin), std::pair(second, first->caller.origin)})
        workers_.InStore(line->turn,
                         [caller = line->caller, room = room.id, by = by, crowd = crowd_, now = now_()](Store& store) {
                             const int64_t shared = store.Now(now);
                             pledges::Return(store, caller.device, room, shared);
                             if (caller.origin != by) pledges::Praise(store, caller, by, crowd, shared);
                         });
}

// One word at a time: of what changes meanwhile only the last counts.
void Rooms::TellRow(Room& room) {
    const auto& [first, second] = room.seats;
    // A room that has seen a meeting is not listed again, even if a seat becomes free.
    const bool isListed = !isRetired_ && room.isOpen && room.isVisible && first.line != nullptr && !room.metAt;
    if (room.isTelling || room.isListed == isListed) return;
    room.isListed = isListed;
    room.isTelling = true;
    // Keeps the id and not the room, which may be erased before the store answers. Calling TellRow
    // again catches what has changed in between.
    const auto told = [this, id = room.id](const Status& outcome) {
        const auto found = rooms_.find(id);
        if (found == rooms_.end()) return;
        found->second.isTelling = false;
        // Turned back to what the row last held; the difference makes TellRow try again.
        if (!outcome.Ok()) return void(found->second.isListed ^= true);  // the next tick says it again
        TellRow(found->second);
    };
    workers_.InStore(
        room.turn, [id = room.id, isListed](Store& store) { store.SetRoomOpen(id, isListed); }, told);
}

void Rooms::DeleteRow(const Workers::Turn& turn, const std::string& id, const std::string& waitedInVain) {
    const auto hold = std::make_shared<Store::Hold>();
    const auto excuse = [id, crowd = crowd_, now = now_()](Store& store, const std::string& device) {
        pledges::Excuse(store, device, id, crowd, store.Now(now));
    };
    workers_.InStore(
        turn,
        [=, now = now_()](Store& store) {
            // If a seat is still held, somebody was on his way when the creator left: they missed
            // each other, and it counts as a near miss. Otherwise he waited for nobody and simply
            // has his pledge back.
            const int64_t shared = store.Now(now);
            *hold = store.DeleteRoom(id);
            if (waitedInVain.empty()) return;
            hold->until > shared ? excuse(store, waitedInVain) : pledges::Return(store, waitedInVain, id, shared);
        },
        [=, this](const Status& outcome) {
            if (!outcome.Ok()) return undeleted_.push_back(id);
            // The one on his way is excused too, but only when the creator left before any
            // meeting.
            if (waitedInVain.empty() || hold->device.empty()) return;
            workers_.InStore({}, [=](Store& store) { excuse(store, hold->device); });
        });
}

void Rooms::Tick(double seconds) {
    // Set first, as Settle and the budgets below reckon with it.
    seconds_ = seconds;
    for (auto room = rooms_.begin(); room != rooms_.end();) room = Settle(room->second) ? rooms_.erase(room) : ++room;
    if (seconds < nextRenewal_) return;
    nextRenewal_ = seconds + RENEWAL_SECONDS;
    // Entries whose room is gone have no seat left to free, and a budget with nothing spent is as
    // good as a new one; dropping both keeps the maps from growing with each device seen.
    std::erase_if(lastRooms_, [this](const auto& known) { return !rooms_.contains(known.second); });
    std::erase_if(searches_,
                  [&](const auto& known) { return known.second.SpentAt(seconds, limits::SEARCHES_OF_DEVICE) == 0; });
    // The list is emptied before the loop, because a deletion that fails again puts its id back on
    // it.
    for (const std::string& id : std::exchange(undeleted_, {})) DeleteRow({}, id);
    if (rooms_.empty()) return;
    workers_.InStore(
        {}, [node = node_, now = now_()](Store& store) { store.RenewRooms(node, store.Now(now) + ROW_SECONDS); });
}

// A creator who waits alone is no battle. One player is enough if the second seat is taken or
// still kept for somebody.
bool Rooms::HasBattles() const {
    return std::ranges::any_of(rooms_, [](const auto& known) {
        const auto& [first, second] = known.second.seats;
        return (first.line || second.line) && !second.device.empty();
    });
}

void Rooms::CloseAll() {
    // An end at 0 has long passed, so the rows run out now and not up to 15 seconds later.
    if (!rooms_.empty()) workers_.InStore({}, [node = node_](Store& store) { store.RenewRooms(node, 0); });
}

}  // namespace server
