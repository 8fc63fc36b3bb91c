// Signing in, and the cloud copy.
#include "Script.h"
#include "dialogs/account/CapchaPopup.h"
#include "dialogs/account/LoginDialog.h"
#include "dialogs/account/VertifyDialog.h"
#include "menu/MenuGUIController.h"
#include "online/AuthenticationController.h"
#include "online/UserFirebaseSaveData.h"
#include "online/link/DirectRoute.h"

PLAY_STEP(account, "login | recover | verify | captcha: opens that dialog") {
    if (words[0] == "captcha") return void(CapchaPopup::Open());
    if (words[0] == "verify") return MenuGUI().VertifyDialog_GO->ShowDialog({}, true);
    // The cast is to a reference, so a dialog of another type throws std::bad_cast here. Words
    // other than captcha and verify all arrive at this dialog, and only recover switches it to
    // linking.
    auto& dialog = dynamic_cast<LoginDialog&>(*MenuGUI().LoginDialog_GO);
    dialog.SetThisDialogIsLinkCredential(words[0] == "recover");
    dialog.ShowDialog({}, true);
    game.Wait(0.5f);
}

PLAY_STEP(elsewhere, "LEVEL TROPHIES | damaged: another device has saved such a profile to the account") {
    online::LocalServer& server = Script::OwnServer();
    // Starts from this device's own profile, so whatever is not set below stays equal to it.
    UserFirebaseSaveData copy = UserFirebaseSaveData::CreateLocal();
    copy.SaveDeviceId = "another-device";
    if (words[0] != "damaged") {
        copy.MainData.set_playername("Rowena");
        copy.MainData.set_level(words.Int(0));
        copy.MainData.set_trophyexp(words.Int(1));
        // The coins follow from the trophies: 100 trophies give 900 coins.
        copy.MainData.set_coin(9 * words.Int(1));
    }
    copy.History = SaveHistory::FromText("1 0 1234 1");
    game.Wait(1);  // for this device's last upload
    // Written after the wait, or an upload still under way could replace it. For damaged, the
    // prepared copy is left aside and an empty JSON object is stored.
    server.SetValue("USER_DATA/" + AuthenticationController::SignedInId(),
                    words[0] == "damaged" ? "{}" : copy.ToJson());
}
