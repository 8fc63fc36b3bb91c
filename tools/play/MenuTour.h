// Ways through the menu that scripts, tests and benches share.
#pragma once

#include "Driver.h"
#include "dialogs/IDialogGUIPanel.h"

namespace MenuTour {
// As a player who has given consent and taken the lessons. `prepare` may change the profile before the menu sees it.
void StartInMenu(Driver& game, const std::function<void()>& prepare = {});
// With typical contents. False: the menu has no such dialog, or it needs what only its page can give it.
bool ShowDialog(DIALOG_MENU_GUI id);
// The confirm dialog with each of its slots, one a call. False: there is none of that number.
bool ShowPurchase(size_t number);
}  // namespace MenuTour
