// The one check of all that comes from outside: the other player's lines, and recorded battles. What it turns away is
// neither recorded, shown nor executed; behind it nobody checks again.
//
// It looks at three things: the size of a line, the values of a command (net/CommandValues.h), and whether this sender
// may say this now.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "battle/net/Command.h"
#include "battle/net/HostBooks.h"

class HostServerGameManager;
namespace userdata {
class SavedBattleData;
}

// Before a line is split into its parts.
Fault CheckLine(std::string_view line);
// The form alone, for inputs that are made on this machine.
Fault CheckInput(const Command& command);
Fault CheckFrame(int32_t frameIndex);

// On the host: the inputs of the guest, in the order in which they come.
class HostDoor {
public:
    Fault Admit(const Command& input, std::string_view guestID, const HostServerGameManager& match);
    // Of real time: the guest's goes on while our frames are late.
    void Update(float dt, const HostServerGameManager& match);
    // An input that comes before its time waits so long; 0: it does not.
    float SecondsTooEarly(const Command& input, const HostServerGameManager& match) const;
    bool AdmitStateRequest();               // the whole state is long, and nobody needs it often
    void Executed(const Command& command);  // by the match

private:
    Fault AdmitJoin(const Command& input);
    Fault AdmitReadyToFight(const HostServerGameManager& match);
    Fault CheckMove(const Command& input, const HostServerGameManager& match);  // a deploy or a level-up

    bool IsTooMuch(const Command& input);

    enum class Stage { Outside, Joined, Ready, Fighting };
    Fault Advance(Stage from, Stage to);
    Stage stage_ = Stage::Outside;
    std::optional<PeerAccount> account_;       // from his join on
    float secondsSinceState_ = 0, bytes_ = 0;  // of his inputs, lately
};

// On a guest, and before a replay: all that the host tells.
class GuestDoor {
public:
    // Who watches; the player of a replay may have been the host.
    GuestDoor(std::string ownID, bool isHost) : ownID_(std::move(ownID)), isHost_(isHost) {}
    void KeepBooks() { books_.emplace(); }  // against a living host
    void Ask(const Command& input);
    void AskForState() { books_->AskForState(); }

    Fault Update(float dt);  // of real time
    void BeginFrame(int32_t frameIndex);
    Fault Admit(const Command& told);
    // From then on nothing counts that he says: no lie can follow from what an earlier one has left half booked.
    bool IsLiedTo() const { return isLiedTo_; }
    bool HasSeenAWholeBattle() const { return hasStarted_ && hasEnded_; }

private:
    Fault CheckOrder(const Command& told);
    Fault AdmitJoin(const Command& told);
    Fault AdmitEnd(const Command& told);
    Fault Distrust(Fault lie);
    bool HasBothKingdoms() const { return !ownJoin_.empty() && !otherJoin_.empty(); }

    std::string ownID_;
    bool isHost_;
    std::string ownJoin_, otherJoin_;   // client ids, once they have joined
    std::optional<KingdomJoin> asked_;  // our own, as we have sent it
    bool hasStarted_ = false, hasEnded_ = false, isLiedTo_ = false;
    std::optional<HostBooks> books_;
};

// Whether it plays from the joins to the end. A batch that is no batch counts as empty.
Fault CheckRecord(const userdata::SavedBattleData& record);
