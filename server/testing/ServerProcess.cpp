/*
 * Starts programs as child processes, reads what they print through a pipe, and measures processes
 * by their id. ServerProcess and Cluster wait for the first line their program prints, because it
 * holds the address and shows that the start has succeeded. End signals the child, reaps it and
 * closes the pipe; the destructor does the same for a child that nobody has ended yet.
 */
#include "server/testing/ServerProcess.h"

#include <fcntl.h>
#include <netinet/in.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <utility>

#include "online/link/sockets/Address.h"

namespace server {

Process::Process(const std::vector<std::string>& words, int lastSignal) : lastSignal_(lastSignal) {
    // Built before the fork, since the child of a program with threads should not allocate memory
    // before execv. The pointers are good as long as words lives.
    std::vector<char*> arguments;
    for (const std::string& word : words) arguments.push_back(const_cast<char*>(word.c_str()));
    arguments.push_back(nullptr);
    int pipe[2];
    if (pipe2(pipe, O_CLOEXEC) != 0 || (id_ = fork()) < 0) throw std::runtime_error("cannot start " + words[0]);
    if (id_ == 0) {
        prctl(PR_SET_PDEATHSIG, lastSignal);
        // The copy on standard output survives execv, while both original pipe ends are closed by
        // O_CLOEXEC.
        dup2(pipe[1], STDOUT_FILENO);
        execv(arguments[0], arguments.data());
        _exit(127);
    }
    // If the parent kept this end open, ReadLine would never see the end of the output.
    close(pipe[1]);
    output_ = pipe[0];
}

std::string Process::ReadLine() {
    std::string line;
    for (char letter = 0; read(output_, &letter, 1) == 1 && letter != '\n';) line += letter;
    return line;
}

int Process::End(int signal) {
    // Already ended. Going on would be harmful, as kill with id 0 signals the caller's whole
    // process group.
    if (id_ == 0) return -1;
    kill(id_, signal);
    int status = 0;
    waitpid(std::exchange(id_, 0), &status, 0);
    close(output_);
    // A child killed by signal 9 gives 128 + 9 = 137.
    return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

static std::vector<std::string> Preceded(std::vector<std::string> words, std::initializer_list<std::string> first) {
    words.insert(words.begin(), first);
    return words;
}

ServerProcess::ServerProcess(std::vector<std::string> options)
    : Process(Preceded(std::move(options), {SERVER_PROGRAM, "--port", "0"})) {
    const std::string line = ReadLine();
    // The address is the last word of the line; without a space, rfind gives npos, npos + 1 is 0,
    // and the whole line is taken.
    address = line.substr(line.rfind(' ') + 1);
    const auto parsed = online::Address::Parse(address);
    // Process is complete by now, so its destructor still ends the child when this throws.
    if (!parsed) throw std::runtime_error("the server has not started");
    port = parsed->port;
}

int ServerProcess::Operate(std::vector<std::string> words) {
    return Process(Preceded(std::move(words), {SERVER_PROGRAM})).End(0);
}

// The base is built before address, so ReadLine already has its pipe. SIGTERM, unlike the default
// 9, can be caught by the script.
Cluster::Cluster(Disk disk) : Process({POSTGRES_SCRIPT, disk == Disk::Real ? "" : "-F"}, SIGTERM), address(ReadLine()) {
    if (address.empty()) throw std::runtime_error("PostgreSQL has not started");
}

// Port 0 makes the system choose, and getsockname tells what it chose. Nothing holds the port
// after the return; 0 means that bind failed.
uint16_t FreePort() {
    const int probe = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in place{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
    socklen_t size = sizeof place;
    if (bind(probe, reinterpret_cast<sockaddr*>(&place), size) == 0)
        getsockname(probe, reinterpret_cast<sockaddr*>(&place), &size);
    close(probe);
    return ntohs(place.sin_port);
}

double ProcessorSeconds(pid_t process) {
    clockid_t clock{};
    timespec time{};
    if (clock_getcpuclockid(process, &clock) != 0 || clock_gettime(clock, &time) != 0)
        throw std::runtime_error("the process is gone");
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

double ResidentKilobytes(pid_t process) {
    double pages = 0;
    // The second number of statm counts the resident pages, so the first is read and overwritten.
    // With pages of 4096 bytes, 1000 pages give 4096.
    std::ifstream("/proc/" + std::to_string(process) + "/statm") >> pages >> pages;
    return pages * double(getpagesize()) / 1000;
}

size_t OpenFiles(pid_t process) {
    const std::filesystem::directory_iterator files("/proc/" + std::to_string(process) + "/fd");
    return size_t(std::distance(begin(files), end(files)));
}

}  // namespace server
