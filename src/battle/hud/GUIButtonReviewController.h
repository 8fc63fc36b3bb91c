// The buttons of a replay: pause, double speed, and the way out, which asks first.
#pragma once

#include "engine/draw/Group.h"

class GUIButtonReviewController : public Component {
public:
    void OnPlayBtnTouch();
    void OnPauseBtnTouch();
    void OnSpeedBtnTouch();
    void OnCloseBtnTouch();
    void OnReviewDialogExitCancelTouch();
    void OnReviewDialogExitOkTouch();

    void Describe(Fields& f) override;
    void Start() override;
    void Update(float dt) override;  // the back key

private:
    void ShowButtons();

    Ref<Object> play_, pause_, speedX1_, speedX2_, dialogBody_;
    Ref<Group> dialog_;
    float speed_ = 1;  // while it plays
    bool isPaused_ = false, isAsking_ = false;
};
