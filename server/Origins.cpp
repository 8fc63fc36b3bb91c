/*
 * Keeps account of what each address costs in traffic, store time and memory, and tells who has to
 * wait. An Origin has two accounts, services and rooms, with separate spending but common held
 * bytes. Work that has to wait is queued as a callback; Tick sets the clock that all of this
 * reads, wakes the queues, and forgets addresses that owe nothing. This machine's own address is
 * not charged.
 */
#include "server/Origins.h"

#include <algorithm>
#include <utility>

#include "engine/core/Log.h"

namespace server {

constexpr std::array<const char*, 3> BURDENS{"it sends too much, and has to wait",
                                             "it asks for too much, and has to wait",
                                             "it keeps the store too busy, and has to wait"};

static limits::Rate Times(limits::Rate rate, int64_t crowd) {
    return {rate.aSecond * double(crowd), rate.burst * double(crowd)};
}

static Account::Rates Times(Account::Rates rates, int64_t crowd) {
    for (limits::Rate& rate : rates) rate = Times(rate, crowd);
    return rates;
}

void Account::Charge(Cost cost, double amount) {
    if (origin_.IsThisMachine()) return;
    if (cost == StoreSeconds) {  // what it has used while nobody waited is not owed for hours
        // With a burst of 10 and 9.5 spent, room is 0.6. A job of 5 seconds then costs 0.6 if it
        // keeps nobody waiting, which leaves 0.1 too much, gone after 0.4 seconds at 0.25 a
        // second.
        const double spent = spent_[cost].SpentAt(origin_.all.seconds_, rates_[cost]),
                     room = std::max(rates_[cost].burst + limits::MOST_SECONDS_OF_JOB - spent, 0.0);
        if (amount > room && !origin_.all.keepsOthersWaiting_(origin_)) amount = room;
    }
    spent_[cost].Charge(rates_[cost], amount, origin_.all.seconds_);
}

bool Account::IsUsedUp() {
    if (origin_.IsThisMachine() || origin_.all.isOver_) return false;
    for (const Cost cost : {BytesIn, BytesOut, StoreSeconds}) {
        // Having spent just the burst is still allowed; only more than that makes it wait.
        if (spent_[cost].SpentAt(origin_.all.seconds_, rates_[cost]) <= rates_[cost].burst) continue;
        if (cost == StoreSeconds && !origin_.all.keepsOthersWaiting_(origin_)) continue;
        origin_.all.Name(origin_, BURDENS[cost]);
        return true;
    }
    return false;
}

bool Account::MayRead(const Line& line, bool isAmidMessage) {
    if (origin_.IsThisMachine()) return true;
    const bool isUsedUp = IsUsedUp();
    if (isUsedUp || this == &origin_.rooms || origin_.HeldBytes() <= origin_.all.BytesOfEach()) {
        finishing_ = nullptr;  // nobody waits for him alone
        return !isUsedUp;
    }
    origin_.all.Name(origin_, "it fills the memory, and has to wait");
    const bool isAllDone = origin_.requests_ == 0;  // else there will be room once it is
    if (isAllDone && !isAmidMessage) return true;
    // No request is left whose end would free memory, so one line may finish its message while the
    // other half-read ones wait. If all waited, none would get done.
    if (isAllDone && finishing_ == nullptr) {
        finishing_ = &line;
        finishingSince_ = origin_.all.seconds_;
    }
    return finishing_ == &line;
}

bool Account::MayBegin(size_t answerBytes) {
    // With nothing held, an answer of any size may begin; one larger than the share would
    // otherwise wait forever.
    const size_t held = origin_.answers_ + origin_.unread_;
    return !IsUsedUp() && (held == 0 || held + answerBytes <= origin_.all.BytesOfEach() || origin_.all.isOver_);
}

bool Account::HasKeptStoreBusy() const {
    const limits::Rate& rate = rates_[StoreSeconds];
    return spent_[StoreSeconds].SpentAt(origin_.all.seconds_, rate) > rate.burst / 10;
}

// Returns a place in the queue from 0, for none of late, up to 9, from what was spent before this
// password. With a crowd of 4, 8 spent give place 2.
size_t Account::CountPassword() {
    if (origin_.IsThisMachine()) return 0;
    const limits::Rate rate = Times(limits::PASSWORDS_IN_TURN, origin_.all.crowd_);
    const double before = origin_.passwords_.SpentAt(origin_.all.seconds_, rate);
    origin_.passwords_.Spend(rate, origin_.all.seconds_);
    return size_t(
        std::min(before / double(origin_.all.crowd_), limits::PASSWORDS_IN_TURN.burst - 1));  // nobody is last
}

void Account::HasFinished(const Line& line) {
    if (finishing_ == &line) finishing_ = nullptr;
}

// A slow line is late only while others queue to read; without them it may take longer.
bool Account::IsLate(const Line& line) const {
    return finishing_ == &line && !toRead_.empty() &&
           origin_.all.seconds_ > finishingSince_ + limits::SECONDS_TO_FINISH;
}

bool Account::IsPaid() const {
    for (const Cost cost : {BytesIn, BytesOut, StoreSeconds})
        if (spent_[cost].SpentAt(origin_.all.seconds_, rates_[cost]) > 0) return false;
    return toRead_.empty() && toBegin_.empty();
}

// Off the queue before it is called, as the call may append to the same queue.
static Account::Turn TakeFirst(std::deque<Account::Turn>& turns) {
    Account::Turn first = std::move(turns.front());
    turns.pop_front();
    return first;
}

// Whom it does not help waits again, behind the others.
void Account::Wake() {
    // The number of turns is fixed beforehand, so one that queues again is not called twice in a
    // round.
    for (size_t turns = toBegin_.size(); turns > 0 && !IsUsedUp(); --turns) TakeFirst(toBegin_)();
    for (size_t turns = toRead_.size(); turns > 0 && !IsUsedUp(); --turns) TakeFirst(toRead_)();
}

Origin::Origin(Origins& all, std::string name)
    : all(all), name(std::move(name)), services(*this, all.services_), rooms(*this, all.rooms_) {}

// A negative amount gives bytes back: it wraps as size_t, and the sum wraps back, so 100 and -30
// make 70. No more may be given back than was held.
void Origin::Hold(size_t Origin::*what, int64_t bytes) {
    if (IsThisMachine()) return;
    this->*what += size_t(bytes);
    all.heldBytes_ += size_t(bytes);
}

void Origin::HoldRequest(int64_t bytes) {
    Hold(&Origin::requests_, bytes);
}

void Origin::HoldAnswer(int64_t bytes) {
    Hold(&Origin::answers_, bytes);
}

void Origin::HoldUnread(size_t bytes) {
    Hold(&Origin::unread_, int64_t(bytes));
}

void Origin::HoldUnfinished(size_t bytes) {
    Hold(&Origin::unfinished_, int64_t(bytes));
}

Origins::Origins(int64_t crowd, std::function<bool(const Origin&)> keepsOthersWaiting)
    : crowd_(crowd),
      keepsOthersWaiting_(std::move(keepsOthersWaiting)),
      services_(Times(limits::SERVICES, crowd)),
      rooms_(Times(limits::BATTLES, crowd)) {}

std::shared_ptr<Origin> Origins::Find(const std::string& name) {
    std::shared_ptr<Origin>& origin = known_[name];
    if (origin == nullptr) origin = std::make_shared<Origin>(*this, name);
    return origin;
}

bool Origins::Admits(Origin& origin) {
    // Connections are checked first, so being refused for their number uses up no visit.
    if (origin.IsThisMachine() || (origin.connections < limits::LINES_OF_ORIGIN * size_t(crowd_) &&
                                   origin.visits_.Spend(Times(limits::VISITS_OF_ORIGIN, crowd_), seconds_)))
        return true;
    Name(origin, "it opens too many connections, and is refused more");
    return false;
}

void Origins::Name(Origin& origin, std::string_view burden) {
    // Each burden is logged once for as long as the address is remembered. One that found no log
    // line left is not marked, and may be logged later.
    if (origin.named_.contains(burden) || !logLines_.Spend(limits::LOG_LINES, seconds_)) return;
    origin.named_.insert(burden);
    Log::Warning(origin.name + ": " + std::string(burden));
}

size_t Origins::BytesOfEach() const {
    // Half of what is free, within bounds: with a crowd of 1, nothing held gives 16 MB, 24 MB held
    // give 4 MB, and a full memory still gives 1 MB.
    const size_t free = limits::HELD_BYTES - std::min(heldBytes_, limits::HELD_BYTES);
    return std::clamp(free / 2, limits::HELD_BYTES_OF_EACH, limits::HELD_BYTES_OF_ORIGIN * size_t(crowd_));
}

void Origins::ForgetLineBytes() {
    // The total falls by just what is cleared; requests and answers stay counted.
    for (const auto& [name, origin] : known_)
        heldBytes_ -= std::exchange(origin->unread_, 0) + std::exchange(origin->unfinished_, 0);
}

void Origins::Tick(double seconds) {
    seconds_ = seconds;
    for (const auto& [name, origin] : known_) {
        origin->services.Wake();
        origin->rooms.Wake();
    }
    std::erase_if(known_, [&](const auto& known) {
        const Origin& origin = *known.second;
        // A count of 1 means that only this map still holds it. Forgotten while it owes something,
        // an address would come back with a fresh account.
        return known.second.use_count() == 1 && origin.services.IsPaid() && origin.rooms.IsPaid() &&
               origin.visits_.SpentAt(seconds, limits::VISITS_OF_ORIGIN) == 0 &&
               origin.passwords_.SpentAt(seconds, limits::PASSWORDS_IN_TURN) == 0;
    });
}

void Origins::LetAllGoOn() {
    // From here on no account counts as used up, so this one Tick calls everything that was
    // waiting.
    isOver_ = true;
    Tick(seconds_);
}

}  // namespace server
