/*
 * Passes messages to one connection until it is dropped or closed; later ones are discarded, and
 * one that leaves too much unread is dropped itself.
 */
#include "server/Line.h"

#include <utility>

namespace server {

void Line::Send(const wire::ToGame& message) {
    if (peer != nullptr) Send(message.SerializeAsString());
}

void Line::Send(std::string message) {
    if (peer == nullptr) return;
    if (peer->UnreadBytes() > limits::UNREAD_BYTES) return Drop({Error::TooLarge, "you do not read what is sent"});
    origin->HoldUnread(message.size());
    peer->Send(std::move(message));
}

void Line::Drop(const Status& why) {
    if (peer == nullptr) return;
    wire::ToGame farewell;
    Describe(why, *farewell.mutable_farewell());
    peer->Send(farewell.SerializeAsString());
    // Nulled before Close, so whatever that sets off finds the line dropped.
    std::exchange(peer, nullptr)->Close(why.message);
}

}  // namespace server
