// Asks for one to five stars. Many lead to the store, few to a form for what is wrong.
#pragma once

#include "dialogs/IDialogGUIPanel.h"
#include "engine/core/Routine.h"

class Image;
class InputField;

class RatingDialogController : public IDialogGUIPanel {
public:
    static constexpr int LIMIT_BEST_SCORE = 5, LIMIT_MIN_SCORE = 3;

    void Describe(Fields& f) override;
    void Created() override;

    void PrepareShowDialog() override;
    void ShowDialog(const Callback& callback, bool isAnim) override;  // what is behind it stays
    void HideDialog(const Callback& callback, bool isAnim) override;

private:
    void OnStarTouch(int index);
    void OnYesBtnnTouch();
    void OnBtnSubmitFeedback();
    void AnimStarsHighlight(int index);
    void ShowPanelRating();
    void Send(int rating) const;
    Routine SayGoodbye();
    void Leave();

    Ref<Group> ContentRatingCG, ratingTrf, feedbackTrf_, GoodbyeTxt;
    std::vector<Ref<Image>> Stars;
    std::string startChosen, starDisable;
    Ref<InputField> feedbackTxt_;
    int RatingStarScore_ = 0;
    Tween change_;
    RoutineHandle goodbye_;
};
