// The server without its sockets: it takes messages and gives messages. One thread calls it, and is never kept waiting.
#pragma once

#include <memory>

#include "server/Functions.h"
#include "server/Secrets.h"
#include "server/store/Sql.h"

namespace server {

struct Line;
struct Origin;

// The other end of a line, as a shell gives it to the core. None of these may call the core.
class Peer {
public:
    virtual void Send(std::string message) = 0;
    virtual size_t UnreadBytes() const = 0;
    virtual size_t UnfinishedBytes() const { return 0; }  // of a message that has not come whole
    virtual bool IsHeard() const { return true; }         // false: what is sent reaches nobody any more
    virtual void Close(const std::string& why) = 0;       // after what was sent; the shell then calls Core::Close

protected:
    ~Peer() = default;
};

class Core {
public:
    struct Options {
        Storage storage;
        std::function<int64_t()> now;     // seconds since 1970
        bool hasThreads = true;           // without: all is done when Pump returns
        std::function<void()> wake = {};  // called on any thread when Pump has something to do
        PasswordCost passwordCost = PasswordCost::Full;
        std::string address = {};  // of this node, for players whom another node sends here
        std::string region = "eu", country = {};
        int64_t crowd = 1;  // so many times its limits may an address have: many players share one
    };
    explicit Core(Options options);
    ~Core();  // finishes what it was asked; all lines are closed by then

    // The account of a network address, which is empty on this machine.
    std::shared_ptr<Origin> OriginOf(const std::string& address);
    bool Admits(Origin& origin);  // one more connection

    Line& Open(Peer& peer, const std::string& address);
    // Whether the line may be read from. If not, `again` is called when it has its turn.
    bool MayRead(Line& line);
    void AwaitTurn(Line& line, std::function<void()> again);
    void HasRead(Line& line, size_t bytes);  // also of a message that is not whole
    void Receive(Line& line, std::string_view message);
    void Close(Line& line);  // once for each; what it has written is still kept

    void Get(const std::string& address, std::string_view target, std::string_view auth, HttpReplied replied);

    void Pump();                // hands on what the workers have done
    void Tick(double seconds);  // of a steady clock, several times a second
    void LookForChanges();      // that others have made in the store; Tick does it too

    void Retire();  // no new battles from here on
    bool HasBattles() const;
    bool Finish(double seconds);  // all lines are closed. False: for so long the store has got nothing done
    std::string TakeFigures();    // how it fares, in one line

private:
    class Inside;
    std::unique_ptr<Inside> inside_;
};

}  // namespace server
