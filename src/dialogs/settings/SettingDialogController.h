// Sound, graphics, language and account. It takes the place of the page, and has three panels that open over it.
#pragma once

#include <array>

#include "dialogs/IDialogGUIPanel.h"
#include "engine/core/Routine.h"

class AccountSection;
class CreditAutoScroller;
class Image;
class Label;
class Toggle;

class SettingDialogController : public IDialogGUIPanel {
public:
    void Describe(Fields& f) override;

    void Initialize() override;
    void PrepareShowDialog() override;
    void HideDialog(const Callback& callback, bool isAnim) override;
    // A touch outside counts as forced, so it closes without the cancel sound.
    void OnTouchOutside() override { OnBtnCloseTouch(true); }
    // Only SlideAway sets slide_, so this tells of a hide without animation and not of one that
    // the base class animates.
    bool IsLeaving() const override { return slide_.IsRunning(); }
    void HandleAndroidBackkey() override;

    void OnBtnCloseTouch(bool isForceClose);  // forced: without a sound

private:
    void OnSoundToggleChangeValue(bool value);
    void OnMusicToggleChangeValue(bool value);
    Routine ChangeQuality();
    void ShowQuality();
    void ShowLanguages();

    // PrepareShowDialog, the back key and OnExitSceen all go through this list. A new panel must
    // be added here and the size raised, or it would stay open unnoticed.
    std::array<Ref<Group>, 3> Panels() const { return {CreditCanvasGroup, FollowUsCanvasGroup, LanguageCanvasGroup}; }
    Tween FadePanel(const Ref<Group>& panel, bool isOpen);
    void OnShowCreditTouch();
    void OnBackCreditTouch();
    void OnExitSceen();
    void SlideAway();

    Ref<Toggle> SoundToggle, MusicToggle;
    Ref<Label> QualityText, LanguageTxt;
    Ref<AccountSection> account_;
    Ref<Image> BgFillOver;
    Ref<Group> CreditCanvasGroup, FollowUsCanvasGroup, LanguageCanvasGroup;
    Ref<CreditAutoScroller> AutoScrollContent;
    Ref<Object> languageButtons_;
    // Kept so that PrepareShowDialog can stop a slide that is still running.
    Tween slide_;
    // Set by the first Initialize and never cleared, as the labels are shaped in place.
    bool areLanguagesShaped_ = false;
};
