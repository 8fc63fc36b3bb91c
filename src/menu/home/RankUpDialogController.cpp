// Celebrates the rank that the profile holds now.
#include "app/audio/AudioController.h"
#include "design/DesignTexts.h"
#include "design/Ranks.h"
#include "dialogs/IDialogGUIPanel.h"
#include "engine/core/Text.h"
#include "engine/draw/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/ResourceManager.h"
#include "profile/PlayerData.h"

class RankUpDialogController : public IDialogGUIPanel {
public:
    void Describe(Fields& f) override {
        IDialogGUIPanel::Describe(f);
        f("AnimationController", AnimationController, Needed);
        f("RankIconImg", RankIconImg, Needed);
        f("RankNameTxt", RankNameTxt, Needed);
    }

    void AssignData(const DialogParameters&) override {
        const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
        RankIconImg->SetSprite(ResourceManager::GetRankMedalFromAtlas(player.rankid(), player.ranklevel()));
        const bool hasName = !DesignHelper::GetDesignRankData(player.rankid()).name.empty();
        RankNameTxt->SetText(hasName ? Text::Upper(DesignHelper::GetDesignRankName(player.rankid())) : "");
    }

    void PrepareShowDialog() override {
        celebration_ = object().After(0.5f, [this] {
            AudioController::Instance->PlayRankUpSound();
            AnimationController->Fire("StartAnim");
        });
        RankNameTxt->FadeTo(1, 1).From(0);
    }

    void HideDialog(const Callback& callback, bool isAnim) override {
        IDialogGUIPanel::HideDialog(callback, isAnim);
        object().CancelAfter(celebration_);
        AnimationController->Fire("StopAnim");
        Tween::CompleteAll(*RankNameTxt);
    }

private:
    Ref<Animator> AnimationController;
    Ref<Image> RankIconImg;
    Ref<Label> RankNameTxt;
    uint32_t celebration_ = 0;
};
REGISTER_COMPONENT(RankUpDialogController);
