/*
 * Keeps the menu's open dialogs on a stack and moves them in and out over a shared backdrop.
 * Showing ends a fade of that same dialog, pushes it, hands it its contents, then places it or
 * slides it in. Hiding takes it off the stack first, so the code after that treats the stack's top
 * as the dialog to bring back. One that fades out waits in hidings_ until its timer or a new show
 * ends the fade and runs the caller's callback. Created has to come before Initialize, which
 * prepares the dialogs that Created gathered.
 */
#include "dialogs/DialogController.h"

#include <algorithm>

#include "app/audio/AudioController.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "foundation/Panels.h"

REGISTER_COMPONENT(DialogController);

constexpr float SWAP_SECONDS = 0.05f;  // of a dialog beneath, going and coming back
// Also the wait before the pages fade back in, so they are fully there 0.2 s after an animated
// close begins.
constexpr float PAGES_SECONDS = 0.1f;
// OutQuart leaves (1 - t)^4 of the way to go: at 0.6 that is 0.4^4 = 0.0256, under 3% of the
// alpha. A fade of 0.1 s is thus ended after 0.06 s.
constexpr float FADE_SHARE = 0.6f;  // of a dialog's fade, which ends slowly: then it is gone for the eye

static void PlayCancelSound() {
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFECT_TAP_ON_BUTTON_CANCEL, 1);
}

// Running tweens are dropped first, or an older fade would overwrite the alpha set here.
static void ShowGroup(Group& group, bool isShown) {
    Tween::DropAll(group);
    group.alpha = isShown ? 1 : 0;
    SetTouchable(group, isShown);
}

static void PutToRest(IDialogGUIPanel& panel) {
    panel.CanvasGroupComponent->alpha = 1;
    SetLocalY(panel.object(), panel.OriginPosition.y);
}

void DialogController::Describe(Fields& f) {
    f("TabContentPnlCanvasGroup", TabContentPnlCanvasGroup);
    f("BackgroundPnl", BackgroundPnl, Needed);
    f("BackgroundColor", BackgroundColor);
    f("DeActivePnl", DeactivePnlImg, Needed);
    f("PriorityDialogs", PriorityDialogs);
    f.Operation("OnTouchBlackScreenExit", [this] { OnTouchBlackScreenExit(); });
}

void DialogController::Created() {
    VellGameObject::Created();
    Instance = this;
    for (const Object* child : object().Children())
        if (const Ref<IDialogGUIPanel> panel = child->Get<IDialogGUIPanel>()) Dialogs.push_back(panel);
    DeactivePnlImg->object().SetSiblingIndex(object().ChildCount() - 1);
}

void DialogController::Initialize() {
    stack_.clear();
    // GetDialogByID returns the first match, so a second panel with the same DialogID is prepared
    // but can't be reached by it.
    for (const Ref<IDialogGUIPanel>& panel : Dialogs)
        if (const Ref<IDialogGUIPanel> first = GetDialogByID(panel->DialogID); first != panel)
            Log::Error(panel->object().Name() + " can't be shown: " + first->object().Name() + " has its DialogID " +
                       std::string(NameOf(panel->DialogID)));
    // The rest follow in child order; the count keeps a panel that is in both lists from being
    // prepared twice.
    std::vector<Ref<IDialogGUIPanel>> inOrder = PriorityDialogs;
    for (const Ref<IDialogGUIPanel>& panel : Dialogs)
        if (std::ranges::count(inOrder, panel) == 0) inOrder.push_back(panel);
    for (const Ref<IDialogGUIPanel>& panel : inOrder) Prepare(*panel);
    SetActiveDialogGUI(false);
}

void DialogController::Prepare(IDialogGUIPanel& panel) {
    panel.object().SetActive(true);
    panel.Initialize();
    panel.SetActiveDialogGUI(false);
}

// An active dialog is skipped, as Prepare would put it away while stack_ may still list it.
void DialogController::OnTablesTaken() {
    for (const Ref<IDialogGUIPanel>& panel : Dialogs)
        if (!panel->IsActive) Prepare(*panel);
}

void DialogController::SetActiveDialogGUI(bool isActive) {
    SetLocalY(object(), isActive ? 0 : PARKED_Y);
    IsActive = isActive;
}

void DialogController::SetDeactivePanelActive(bool isActive) {
    DeactivePnlImg->takesTouches = isActive;
}

// The touch blocker stays above all.
void DialogController::BringToFront(Object& child) {
    // The child takes the last place, then the blocker does: the child ends up second to last,
    // above the other dialogs.
    child.SetSiblingIndex(object().ChildCount() - 1);
    DeactivePnlImg->object().SetSiblingIndex(object().ChildCount() - 1);
}

// ---- showing ----

void DialogController::DisplayDiaLogByID(DIALOG_MENU_GUI id, bool isAnim, const std::any& contents) {
    const Ref<IDialogGUIPanel> panel = GetDialogByID(id);
    if (!panel) return Log::Error("no line of DialogLayer.yaml has the dialog " + std::string(NameOf(id)));
    if (!panel->MayOpen()) return;
    // The callback of the ended fade may change the stack, so what lies behind is read only
    // afterwards. Ending it may also park the layer, which is raised again below.
    EndHiding(*panel);
    // A dialog stacked on itself has nothing behind it, or it would fade itself out.
    const Ref<IDialogGUIPanel> behind = stack_.empty() || stack_.back() == panel ? nullptr : stack_.back();
    stack_.push_back(panel);
    currentDialog = panel;
    // DimFor and SlideIn read this, and so does a later fade-out, whichever dialog it closes.
    DIALOG_ANIMATION_TIME_ = panel->seconds;

    SetActiveDialogGUI(true);
    SetDeactivePanelActive(false);
    DimFor(*panel, isAnim);
    // The backdrop goes up before the dialog, and so lies between it and those beneath.
    BringToFront(BackgroundPnl->object());
    BringToFront(panel->object());
    // An earlier slide jumps to its end, since SlideIn overwrites the handle.
    ShowSequence_.Complete();

    panel->SetActiveDialogGUI(true);
    Pointer::TellMoving(object(), isAnim ? SLIDE_SHARE * DIALOG_ANIMATION_TIME_ : 0);
    ShowGroup(*panel->CanvasGroupComponent, true);
    panel->AssignData(contents);
    panel->PrepareShowDialog();
    isAnim ? ShowAnimated(*panel, behind) : ShowAtOnce(*panel, behind);
}

// The panel's ShowDialog is not called this way, so its setup belongs in AssignData or
// PrepareShowDialog.
void DialogController::ShowAtOnce(IDialogGUIPanel& panel, const Ref<IDialogGUIPanel>& behind) {
    if (behind) ShowGroup(*behind->CanvasGroupComponent, false);
    PutToRest(panel);
}

void DialogController::ShowAnimated(IDialogGUIPanel& panel, const Ref<IDialogGUIPanel>& behind) {
    SlideIn(panel);
    // The dialog behind stays visible until the panel calls back, and only then fades.
    panel.ShowDialog(
        [this, behind] {
            // It may be in front again, or gone, by the time a slow dialog calls back.
            if (!behind || std::ranges::count(stack_, behind) == 0 || stack_.back() == behind) return;
            const Ref<Group> group = behind->CanvasGroupComponent;
            Tween::CompleteAll(*group);
            group->FadeTo(0, SWAP_SECONDS).Ease(Ease::InQuint).Then([group] { SetTouchable(*group, false); });
        },
        true);
}

void DialogController::DimFor(const IDialogGUIPanel& panel, bool isAnim) {
    // The panel is already on the stack, so a size of 1 means nothing lay behind and dimming
    // starts from 0. Otherwise it goes on from the present alpha, read before the colour resets
    // it.
    const float from = stack_.size() > 1 ? BackgroundPnl->Alpha() : 0;
    BackgroundPnl->object().SetActive(panel.backdrop != DIALOG_BACKDROP::None);
    Tween::DropAll(*BackgroundPnl);
    BackgroundPnl->color = BackgroundColor;
    if (panel.backdrop == DIALOG_BACKDROP::None) BackgroundPnl->SetAlpha(0);
    if (!isAnim) return;
    if (panel.backdrop == DIALOG_BACKDROP::Dim)
        BackgroundPnl->FadeTo(BackgroundColor.a, DIALOG_ANIMATION_TIME_).From(from).Ease(Ease::OutQuart);
    if (!panel.hidesPage || !TabContentPnlCanvasGroup) return;
    Tween::DropAll(*TabContentPnlCanvasGroup);
    SetTouchable(*TabContentPnlCanvasGroup, false);
    TabContentPnlCanvasGroup->FadeTo(0, PAGES_SECONDS);
}

// One that doesn't slide starts at its resting height and only fades. With 0.1 s the move takes
// 0.098 s, so it ends just before the fade.
void DialogController::SlideIn(IDialogGUIPanel& panel) {
    const float seconds = DIALOG_ANIMATION_TIME_;
    panel.CanvasGroupComponent->alpha = 0;
    panel.C_RectTransform->SetAnchoredPosition(
        {0, panel.slides ? SlideStartY(*C_RectTransform) : panel.OriginPosition.y});
    ShowSequence_ =
        Sequence()
            .Append(panel.CanvasGroupComponent->FadeTo(1, seconds).Ease(Ease::OutQuart))
            .Join(panel.C_RectTransform->MoveTo({0, panel.OriginPosition.y}, 0.98f * seconds).Ease(Ease::OutQuart))
            .Start();
}

// ---- hiding ----

void DialogController::HideDialog(const Callback& callback, bool isAnim) {
    if (stack_.empty()) return;
    const Ref<IDialogGUIPanel> panel = stack_.back();
    stack_.pop_back();
    // A dialog that vanishes skips the fade, whatever the caller asked for.
    Hide(*panel, callback, isAnim && !panel->vanishes);
}

void DialogController::HideAllDialog(const Callback& callback, bool isAnim) {
    if (stack_.size() < 2) return HideDialog(callback, isAnim);
    const Ref<IDialogGUIPanel> front = stack_.back();
    // With A, B and C stacked, B goes first, then A, without fade or callback. C stays on the
    // stack meanwhile, so HideAtOnce doesn't park the layer.
    while (stack_.size() > 1) {
        const Ref<IDialogGUIPanel> beneath = stack_[stack_.size() - 2];
        stack_.erase(stack_.end() - 2);
        Hide(*beneath, {}, false);
    }
    stack_.clear();
    Hide(*front, callback, isAnim);
}

void DialogController::Dismiss(const IDialogGUIPanel& panel) {
    if (stack_.empty() || stack_.back() != &panel) return;
    PlayCancelSound();
    HideDialog({}, true);
}

void DialogController::Hide(IDialogGUIPanel& panel, const Callback& callback, bool isAnim) {
    Log::Info("HideDialogProcess: " + panel.object().Name());
    EndHiding(panel);
    ShowSequence_.Complete();
    Pointer::TellClosed();
    // The panel gets an empty callback: the caller's own runs below or at the end of EndHiding,
    // when the layer is settled.
    panel.HideDialog([] {}, isAnim);
    if (isAnim) return FadeOut(panel, callback);
    HideAtOnce(panel);
    if (callback) callback();
}

void DialogController::HideAtOnce(IDialogGUIPanel& panel) {
    if (TabContentPnlCanvasGroup) ShowGroup(*TabContentPnlCanvasGroup, true);
    if (!stack_.empty()) {
        BringToFront(stack_.back()->object());
        ShowGroup(*stack_.back()->CanvasGroupComponent, true);
    }
    BackgroundPnl->object().SetActive(true);
    // A panel that is leaving is not switched off here, and the layer stays in place with it.
    if (panel.IsLeaving()) return;
    panel.SetActiveDialogGUI(false);
    if (stack_.empty()) SetActiveDialogGUI(false);
}

void DialogController::FadeOut(IDialogGUIPanel& panel, const Callback& callback) {
    const float seconds = DIALOG_ANIMATION_TIME_;
    // Touches are blocked until the last fade has ended or another dialog is shown.
    SetDeactivePanelActive(true);
    BackgroundPnl->object().SetActive(true);
    if (stack_.empty()) {
        Tween::DropAll(*BackgroundPnl);
        BackgroundPnl->FadeTo(0, seconds).Ease(Ease::OutQuart);
    }
    Tween::CompleteAll(*panel.CanvasGroupComponent);
    PutToRest(panel);
    panel.CanvasGroupComponent->FadeTo(0, seconds).Ease(Ease::OutQuart);
    // The next dialog is put right beneath the one that fills the screen and shown at once, so it
    // appears through the fade. Otherwise it fades in only when EndHiding runs.
    if (panel.fillsScreen && !stack_.empty()) {
        BringToFront(stack_.back()->object());
        BringToFront(panel.object());
        ShowGroup(*stack_.back()->CanvasGroupComponent, true);
    }
    const Ref<IDialogGUIPanel> fading = &panel;
    hidings_.push_back(
        {fading, callback, object().After(FADE_SHARE * seconds, [this, fading] { EndHiding(*fading); })});

    if (const Ref<Group> pages = TabContentPnlCanvasGroup) {
        Tween::CompleteAll(*pages);
        pages->FadeTo(1, PAGES_SECONDS).Delay(PAGES_SECONDS).OnStart([pages] { SetTouchable(*pages, true); });
    }
}

// When it is out of sight, or earlier when the dialog is needed again. Nothing when it is not fading.
void DialogController::EndHiding(const IDialogGUIPanel& fading) {
    const auto found = std::ranges::find_if(hidings_, [&](const Hiding& hiding) { return hiding.panel == &fading; });
    if (found == hidings_.end()) return;
    // The entry is taken out before anything else happens, so a second call for this panel finds
    // nothing and the callback can't run twice. The local copy keeps the panel and callback usable
    // after the erase.
    const Hiding hiding = std::move(*found);
    hidings_.erase(found);
    object().CancelAfter(hiding.timer);

    IDialogGUIPanel& panel = *hiding.panel;
    Tween::DropAll(*panel.CanvasGroupComponent);
    panel.SetActiveDialogGUI(false);
    PutToRest(panel);
    if (hidings_.empty()) SetDeactivePanelActive(false);
    if (!stack_.empty()) {
        BringToFront(stack_.back()->object());
        const Ref<Group> front = stack_.back()->CanvasGroupComponent;
        Tween::CompleteAll(*front);
        front->FadeTo(1, SWAP_SECONDS).Ease(Ease::InQuint).Then([front] { SetTouchable(*front, true); });
    } else if (hidings_.empty()) {
        SetActiveDialogGUI(false);
    }
    // Comes last because the callback may show or hide dialogs itself, which changes stack_ and
    // hidings_.
    if (hiding.callback) hiding.callback();
}

void DialogController::OnTouchBlackScreenExit() {
    if (stack_.empty()) return;
    IDialogGUIPanel& front = *stack_.back();
    if (!front.IsReadyToSkip()) return;
    // The exchange reads the flag and sets it back to true, so SetIsExit(false) silences one
    // accepted touch only. A touch refused above leaves the flag as it was.
    if (std::exchange(isExit_, true) && !front.closesSilently) PlayCancelSound();
    front.OnTouchOutside();
}

void DialogController::HandleAndroidBackkey() {
    // With an empty stack the key goes to the dialog shown last, so this error means that none was
    // shown yet.
    if (!currentDialog) return Log::Error("HandleAndroidBackkey currentDialog is null!!!");
    (stack_.empty() ? currentDialog : stack_.back())->HandleAndroidBackkey();
}

// ---- questions ----

bool DialogController::IsADialogBeingActive(DIALOG_MENU_GUI id) const {
    const Ref<IDialogGUIPanel> panel = GetDialogByID(id);
    return panel && panel->IsActive;
}

Ref<IDialogGUIPanel> DialogController::GetDialogByID(DIALOG_MENU_GUI id) const {
    for (const Ref<IDialogGUIPanel>& panel : Dialogs)
        if (panel->DialogID == id) return panel;
    return nullptr;
}

Ref<Image> DialogController::DetailImage(std::string_view name) const {
    const Ref<IDialogGUIPanel> detail = GetDialogByID(DETAIL_INFO_DIALOG);
    const Ref<Object> part = detail ? detail->object().FindBelow(name) : nullptr;
    return part ? part->Get<Image>() : nullptr;
}
