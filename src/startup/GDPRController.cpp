/*
 * Shows the consent screen, picks the policy text for the game's language and records the consent.
 * The screen begins transparent and closed to touches; PlayIn shows it and then opens it to
 * touches, and the start button stores the consent and plays the screen out. IsPassedGDPR reads
 * the same setting back, which is how the splash screen learns of it. The two link buttons share
 * OpenPage.
 */
#include "startup/GDPRController.h"

#include "app/audio/AudioController.h"
#include "dialogs/system/ReadingSheet.h"
#include "engine/core/Settings.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeService.h"
#include "foundation/Panels.h"
#include "foundation/StoredSettings.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/RemoteConfigConstant.h"
#include "online/RemoteConfigController.h"

REGISTER_COMPONENT(GDPRController);

void LocalizePolicy::Describe(Fields& f) {
    f("localizeCode", localizeCode, Needed);
    f("textTrf", textTrf, Needed);
}

bool GDPRController::IsPassedGDPR() {
    return Settings::Int(PLAYER_PREF::IsPassedGDPR) == 1;
}

void GDPRController::Describe(Fields& f) {
    f("btnStart", btnStart_, Needed);
    f("listLocalize", listLocalize_, Needed);
    f.Operation("OnButtonStartGame", [this] { OnButtonStartGame(); });
    f.Operation("OnButtonPolicy", [this] { OnButtonPolicy(); });
    f.Operation("OnButtonTermsOfService", [this] { OnButtonTermsOfService(); });
}

void GDPRController::Created() {
    instance = this;
    canvasGroup_ = object().GetOrAdd<Group>();
    canvasGroup_->alpha = 0;
    SetTouchable(*canvasGroup_, false);  // nobody agrees to what cannot be seen
}

void GDPRController::Start() {
    StartRoutine(*this, Pulse());
    ChoosePolicyText();
}

Routine GDPRController::Pulse() {
    // Read once, before the first tween, so that the pulse does not drift: a button resting at
    // scale 1 goes between 0.8 and 1.
    const float rest = btnStart_->transform.LocalScale().x;
    for (bool isSmall = true;; isSmall = !isSmall) {
        Tween::Scale(btnStart_, isSmall ? rest - 0.2f : rest, 0.2f).Ease(Ease::Linear);
        co_await Seconds{0.3f};
    }
}

void GDPRController::ChoosePolicyText() {
    const std::string& language = LocalizeService::Instance->GetCurrentGameLanguage();
    bool hasOwnText = false;
    for (const LocalizePolicy& policy : listLocalize_) {
        // A plain substring search, which is how one entry can serve several languages.
        const bool fits = policy.localizeCode.find(language) != std::string::npos;
        policy.textTrf->SetActive(fits);
        hasOwnText |= fits;
    }
    // The first entry stands in when none fits, so the list needs at least one: at(0) throws on an
    // empty one.
    if (!hasOwnText) listLocalize_.at(0).textTrf->SetActive(true);
}

void GDPRController::PlayIn(const Callback& callback) {
    object().SetActive(true);
    canvasGroup_->FadeTo(1, TIME_EFFECT).From(0).Then([this, callback] {
        SetTouchable(*canvasGroup_, true);
        if (callback) callback(true);
    });
}

void GDPRController::PlayOut(const Callback& callback) {
    object().SetActive(true);
    // Closed before the fade begins, so that the start button is not pressed again while it fades.
    canvasGroup_->interactable = false;
    canvasGroup_->FadeTo(0, TIME_EFFECT).From(1).Then([this, callback] {
        Hide();
        if (callback) callback(true);
    });
}

void GDPRController::OnButtonStartGame() {
    AudioController::Instance->PlayButtonSound();
    // SplashManagerController polls this setting and goes on as soon as it is 1, without waiting
    // for the fade to end.
    Settings::Set(PLAYER_PREF::IsPassedGDPR, 1);
    Settings::Save();
    PlayOut({});
}

// While no address is set, our own text is read here.
static void OpenPage(std::string_view remoteSetting, OutsideLink otherwise, const char* titleKey, const char* texts) {
    const std::string* remote = FirebaseModuleManagerController::Instance->RemoteConfig_GC->Fetched(remoteSetting);
    // A fetched remote address goes before the built-in one; only when the chosen one is not set
    // does the sheet open.
    const std::string address = remote != nullptr ? *remote : NativeService::AddressOf(otherwise);
    AudioController::Instance->PlayButtonSound();
    NativeService::IsSet(address) ? void(NativeService::OpenLink(address)) : ReadingSheet::Open(titleKey, texts);
}

void GDPRController::OnButtonPolicy() {
    OpenPage(RemoteConfigConstant::url_policy.key, OutsideLink::Policy, "consent_policy", "policy_");
}

void GDPRController::OnButtonTermsOfService() {
    OpenPage(RemoteConfigConstant::url_term_of_service.key, OutsideLink::Terms, "consent_terms", "terms_");
}
