// Who waits for changes of which record. The store tells of them, whichever node or command has made them.
#pragma once

#include <set>

#include "server/Line.h"
#include "server/Workers.h"

namespace server {

class Listeners {
public:
    // Everything that a listener hears is read here, so that an older value never follows a newer one.
    static constexpr size_t LANE = 0;

    explicit Listeners(Workers& workers) : workers_(workers) {}

    Status Add(Line& line, const wire::Listen& listen);
    void Remove(Line& line, uint32_t listener);
    void RemoveAll(Line& line);

    void LookForChanges();

private:
    // `only`: the one who could not be told at the time.
    using Listener = std::pair<Line*, uint32_t>;
    void Changed(const std::string& path, const std::optional<Listener>& only = {});
    void Tell(const std::string& path, const std::optional<std::string>& json, const std::optional<Listener>& only);
    void TellLater(const std::string& path, const Listener& listener);

    Workers& workers_;
    std::map<std::string, std::set<Listener>> byPath_;
    bool isLooking_ = false, mustLookAgain_ = false;
};

}  // namespace server
