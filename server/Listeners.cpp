/*
 * Turns changes in the store into messages for the lines that listen. LookForChanges takes the
 * changed paths from the store, reads those that somebody listens to, and tells their listeners.
 * Who listens is kept twice, by line and by path, and Add and Remove change both together. byPath_
 * holds bare pointers, so RemoveAll has to run before a line goes away.
 */
#include "server/Listeners.h"

#include <utility>

#include "server/Database.h"

namespace server {

Status Listeners::Add(Line& line, const wire::Listen& listen) {
    // A number used again gives up its old path first, even if the new one is then refused.
    Remove(line, listen.listener());
    if (line.peer == nullptr) return {Error::Cancelled, "the line is closed"};
    if (line.listeners.size() >= limits::LISTENERS) return {Error::TooMany, "these are too many listeners"};
    if (Status right = database::MayRead(line.caller, listen.path()); !right.Ok()) return right;
    line.listeners[listen.listener()] = listen.path();
    byPath_[listen.path()].emplace(&line, listen.listener());
    return {};
}

void Listeners::Remove(Line& line, uint32_t listener) {
    const auto own = line.listeners.extract(listener);
    if (own.empty()) return;
    const auto all = byPath_.find(own.mapped());
    all->second.erase({&line, listener});
    if (all->second.empty()) byPath_.erase(all);
}

void Listeners::RemoveAll(Line& line) {
    while (!line.listeners.empty()) Remove(line, line.listeners.begin()->first);
}

void Listeners::LookForChanges() {
    // A call during a look only notes that one more is due: ten calls in that time cost one
    // further look, not ten.
    mustLookAgain_ = std::exchange(isLooking_, true);
    if (mustLookAgain_) return;
    const auto paths = std::make_shared<std::vector<std::string>>();
    const auto tellAll = [this, paths](const Status&) {
        std::set<std::string> changed(paths->begin(), paths->end());
        // With this mark among them, every path that has a listener is read again.
        if (changed.contains(std::string(Sql::ANYTHING)))
            for (const auto& [path, listeners] : byPath_) changed.insert(path);
        for (const std::string& path : changed)
            if (byPath_.contains(path)) Changed(path);
        isLooking_ = false;
        if (mustLookAgain_) LookForChanges();
    };
    workers_.InStore(
        {LANE}, [paths](Store& store) { *paths = store.TakeChangedPaths(); }, tellAll);
}

void Listeners::Changed(const std::string& path, const std::optional<Listener>& only) {
    const auto json = std::make_shared<std::optional<std::string>>();
    const auto tell = [this, path, json, only](const Status& outcome) {
        if (outcome.Ok()) Tell(path, *json, only);
    };
    workers_.InStore(
        {LANE}, [path, json](Store& store) { *json = store.Record(path); }, tell);
}

void Listeners::Tell(const std::string& path, const std::optional<std::string>& json,
                     const std::optional<Listener>& only) {
    const auto listeners = byPath_.find(path);
    if (listeners == byPath_.end()) return;
    wire::ToGame message;
    if (json) message.mutable_change()->set_json(*json);
    for (const auto& [line, listener] : listeners->second) {
        if (only && *only != Listener(line, listener)) continue;
        if (!database::MayRead(line->caller, path).Ok()) continue;  // he may have signed out since
        // Without a record the answer counts as 0 bytes, but an account that is used up still has
        // to wait.
        if (!line->GetAccount().MayBegin(json ? json->size() : 0)) {
            TellLater(path, {line, listener});
            continue;
        }
        message.mutable_change()->set_listener(listener);
        std::string bytes = message.SerializeAsString();
        line->GetAccount().Charge(Account::BytesOut, double(bytes.size()));
        line->Send(std::move(bytes));
    }
}

// He will hear what lies there then.
void Listeners::TellLater(const std::string& path, const Listener& listener) {
    const auto& [line, id] = listener;
    // One wait for each listener is enough, as the record is read afresh at its end.
    if (!line->late.insert(id).second) return;
    line->GetAccount().AwaitBeginning([this, path, line = line->shared_from_this(), id = id] {
        line->late.erase(id);
        const auto own = line->listeners.find(id);
        // By then the number may be gone or stand for another path.
        if (own != line->listeners.end() && own->second == path) Changed(path, Listener(line.get(), id));
    });
}

}  // namespace server
