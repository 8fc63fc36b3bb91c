/*
 * Runs the settings: switches, quality, language, account and three panels that open over them.
 * PrepareShowDialog brings every widget back to the stored state, so a dialog that was closed
 * halfway opens in order. The panels all go through FadePanel and share one overlay, BgFillOver.
 * OnBtnCloseTouch only asks the menu to hide the dialog; HideDialog gives the menu its controls
 * back and, for a hide without animation, starts this dialog's own slide.
 */
#include "dialogs/settings/SettingDialogController.h"

#include <algorithm>

#include "app/audio/AudioController.h"
#include "dialogs/DialogController.h"
#include "dialogs/settings/AccountSection.h"
#include "dialogs/settings/CreditAutoScroller.h"
#include "dialogs/system/LoadingSystemService.h"
#include "engine/core/Settings.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeService.h"
#include "foundation/Panels.h"
#include "foundation/StoredSettings.h"
#include "foundation/TextOf.h"
#include "menu/MenuGUIController.h"
#include "menu/top/MenuTopPanelController.h"
#include "online/UserReportController.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(SettingDialogController);

namespace {

constexpr float PANEL_SECONDS = 0.25f, OVERLAY_ALPHA = 0.8f;

struct LanguageButton {
    const char *operation, *code;
};
// The first text is the operation name that Describe registers, the second the code given to
// ChangeLanguage. The code "fa" is also compared in ShowLanguages, so it must not be changed in
// one place alone.
constexpr LanguageButton LANGUAGE_BUTTONS[] = {
    {"ChangeToEnglish", "en"}, {"ChangeToKorean", "kr"},  {"ChangeToGerman", "de"},
    {"ChangeToFrench", "fr"},  {"ChangeToRussian", "ru"}, {"ChangeToPersian", "fa"},
};

void OpenPage(OutsideLink page) {
    AudioController::Instance->PlayButtonSound();
    NativeService::Open(page);
}

}  // namespace

void SettingDialogController::Describe(Fields& f) {
    IDialogGUIPanel::Describe(f);
    f("SoundToggle", SoundToggle, Needed);
    f("MusicToggle", MusicToggle, Needed);
    f("QualityText", QualityText, Needed);
    f("LanguageTxt", LanguageTxt, Needed);
    f("account", account_, Needed);
    f("BgFillOver", BgFillOver, Needed);
    f("CreditCanvasGroup", CreditCanvasGroup, Needed);
    f("FollowUsCanvasGroup", FollowUsCanvasGroup, Needed);
    f("LanguageCanvasGroup", LanguageCanvasGroup, Needed);
    f("AutoScrollContent", AutoScrollContent, Needed);
    f("languageButtons", languageButtons_, Needed);

    f.Operation("OnBtnCloseTouch", [this] { OnBtnCloseTouch(false); });
    f.Operation("OnSoundToggleChangeValue", [this] { OnSoundToggleChangeValue(SoundToggle->IsOn()); });
    f.Operation("OnMusicToggleChangeValue", [this] { OnMusicToggleChangeValue(MusicToggle->IsOn()); });
    f.Operation("OnQualityButton", [this] { StartRoutine(*this, ChangeQuality()); });
    f.Operation("OnShowLanguage", [this] { FadePanel(LanguageCanvasGroup, true); });
    f.Operation("OnBackLanguageTouch", [this] { FadePanel(LanguageCanvasGroup, false); });
    f.Operation("OnShowFollowUsTouch", [this] { FadePanel(FollowUsCanvasGroup, true); });
    f.Operation("OnBackFollowUsTouch", [this] { FadePanel(FollowUsCanvasGroup, false); });
    f.Operation("OnShowCreditTouch", [this] { OnShowCreditTouch(); });
    f.Operation("OnBackCreditTouch", [this] { OnBackCreditTouch(); });
    f.Operation("OnExitSceen", [this] { OnExitSceen(); });
    f.Operation("OnFollowUsBtnTouch", [] { OpenPage(OutsideLink::News); });
    f.Operation("OnFanPageBtnTouch", [] { OpenPage(OutsideLink::Fans); });
    f.Operation("OnButtonCommunityTouch", [] { NativeService::Open(OutsideLink::Community); });
    f.Operation("OnBtnSupportTouch", [] {
        AudioController::Instance->PlayButtonSound();
        UserReportController::Instance->ReportMail();
    });
    // The code pointer is copied into each handler; it points to a string literal and so outlives
    // the loop.
    for (const LanguageButton& button : LANGUAGE_BUTTONS)
        f.Operation(button.operation, [code = button.code] {
            LocalizeService::Instance->ChangeLanguage(code, LocalizeService::LanguageSelectType::CUSTOM);
        });
}

// Each language stands there in its own script, whatever the game's language is.
void SettingDialogController::Initialize() {
    // The exchange returns the old flag and sets it in one step. The shaping must happen once,
    // because it reads each label's own text and writes the result back: a second pass would work
    // on its own output.
    if (std::exchange(areLanguagesShaped_, true)) return;
    languageButtons_->ForEachInChildren<Label>([](Label& name) { name.SetText(DisplayOrder(name.Text())); },
                                               Inactive::Included);
}

void SettingDialogController::PrepareShowDialog() {
    // A slide left over from the last hide would go on moving the dialog while it is being shown
    // again.
    slide_.Drop();
    for (const Ref<Group>& panel : Panels()) {  // it may have been closed from one
        // The fade goes before the panel is switched off, so that no unfinished one is left to
        // change it after this reset.
        Tween::DropAll(*panel);
        panel->object().SetActive(false);
    }
    Tween::DropAll(*BgFillOver);
    BgFillOver->object().SetActive(false);
    // The profile stores "mute", the toggle shows "on", hence the negation. The value is set
    // quietly because this is no tap of the player: OnSoundToggleChangeValue would play the button
    // sound and save the setting again.
    SoundToggle->SetQuietly(!PlayerData::IsSoundMute());
    MusicToggle->SetQuietly(!PlayerData::IsMusicMute());
    account_->RefreshSecureDialogPnl(PlayerData::Instance->PlayerDataFile->firebaseuserid());
    ShowQuality();
    ShowLanguages();
}

void SettingDialogController::ShowQuality() {
    QualityText->SetText(TextOf(PlayerData::IsHighQuality() ? "Setting_button_4" : "Setting_button_3"));
}

void SettingDialogController::ShowLanguages() {
    const LocalizeService& texts = *LocalizeService::Instance;
    const std::string current = texts.GetCurrentLanguageLocalized();
    // Persian runs from right to left, so the space stands before the colon instead of after it.
    const char* const colon = texts.GetCurrentGameLanguage() == "fa" ? " :" : ": ";
    LanguageTxt->SetText(texts.Join({TextOf("languague_title"), colon, current}));
    for (const Object* button : languageButtons_->Children()) {
        // The current language is found by comparing the button's visible text with the localized
        // name. If a label in the scene differs from that name, no button turns gold.
        const bool isCurrent = button->GetInChildren<Label>(Inactive::Included)->Text() == current;
        button->Get<Image>()->SetSprite(isCurrent ? "btn_gold" : "btn_blue");
    }
}

// ---- switches ----

void SettingDialogController::OnSoundToggleChangeValue(bool value) {
    // The tap is played before the mute is changed, so switching the sound off is still answered
    // under the old setting.
    AudioController::Instance->PlayButtonSound();
    PlayerData::Instance->SetSoundMute(!value);
    // The mute is also kept in Settings, as 0 for sound on and 1 for muted, and is saved at once.
    Settings::Set(PLAYER_PREF::IsMuteLogoSound, value ? 0 : 1);
    Settings::Save();
}

void SettingDialogController::OnMusicToggleChangeValue(bool value) {
    AudioController::Instance->PlayButtonSound();
    PlayerData::Instance->SetMusicMute(!value);
    // Music is silenced by volume: 0 when off, the controller's own MusicVolume when on.
    AudioController::Instance->ChangeMusicVolume(value ? AudioController::Instance->MusicVolume() : 0);
}

Routine SettingDialogController::ChangeQuality() {
    const bool isHigh = !PlayerData::IsHighQuality();
    // Nothing here hides this cover again; its time-out of one second does.
    LoadingSystemService::Instance->ShowMiniLoading(1, TextOf("Setting_text_4"), false);
    // The waiting frame lets the cover appear before the quality is switched.
    co_await NextFrame{};
    Log::Info(isHigh ? "HighQuality" : "LowQuality");
    PlayerData::Instance->SetHighQuality(isHigh);
    PlayerData::Instance->SavePlayerData();
    ShowQuality();
}

// ---- the panels over it ----

// Returns the overlay's fade, which the panel's own accompanies.
Tween SettingDialogController::FadePanel(const Ref<Group>& panel, bool isOpen) {
    AudioController::Instance->PlayButtonSound();
    isOpen ? Pointer::TellMoving(panel->object(), 0) : Pointer::TellClosed();
    // Without this, an open and a close tapped within a quarter of a second would both drive the
    // same alpha.
    Tween::DropAll(*panel);
    Tween::DropAll(*BgFillOver);
    // Only a hidden panel starts from 0; one that is caught in mid-fade goes on from the alpha it
    // has.
    if (!panel->object().IsActiveSelf()) panel->alpha = 0;
    panel->object().SetActive(true);
    BgFillOver->object().SetActive(true);
    // No touches during the fade. OnExitSceen relies on this too: it passes over a panel that is
    // not interactable, so a closing panel is not closed twice.
    SetTouchable(*panel, false);
    // The panel is captured by value because OnExitSceen passes an element of a temporary array,
    // which is gone long before the fade ends.
    panel->FadeTo(isOpen ? 1 : 0, PANEL_SECONDS).Then([this, panel, isOpen] {
        SetTouchable(*panel, isOpen);
        panel->object().SetActive(isOpen);
        BgFillOver->object().SetActive(isOpen);
    });
    return BgFillOver->FadeTo(isOpen ? OVERLAY_ALPHA : 0, PANEL_SECONDS);
}

void SettingDialogController::OnShowCreditTouch() {
    // The scrolling starts only after the overlay's fade. The Reset below runs at once, so the
    // credits stand at their beginning while the panel appears.
    FadePanel(CreditCanvasGroup, true).Then([this] { AutoScrollContent->StartAnim(); });
    AutoScrollContent->Reset();
}

void SettingDialogController::OnBackCreditTouch() {
    // The credits go on rising until the overlay has faded, so they do not freeze while still in
    // sight.
    FadePanel(CreditCanvasGroup, false).Then([this] { AutoScrollContent->StopAnim(); });
}

void SettingDialogController::OnExitSceen() {
    // The credits need their own way out, since a bare FadePanel would leave the scroll routine
    // running.
    for (const Ref<Group>& panel : Panels())
        if (panel->object().IsActiveSelf() && panel->interactable)
            panel == CreditCanvasGroup ? OnBackCreditTouch() : void(FadePanel(panel, false));
}

// ---- closing ----

void SettingDialogController::HandleAndroidBackkey() {
    // A panel in mid-fade counts here but is skipped by OnExitSceen. The back key then does
    // nothing, rather than closing the whole dialog under a panel that is still moving.
    const bool hasPanel = std::ranges::any_of(Panels(), [](auto& panel) { return panel->object().IsActiveSelf(); });
    hasPanel ? OnExitSceen() : OnBtnCloseTouch(false);
}

void SettingDialogController::OnBtnCloseTouch(bool isForceClose) {
    // A close that arrives when the dialog is not active ends here, before the sound and before
    // the menu is asked to hide anything.
    if (!DialogController::Instance->CheckIDialogActive(DialogID)) return;
    if (!isForceClose) AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFECT_TAP_ON_BUTTON_CANCEL, 1);
    MenuGUI().HideDialog(false);
}

void SettingDialogController::HideDialog(const Callback& callback, bool isAnim) {
    MenuGUI().LockTabCurrent();
    MenuGUI().TopGUIPanel_GC->SettingBtn->takesTouches = true;
    // False is the case that slides: this class then does the leaving itself, and the base class
    // is still called with the same flag.
    if (!isAnim) SlideAway();
    IDialogGUIPanel::HideDialog(callback, isAnim);
}

void SettingDialogController::SlideAway() {
    SetTouchable(*CanvasGroupComponent, false);
    slide_ = Tween::LocalMoveY(&object(), -500, 0.3f).Ease(Ease::OutQuart);
    // The fade takes 0.2 seconds and the slide 0.3, so the dialog is switched off before the slide
    // has run its full time. The layer behind goes too, unless another dialog is active on it by
    // then.
    CanvasGroupComponent->FadeTo(0, 0.2f).Then([this] {
        SetActiveDialogGUI(false);
        DialogController& layer = *DialogController::Instance;
        if (!layer.IsDialogActive()) layer.SetActiveDialogGUI(false);
    });
}
