// The server's word to one player: a ban, with the time that is left of it; or a gift, which is in the profile already.
#pragma once

#include <string>

#include "dialogs/system/SystemNotice.h"

class Image;

namespace userdata {
class News;
}

class ServerMsgDialog : public SystemNotice {
public:
    enum class MSG_TYPE { BANNED_USER, GIFT_USER };
    static inline Ref<ServerMsgDialog> Instance;

    MSG_TYPE dialogType = MSG_TYPE::BANNED_USER;

    void Describe(Fields& f) override;
    void Update(float dt) override;
    void Cancel() override;
    void Withdraw() override { HideDialog(); }

    void Initialized();
    void ShowDialog(MSG_TYPE type, const userdata::News* gift = nullptr);  // a ban is read from the profile
    void HideDialog() { PopOut({0, 0.2f, Ease::InQuart}); }
    bool IsShowing() const { return IsOpen(); }
    void OnUpdateBtnTouch();  // during a ban it ends the game

private:
    void ShowBanText();
    void RemoveBan();

    Ref<Image> picture_;
    const userdata::News* gift_ = nullptr;  // until he has read it
    float timer = 0;
};
