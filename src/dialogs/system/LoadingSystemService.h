// What may cover any scene: a small "please wait", and the notices about connection, version and the server's word.
#pragma once

#include <string_view>

#include "foundation/GameService.h"

class Group;
class Label;
class LostConnectionDialog;
class ServerMsgDialog;
class VersionUpdateDialog;

class LoadingSystemService : public SingleService<LoadingSystemService> {
public:
    void Describe(Fields& f) override;
    void Initialize() override;

    // Takes every touch, also unseen. It hides by itself after a time-out above 0.
    void ShowMiniLoading(float timeOut, std::string_view textLoading, bool setZeroAlphaCanvas);
    void HideMiniLoading();
    bool IsMiniLoadingShown() const { return MiniLoadingGO->IsActive(); }

private:
    Ref<Object> MiniLoadingGO;
    Ref<Group> MiniLoadingCanvasGroup;
    Ref<Label> MiniLoadingText, DotText;
    Ref<LostConnectionDialog> LostConnectionDialogGO;
    Ref<VersionUpdateDialog> VersionUpdateDialogGO;
    Ref<ServerMsgDialog> msgFromServerGO;
    uint32_t timeOut_ = 0;
};
