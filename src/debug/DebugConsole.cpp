/*
 * Keeps one object alive through all scene loads, listens for the key, and puts the debug widgets
 * into each scene as it finishes loading.
 */
#include "debug/DebugConsole.h"

#include "battle/client/AIOpponent.h"
#include "dialogs/DialogController.h"
#include "engine/core/Keys.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "foundation/StoredSettings.h"
#include "menu/MenuGUIController.h"
#include "shop/page/ShopTabGUI.h"

REGISTER_COMPONENT(DebugConsole);

void DebugConsole::Install() {
    Instantiate(Template::Find("DebugConsole"));
}

void DebugConsole::Describe(Fields& f) {
    f("page", page_, Needed);
    f.Operation("TogglePage", [this] { TogglePage(); });
}

void DebugConsole::Created() {
    // Without this the key and the listener below would go with the scene in which Install() was
    // called.
    object().SurviveSceneLoads();
    Scenes::Loaded.Add(this, &DebugConsole::Furnish);
}

void DebugConsole::Update(float) {
    if (Keys::WasReleased(ToolKey::Console)) TogglePage();
}

// Runs on each load, because the widgets hang under the menu's own objects and have to be made
// again with them.
void DebugConsole::Furnish(const std::string& scene) {
    if (scene == SCENE_NAME::MENU) {
        DialogController& dialogs = *MenuGUI().DialogPnl;
        dialogs.Dialogs.push_back(
            Instantiate(Template::Find("CheatDialog"), &dialogs.object())->Get<IDialogGUIPanel>());
        Instantiate(Template::Find("CheatButton"), &MenuGUI().object());
        Instantiate(Template::Find("GoodsSwitch"), &MenuGUI().GetTabShopGUI()->TabPnl->object());
    } else if (AIOpponent::Instance && scene != SCENE_NAME::REPLAY) {
        Instantiate(Template::Find("AIDebugPanel"));
    }
}
