// A button of the tab bar: compact, or a large plate while its page is shown. It can carry a number or "new".
#pragma once

#include <string_view>

#include "engine/core/Routine.h"
#include "engine/draw/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "foundation/VellGameObject.h"

class MenuSelectTab : public VellGameObject, public PointerHandler {
public:
    Ref<Image> TabImg;
    Ref<UiRect> Icon, TabOwn;
    Ref<Image> TabButton;  // takes no touches while the tab is open
    float AnimTime = 0.25f;

    void Describe(Fields& f) override;
    void Created() override;
    bool Handles(PointerKind kind) const override;
    void OnPointer(PointerEvent& event) override;

    // Without animation the look stays as it is.
    void Open(bool isAnim);
    void Close(bool isAnim);
    void HighLightedOn(bool isAnim);
    void HighLightedOff(bool isAnim);

    void ShowNotification(int num);
    void ShowNewNotification(std::string_view txt);
    void StopNotification();

private:
    struct Look;
    void ChangeTo(const Look& look);
    void RefreshHiddenBadge();
    Routine PunchNewBadge();

    Ref<Image> openPlate_;
    Ref<Object> caption_;
    Ref<Group> NotificationCanvasGroup, NotificationNewCanvas;
    Ref<Label> NotificationNumTxt, NotifyNewTxt;
    Vec3 punchScale{0.07f, 0.07f, 0.07f};
    float punchDuration = 1.4f, elascity = 0.5f, delayInterval = 2.3f;
    int vibration = 4;
    RoutineHandle effectNewNotify_;
    Vec2 oriPosition_, oriTabImgPosition_;
    bool isOpen_ = false;
};
