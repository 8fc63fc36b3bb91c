// The banner that tells, one after another, of the quests that have moved on. Template "QuestNotice".
#pragma once

#include "engine/core/Object.h"
#include "engine/core/Tween.h"

class Label;
class ProgressBar;

class NotifyQuestController : public Component {
public:
    bool notifyShowing = false;  // until it has slid out again

    void Describe(Fields& f) override;

    void Show(bool force);      // the first of the queue; the others follow by themselves, if they may
    void GiveWay();             // something opens: it slides out, and unless it has been read, it comes again
    void Pause(bool isPaused);  // out of sight; those that have not been read come afterwards
    void Hide(bool clearAll);
    void NotifyDisable();  // forgets those that wait

private:
    Tween SlideTo(float y);

    Ref<Label> questName;
    Ref<ProgressBar> progress;
    bool isRead_ = false, isMissed_ = false;
    float shownY_ = -71;           // of its middle, below the screen's upper edge
    bool isAskedForEach_ = false;  // in the menu: the screen may be taken by then
    Tween show_, hide_;
    uint32_t reading_ = 0, ending_ = 0;  // the calls that wait for it to be read, and to be over
};
