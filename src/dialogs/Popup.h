// A box in front of any scene, with a dim background. It is made when it is needed, and the back key cancels it.
#pragma once

#include "engine/core/Object.h"

class Popup : public Component {
public:
    void Describe(Fields& f) override;
    void Created() override;

    void Close();  // shrinks away, and ends
    bool IsClosing() const { return isClosing_; }
    virtual void Cancel() = 0;
    virtual void Withdraw() { Cancel(); }  // the player is led elsewhere

protected:
    Ref<Object> box_;

private:
    bool isClosing_ = false;
};
