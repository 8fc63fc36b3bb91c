// Celebrates the rank that the profile holds now.
#include "app/audio/AudioController.h"
#include "design/ResourceManager.h"
#include "dialogs/IDialogGUIPanel.h"
#include "engine/core/Text.h"
#include "engine/draw/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "menu/rules/Identity.h"
#include "profile/Player.h"

// AssignData() ignores its argument and fills in medal and name from the profile,
// PrepareShowDialog() starts the timed celebration, and HideDialog() breaks it off at whatever
// point it has reached and restores the label for the next time.
class RankUpDialogController : public IDialogGUIPanel {
public:
    void Describe(Fields& f) override {
        IDialogGUIPanel::Describe(f);
        f("AnimationController", AnimationController, Needed);
        f("RankIconImg", RankIconImg, Needed);
        f("RankNameTxt", RankNameTxt, Needed);
    }

    void AssignData(const std::any&) override {
        const userdata::SavedPlayerData& player = Player();
        RankIconImg->SetSprite(ResourceManager::GetLargeRankMedal(player.rankid(), player.ranklevel()));
        RankNameTxt->SetText(Text::Upper(Identity::RankText()));
    }

    void PrepareShowDialog() override { celebration_ = StartRoutine(*this, Celebrate()); }

    void HideDialog(const Callback& callback, bool isAnim) override {
        IDialogGUIPanel::HideDialog(callback, isAnim);
        // Closing within the first half second would otherwise still play the sound and start the
        // animation on a hidden dialog.
        celebration_.Stop();
        AnimationController->Fire("StopAnim");
        Tween::DropAll(*RankNameTxt);
        // Dropping the fade halfway leaves the name half transparent, so full opacity is set by
        // hand.
        RankNameTxt->SetAlpha(1);
    }

private:
    Routine Celebrate() {
        RankNameTxt->SetAlpha(0);
        RankNameTxt->FadeTo(1, 1);
        co_await Seconds{0.5f};
        AudioController::Instance->PlayRankUpSound();
        AnimationController->Fire("StartAnim");
    }

    Ref<Animator> AnimationController;
    Ref<Image> RankIconImg;
    Ref<Label> RankNameTxt;
    RoutineHandle celebration_;
};
REGISTER_COMPONENT(RankUpDialogController);
