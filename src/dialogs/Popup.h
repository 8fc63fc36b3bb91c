// The boxes outside of the dialogs' stack, in front of any scene. Gate and back key know them as one family.
#pragma once

#include "engine/core/Tween.h"
#include "foundation/VellGameObject.h"

class Popup : public VellGameObject {
public:
    static Ref<Popup> Front();  // of those that are open, the last one
    static bool IsAnyInSight();
    static void WithdrawAll();

    void Describe(Fields& f) override;

    bool IsOpen() const { return state_ == State::Open; }
    bool IsInSight() const { return state_ != State::Away; }  // also on its way out
    virtual void Cancel() = 0;                                // the back key
    virtual void Withdraw() { Cancel(); }                     // the player is led elsewhere

protected:
    enum class State { Away, Open, Leaving };
    void SetState(State state);

    struct Motion {
        float scale, seconds;
        Ease ease;
        float delay = 0;
    };
    void PopIn(const Motion& from);
    void PopOut(const Motion& to);
    virtual void OnGone() = 0;

    Ref<Object> SubPnl;  // the box, without its background

private:
    State state_ = State::Away;
};

// Made when it is needed, and ends when it is closed.
class Sheet : public Popup {
public:
    void Created() override;
    void Close() { PopOut({0.85f, 0.12f, Ease::OutQuad}); }

private:
    void OnGone() override { object().Destroy(); }
};
