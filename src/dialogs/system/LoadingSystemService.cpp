/*
 * Owns the small waiting cover and sets up the three system notices. ShowMiniLoading and
 * HideMiniLoading share one timer, timeOut_, so the latest call decides when the cover goes.
 */
#include "dialogs/system/LoadingSystemService.h"

#include "app/loading/LoadingFace.h"
#include "dialogs/system/LostConnectionDialog.h"
#include "dialogs/system/ServerMsgDialog.h"
#include "dialogs/system/VersionUpdateDialog.h"
#include "engine/core/Text.h"
#include "engine/draw/Group.h"

REGISTER_COMPONENT(LoadingSystemService);

void LoadingSystemService::Describe(Fields& f) {
    f("MiniLoadingGO", MiniLoadingGO, Needed);
    f("MiniLoadingCanvasGroup", MiniLoadingCanvasGroup, Needed);
    f("MiniLoadingText", MiniLoadingText, Needed);
    f("DotText", DotText, Needed);
    f("LostConnectionDialogGO", LostConnectionDialogGO, Needed);
    f("VersionUpdateDialogGO", VersionUpdateDialogGO, Needed);
    f("msgFromServerGO", msgFromServerGO, Needed);
}

void LoadingSystemService::Initialize() {
    SingleService::Initialize();
    HideMiniLoading();
    // LostConnectionDialog and ServerMsgDialog set their static Instance in this call, so it must
    // come before anyone reaches them through it.
    LostConnectionDialogGO->Initialized();
    VersionUpdateDialogGO->Initialized();
    msgFromServerGO->Initialized();
}

void LoadingSystemService::ShowMiniLoading(float timeOut, std::string_view textLoading, bool setZeroAlphaCanvas) {
    Log::Info("ShowMiniLoading called " + Text::Of(timeOut));
    // The old timer must go first. After a wait of 30 seconds, a new one begun at second 29 would
    // otherwise be hidden one second later.
    object().CancelAfter(timeOut_);
    MiniLoadingCanvasGroup->alpha = setZeroAlphaCanvas ? 0 : 1;
    MiniLoadingGO->SetActive(true);
    MiniLoadingText->SetText(textLoading);
    StartDots(*DotText);
    // With 0 or less the cover stays until HideMiniLoading is called.
    if (timeOut > 0) timeOut_ = object().After(timeOut, [this] { HideMiniLoading(); });
}

void LoadingSystemService::HideMiniLoading() {
    Log::Info("HideMiniLoading called ");
    StopDots(*DotText);
    MiniLoadingGO->SetActive(false);
    object().CancelAfter(timeOut_);
}
