// The server's word to one player: a ban, with the time that is left of it; or a gift, which is in the profile already.
#pragma once

#include "dialogs/system/SystemNotice.h"

class ServerMsgDialog : public SystemNotice {
public:
    enum class MSG_TYPE { BANNED_USER, GIFT_USER };
    static inline Ref<ServerMsgDialog> Instance;

    MSG_TYPE dialogType = MSG_TYPE::BANNED_USER;
    bool IsShowing = false;

    void Initialized();
};
