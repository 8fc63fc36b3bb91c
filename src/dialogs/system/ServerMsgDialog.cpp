#include "dialogs/system/ServerMsgDialog.h"

REGISTER_COMPONENT(ServerMsgDialog);

void ServerMsgDialog::Initialized() {
    Instance = this;
    object().SetActive(false);
}
