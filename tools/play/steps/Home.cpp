// The start-battle page: arenas, and what a battle leaves behind.
#include "Script.h"
#include "menu/home/StartBattleTabGUINew.h"
#include "profile/ChangeProfile.h"

PLAY_STEP(arena, "N...: the arenas on the start-battle page, from 0; the first is the current one") {
    PlayerData::Instance->SetCurrentMap(MINI_MAP(words.Int(0)));
    // The first word has already become the current arena, so the rest begin at index 1: for 2 3
    // 4, arena 2 is current and 3 and 4 are added.
    for (size_t i = 1; i < words.Count(); ++i) PlayerData::Instance->AddNewMap(MINI_MAP(words.Int(i)));
    StartBattleTabGUINew::Instance->RefreshMap();
    game.Wait(1);
}
PLAY_STEP(spoils, "TROPHIES COINS STARS: as if a won battle had just ended; the payout begins") {
    userdata::SavedPlayerData& player = ChangeProfile();
    // The gains are stored as bonuses, apart from the totals, and have to be in the profile before
    // the payout is started on the last line.
    player.set_bonustrophy(words.Int(0));
    player.set_bonuscoin(words.Int(1));
    player.set_bonuswallbreaks(words.Int(2));
    PlayerData::Instance->CheckWinningChestReward();
    StartBattleTabGUINew::Instance->StartUpdateCoroutine();
}
PLAY_STEP(books, "LEVEL N: gives books of trophies; levels from 0") {
    PlayerData::Instance->AddTrophyTomeBook(TROPHY_TOME_BOOK(words.Int(0)), words.Int(1));
}
