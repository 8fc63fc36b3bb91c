// The server's word to one player: a ban, with the time that is left of it; or a gift, which is in the profile already.
#pragma once

#include <string>

#include "dialogs/system/SystemNotice.h"

class Image;
struct ServerGiftNode;

class ServerMsgDialog : public SystemNotice {
public:
    enum class MSG_TYPE { BANNED_USER, GIFT_USER };
    static inline Ref<ServerMsgDialog> Instance;

    MSG_TYPE dialogType = MSG_TYPE::BANNED_USER;
    bool IsShowing = false;

    void Describe(Fields& f) override;
    void Update(float dt) override;

    void Initialized();
    void ShowDialog(MSG_TYPE type, const ServerGiftNode* gift = nullptr);  // a ban is read from the profile
    void HideDialog();
    void OnUpdateBtnTouch();  // during a ban it ends the game

private:
    void ShowBanText();
    void RemoveBan();

    Ref<Image> picture_;
    float timer = 0;
};
