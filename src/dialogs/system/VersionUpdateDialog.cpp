/*
 * Shows the demand to update and sends the player to the store. IsOnRedirect links the two halves:
 * the button sets it when a link was opened, and the next return of focus then quits the game.
 */
#include "dialogs/system/VersionUpdateDialog.h"

#include "engine/core/Text.h"
#include "foundation/EventSystemService.h"
#include "foundation/GameSetting.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeService.h"
#include "online/RemoteConfigController.h"

REGISTER_COMPONENT(VersionUpdateDialog);

void VersionUpdateDialog::Describe(Fields& f) {
    SystemNotice::Describe(f);
    f.Operation("OnUpdateBtnTouch", [this] { OnUpdateBtnTouch(); });
}

void VersionUpdateDialog::Initialized() {
    Instance = this;
    object().SetActive(false);
    IsOnRedirect = false;
}

void VersionUpdateDialog::ShowDialog() {
    IsOnRedirect = false;
    PopIn({0, 0.15f, Ease::OutBack, 0.05f});
    const LocalizeService& texts = *LocalizeService::Instance;
    TitleTxt->SetText(texts.GetText("update_title"));
    DescTxt->SetText(texts.GetText("update_text_1"));
    BtnTxt->SetText(Text::Upper(texts.GetText("update_text_2")));
}

void VersionUpdateDialog::OnUpdateBtnTouch() {
    const std::string address = RemoteConfigController::GetUpdateVersionUrl();
    // An address equal to the built-in one means that the server named no other, so the platform's
    // own store address is used.
    const bool isFromServer = address != GAME_SETTING::PLAY_STORE_URL;
    // If the link could not be opened this stays false, and a later change of focus does not end
    // the game.
    IsOnRedirect = NativeService::OpenLink(isFromServer ? address : NativeService::AddressOf(OutsideLink::Store));
}

void VersionUpdateDialog::FocusChanged(bool focused) {
    // Losing focus on the way out is ignored; only coming back counts.
    if (!focused || !IsOnRedirect) return;
    IsOnRedirect = false;
    EventSystemService::AppQuit();
}
