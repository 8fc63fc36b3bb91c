// Yes or no: gems or coins are lacking and the shop has some; or a battle would bring no chest.
#pragma once

#include "dialogs/DialogContents.h"
#include "engine/ui/Label.h"

class ConfirmDialogController : public DialogOf<Question> {
public:
    void Describe(Fields& f) override;
    void Created() override;

    void Assign(const Question& question) override;
    void PrepareShowDialog() override;
    void ShowDialog(const Callback& callback, bool isAnim) override;
    void HideDialog(const Callback& callback, bool isAnim) override;
    void OnTouchOutside() override { OnBtnNo(); }

    void OnBtnYes();
    void OnBtnNo();
    void ResizeDialog(float newsize_x, float newsize_y) { C_RectTransform->SetSize({newsize_x, newsize_y}); }

private:
    Tween Shrink();

    Ref<Label> TitleTxt, NotEnoughResoucesTxt, DetailTxt;
    Ref<Object> gemIcon, coinIcon, chestIcon_;
    DialogNavigationEnum navigation_{};
    Vec2 usualSize_;
    bool isAnswered_ = false;
};
