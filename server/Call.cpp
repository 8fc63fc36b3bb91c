/*
 * Counts what a call uses against its allowances and turns its outcome into the bytes of an
 * answer. Use keeps a sum in the store for each pair of allowance and user; UseOfOrigin does so
 * for a network address, with the limit multiplied by crowd.
 */
#include "server/Call.h"

namespace server {

int64_t Call::Use(Store& store, const limits::Allowance& allowance, std::string_view who, int64_t amount) const {
    const std::string what = allowance.what;
    const int64_t used = store.Use(what + ": " + std::string(who), amount, allowance.seconds, now);
    // Giving back is not refused, even while the sum is above the limit. A refused use stays
    // counted.
    Require(amount < 0 || used <= allowance.most, Error::TooMany, "too many " + what + "; try again later");
    return used;
}

void Call::UseOfOrigin(Store& store, const limits::Allowance& allowance, int64_t amount) const {
    if (!caller.origin.empty())
        Use(store, {allowance.what, allowance.most * crowd, allowance.seconds}, caller.origin, amount);
}

void Call::PayForKeeping(Store& store, const limits::Allowance& allowance, int64_t bytes) const {
    if (caller.origin.empty() || bytes <= 0) return;
    const auto& [what, most, seconds] = allowance;
    const std::string name = what + (": " + caller.origin);
    if (store.Use(name, bytes, seconds, now) <= most * crowd) return;
    // Counted first and taken back if too much: with a limit of 100 and 90 used, 20 more make 110,
    // and the sum returns to 90.
    store.Use(name, -bytes, seconds, now);
    throw Refusal{{Error::TooMany, std::string("too many ") + what + " from your address; try again later"}};
}

void Call::AnswerWith(const Store::Pairs& pairs) {
    wire::Pairs list;
    for (const auto& [key, value] : pairs) {
        wire::Pair* pair = list.add_pairs();
        pair->set_key(key);
        pair->set_value(value);
    }
    list.SerializeToString(reply.mutable_pairs());
}

void Call::WriteAnswer(const Status& outcome) {
    wire::ToGame message;
    // After a failure, whatever the handler had put into the reply is left out.
    if (outcome.Ok())
        *message.mutable_reply() = std::move(reply);
    else
        Describe(outcome, *message.mutable_reply()->mutable_failure());
    // Set last, as moving the reply in would overwrite it.
    message.mutable_reply()->set_number(request.number());
    answer = message.SerializeAsString();
}

void Describe(const Status& status, wire::Failure& failure) {
    failure.set_error(uint32_t(status.error));
    failure.set_message(status.message);
}

}  // namespace server
