// Strangers who ask a server for more than their share, each on a thread of his own. They are gone with this object.
#pragma once

#include <atomic>
#include <condition_variable>
#include <thread>
#include <vector>

#include "server/testing/RawClient.h"

namespace server {

class Besiegers {
public:
    enum class Way {
        AskAndLeave,     // read a large profile 250 times at once, take no answer, leave after a second and come back
        SignIn,          // with a password, over and over
        WriteWithoutEnd  // write it 11 times at once, then once a second; some never send the last byte
    };
    // So many from each address. All have an account when this returns, and the first kind a profile of 520 kB.
    Besiegers(uint16_t port, Way way, int addresses, int ofEach);
    ~Besiegers();

    void Begin();

private:
    void Besiege(std::stop_token stop, uint16_t port, Way way, const std::string& address, const std::string& name);
    // Asleep, as hundreds who look at a clock would take the processors that the server needs.
    void Rest(const std::stop_token& stop, int milliseconds);

    std::atomic<int> ready_ = 0, failed_ = 0;
    bool mayBegin_ = false;
    std::mutex lock_;
    std::condition_variable_any hasBegun_;
    std::vector<std::jthread> threads_;
};

}  // namespace server
