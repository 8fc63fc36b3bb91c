// Screens that only a mishap brings, or nothing in play.
#include "Script.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/hud/GUIController.h"
#include "battle/hud/StatisticsController.h"
#include "battle/hud/StickerHelper.h"
#include "battle/hud/results/StatisticsGUIController.h"
#include "cards/detail/SummonDetailInfo.h"
#include "design/ResourceManager.h"
#include "dialogs/DialogController.h"
#include "engine/core/Device.h"
#include "engine/scene/Template.h"

// Adds a fresh copy of the template to the controller's dialogs and lets the controller open it by
// its id, in the same way as its own. The contents are empty for dialogs that need none; otherwise
// they must hold the type which that dialog expects, such as TalentTree.
static void OpenSpareDialog(const std::string& name, const std::any& contents = {}) {
    DialogController& dialogs = *DialogController::Instance;
    const Ref<IDialogGUIPanel> dialog = Instantiate(Template::Find(name), &dialogs.object())->Get<IDialogGUIPanel>();
    dialog->Initialize();
    // Hidden at first, so that it is the controller's call below which shows it.
    dialog->SetActiveDialogGUI(false);
    dialogs.Dialogs.insert(dialogs.Dialogs.begin(), dialog);  // found before any other of its id
    dialogs.DisplayDiaLogByID(dialog->DialogID, true, contents);
}

PLAY_STEP(achievement_dialog, ": opens the achievements as a dialog") {
    OpenSpareDialog("AchievementDialog");
}
PLAY_STEP(tournament, ": opens the player's standing, with the levels of the rank and the best players") {
    OpenSpareDialog("TournamentDialog");
}
PLAY_STEP(rotation_dialog, ": opens the news of free cards") {
    OpenSpareDialog("RotationUnitDialog");
}
// The function handed along is empty, so agreeing sets nothing further in motion through it.
PLAY_STEP(tree_dialog, "PRICE: asks whether to buy a tree of talents") {
    OpenSpareDialog("ConfirmUnlockTalentTreeDialog",
                    TalentTree{ResourceManager::GetSprite("talent_stone"), words.Int(0), [] {}});
}
// Makes a new panel each time and fills it before showing it. The figures are those of the moment
// at which the step runs.
PLAY_STEP(statistics_panel, ": in a battle, shows its statistics on their own panel") {
    const auto panel = Instantiate(Template::Find("StatisticsPanel"), &GUIController::Instance->object())
                           ->Get<StatisticsGUIController>();
    panel->AssignData(StatisticsController::Instance->GetFullStatisticData());
    panel->DisplayGUI(false, {});
}
PLAY_STEP(battle_notice, "TEXT: as when somebody has left the battle") {
    GUIController::Instance->showPopUpDialog(words[0], [] {});
}
// The cover is already in the battle's interface, so it is looked up there and not made from a
// template. Its child Back is switched on separately.
PLAY_STEP(waiting_cover, ": in a battle, as when the other player has long been awaited") {
    const Ref<Object> cover = GUIController::Instance->object().FindBelow("WaitingCover");
    cover->SetActive(true);
    cover->Find("Back")->SetActive(true);
}
// Calls the handler of the upgrade button itself, so the kingdom rises by the game's own rules.
// The effect is then asked for separately.
PLAY_STEP(kingdom_rises, ": in a battle, the player's kingdom rises a level, with the plate that lessons show") {
    GUIController::Instance->OnUpgradeBtnPress();
    GUIController::Instance->player.ShowLevelUpEffect();
}
// The first word must name a sticker set exactly, as value() throws when there is none of that
// name. The second is passed on unchecked.
PLAY_STEP(stickers, "SET NAME: in a battle, both players show this one: StickerGunner angry") {
    const Sticker sticker{FromName<STICKER_SET>(words[0]).value(), words[1]};
    GUIController::Instance->ShowPlayerSticker(sticker);
    GUIController::Instance->ShowEnemySticker(sticker);
}
// The note becomes a sibling of the target, so both are placed within the same parent.
PLAY_STEP(minion_note, "TARGET: the note on a minion's stats rises from it") {
    const Ref<Object> button = game.Find(words[0]);
    Instantiate(Template::Find("SummonDetailInfo"), button->Parent())
        ->Get<SummonDetailInfo>()
        ->Show(LevelsOf({SOLDIER_RACE::Undead, SOLDIER_CLASS::Skeleton}), *button->Get<UiRect>());
}
PLAY_STEP(offline, "SECONDS: waits so long without a network, which is back in the next frame") {
    struct NoNetwork : Device::Backend {
        NoNetwork() { Device::Set(this); }
        ~NoNetwork() override { Device::Set(nullptr); }
        bool HasNetwork() override { return false; }
    } noNetwork;
    game.Wait(float(words.Int(0)));
}
