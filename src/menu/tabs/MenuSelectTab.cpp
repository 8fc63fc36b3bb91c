/*
 * Passes touches on a tab button to the menu and animates the tab between its closed and its open
 * look. A tab does not open itself: OnPointer() reports its index to the menu, and Open() and
 * Close() are separate calls. Both describe their target as a Look, which ChangeTo() turns into
 * tweens. The two badges, a number and a text, have a group each, whose alpha of 0 or 1 tells
 * whether it is showing.
 */
#include "menu/tabs/MenuSelectTab.h"

#include "menu/MenuGUIController.h"

REGISTER_COMPONENT(MenuSelectTab);

constexpr float TAB_WIDTH = 400, CLOSED_ICON_SCALE = 0.57f, HIGHLIGHT_SECONDS = 0.25f;

// One target state of the tab. openAlpha sets the two plates against each other: 1 shows the open
// plate alone, 0 the closed one.
struct MenuSelectTab::Look {
    float height;
    Vec2 plateAt, plateScale, iconAt;
    float iconScale, captionScale, openAlpha;
};

void MenuSelectTab::Describe(Fields& f) {
    f("TabImg", TabImg, Needed);
    f("Icon", Icon, Needed);
    f("TabOwn", TabOwn, Needed);
    f("TabButton", TabButton, Needed);
    f("openPlate", openPlate_, Needed);
    f("caption", caption_, Needed);
    f("AnimTime", AnimTime);
    f("NotificationCanvasGroup", NotificationCanvasGroup, Needed);
    f("NotificationNumTxt", NotificationNumTxt, Needed);
    f("NotificationNewCanvas", NotificationNewCanvas, Needed);
    f("NotifyNewTxt", NotifyNewTxt, Needed);
    f("elascity", elascity);
}

void MenuSelectTab::Created() {
    VellGameObject::Created();
    // Close() brings the parts back to these places, so they are read before a tween of this class
    // has moved anything.
    oriPosition_ = Icon->AnchoredPosition();
    oriTabImgPosition_ = TabImg->rect().AnchoredPosition();
}

bool MenuSelectTab::Handles(PointerKind kind) const {
    return kind == PointerKind::Down || kind == PointerKind::Up || kind == PointerKind::Click;
}

void MenuSelectTab::OnPointer(PointerEvent& event) {
    // The place among the siblings is the index, so reordering the tabs in the scene changes what
    // the menu is told.
    const int index = int(object().SiblingIndex());
    if (event.kind == PointerKind::Down) return MenuGUI().OnTabHightLighted(index);
    if (event.kind == PointerKind::Click) return MenuGUI().OnTabPressed(index);
    // The finger may have slid off: no click follows then.
    Tween::Scale(&Icon->object(), isOpen_ ? 1 : CLOSED_ICON_SCALE, HIGHLIGHT_SECONDS).Ease(Ease::OutCirc);
}

void MenuSelectTab::Open(bool isAnim) {
    isOpen_ = true;
    TabButton->takesTouches = false;
    if (isAnim) ChangeTo({300, oriTabImgPosition_ + Vec2{-80, -3}, {1.73f, 2.1f}, {18, 4.7f}, 1, 1.4f, 1});
    // Clears both badges, but only if the number is showing. The exact comparison works because
    // this class sets alpha to 0 or 1 and nothing between.
    if (NotificationCanvasGroup->alpha == 1) StopNotification();
}

void MenuSelectTab::Close(bool isAnim) {
    isOpen_ = false;
    TabButton->takesTouches = true;
    if (isAnim) ChangeTo({139.985f, oriTabImgPosition_, {1, 1}, oriPosition_, CLOSED_ICON_SCALE, 1, 0});
    if (NotificationCanvasGroup->alpha == 0 || NotificationNewCanvas->alpha == 0) RefreshHiddenBadge();
}

void MenuSelectTab::ChangeTo(const Look& look) {
    for (const Ref<UiRect>& part : {TabOwn, Icon, Ref<UiRect>(&TabImg->rect())}) {
        // Finishes earlier tweens at once, so that a quick change from open to closed does not
        // leave two of them pulling at the same part.
        Tween::CompleteAll(*part);
        Tween::CompleteAll(part->transform());
    }
    const float scaleSeconds = AnimTime + 0.01f;
    TabOwn->SizeTo({TAB_WIDTH, look.height}, AnimTime).Ease(Ease::OutBack);
    TabImg->rect().MoveTo(look.plateAt, AnimTime).Ease(Ease::OutBack);
    Tween::Scale(&TabImg->object(), {look.plateScale.x, look.plateScale.y, 1}, scaleSeconds).Ease(Ease::OutBack);
    Icon->MoveTo(look.iconAt, AnimTime).Ease(Ease::OutBack);
    Tween::Scale(&Icon->object(), look.iconScale, scaleSeconds).Ease(Ease::OutBack);
    Tween::LocalMoveX(caption_, look.iconAt.x, AnimTime).Ease(Ease::OutBack);
    Tween::Scale(caption_, look.captionScale, scaleSeconds).Ease(Ease::OutBack);
    // Each of the two plates is drawn for its own size.
    openPlate_->FadeTo(look.openAlpha, AnimTime / 2);
    // With the default AnimTime of 0.25 the plates swap within 0.125 seconds, half the time of the
    // movement.
    TabImg->FadeTo(1 - look.openAlpha, AnimTime / 2);
}

void MenuSelectTab::RefreshHiddenBadge() {
    // The tab is recognised by the name of its object, so renaming that object would end the
    // refresh. Tabs with other names do nothing here.
    if (TabOwn->object().Name() == "TabCard") MenuGUI().RefreshCardTabNotify();
    if (TabOwn->object().Name() == "TabTournament") MenuGUI().RefreshAchievementTab();
}

void MenuSelectTab::HighLightedOn(bool isAnim) {
    if (!isAnim) return;
    // Measured from the present size: a closed icon at 0.57 shrinks to 0.4845.
    const float scale = 0.85f * Icon->transform().LocalScale().x;
    Tween::Scale(&Icon->object(), scale, HIGHLIGHT_SECONDS).Ease(Ease::OutCirc);
}

void MenuSelectTab::HighLightedOff(bool isAnim) {
    // The target is full size, that of an open icon, whereas lifting the finger from a closed tab
    // leads back to 0.57.
    if (isAnim) Tween::Scale(&Icon->object(), 1, HIGHLIGHT_SECONDS).Ease(Ease::OutCirc);
}

void MenuSelectTab::ShowNotification(int num) {
    Object& badge = NotificationCanvasGroup->object();
    badge.SetActive(true);
    NotificationNumTxt->SetText(std::to_string(num));
    NotificationCanvasGroup->alpha = 1;
    // The pulse below loops without end, so a repeated call has to drop the old one or two would
    // run on the same badge.
    Tween::DropAll(badge.transform);
    Tween::Scale(&badge, 1.1f, 0.75f).From(1).Ease(Ease::Linear).Loops(-1, Loop::BackAndForth);
}

void MenuSelectTab::ShowNewNotification(std::string_view txt) {
    // Hides the number and ends the former routine, so that only one PunchNewBadge() is at work.
    StopNotification();
    NotificationNewCanvas->object().SetActive(true);
    NotifyNewTxt->SetText(txt);
    NotificationNewCanvas->alpha = 1;
    NotificationNewCanvas->transform().SetLocalScale({1, 1, 1});
    effectNewNotify_ = StartRoutine(*this, PunchNewBadge());
}

Routine MenuSelectTab::PunchNewBadge() {
    for (;;) {
        // A punch lasts 1.4 seconds and the wait 2.3, so the badge rests for about 0.9 between
        // two. The loop has no exit of its own; StopNotification() ends it through the handle.
        Tween::CompleteAll(NotificationNewCanvas->transform());
        Tween::PunchScale(&NotificationNewCanvas->object(), punchScale, punchDuration, vibration, elascity);
        co_await Seconds{delayInterval};
        co_await NextFrame{};
    }
}

void MenuSelectTab::StopNotification() {
    // Comes first, or the routine could go on to punch a badge that is already hidden.
    effectNewNotify_.Stop();
    for (const Ref<Group>& badge : {NotificationCanvasGroup, NotificationNewCanvas}) {
        Tween::CompleteAll(badge->transform());
        badge->object().SetActive(false);
        badge->alpha = 0;
    }
}
