#include "profile/StoredTimes.h"

#include <algorithm>
#include <cstdlib>

#include "foundation/TimeService.h"

namespace {

using Profile = userdata::SavedPlayerData;

struct Time {
    int (Profile::*read)() const;
    void (Profile::*write)(int);
};
#define TIME(field) \
    { &Profile::field, &Profile::set_##field }
constexpr Time ENDS_OF_DAY[] = {TIME(timebeginshowdailydealiap), TIME(currentdaybegincountwinningchestreward),
                                TIME(breakwallchestdateremain), TIME(dailydatedaybegintimedata)};
constexpr Time BEGINNINGS[] = {TIME(lastesttimegivestamina), TIME(timebegincoinpromotionstate),
                               TIME(shopcardgoldenbegincounttime), TIME(timebeginforfirstpromo)};
#undef TIME

constexpr int SMALLEST_JUMP = TimeService::MINUTE_SECONDS;  // less may be a slow answer, or a clock that is trimmed
constexpr int LONGEST_DAY = 2 * TimeService::DAY_SECONDS;

// Kept in ticks of 100 ns of the universal clock, which no journey moves.
void MoveFirstWin(Profile& player, int64_t seconds) {
    constexpr int64_t TICKS_A_SECOND = 10'000'000, LATEST = INT64_MAX / 2;
    const int64_t last = player.lasttimefirstwininday();
    if (last > 0) player.set_lasttimefirstwininday(std::min(last, LATEST) + seconds * TICKS_A_SECOND);
}

class Mover {
public:
    explicit Mover(int64_t jump) : jump_(jump) {}

    // 0 stands for "never".
    int Beginning(int stamp) {
        if (stamp <= 0) return stamp;
        const int moved = TimeService::AddSeconds(stamp, jump_);
        return moved <= now_ ? moved : FromNowhere(now_);
    }
    int EndOfDay(int stamp) {
        if (stamp <= 0) return stamp;
        const int moved = TimeService::AddSeconds(stamp, jump_);
        return moved <= TimeService::AddSeconds(now_, LONGEST_DAY) ? moved : FromNowhere(midnight_);
    }
    int FromNowhere() const { return fromNowhere_; }

private:
    int FromNowhere(int latest) {
        ++fromNowhere_;
        return latest;
    }

    const int now_ = TimeService::GetCurrentTimeStamp(), midnight_ = TimeService::GetNextDaysMidnight(1);
    const int64_t jump_;
    int fromNowhere_ = 0;
};

void MoveQuestDay(Profile& player, Mover& mover) {
    const int end =
        mover.EndOfDay(TimeService::AddSeconds(player.timebegindailyquest(), int64_t(player.dailyquestsecondstoend())));
    const int begin = mover.Beginning(player.timebegindailyquest());
    if (begin == player.timebegindailyquest() && end == begin + int64_t(player.dailyquestsecondstoend())) return;
    player.set_timebegindailyquest(begin);
    player.set_dailyquestsecondstoend(float(int64_t{end} - begin));
}

void MoveAll(Profile& player, Mover& mover) {
    for (const Time& end : ENDS_OF_DAY) (player.*end.write)(mover.EndOfDay((player.*end.read)()));
    for (const Time& begin : BEGINNINGS) (player.*begin.write)(mover.Beginning((player.*begin.read)()));
    MoveQuestDay(player, mover);
    for (int& shown : *player.mutable_coinpromotionlastshowtimes()) shown = mover.Beginning(shown);
    for (userdata::WinningChestItemData& chest : *player.mutable_currentwinningchestitems())
        chest.set_timestartdeploy(mover.Beginning(chest.timestartdeploy()));
    const auto begin = [&](auto& offer) { offer.set_begintimecount(mover.Beginning(offer.begintimecount())); };
    begin(*player.mutable_currentpromotionlandpackshopitem());
    begin(*player.mutable_currentpromotionlevelpackshopitem());
    userdata::GemPromotionItemData& gems = *player.mutable_currentgempromotionitem();
    gems.set_timebegincount(mover.Beginning(gems.timebegincount()));
}

}  // namespace

ClockJump FollowClock(Profile& player, SaveHistory& history) {
    const ClockReading now = ClockReading::Now(), before = std::exchange(history.clocks, now);
    ClockJump jump;
    if (!before.IsNone()) {
        // After a restart of the machine the device's clock says how long that took, unless a better one is to come.
        if (!now.IsOfSameBoot(before) && TimeService::IsAwaitingServer()) {
            history.clocks = before;
            return jump;
        }
        jump.seconds = now.JumpSince(before);
        if (std::abs(jump.seconds) < SMALLEST_JUMP) history.clocks.sinceBoot += std::exchange(jump.seconds, 0);
    }
    if (jump.seconds != 0) {
        const int64_t inGreenwich = jump.seconds - (now.zone - before.zone);
        MoveFirstWin(player, inGreenwich);
        for (int64_t* const save : {&history.lastSave, &history.playedBefore})
            if (*save > 0) *save += inGreenwich;
    }
    Mover mover(jump.seconds);
    MoveAll(player, mover);
    if (jump.seconds != 0)
        jump.told.push_back("the clock has jumped by " + std::to_string(jump.seconds) + " s, and stored times with it");
    if (mover.FromNowhere() > 0) jump.told.push_back(std::to_string(mover.FromNowhere()) + " times lay in the future");
    return jump;
}
