// Real servers in processes of their own, on the loopback address: for tests and figures.
#pragma once

#include <sys/types.h>

#include <cstdint>
#include <string>
#include <vector>

namespace server {

// It never outlives the thread that has started it.
class Process {
public:
    explicit Process(const std::vector<std::string>& words, int lastSignal = 9);
    ~Process() { End(lastSignal_); }
    Process(const Process&) = delete;

    std::string ReadLine();  // of its output; empty at the end
    int End(int signal);     // 0 only waits; says its exit code, or 128 and the signal
    pid_t Id() const { return id_; }

private:
    pid_t id_ = 0;
    int output_ = -1;
    const int lastSignal_;
};

class ServerProcess : public Process {
public:
    // On a free port, unless the options name one. Serves when this returns, or throws.
    explicit ServerProcess(std::vector<std::string> options);
    static int Operate(std::vector<std::string> words);  // a command of the operator; says its exit code

    std::string address;  // as it has printed it
    uint16_t port = 0;
};

// A PostgreSQL that goes with its owner.
class Cluster : public Process {
public:
    enum class Disk { Real, Pretended };  // Pretended: nobody waits for it
    explicit Cluster(Disk disk = Disk::Pretended);

    const std::string address;
};

uint16_t FreePort();
double ProcessorSeconds(pid_t process);
double ResidentKilobytes(pid_t process);
#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
constexpr bool IS_MEMORY_OWN = false;  // the sanitizer takes some, too, and holds back what was freed
#else
constexpr bool IS_MEMORY_OWN = true;
#endif
size_t OpenFiles(pid_t process);  // and sockets

}  // namespace server
