// The server inside this process, and the way to it. No port is opened.
//
//     auto server = std::make_shared<LocalServer>(Files::DataFolder() / "server", LocalServer::Pace::Stepped);
//     auto route = std::make_shared<DirectRoute>(server);  // one for each device; they may share a server
//     Link link(route, deviceId, Files::DataFolder());
#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/World.h"
#include "online/link/Route.h"

namespace online {

class LocalServer {
public:
    enum class Pace {
        Threads,  // for playing: no frame waits for the disk or a password
        Stepped,  // for tests: an answer comes in the next frame, whatever the machine's load; cheap, not crash-proof
    };
    // Its calendar is the device's, unless it stands for a machine elsewhere.
    LocalServer(const std::filesystem::path& folder, Pace pace, std::function<int64_t()> clock = World::Now);
    ~LocalServer();  // finishes what it was asked

    // What "./tool server" does with these words, and prints: Operate({"gift", id, "--coins", "500"}).
    Result<std::string> Operate(const std::vector<std::string>& words);
    // Past all rights and checks. Listeners hear of a new value.
    std::optional<std::string> Value(const std::string& path);
    void SetValue(const std::string& path, const std::string& json);
    std::optional<std::string> File(const std::string& path);
    void SetFile(const std::string& path, const std::string& bytes);

private:
    friend class DirectRoute;
    struct Inside;
    std::unique_ptr<Inside> inside_;
};

class DirectRoute : public Route {
public:
    explicit DirectRoute(std::shared_ptr<LocalServer> server);
    ~DirectRoute() override;

    // May be changed at any time.
    struct Trouble {
        float delay = 0, jitter = 0;                     // seconds, each way; the order stays
        bool isGone = false;                             // open lines break, new ones are refused
        bool isSilent = false;                           // lines stay open, and all that is sent is lost
        int failures = 0;                                // so many of the next requests end with Error::ServerFault
        std::function<void(std::string& bytes)> tamper;  // each message and HTTP body on its way to the game
    } trouble;
    void Break();  // the open lines, once

    std::unique_ptr<Wire> Open(const std::string& node, Wire::Events events) override;
    void Fetch(HttpRequest request, HttpDone done) override;  // another machine's address goes to the network
    void Update() override;

private:
    class Lines;
    std::shared_ptr<Lines> lines_;
};

}  // namespace online
