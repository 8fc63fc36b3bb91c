#include "battle/net/Door.h"

#include <algorithm>

#include "battle/net/BattleRecord.h"
#include "battle/net/CommandText.h"
#include "battle/net/CommandValues.h"
#include "battle/net/KingdomJoin.h"
#include "battle/sim/HostServerGameManager.h"
#include "save/userdata.pb.h"

constexpr int32_t LAST_FRAME = 1 << 24;         // three days; a record counts frames as floats
constexpr float LONGEST_SILENCE = 60 * 60 * 5;  // frames between two batches of a record

Fault CheckLine(std::string_view line) {
    if (line.size() > CommandText::MAX_BYTES) return "too long";
    if (size_t(std::ranges::count(line, ' ')) > CommandText::MAX_VALUES) return "too many values";
    return NOTHING_WRONG;
}

Fault CheckFrame(int32_t frameIndex) {
    return frameIndex >= 0 && frameIndex <= LAST_FRAME ? NOTHING_WRONG : "no frame of a battle";
}

Fault CheckInput(const Command& command) {
    constexpr size_t MOST_VALUES = 58;  // of a join
    if (command.CommandID > COMMAND_ID::UPDATE_STAMINA_PROCESS) return "not an input";
    if (command.Count() > MOST_VALUES) return "too many values";
    // Also those that nobody reads would be passed on and recorded.
    for (size_t i = 0; i < command.Count(); ++i)
        if (command.Text(i).size() > KingdomJoin::LONGEST_TEXT) return "too long a value";
    return IsWellFormed(command) ? NOTHING_WRONG : "damaged";
}

// ---- what a guest asks for ----

Fault HostDoor::Admit(const Command& input, std::string_view guestID, const HostServerGameManager& match) {
    using enum COMMAND_ID;
    if (const Fault fault = CheckInput(input); !fault.empty()) return fault;
    if (account_) account_->Hear();
    // Every peer reports the arrival of every squad; that goes no further.
    if (input.CommandID != DEPLOY_COMPLETE) {
        if (!input.Is(0, guestID)) return "in another's name";
        if (IsTooMuch(input)) return "more than a player has to say";
    }
    switch (input.CommandID) {
        case NEW_KINGDOM_JOIN: return AdmitJoin(input);
        case READY: return Advance(Stage::Joined, Stage::Ready);
        case READY_TO_FIGHT: return AdmitReadyToFight(match);
        case SPAWN_ARMY:
        case KINGDOM_UPGRADE: return CheckMove(input, match);
        default: return stage_ != Stage::Outside ? NOTHING_WRONG : "before its join";
    }
}

// All of it goes into what we tell, in a form that can be six times as long, and the server drops who tells too much.
bool HostDoor::IsTooMuch(const Command& input) {
    constexpr float MOST_AT_ONCE = 8000, OF_EACH = 30;
    float bytes = OF_EACH;
    for (size_t i = 0; i < input.Count(); ++i) bytes += float(input.Text(i).size());
    if (bytes_ + bytes > MOST_AT_ONCE) return true;
    bytes_ += bytes;
    return false;
}

Fault HostDoor::AdmitJoin(const Command& input) {
    const KingdomJoin join = *KingdomJoin::Read(input);
    const Fault fault = join.isHost ? "a second host" : Advance(Stage::Outside, Stage::Joined);
    if (fault.empty()) account_.emplace(join);
    return fault;
}

Fault HostDoor::AdmitReadyToFight(const HostServerGameManager& match) {
    return match.AreAllReady() ? Advance(Stage::Ready, Stage::Fighting) : "before the start";
}

float HostDoor::SecondsTooEarly(const Command& input, const HostServerGameManager& match) const {
    const bool isAtStartScreen =
        input.CommandID == COMMAND_ID::READY_TO_FIGHT && stage_ == Stage::Ready && match.AreAllReady();
    return isAtStartScreen ? std::max(account_->SecondsToFight(), 0.0f) : 0;
}

bool HostDoor::AdmitStateRequest() {
    constexpr float SHORTEST_PAUSE = 2;
    if (secondsSinceState_ < SHORTEST_PAUSE) return false;
    secondsSinceState_ = 0;
    return true;
}

Fault HostDoor::CheckMove(const Command& input, const HostServerGameManager& match) {
    const ServerKingdom *const his = match.GetKingdom(input.Text(0)), *const ours =
                                                                          match.GetOtherKingdom(input.Text(0));
    if (stage_ != Stage::Fighting || his == nullptr || ours == nullptr) return "before the fight";
    if (input.CommandID == COMMAND_ID::KINGDOM_UPGRADE)
        return account_->LevelUp(his->UpgradeManager.CurrentPointUpgrade);
    return account_->Deploy(*ReadValues<Values::SpawnArmy>(input), ours->HasWall());
}

void HostDoor::Update(float dt, const HostServerGameManager& match) {
    constexpr float BYTES_A_SECOND = 1000;
    secondsSinceState_ += dt;
    bytes_ = std::max(bytes_ - dt * BYTES_A_SECOND, 0.0f);
    if (match.AreAllReady() && account_) account_->Update(dt);
}

void HostDoor::Executed(const Command& command) {
    if (account_ && command.CommandID == COMMAND_ID::KINGDOM_UPGRADE && command.Is(0, account_->ClientID()))
        account_->LevelUpExecuted();
}

Fault HostDoor::Advance(Stage from, Stage to) {
    if (stage_ != from) return "out of order";
    stage_ = to;
    return NOTHING_WRONG;
}

// ---- what a host tells ----

Fault GuestDoor::Update(float dt) {
    return books_ && !isLiedTo_ ? Distrust(books_->Update(dt)) : NOTHING_WRONG;
}

Fault GuestDoor::Distrust(Fault lie) {
    isLiedTo_ = isLiedTo_ || !lie.empty();
    return lie;
}

void GuestDoor::Ask(const Command& input) {
    if (input.CommandID == COMMAND_ID::NEW_KINGDOM_JOIN) asked_ = KingdomJoin::Read(input);
    books_->Ask(input);
}

void GuestDoor::BeginFrame(int32_t frameIndex) {
    if (books_) books_->BeginFrame(frameIndex);
}

Fault GuestDoor::Admit(const Command& told) {
    if (isLiedTo_) return "after a lie";
    if (!IsWellFormed(told)) return "damaged";
    if (const Fault fault = CheckOrder(told); !fault.empty() || !books_) return fault;
    return Distrust(books_->Admit(told));
}

Fault GuestDoor::CheckOrder(const Command& told) {
    using enum COMMAND_ID;
    switch (told.CommandID) {
        case NEW_KINGDOM_JOIN: return AdmitJoin(told);
        case CLIENT_READY_START_BATTLE:
            if (!HasBothKingdoms() || hasStarted_) return "out of order";
            hasStarted_ = true;
            return NOTHING_WRONG;
        case CLIENT_SET_PILLAR_MAIN_DESTROYED: return AdmitEnd(told);
        case CLIENT_SET_UPGRADE:
        case CLIENT_SET_PILLAR_DESTROYED:
        case CLIENT_SET_TEAM_START_DEPLOY: return HasBothKingdoms() ? NOTHING_WRONG : "before the joins";
        default: return NOTHING_WRONG;  // what names somebody who is not there does nothing
    }
}

Fault GuestDoor::AdmitJoin(const Command& told) {
    const KingdomJoin join = *KingdomJoin::Read(told);
    const bool isOwn = join.clientID == ownID_;
    if (join.isHost != (isOwn == isHost_)) return "on the wrong side";
    if (isOwn && asked_ && join.Write(true) != asked_->Write(true)) return "not as we are";
    std::string& joined = isOwn ? ownJoin_ : otherJoin_;
    if (!joined.empty()) return "a second join";
    joined = join.clientID;
    if (books_) books_->Join(join);
    return NOTHING_WRONG;
}

Fault GuestDoor::AdmitEnd(const Command& told) {
    if (!HasBothKingdoms() || hasEnded_) return "out of order";
    const std::string crushed = ReadValues<Values::MainPillarDestroyed>(told)->crushedClientID;
    if (crushed != ownJoin_ && crushed != otherJoin_) return "nobody's castle";
    hasEnded_ = true;
    return NOTHING_WRONG;
}

// ---- what a file holds ----

Fault CheckRecord(const userdata::SavedBattleData& record) {
    if (record.battledataindex_size() != record.battledata_size()) return "batches without frames";
    GuestDoor door(record.homeclientid(), record.ishost());
    PipeCommand batch;
    float before = 0;
    for (int i = 0; i < record.battledata_size(); ++i) {
        const float frame = record.battledataindex(i);
        if (!(frame >= before && frame <= before + LONGEST_SILENCE)) return "frames out of order";
        before = frame;
        CommandText::GetDataFromNetwork(record.battledata(i), batch);
        for (const Command command : batch.CommandListInFrame) {
            if (command.CommandID == BattleRecord::TAKEOVER) continue;
            if (const Fault fault = door.Admit(command); !fault.empty()) return fault;
        }
    }
    return door.HasSeenAWholeBattle() ? NOTHING_WRONG : "no start or no end";
}
