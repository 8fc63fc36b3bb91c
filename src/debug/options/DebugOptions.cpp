/*
 * Supplies the debug options as a table of names, sections and plain functions, which the options
 * page turns into buttons, switches and number fields. Actions have a run function; switches and
 * numbers have a read and a write function that pass the value as a float. No option keeps a copy
 * of its owner's value, except the frame skip, whose only home is here. Since the options can be
 * used in any scene, most functions first check that their owner exists.
 */
#include "debug/options/DebugOptions.h"

#include <cstdio>

#include "ai/ZavudireAI_Tut.h"
#include "app/loading/LoadingController.h"
#include "battle/client/AIOpponent.h"
#include "battle/client/GameManagerController.h"
#include "debug/rules/CheatedProfile.h"
#include "dialogs/DialogController.h"
#include "engine/core/Settings.h"
#include "engine/core/Text.h"
#include "engine/core/World.h"
#include "foundation/LocalizeService.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/TimeService.h"
#include "foundation/TutorialSteps.h"
#include "online/AuthenticationController.h"
#include "online/CloudSave.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/RealtimeDatabaseController.h"
#include "tutorial/rules/TutorialProgress.h"

namespace {

int FRAME_SKIP = 0;  // kept for the run; skeletons are cheap enough to be posed in every frame

// Both levels are tested, because the PlayerData object can exist while its file is still null.
bool HasProfile() {
    return PlayerData::Instance && PlayerData::Instance->PlayerDataFile != nullptr;
}

float FrameSkipSpine() {
    return float(FRAME_SKIP);
}
void SetFrameSkipSpine(float count) {
    // The conversion cuts off fractions; the page has already rounded the value of an Integer
    // option, so nothing is lost.
    FRAME_SKIP = int(count);
}

// A switch travels as a number: true is read as 1 and false as 0, and anything other than 0 counts
// as true when written.
float AllowAIDeployArmy() {
    return AIManager::ALLOW_DEPLOY_ARMY;
}
void SetAllowAIDeployArmy(float isAllowed) {
    AIManager::ALLOW_DEPLOY_ARMY = isAllowed != 0;
}

void LogTimeSinceStart() {
    Log::Info(Text::Of(float(World::RealTime())));
}

void DisplayDateTime() {
    const DateTime today = TimeService::ToDateTime(TimeService::GetDeviceTimeStamp());
    char text[40];
    std::snprintf(text, sizeof text, "%04d/%02d/%02d", today.year, today.month, today.day);
    Log::Info(text);
}

void ShowRating() {
    if (DialogController::Instance) DialogController::Instance->ShowRatingGameDialog(true);
}

void ShowRankupDialog() {
    if (DialogController::Instance) DialogController::Instance->ShowRankUpDialog(false);
}

void SetTutorialBattle3() {
    if (HasProfile()) TutorialProgress::Reach(TUTORIAL_MAIN_STEP::BATTLE_3);
}

void SetTutorialBattle2() {
    if (HasProfile()) TutorialProgress::Reach(TUTORIAL_MAIN_STEP::BATTLE_2);
}

void PassTutorial() {
    if (!HasProfile()) return;
    // The step is set before the restart, so that the game comes up again with the tutorial
    // already completed.
    TutorialProgress::Reach(TUTORIAL_MAIN_STEP::COMPLETED);
    LoadingController::Instance->RestartGame();
}

void ForceWinBattle() {
    if (GameManagerController::Instance) GameManagerController::Instance->Exit.ForceEndGameFromMenu(-1);
}

void ForceLoseBattle() {
    if (GameManagerController::Instance) GameManagerController::Instance->Exit.ForceEndGameFromMenu(0);
}

void LanguageToggleID() {
    // The flag flips even without a service, and a service that exists is told to announce the
    // change.
    LocalizeService::USE_ID_DEBUG = !LocalizeService::USE_ID_DEBUG;
    if (LocalizeService::Instance) LocalizeService::Instance->DispatchEventChange();
}

void CreateDebugCardDeck() {
    // Team and deck are read by the same index, so both need at least as many entries as there are
    // SLOTS. Only the setup of the coming battle is written here, not the saved decks.
    const std::vector<CharacterSoldierKind> team = PlayerData::GetDebugTeam();
    for (size_t i = 0; i < PLAYER_SCENE_DATA::SLOTS.size(); ++i) {
        PLAYER_SCENE_DATA::setup.deck[i].race = team[i].SoldierRace;
        PLAYER_SCENE_DATA::setup.deck[i].soldierClass = team[i].SoldierClass;
    }
}

void UnlockAllChar() {
    if (HasProfile()) cheats::OwnAllCards();
}

void SpawnSpell(SOLDIER_CLASS spell) {
    // The result is null without an opponent, and may be null with one that has no tutorial AI;
    // either way nothing is spawned.
    ZavudireAI_Tut* ai = AIOpponent::Instance ? AIOpponent::Instance->TutorialAI() : nullptr;
    if (ai != nullptr) ai->SpawnTutorialUnit(SOLDIER_RACE::Spell, spell, {1.5f, 0});
}
void spawnDebug1() {
    SpawnSpell(SOLDIER_CLASS::CannonBall);
}
void spawnDebug2() {
    SpawnSpell(SOLDIER_CLASS::DefendingWave);
}

void LoginToFireBase() {
    if (const auto backend = FirebaseModuleManagerController::Instance)
        backend->Authentication_GC->FirebaseSignIn({}, AUTHENTICATION_METHOD::Facebook);
}

void SyncDataToFireBase() {
    if (HasProfile() && CloudSave::Instance) CloudSave::Instance->syncDataToFirebase();
}

void SetDataLeaderBoardCheat() {
    if (const auto backend = FirebaseModuleManagerController::Instance)
        backend->RealtimeDatabase_GC->SubmitScoreToLeaderBoard(
            9999, RealtimeDatabaseContants::LEADERBOARD_GROUP_NAME_ANTI_HACK);
}

void SwitchToLocal() {
    // The stored setting decides the direction at each press: 0 asks for the device clock, any
    // other value asks to leave it.
    TimeService::UseDeviceClock(Settings::Int(TimeService::CHEAT_KEY) == 0);
}

// The page compares categories by their text and makes a section of each unbroken run, so the rows
// of one category must stay together in the table; a stray row would open a second section with
// the same heading. Within a section the sort number decides, and equal numbers keep the order of
// the table. A row that is no Action leaves run empty and must give both read and write.
constexpr const char *GeneralCategory = "General", *Battle = "Battle";
using enum DebugOption::Kind;

// clang-format off
constexpr DebugOption OPTIONS[] = {
    {"",              "TimeScale",                   0, {}, Decimal, World::TimeScale, World::SetTimeScale, 0, 10, 0.1f},
    {GeneralCategory, "FrameSkip",                   1, {}, Integer, FrameSkipSpine, SetFrameSkipSpine, 0, 10, 1},
    {GeneralCategory, "Time Since Start",            1, LogTimeSinceStart},
    {GeneralCategory, "Date Time",                   2, DisplayDateTime},
    {GeneralCategory, "Show Rating Dialog",          3, ShowRating},
    {GeneralCategory, "Show Rank up Dialog",         3, ShowRankupDialog},
    {GeneralCategory, "Set Tutorial Battle 3",       3, SetTutorialBattle3},
    {GeneralCategory, "Set Tutorial Battle 2",       3, SetTutorialBattle2},
    {Battle,          "Win Battle",                  0, ForceWinBattle},
    {Battle,          "Pass Tutorial",               0, PassTutorial},
    {Battle,          "Lose Battle",                 1, ForceLoseBattle},
    {Battle,          "LANGUAGE TOGGLE",             1, LanguageToggleID},
    {Battle,          "Create Debug Card Decks",     1, CreateDebugCardDeck},
    {Battle,          "Unlock all char",             1, UnlockAllChar},
    {Battle,          "spawn cannon",                1, spawnDebug1},
    {Battle,          "spawn defending wave",        1, spawnDebug2},
    {Battle,          "ALLOW AI",                    2, {}, Switch, AllowAIDeployArmy, SetAllowAIDeployArmy},
    {"Firebase",      "SignInFireBase",              1, LoginToFireBase},
    {"Firebase",      "Sync Data to Firebase",       1, SyncDataToFireBase},
    {"Firebase",      "Test Leaderboard ",           1, SetDataLeaderBoardCheat},
    {"TimeService",   "Switch to Local/Global Time", 1, SwitchToLocal},
};
// clang-format on

}  // namespace

// The table lasts for the whole run, so callers may keep pointers to its entries, as the options
// page does.
std::span<const DebugOption> DebugOptions::All() {
    return OPTIONS;
}
