// A side panel that slides over the start-battle page: rankings, battle log.
#pragma once

#include <functional>

#include "engine/core/Tween.h"
#include "engine/draw/Group.h"
#include "foundation/NamedEnum.h"
#include "foundation/VellGameObject.h"

NAMED_ENUM(StartBattleContentID, DAILY_QUEST = 0, RANKING = 1, ACTIVITY = 2);

class StartBattleContentGUI : public VellGameObject {
public:
    using Callback = std::function<void()>;
    static constexpr float DEACTIVE_HIDE_POSITION = 10000;

    StartBattleContentID ContentID = StartBattleContentID::DAILY_QUEST;
    Ref<UiRect> TabPnl;         // what slides
    Ref<Group> CanvasGroupTab;  // without one it does not fade
    bool IsActive = false;
    bool IsInit = false;  // until then a closed panel is not switched off: its routines go on
    float AnimTime = 0.5f, AnimationOpenSpeed = 0.4f, AnimationCloseSpeed = 0.4f;

    void Describe(Fields& f) override;
    void Created() override;

    virtual void Initialize() { AnimTime = 0.5f; }
    void Initialize(float animTime);

    // Both drop a slide that is on its way, without its callback.
    virtual void Open(const Callback& callback, bool isAnim);
    virtual void Close(const Callback& callback, bool isAnim);
    void SetActiveTabGUI(bool isActive);

protected:
    virtual void OnPrepareOpen() {}
    virtual void OnOpen() {}   // it has slid in
    virtual void OnClose() {}  // it has slid out

private:
    Tween Slide(float fromY, float toY, float toAlpha, float seconds);
    void SetAlpha(float alpha);

    Tween TweenSequence_;
};
