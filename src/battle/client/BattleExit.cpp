/*
 * Ends a battle by surrender, a lost line, long absence or a scene that is left, and brings the
 * menu back. Where both kingdoms are there, a surrender or the opponent's lost line ends through
 * EndGameProcess with scores; otherwise Settlement books the result or the menu simply returns. A
 * lost line first passes BreakOff, which holds the battle in Interrupted until the message is
 * answered. The phase is the shared state that matters: IsAtStake holds only while Fighting, so it
 * has to be asked before a road enters another phase.
 */
#include "battle/client/BattleExit.h"

#include "app/audio/AudioController.h"
#include "app/loading/LoadingController.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientWall.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/client/SpawnController.h"
#include "battle/hud/GUIController.h"
#include "battle/net/NetworkServerController.h"
#include "battle/online/NetworkManager.h"
#include "engine/draw/Text.h"
#include "foundation/Guarded.h"
#include "foundation/LocalizeService.h"
#include "foundation/StoredSettings.h"
#include "menu/rules/Settlement.h"
#include "online/AnalyticGoogleController.h"
#include "profile/PlayerData.h"

using Phase = GameManagerController::Phase;

constexpr int WINNER_SCORE = 3;

// Interrupted and Over do not count, which keeps OnSceneLeft from charging for a battle that
// another road has already taken out of Fighting.
bool BattleExit::IsAtStake() const {
    return battle_.CurrentPhase() == Phase::Fighting && !battle_.Setup.IsReplay() && !battle_.Setup.IsLesson();
}

// ---- somebody gives up ----

void BattleExit::ForceEndGameFromMenu(int otherScore) {
    const Ref<ClientKingdom> home = battle_.Client_GC->HomeKingdom(), enemy = battle_.Client_GC->EnemyKingdom();
    // Without both sides there is nobody to give the scores to.
    if (!home || !enemy) return BackToMainMenu(false);
    // Only -1 is a win; 0 and positive values both crush the home side, and EndGameProcess learns
    // the difference from its last argument.
    const bool isWin = otherScore == -1;
    const ClientKingdom &crushed = isWin ? *enemy : *home, &winner = isWin ? *home : *enemy;
    if (HostServerGameManager* const match = battle_.NetworkServer_GC->HostGameManager())
        match->IsCompleteBattle = true;
    const int crushedScore = winner.GetWall()->IBattleObjectIsDead() ? 1 : 0;  // what he has won stays his
    // If this player gives up with 0 after bringing down the enemy's wall, he ends with 1 against
    // 3, and the last argument is false.
    battle_.Client_GC->EndGameProcess(crushed.ClientID, crushedScore, winner.ClientID, WINNER_SCORE, otherScore > 0);
    if (otherScore == 0) battle_.NetworkServer_GC->StopConnecting();  // the other player need not wait for this one
}

// ---- the line is lost ----

void BattleExit::OnPlayerDisconnect() {
    Log::Info("OnPlayerDisconnect");
    BreakOff(LocalizeService::Instance->GetText("battle_text_2"), &BattleExit::AcceptOwnLoss);
}

void BattleExit::OnOtherPlayerDisconnect() {
    Log::Info("OnOtherPlayerDisconnect");
    const Ref<ClientKingdom> enemy = battle_.Client_GC->EnemyKingdom();
    const LocalizeService& texts = *LocalizeService::Instance;
    // The message opens with the opponent's name, left empty if his kingdom is not there.
    BreakOff(texts.Join({enemy ? DisplayOrder(enemy->KingdomName) : "", " ", texts.GetText("battle_text_1")}),
             &BattleExit::AcceptOthersLoss);
}

void BattleExit::BreakOff(const std::string& message, void (BattleExit::*accept)()) {
    if (battle_.IsCompleteBattle()) return;
    battle_.Enter(Phase::Interrupted);
    // The message may outlast the battle, so the answer holds a Ref and checks it. This object is
    // reached through the battle's Exit instead of a captured this, so one check covers both.
    GUIController::Instance->showPopUpDialog(message, [battle = Ref(&battle_), accept] {
        if (battle) (battle->Exit.*accept)();
    });
}

void BattleExit::AcceptOwnLoss() {
    AnalyticGoogleController::LogEventDisconnectedLose();
    Log::Info("OnPlayerDisconnect AddImmediateBonusAfterBattle");
    // The loss is booked here without EndGameProcess. The phase is Interrupted by now, so leaving
    // the scene does not add a forfeit.
    Settlement::LoseByDisconnect(battle_.Setup);
    BackToMainMenu(false);
}

void BattleExit::AcceptOthersLoss() {
    AnalyticGoogleController::LogEventDisconnectedWin();
    const Ref<ClientKingdom> home = battle_.Client_GC->HomeKingdom(), enemy = battle_.Client_GC->EnemyKingdom();
    // With a kingdom missing, the win is booked directly and the menu follows; otherwise the
    // battle ends in the usual way, and the opponent keeps the scores he has made.
    if (!home || !enemy) {
        Log::Info("OnOtherPlayerDisconnect AddImmediateBonusAfterBattle");
        Settlement::WinByDisconnect(battle_.Setup);
        return BackToMainMenu(false);
    }
    if (HostServerGameManager* const match = battle_.NetworkServer_GC->HostGameManager())
        match->IsCompleteBattle = true;
    battle_.Client_GC->EndGameProcess(enemy->ClientID, enemy->Scores, home->ClientID, WINNER_SCORE, true);
}

// ---- the player is away ----

void BattleExit::ReturnToMenuFromGoToBackgroundState() {
    // Has to be read before Enter(Phase::Over) below, after which it would be false and both the
    // forfeit and the reason would be lost.
    const bool isLost = IsAtStake();
    if (isLost) {
        Log::Info("ReturnToMenuFromGoToBackgroundState AddImmediateBonusAfterBattle");
        Settlement::Forfeit(battle_.Setup);
    }
    battle_.Enter(Phase::Over);
    battle_.Spawner_GC->ClearSpawnningSoldier();
    GUIController::Instance->player.ResetSlots();
    Guarded("<>===### Return from background Error", [this] { battle_.NetworkServer_GC->StopConnecting(); });
    const char* const reason = battle_.Setup.isTraining ? "training_absent" : "battle_absent";
    // A battle with nothing at stake, such as a replay, returns to the menu without a reason.
    StartRoutine(battle_, LeaveWhenDisconnected(isLost ? reason : ""));
}

void BattleExit::OnSceneLeft() {
    // The scene may go down together with the whole game, when the player's data can be gone
    // already.
    if (!IsAtStake() || !PlayerData::Instance) return;
    Log::Info("Quitter AddImmediateBonusAfterBattle");
    Settlement::ForfeitUnseen(battle_.Setup);
}

// ---- to the menu ----

void BattleExit::ResetGame() {
    battle_.NetworkServer_GC->StopConnecting();
    StartRoutine(battle_, LeaveWhenDisconnected(""));
}

// The reason is taken by value: the routine goes on over many frames, long after the caller's
// string has ended.
Routine BattleExit::LeaveWhenDisconnected(std::string reason) {
    constexpr int LONGEST_WAIT = 5 * 60;  // frames; a line that does not close keeps nobody here
    for (int frame = 0; frame < LONGEST_WAIT && battle_.IsLineOpen(); ++frame) co_await NextFrame{};
    Leave(reason);
}

void BattleExit::BackToMainMenu(bool showReason) {
    // Over is entered before the scene is left, so that OnSceneLeft takes no forfeit for a
    // cancelled battle. With false the phase stays as it is.
    if (showReason) battle_.Enter(Phase::Over);
    Leave(showReason ? "OPPONENT DISCONNECTED, MATCH CANCEL." : "");
}

void BattleExit::Leave(std::string_view reason) {
    // Stopped here too, because BackToMainMenu comes without having done so; after
    // LeaveWhenDisconnected it is a repeated call.
    battle_.NetworkServer_GC->StopConnecting();
    battle_.ForgetConnection();
    if (NetworkManager::Instance) NetworkManager::Instance->DestroyGameObject();
    constexpr float MUSIC_SECONDS = 3;
    AudioController::Instance->PlayMusicFadeIn(AudioClipDefines::Instance->BG_INGAME_LOADING, MUSIC_SECONDS);
    LoadingController::Instance->LoadingScene(SCENE_NAME::MENU, false, reason);
}
