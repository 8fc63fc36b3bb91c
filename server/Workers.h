// Where the slow things are done, so that the core's thread never waits: the store and passwords.
#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>

#include "server/Checks.h"
#include "server/store/Store.h"

namespace server {

class Workers {
public:
    // Without threads the work is done inside the call. `wake` is called, on any thread, when Pump has something to do.
    Workers(Storage storage, bool hasThreads, std::function<void()> wake);
    ~Workers();

    // `then` runs in Pump, once the work is committed. It hears of a Refusal, and of any other exception as a fault.
    using Then = std::function<void(const Status&)>;
    void InStore(size_t lane, std::function<void(Store&)> work, Then then = {});  // one lane keeps its order
    void Aside(std::function<void()> work, Then then);

    void Pump();
    void Finish();  // pumps until nothing is under way

private:
    struct Job {
        std::function<void(Store*)> work;
        Then then;
        Status outcome = {};
    };
    class Lane;
    void Completed(std::vector<Job>& jobs);

    const std::function<void()> wake_;
    size_t underWay_ = 0;
    std::mutex lock_;
    std::condition_variable hasCompleted_;
    std::vector<Job> completed_;
    std::vector<std::unique_ptr<Lane>> storeLanes_;
    std::unique_ptr<Lane> asideLane_;
};

}  // namespace server
