// Callers straight at the core, past the link's good manners.
#pragma once

#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "online/link/Result.h"
#include "server/Core.h"
#include "server/Limits.h"
#include "server/testing/RawClient.h"

namespace online {

// A caller is a line opened straight on a core that runs without threads, so Ask and Get pump it
// themselves before they look at the answer. Time stands still until a test changes now. Callers
// refer to core and must be gone before the fixture is.
class RawCallers : public testing::Test {
protected:
    struct Caller final : server::Peer {
        Caller(server::Core& core, const std::string& origin) : core(core), line(core.Open(*this, origin)) {}
        ~Caller() { core.Close(line); }

        // Each message replaces the one before: after several answers in one pump just the latest
        // can be read, and after none the old one stays.
        void Send(std::string message) override { last.ParseFromString(message); }
        size_t UnreadBytes() const override { return 0; }
        size_t UnfinishedBytes() const override { return unfinished; }
        void Close(const std::string&) override { isDropped = true; }

        Error Ask(const wire::ToServer& message) {
            core.Receive(line, message.SerializeAsString());
            core.Pump();
            // Fields that are not set read as 0, so the sum is the one error that was told, or 0
            // if there was none.
            return Error(last.farewell().error() + last.reply().failure().error() + last.room().refused().error());
        }

        server::Core& core;
        server::Line& line;
        wire::ToGame last;
        bool isDropped = false;
        size_t unfinished = 0;
    };

    std::unique_ptr<Caller> Greeted(const std::string& origin = "", const std::string& roomsVersion = "") {
        // Counts up, so two callers made this way are two devices: device-number-1, then
        // device-number-2. Name the device yourself to come back as the same one.
        return Greeted(origin, roomsVersion, "device-number-" + std::to_string(++devices));
    }
    std::unique_ptr<Caller> Greeted(const std::string& origin, const std::string& roomsVersion,
                                    const std::string& device) {
        auto caller = std::make_unique<Caller>(core, origin);
        caller->Ask(server::Greeting(device, roomsVersion));
        return caller;
    }

    int Get(const std::string& target, const std::string& session) {
        // Stays 0 if the core has not replied by the end of the pump.
        int status = 0;
        core.Get("", target, session, [&](const server::HttpReply& reply) { status = reply.status; });
        core.Pump();
        return status;
    }

    static wire::ToServer LogIn(const std::string& name, const std::string& password, bool isNew = false) {
        wire::ToServer message;
        message.mutable_log_in_social()->set_name(name);
        message.mutable_log_in_social()->set_password(password);
        message.mutable_log_in_social()->set_is_new(isNew);
        return message;
    }

    const Files::ScratchFolder scratch;
    int64_t now = 1'800'000'000;
    int devices = 0;
    double seconds = 0;
    // Comes after the scratch folder and now because its storage and clock use them; so it is also
    // destroyed before them.
    server::Core core{{.storage = server::SqliteStorage(scratch.path, server::Durability::InMemory),
                       .now = [this] { return now; },
                       .hasThreads = false,
                       .passwordCost = server::PasswordCost::Least}};
};

}  // namespace online
