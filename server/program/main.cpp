// crestfall-server: serves the game, or carries out one command of its operator. See docs/server.md.
#include <arpa/inet.h>
#include <ifaddrs.h>
#include <malloc.h>
#include <net/if.h>
#include <sys/resource.h>

#include <cstdio>
#include <ctime>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "online/link/sockets/Address.h"
#include "server/Operator.h"
#include "server/program/Shell.h"

using namespace server;

namespace {

constexpr const char* USAGE = R"(./tool server [options]           serves until it is told to stop (Ctrl-C, SIGTERM)
./tool server COMMAND [options]   works on the store, whether a server runs or not

The store
  --data FOLDER         SQLite in this folder (default: the one that the game uses when it plays alone)
  --database ADDRESS    PostgreSQL instead: postgresql://...; any number of nodes may share it
Serving
  --port N              default: 7717; 0 takes any that is free
  --listen ADDRESS      default: 127.0.0.1; 0.0.0.0 or :: for all of this machine's
  --host NAME[:PORT]    how players reach this node, when that is not where it listens
  --tls                 also on the loopback address; anywhere else it is always TLS
  --certificate FILE --key FILE   from an authority, in place of the server's own; read anew on SIGHUP
  --crowd N             where many players share one address: it may do N times as much
  --patience SECONDS    how long battles may go on after SIGTERM (default: 0)
  --region WORD         default: eu
  --country CODE        what players are told their country is (default: none)
Commands
)";

// Seconds since 1970. Serve hands this function to the core as its clock, so the core can read the
// time anew whenever it needs it.
int64_t Now() {
    return std::time(nullptr);
}

// --database wins: --data is looked at only without it. The options are taken out of `arguments`,
// so StorageOf has to run before RequireAllTaken and before the arguments are moved on.
Storage StorageOf(Arguments& arguments) {
    if (const auto address = arguments.Take("--database")) return PostgresStorage(*address);
    return SqliteStorage(arguments.Take("--data").value_or(Files::DataFolder() / "server"));
}

// The first address under which the neighbours know this machine.
std::string OwnAddress() {
    ifaddrs* first = nullptr;
    getifaddrs(&first);
    const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> owned(first, freeifaddrs);
    for (const ifaddrs* next = first; next != nullptr; next = next->ifa_next) {
        const bool isOutward = (next->ifa_flags & IFF_RUNNING) && !(next->ifa_flags & IFF_LOOPBACK);
        // An interface without an address has a null ifa_addr, and the cast below holds for IPv4
        // only, so both are tested first.
        if (isOutward && next->ifa_addr != nullptr && next->ifa_addr->sa_family == AF_INET)
            return inet_ntoa(reinterpret_cast<const sockaddr_in*>(next->ifa_addr)->sin_addr);
    }
    return "127.0.0.1";
}

// "NAME", or "NAME:PORT" where the port is forwarded under another number.
online::Address OutsideAddress(const std::string& host, uint16_t port) {
    // Two different colons mean an IPv6 address without brackets: "::1" becomes "[::1]". In
    // "node1:443" the first colon is also the last, and in "node1" both searches find nothing, so
    // these two stay as they are.
    const bool isBareV6 = host.find(':') != host.rfind(':') && !host.starts_with('[');
    const std::string text = isBareV6 ? "[" + host + "]" : host;
    std::optional<online::Address> address = online::Address::Parse(text);
    Require(address && text.find('/') == std::string::npos, Error::Malformed,
            "--host takes a name or an address, like node1.example.org or node1.example.org:443");
    // The test is whether a port can still be appended. "node1" also reads as "node1:1", so it
    // takes `port`; with "node1:443" the 443 stays. Serve passes 0, which marks the port as open
    // until the shell listens.
    if (online::Address::Parse(text + ":1")) address->port = port;  // it names none
    return *address;
}

// Nobody else may note when something has happened.
void LogWithTime(LogLevel level, std::string_view line) {
    const std::time_t now = Now();
    std::tm parts{};
    char time[32];
    // In UTC, hence the Z. The text has 20 characters and a final zero, so 32 bytes are enough.
    // The line itself is printed with its length, because a string_view need not end in a zero.
    std::strftime(time, sizeof time, "%Y-%m-%d %H:%M:%SZ", gmtime_r(&now, &parts));
    const char* mark = level == LogLevel::Error ? "error: " : level == LogLevel::Warning ? "warning: " : "";
    std::fprintf(stderr, "%s %s%.*s\n", time, mark, int(line.size()), line.data());
}

// Every connection takes a file descriptor. A process may raise its soft limit up to the hard one
// without special rights.
void AllowManyConnections() {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
}

// Everything that the arguments can get wrong is checked before the store is opened, and the store
// and the certificate are ready before the shell listens. The address that players see is complete
// only after that, since the port may be chosen by the system.
void Serve(Arguments arguments) {
    // Comes first because SIGHUP ends a process by default, and one may arrive while the store is
    // still being opened.
    Shell::HoldBackHangUps();
    // Both are noted before StorageOf and the Take calls get at these options.
    const bool isNode = arguments.options.contains("--database");
    const bool hasName = arguments.options.contains("--host");
    Core::Options options{.storage = StorageOf(arguments), .now = Now};
    options.region = arguments.Take("--region").value_or(options.region);
    options.country = arguments.Take("--country").value_or("");
    const auto port = uint16_t(arguments.TakeNumber("--port", online::DEFAULT_PORT, 0, UINT16_MAX));
    const std::string listen = arguments.Take("--listen").value_or("127.0.0.1");
    online::Address address = OutsideAddress(
        arguments.Take("--host").value_or(listen == "0.0.0.0" || listen == "::" ? OwnAddress() : listen), 0);
    address.isTls = arguments.TakeFlag("--tls") || !online::IsLoopback(listen) || !online::IsLoopback(address.host);
    const auto chain = arguments.Take("--certificate"), key = arguments.Take("--key");
    options.crowd = arguments.TakeNumber("--crowd", 1, 1, 10'000);
    const int64_t patience = arguments.TakeNumber("--patience", 0, 0, 24 * 3600);
    arguments.RequireAllTaken();
    Require(chain.has_value() == key.has_value(), Error::Malformed, "--certificate and --key go together");
    Require(options.country.empty() || IsKey(options.country), Error::Malformed, "--country takes a code like DE");

    Certificate certificate;
    {
        // This connection serves the start only: it is closed at the end of the block, and the
        // core opens its own through options.storage.
        Store store(options.storage.connect());  // one that cannot be opened ends the program here
        store.ForgetMeetings();                  // those that the last stop has broken off were nobody's fault
        if (chain)
            certificate = Certificate::FromFiles(*chain, *key);
        else if (address.isTls)
            certificate = Certificate::Own(store, Now());
    }
    // An authority vouches for a name, and its certificates are renewed: players do not pin those.
    if (chain && hasName && !online::IsLoopback(address.host)) certificate.fingerprint.clear();
    AllowManyConnections();
    // A fixed threshold also stops glibc from raising it by itself. Blocks from 256 KiB on are
    // mapped singly and unmapped when freed.
    mallopt(M_MMAP_THRESHOLD, 256 * 1024);  // what a large message has used goes back to the machine
    const Log::SinkGuard log(LogWithTime);
    Shell shell(listen, port, certificate);
    // Known only now: with --port 0 the system has picked the port while the shell was being made.
    if (address.port == 0) address.port = shell.Port();
    address.fingerprint = certificate.fingerprint;
    if (isNode) options.address = address.ToText();
    std::printf("Players join with: ./run --server %s\n", address.ToText().c_str());
    // Into a pipe or a file, stdout is buffered, and the line would be held back for as long as
    // the server runs.
    std::fflush(stdout);
    std::function<Certificate()> renew;
    // The references hold, because shell.Serve returns before `chain` and `key` go. Without files
    // `renew` stays empty.
    if (chain) renew = [&] { return Certificate::FromFiles(*chain, *key); };
    shell.Serve(std::move(options), patience, renew);
}

void Run(Arguments arguments) {
    if (arguments.TakeFlag("--help")) return void(std::printf("%s%s", USAGE, CommandsHelp().c_str()));
    if (arguments.words.empty()) return Serve(std::move(arguments));
    // Checked before the store is opened, so a mistyped command does not create or upgrade one.
    Require(IsCommand(arguments.words[0]), Error::NotFound, "there is no such command; --help lists them");
    Store store(StorageOf(arguments).connect());
    std::fputs(Operate(store, std::move(arguments), Now()).c_str(), stdout);
}

}  // namespace

// Ends with 0 after success, 2 after a Refusal such as a wrong argument, and 1 after other
// failures, such as a database that cannot be reached.
int main(int argc, char** argv) {
    try {
        Run(Arguments({argv + 1, argv + argc}));
        return 0;
    } catch (const Refusal& refusal) {
        std::fprintf(stderr, "crestfall-server: %s\n", refusal.message.c_str());
        return 2;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "crestfall-server: %s\n", failure.what());
        return 1;
    }
}
