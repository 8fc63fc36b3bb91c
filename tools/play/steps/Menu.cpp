// The menu's frame: tabs, dialogs, gains, notices.
#include "MenuTour.h"
#include "Script.h"
#include "WayHome.h"
#include "app/loading/LoadingController.h"
#include "dialogs/system/LoadingSystemService.h"
#include "dialogs/system/VersionUpdateDialog.h"
#include "engine/core/Text.h"
#include "menu/MenuGUIController.h"
#include "menu/top/MenuTopPanelController.h"
#include "online/link/DirectRoute.h"
#include "profile/PlayerData.h"

PLAY_STEP(menu, ": starts in the menu, as a player who has taken the lessons") {
    MenuTour::StartInMenu(game);
}
PLAY_STEP(home, ": back to the start-battle page, by whatever buttons lead there") {
    GoHome(game);
}
PLAY_STEP(tab, "NAME: quests, shop, cards or battle") {
    // The position here is the index given to SelectTab, so the order must match the menu's tabs:
    // quests is 0 and battle is 3. Changing the order would open the wrong tab without an error.
    constexpr std::string_view TABS[] = {"quests", "shop", "cards", "battle"};
    const auto found = std::ranges::find(TABS, words[0]);
    if (found == std::end(TABS)) throw Driver::Failure("there is no tab called " + words[0]);
    MenuGUI().SelectTab(int(found - std::begin(TABS)), true);
    game.Wait(0.5f);
}
PLAY_STEP(dialog, "NAME: opens it with typical contents: profile, setting, confirm, rank_up ...") {
    const std::string name = Text::Upper(words[0]);
    auto id = FromName<DIALOG_MENU_GUI>(name);
    // The plain name has precedence. For rank_up, RANK_UP is tried first and RANK_UP_DIALOG only
    // if that is not found.
    if (!id) id = FromName<DIALOG_MENU_GUI>(name + "_DIALOG");
    // The test for an id comes first, so an unknown name is not dereferenced. A dialog that the
    // tour cannot show fails the step in the same way.
    if (!id || !MenuTour::ShowDialog(*id)) throw Driver::Failure("cannot open a dialog called " + words[0]);
    game.Wait(0.5f);
}
PLAY_STEP(gain, "coins|gems N: gives them, and lets them fly from the middle of the screen") {
    MenuTopPanelController& top = *MenuGUI().TopGUIPanel_GC;
    // Words other than coins count as gems.
    const bool isCoins = words[0] == "coins";
    const int amount = words.Int(1);
    // The profile gets the amount before the icons fly, and ALREADY_ADDED below tells the panel
    // so. Dropping either half would make the display and the profile disagree.
    isCoins ? PlayerData::Instance->AddCoin(amount) : PlayerData::Instance->AddGems(amount);
    top.AnimateIconToTopPnl({960, 440}, amount,
                            isCoins ? MenuTopPanelController::DropType::Coin : MenuTopPanelController::DropType::Gem,
                            MenuTopPanelController::ApproximateLevel::Approximate);
    isCoins ? top.ProcessGainCoin(amount, top.ALREADY_ADDED) : top.ProcessGainGem(amount, top.ALREADY_ADDED);
}
PLAY_STEP(load, "SCENE [REASON]: behind the loading screen") {
    LoadingController::Instance->LoadingScene(words[0], false, words.Count() > 1 ? words[1] : "");
}
PLAY_STEP(notice, "update | wait TEXT: one of those that cover any scene") {
    // Words other than update take the second branch, which needs the text as a second word.
    if (words[0] == "update")
        VersionUpdateDialog::Instance->ShowDialog();
    else
        LoadingSystemService::Instance->ShowMiniLoading(2, words[1], false);
    game.Wait(0.5f);
}
PLAY_STEP(operator, "WORDS: as ./tool server would, ME for this player: gift ME --coins 5") {
    std::vector<std::string> command = words.all;
    // Replaces whole words only, wherever they stand: ME becomes the player's id, while NAME stays
    // as it is. This works on a copy, so the step's own words are kept.
    std::ranges::replace(command, std::string("ME"), PlayerData::Instance->GetValidUserUID());
    const auto result = Script::OwnServer().Operate(command);
    // A refusal by the server fails the step with the server's own message.
    if (!result.Ok()) throw Driver::Failure(result.message);
    game.Wait(0.5f);
}
