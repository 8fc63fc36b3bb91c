// The player at a glance. The name and the announcer's line can be changed here.
#pragma once

#include "dialogs/IDialogGUIPanel.h"
#include "engine/core/Routine.h"

// Ref members need only these names, so the header stays light; a source file that calls a
// widget's methods must include that widget's own header.
class CardView;
class Image;
class InputField;
class KingdomStats;
class Label;
class ScrollView;

class ProfileDialogControll : public IDialogGUIPanel {
public:
    void Describe(Fields& f) override;

    // The payload comes as std::any, so the caller must store exactly the type that the override
    // casts to; a near match such as int for long does not convert.
    void AssignData(const std::any&) override;
    void PrepareShowDialog() override;
    void ShowDialog(const Callback& callback, bool isAnim) override;  // what is behind it stays
    void HideDialog(const Callback& callback, bool isAnim) override;

private:
    void ShowName();
    void ShowRecord();
    void ShowMostUsed();
    void ShowArena();
    void ShowDeck();
    void AskForRank();
    void OnGetRank(int rank);

    void OnButtonRandomWinningAnou();
    void OnBtnEditUserName();
    void OnBtnCompleteEditUserName();
    // As a Routine it can wait over several frames, so the dialog's state may have changed when it
    // goes on.
    Routine TakeName();

    Ref<Label> UserNameTxt, renamesLeft_, WinningAnouTxt, MedalRankNameTxt;
    Ref<Label> RankNumberTxt, TrophicalNumberTxt, WinBattleNumberTxt, CardFoundNumberTxt, HighestTrophicalTxt;
    Ref<Label> MapTitleTxt, AverageEnergyCostTxt;
    Ref<Image> MedalRankImg, MapIconImg;
    std::vector<Ref<CardView>> MostUsedEquipmentSlots, BattleDeskArray;
    Ref<KingdomStats> kingdom_;
    Ref<InputField> textInputFiled;
    Ref<ScrollView> srContent;
    RoutineHandle typed_;
};
