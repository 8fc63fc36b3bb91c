/*
 * Reads and updates the profile counters and marks that decide where the player goes on entry and
 * what the menu shows him. Reads go through Player(), writes through ChangeProfile().
 * PrepareLesson() also fills the shared PLAYER_SCENE_DATA::setup for the next battle, and
 * IsFirstLessonDue() decides there between the deck that Decks hands over and the designed team.
 */
#include "menu/rules/MenuEntry.h"

#include "cards/rules/Decks.h"
#include "design/Cards.h"
#include "engine/core/Random.h"
#include "foundation/GameSetting.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/TimeService.h"
#include "foundation/TutorialSteps.h"
#include "menu/rules/BattleEntry.h"
#include "profile/ChangeProfile.h"
#include "profile/Player.h"

void MenuEntry::CountDay() {
    constexpr int TIME_FROM_2010 = 1262304000;
    const int day = TimeService::GetTotalDaysFromNow(TIME_FROM_2010);
    // Tests for a different day, not a later one, so a clock set back begins a new count, too.
    if (day == Player().daycurrent()) return;
    ChangeProfile().set_daycurrent(day);
    ChangeProfile().set_numbattleaday(0);
}

void MenuEntry::CountBattleOfDay() {
    ChangeProfile().set_numbattleaday(Player().numbattleaday() + 1);
}

bool MenuEntry::IsFirstLessonDue() {
    return Player().currenttutorialstep() <= TUTORIAL_MAIN_STEP::BATTLE_1;
}

bool MenuEntry::IsMenuLesson() {
    const int step = Player().currenttutorialstep();
    return step == TUTORIAL_MAIN_STEP::MENU_1 || step == TUTORIAL_MAIN_STEP::MENU_2 ||
           step == TUTORIAL_MAIN_STEP::MENU_3;
}

void MenuEntry::PrepareLesson() {
    PLAYER_SCENE_DATA::setup = BattleEntry::Prepare(BattleEntry::Kind::Lesson, Random::Shared());
    if (!IsFirstLessonDue()) {
        Decks::HandOverToBattle();
        return Decks::CountPicks();
    }
    // The step is only raised here; one that already stands at BATTLE_1 is not written again.
    if (Player().currenttutorialstep() < TUTORIAL_MAIN_STEP::BATTLE_1)
        ChangeProfile().set_currenttutorialstep(TUTORIAL_MAIN_STEP::BATTLE_1);
    PLAYER_SCENE_DATA::TOTAL_CARD_POWER = 0;
    const auto team = DesignHelper::GetDesignOriginalTeam();
    // Overwrites the deck inside the setup that Prepare() returned, so it has to come after it.
    // The shorter length is the limit: a team of 3 for 4 slots would leave the last slot as it
    // was.
    for (size_t i = 0; i < std::min(team.size(), PLAYER_SCENE_DATA::SLOTS.size()); ++i)
        PLAYER_SCENE_DATA::setup.deck[i] = {team[i].SoldierRace, team[i].SoldierClass, team[i].SoldierSkinType};
}

bool MenuEntry::TakeRatingTurn(int triggerRate) {
    const int rate = triggerRate >= 1 ? triggerRate : GAME_SETTING::TOTAL_BATTLE_TO_RATING_GAME;
    if (Player().countshowrate() != rate) ChangeProfile().set_countshowrate(rate);
    const int battles = Player().totalwin() + Player().totallose();
    // Zero battles would pass the remainder test, hence the check of their own. With a rate of 5,
    // the battles 5, 10 and 15 pass.
    if (battles < 1 || Player().isratedgame() || battles % rate != 0) return false;
    // These stars are pending only until Payout::PayStars() zeroes them, so the question has to
    // come before the payout.
    if (Player().bonuswallbreaks() < 2) return false;  // only a player who has just done well is asked
    ChangeProfile().set_isfirstshowrate(false);
    PlayerData::Instance->AddNews(userdata::News::RATING);
    PlayerData::Instance->SavePlayerData(true);
    return true;
}

void MenuEntry::NoteArenaReached(int arena) {
    if (Player().highestunlockedmap() < arena) ChangeProfile().set_highestunlockedmap(arena);
}

void MenuEntry::NoteRating() {
    ChangeProfile().set_isratedgame(true);
}

void MenuEntry::NoteArenaInView(int arena) {
    if (Player().selectedminimap() != arena) ChangeProfile().set_selectedminimap(arena);
}

void MenuEntry::NoteTrophyBook(int place) {
    ChangeProfile().set_prevusetrophytomebook(place);
}
