// Devices with their links, stepped by hand.
#pragma once

#include <gtest/gtest.h>

#include <thread>

#include "engine/core/Files.h"
#include "engine/core/World.h"
#include "online/link/DirectRoute.h"
#include "online/link/Link.h"

namespace online {

inline void PrintTo(Error error, std::ostream* out) {
    *out << NameOf(error);
}

// The links move only when Step updates them, so a test that begins a request must step or wait
// before it can see the answer.
class Devices : public testing::Test {
protected:
    struct Device {
        std::string id;
        std::shared_ptr<Route> route;
        std::unique_ptr<Link> link;

        Link* operator->() const { return link.get(); }
        // Valid only for a device made without an address; with one, the route is whatever RouteTo
        // gave.
        DirectRoute& Direct() const { return static_cast<DirectRoute&>(*route); }
        std::string User() const { return link->CurrentUser().value().id; }
    };

    Devices() {
        World::SetNow([this] { return now; });
    }
    ~Devices() override {
        // The links go before the clock they may read; then the clock's function, which holds
        // this, is taken out before the fixture is gone.
        devices_.clear();
        World::SetNow({});
    }

    LocalServer& Server() { return *SharedServer(); }
    std::shared_ptr<LocalServer> SharedServer() {
        if (!server_) server_ = std::make_shared<LocalServer>(scratch.path / "server", LocalServer::Pace::Stepped);
        return server_;
    }

    // On the server inside this process, unless it is given an address.
    Device& NewDevice(const std::string& address = "") {
        isOverSockets_ |= !address.empty();
        // Held by pointer so that references handed to tests stay good when the vector grows. The
        // ids count from 1.
        Device& device = *devices_.emplace_back(std::make_unique<Device>());
        device.id = "device-number-" + std::to_string(devices_.size());
        device.route = address.empty() ? std::make_shared<DirectRoute>(SharedServer()) : RouteTo(address).value;
        Restart(device);
        return device;
    }

    Device& NewUser(const std::string& address = "") {
        Device& device = NewDevice(address);
        EXPECT_EQ(Await<Result<User>>([&](auto done) { device->SignIn({}, done); }).message, "");
        return device;
    }

    void Restart(Device& device) {
        // The old link must be gone first: the assignment alone would build the new one, on the
        // same id and folder, while the old still lived.
        device.link.reset();
        device.link = std::make_unique<Link>(device.route, device.id, scratch.path / device.id);
        Until([&] { return device->Reachability() != Link::Reach::Unknown; });
    }

    // Over sockets the game's time stands nearly still: a busy machine times nothing out.
    void Step() {
        if (isOverSockets_) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        World::Step(isOverSockets_ ? 0.0002f : FRAME_SECONDS);
        for (const auto& device : devices_)
            if (device->link) device->link->Update();
        if (alsoEachFrame) alsoEachFrame();
    }
    void Wait(double seconds) {
        for (const double end = World::RealTime() + seconds; World::RealTime() < end;) Step();
    }
    void Until(const std::function<bool()>& holds) {
        for (int frame = 0; !holds(); ++frame) {
            // Over sockets 40,000 frames are at least 40 real seconds, yet only 8 of the game's
            // time (40,000 x 0.0002).
            if (frame > 40'000) throw std::runtime_error("what the test waits for does not happen");
            Step();
        }
    }

    // Await<Status>([&](auto done) { link->Write(path, json, done); })
    template <class Outcome, class Begin>
    Outcome Await(Begin begin) {
        const auto outcome = std::make_shared<std::optional<Outcome>>();  // a listener goes on calling
        begin([outcome](const Outcome& given) { outcome->emplace(given); });
        Until([&] { return outcome->has_value(); });
        return **outcome;
    }

    // Ask(device, &Link::Read, path): of any request whose last parameter takes the answer.
    template <class Returned, class... Parameters, class... Values>
    auto Ask(Device& device, Returned (Link::*request)(Parameters...), const Values&... values) {
        using Callback = std::tuple_element_t<sizeof...(Values), std::tuple<Parameters...>>;
        // The callback's type is the parameter just behind the given values: Read with one value,
        // the path, takes parameter 1 as its callback. The null pointer is never followed and only
        // lets the inner template read Outcome from that type. Default arguments do not apply
        // through a member pointer, so all before the callback must be given.
        return [&]<class Outcome>(std::function<void(const Outcome&)>*) {
            return Await<Outcome>([&](auto done) { (*device.link.*request)(values..., done); });
        }(static_cast<Callback*>(nullptr));
    }

    HttpAnswer Get(Device& device, const std::string& url) {
        return Await<HttpAnswer>([&](auto done) { device->Get(url, done); });
    }

    // score goes in unquoted and nothing is escaped, so a test can pass 1e3 or a broken name as it
    // stands.
    static std::string Score(const std::string& user, const std::string& score, const std::string& name = "Ann") {
        return R"({"UserID":")" + user + R"(","PlayerName":")" + name + R"(","Score":)" + score + R"(,"CountIAP":0})";
    }

    const Files::ScratchFolder scratch;
    int64_t now = 1'800'000'000;
    std::function<void()> alsoEachFrame;

private:
    std::shared_ptr<LocalServer> server_;
    std::vector<std::unique_ptr<Device>> devices_;
    bool isOverSockets_ = false;
};

}  // namespace online
