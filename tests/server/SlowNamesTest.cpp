/*
 * Checks that a wire can be dropped while the name of its host is still being looked up. The
 * getaddrinfo defined here stands in front of the system's, stalls on one name, and sets a flag
 * once the stall has begun.
 */
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>

#include <atomic>
#include <chrono>
#include <string_view>
#include <thread>

#include "online/link/Route.h"

using namespace std::chrono_literals;

static std::atomic<bool> isAsked = false;

// The name server of this host does not answer, and the system waits for it.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** found) {
    if (name != nullptr && name == std::string_view("slow.test")) {
        isAsked = true;
        std::this_thread::sleep_for(8s);
        return EAI_AGAIN;
    }
    // RTLD_NEXT finds the definition behind this one; calling getaddrinfo by name would only come
    // back here.
    static const auto system = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    return system(name, service, hints, found);
}

TEST(SlowNames, NobodyWaitsForThemToLeave) {
    std::shared_ptr<online::Route> route = online::RouteTo("slow.test:7717").value;
    const auto ignore = [](const std::string&) {};
    std::unique_ptr<online::Wire> wire = route->Open("", {ignore, ignore, ignore});
    while (!isAsked) std::this_thread::sleep_for(1ms);
    const auto start = std::chrono::steady_clock::now();
    wire = nullptr;
    route = nullptr;
    EXPECT_LT(std::chrono::steady_clock::now() - start, 4s);
}
