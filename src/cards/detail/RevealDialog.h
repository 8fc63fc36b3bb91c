// A dialog that reveals its values group by group. A tap hurries it on; only at the end a tap closes it.
#pragma once

#include "dialogs/IDialogGUIPanel.h"
#include "engine/core/Routine.h"

class Object;

class RevealDialog : public IDialogGUIPanel {
public:
    void Describe(Fields& f) override;
    void PrepareShowDialog() override;
    void ShowDialog(const Callback& callback, bool isAnim) override;
    void HideDialog(const Callback& callback, bool isAnim) override;  // ends the reveal wherever it is
    bool IsReadyToSkip() const override { return isReadyToSkip_; }
    virtual void OnTouchSkip();

protected:
    RevealDialog(int groupCount, bool pausesAfterLast) : groupCount_(groupCount), pausesAfterLast_(pausesAfterLast) {}

    void ShowPartlyInfoGroup(int state);  // from 1; the others follow
    virtual Tween EnterGroup(int state) = 0;
    virtual void OnGroupShown(int state) {}
    virtual void Finish();
    // Once the number of a tile has counted up to its new value, its bonus is a part of it: it goes when it was read.
    void FadeBonus(const Object& tile);

    float animationSpeed = 0.5f;  // seconds of a group's entrance
    int currentState = 0;         // the group that enters or has entered last

private:
    Routine WaitShow();
    void NextState();

    const int groupCount_;
    const bool pausesAfterLast_;
    float WaitToShow = 0.15f;
    Ref<Object> SkipBtn, closeHint_;
    Tween tween1;
    RoutineHandle waitShowCoroutine;
    bool isReadyToSkip_ = false;
};
