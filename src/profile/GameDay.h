// All that is new each day (login reward, gift and deals, quests, star chest, chests to win) shares one day. It ends at
// midnight, and lasts 20 hours at least: who travels, or turns the clock, gains none. After a journey it takes the days
// up to three steps to end at midnight again.
#pragma once

namespace GameDay {

int End();             // a time stamp: of the day that runs, or begins now
bool IsOver(int end);  // no day is over while the server is still asked for the time

}  // namespace GameDay
