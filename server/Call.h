// One request on its way through the server. Whoever works on it has it alone, on whichever thread.
#pragma once

#include <atomic>

#include "online/link/online.pb.h"
#include "server/Checks.h"
#include "server/Limits.h"
#include "server/store/Store.h"

namespace server {

struct Caller {
    std::string origin;  // his network address; empty on this machine
    std::string device, user;

    bool IsUser(std::string_view id) const { return !user.empty() && id == user; }
    bool IsConcernedBy(std::string_view id) const { return IsUser(id) || (!device.empty() && id == device); }
};

struct Call {
    wire::ToServer request;
    wire::Reply reply;
    Caller caller;  // becomes the line's when the call succeeds
    int64_t now = 0, crowd = 1;
    std::string passwordHash;            // between the steps of a call with a password
    size_t bytes = 0;                    // of the request in memory
    size_t answerBytes = 0;              // the most that the answer may need; paid before the work begins
    std::atomic<bool> isInVain = false;  // nobody is there for the answer, and it leaves nothing else
    std::string answer;                  // as it is sent

    // Refuse with Error::TooMany beyond the allowance; the first says how much is used. This machine has no allowance
    // of an origin.
    int64_t Use(Store& store, const limits::Allowance& allowance, std::string_view who, int64_t amount = 1) const;
    void UseOfOrigin(Store& store, const limits::Allowance& allowance, int64_t amount = 1) const;
    // Before the store grows by so much. What is refused costs nothing.
    void PayForKeeping(Store& store, const limits::Allowance& allowance, int64_t bytes) const;
    void AnswerWith(const Store::Pairs& pairs);
    // A long one takes a millisecond: whoever has made the reply does this too, not the thread that carries battles.
    void WriteAnswer(const Status& outcome = {});
};

void Describe(const Status& status, wire::Failure& failure);

}  // namespace server
