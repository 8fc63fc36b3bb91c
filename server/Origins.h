// What each network address costs this node: one account for all its lines, which outlives them.
#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <unordered_map>

#include "server/Limits.h"

namespace server {

class Origins;
struct Line;
struct Origin;

// Whatever is done for an address is charged here. Who has used up his account waits without being read from.
class Account {
public:
    enum Cost { BytesIn, BytesOut, StoreSeconds };
    using Rates = std::array<limits::Rate, 3>;

    Account(Origin& origin, const Rates& rates) : origin_(origin), rates_(rates) {}

    void Charge(Cost cost, double amount);  // less than nothing: gives back
    // Also not while too much of the address lies in memory. Then one line after the other may finish its message; who
    // has not begun one need not wait for that, as he may say something short.
    bool MayRead(const Line& line, bool isAmidMessage);
    bool MayBegin(size_t answerBytes);  // a piece of work

    bool HasKeptStoreBusy() const;  // of late
    size_t CountPassword();         // says how many it has had checked of late
    bool IsOf(const Origin& origin) const { return &origin_ == &origin; }

    // Called when it is worth trying again, in the order of waiting.
    using Turn = std::function<void()>;
    void AwaitReading(Turn turn) { toRead_.push_back(std::move(turn)); }
    void AwaitBeginning(Turn turn) { toBegin_.push_back(std::move(turn)); }

    void HasFinished(const Line& line);   // its message, or itself
    bool IsLate(const Line& line) const;  // it keeps the others from finishing theirs

private:
    friend class Origins;
    bool IsUsedUp();
    bool IsPaid() const;  // nothing is owed, and nobody waits
    void Wake();

    Origin& origin_;
    const Rates& rates_;
    std::array<limits::Budget, 3> spent_;
    std::deque<Turn> toRead_, toBegin_;
    const Line* finishing_ = nullptr;
    double finishingSince_ = 0;
};

struct Origin {
    Origin(Origins& all, std::string name);
    bool IsThisMachine() const { return name.empty(); }

    // In memory. What lines hold is counted anew several times a second: between two counts it only grows.
    void HoldRequest(int64_t bytes);
    void HoldAnswer(int64_t bytes);  // the most that it may need
    void HoldUnread(size_t bytes);
    void HoldUnfinished(size_t bytes);
    size_t BytesOfLines() const { return unread_ + unfinished_; }  // which only they can make less
    size_t HeldBytes() const { return requests_ + answers_ + BytesOfLines(); }

    Origins& all;
    const std::string name;  // empty: this machine, which has no limits
    // Battles do not wait for what the profiles of their neighbours have used up.
    Account services, rooms;
    size_t connections = 0;

private:
    friend class Account;
    friend class Origins;
    void Hold(size_t Origin::*what, int64_t bytes);
    size_t requests_ = 0, answers_ = 0, unread_ = 0, unfinished_ = 0;  // bytes
    limits::Budget visits_, passwords_;
    std::set<std::string_view> named_;  // its burdens that the log has told
};

class Origins {
public:
    // So many times its share may an address have. What the store does for it only counts while it keeps others
    // waiting.
    Origins(int64_t crowd, std::function<bool(const Origin&)> keepsOthersWaiting);

    std::shared_ptr<Origin> Find(const std::string& name);
    bool Admits(Origin& origin);  // one more connection
    void ForgetLineBytes();       // they are about to be counted anew
    void Tick(double seconds);    // those whose turn has come go on
    void LetAllGoOn();            // from now on: the server ends

    double Seconds() const { return seconds_; }
    size_t BytesOfEach() const;  // that an address may hold: no more than half of what is still free, but some at least

private:
    friend class Account;
    friend struct Origin;
    void Name(Origin& origin, std::string_view burden);

    const int64_t crowd_;
    const std::function<bool(const Origin&)> keepsOthersWaiting_;
    const Account::Rates services_, rooms_;
    std::unordered_map<std::string, std::shared_ptr<Origin>> known_;
    size_t heldBytes_ = 0;
    double seconds_ = 0;
    limits::Budget logLines_;
    bool isOver_ = false;
};

}  // namespace server
