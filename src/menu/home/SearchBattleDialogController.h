// Stands in the menu's place while an opponent is looked for. Showing it starts the search.
#pragma once

#include "dialogs/IDialogGUIPanel.h"
#include "engine/core/Routine.h"

class Button;
class Label;
class Template;

class SearchBattleDialogController : public IDialogGUIPanel {
public:
    void Describe(Fields& f) override;
    void Initialize() override;
    void AssignData(const std::any&) override;
    void ShowDialog(const Callback& callback, bool isAnim) override;
    void HideDialog(const Callback& callback, bool isAnim) override;
    bool MayOpen() const override { return true; }
    void OnTouchOutside() override { OnBtnCancelTouch(); }
    void HandleAndroidBackkey() override { OnBtnCancelTouch(); }

    void OnBtnCancelTouch();  // nothing once a match is found
    void OnMatchFound();

private:
    void AllowCancel(bool isAllowed);
    void StopAnimations();
    Routine AnimationSearchingIcon();

    Ref<Label> FindingTxt, DotTxt, TipText;
    Ref<UiRect> IconSearch;
    Vec2 IconSearchOrigiPosition;
    std::vector<const Template*> mapTemplates_;  // by arena
    Ref<Object> SlotDrawMap, CancelButtonImg;
    Ref<Button> CancelButton;
    RoutineHandle circling_;
};
