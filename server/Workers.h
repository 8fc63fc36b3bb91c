// Where the slow things are done, so that the core's thread never waits: the store and passwords.
#pragma once

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>

#include "server/Checks.h"
#include "server/Origins.h"
#include "server/store/Store.h"

namespace server {

class Workers {
public:
    // Without threads the work is done inside the call. `wake` is called, on any thread, when Pump has something to do.
    Workers(Storage storage, bool hasThreads, std::function<void()> wake);
    ~Workers();

    // For whom a job is done. All who wait at one lane are served by turns, however much each of them asks for, and the
    // server itself before them. Who has kept the store busy of late comes after all others; of passwords, the address
    // that has had fewest goes first. What one asks for in the store at one lane keeps its order.
    struct Turn {
        size_t lane = 0;
        std::string who = {};                   // empty: the server
        std::shared_ptr<Account> account = {};  // pays for the time that it takes
    };
    // `then` runs in Pump, once the work is committed. It hears of a Refusal, and of any other exception as a fault.
    using Then = std::function<void(const Status&)>;
    void InStore(const Turn& turn, std::function<void(Store&)> work, Then then = {});
    void Aside(const Turn& turn, std::function<void()> work, Then then);

    // For the store, or to have a password hashed. Only those count who have asked for little of late: two crowds need
    // not wait for each other.
    bool KeepsOthersWaiting(const Origin& origin) const;

    void Pump();
    using Seconds = std::chrono::duration<double>;
    // Pumps until nothing is under way. False: for so long nothing has got done.
    bool Finish(Seconds patience = std::chrono::years(1));

    struct Figures {
        size_t underWay;
        Seconds slowest;  // answer of the store since these figures were last taken
    };
    Figures TakeFigures();

private:
    using Clock = std::chrono::steady_clock;
    struct Job {
        std::function<void(Store*)> work;
        Then then;
        std::shared_ptr<Account> account;
        std::optional<Clock::time_point> asked = {};  // of the store
        Status outcome = {};
        Seconds taken = {};
    };
    class Lane;
    void Completed(std::vector<Job>& jobs);

    const std::function<void()> wake_;
    size_t underWay_ = 0;
    std::atomic<size_t> worked_ = 0;  // jobs, also those that are not committed yet
    Clock::time_point lastAnswer_;
    Seconds slowest_{};
    std::mutex lock_;
    std::condition_variable hasCompleted_;
    std::vector<Job> completed_;
    std::deque<Job> toTell_;
    std::vector<std::unique_ptr<Lane>> storeLanes_;
    std::vector<std::unique_ptr<Lane>> asideLanes_;
};

}  // namespace server
