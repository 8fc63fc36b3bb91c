#include "dialogs/profile/ProfileDialogControll.h"

#include "app/audio/AudioController.h"
#include "app/widgets/CardView.h"
#include "cards/rules/Decks.h"
#include "design/Cards.h"
#include "design/ResourceManager.h"
#include "dialogs/profile/KingdomStats.h"
#include "engine/core/Input.h"
#include "engine/core/Text.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ScrollView.h"
#include "foundation/LocalizeService.h"
#include "foundation/OutOf.h"
#include "foundation/VellUtil.h"
#include "menu/MenuGUIController.h"
#include "menu/home/StartBattleTabGUINew.h"
#include "menu/rules/Identity.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/RealtimeDatabaseController.h"
#include "profile/Player.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(ProfileDialogControll);

constexpr float POP_SECONDS = 0.1f;

static void ShowOrHide(CardView& view, const CharacterSoldierKind& card) {
    view.object().SetActive(!IsEmpty(card));
    if (!IsEmpty(card)) view.Show(card);
}

void ProfileDialogControll::Describe(Fields& f) {
    IDialogGUIPanel::Describe(f);
    f("UserNameTxt", UserNameTxt, Needed);
    f("renamesLeft", renamesLeft_, Needed);
    f("WinningAnouTxt", WinningAnouTxt, Needed);
    f("MedalRankNameTxt", MedalRankNameTxt, Needed);
    f("MedalRankImg", MedalRankImg, Needed);
    f("RankNumberTxt", RankNumberTxt, Needed);
    f("TrophicalNumberTxt", TrophicalNumberTxt, Needed);
    f("WinBattleNumberTxt", WinBattleNumberTxt, Needed);
    f("CardFoundNumberTxt", CardFoundNumberTxt, Needed);
    f("HighestTrophicalTxt", HighestTrophicalTxt, Needed);
    f("MostUsedEquipmentSlots", MostUsedEquipmentSlots, Needed);
    f("MapTitleTxt", MapTitleTxt, Needed);
    f("MapIconImg", MapIconImg, Needed);
    f("AverageEnergyCostTxt", AverageEnergyCostTxt, Needed);
    f("BattleDeskArray", BattleDeskArray, Needed);
    f("kingdom", kingdom_, Needed);
    f("textInputFiled", textInputFiled, Needed);
    f("srContent", srContent, Needed);
    f.Operation("OnButtonRandomWinningAnou", [this] { OnButtonRandomWinningAnou(); });
    f.Operation("OnBtnEditUserName", [this] { OnBtnEditUserName(); });
    f.Operation("OnBtnCompleteEditUserName", [this] { OnBtnCompleteEditUserName(); });
}

void ProfileDialogControll::AssignData(const std::any&) {
    ShowName();
    ShowRecord();
    ShowMostUsed();
    ShowArena();
    ShowDeck();
    kingdom_->Show(Player().level());
    AskForRank();
}

void ProfileDialogControll::ShowName() {
    const std::string& name = Player().playername();
    textInputFiled->longest = Identity::LONGEST_NAME;
    textInputFiled->SetText(name);
    textInputFiled->object().SetActive(Identity::RenamesLeft() > 0);
    UserNameTxt->SetText(name);
    renamesLeft_->SetText(Text::Fill(LocalizeService::Instance->GetText("profile_renames_left"),
                                     {std::to_string(Identity::RenamesLeft())}));
}

void ProfileDialogControll::ShowRecord() {
    MedalRankNameTxt->SetText(Identity::RankText());
    MedalRankImg->SetSprite(ResourceManager::GetLargeRankMedal(Player().rankid(), Player().ranklevel()));
    WinningAnouTxt->SetText(Identity::AnnouncerLine());
    TrophicalNumberTxt->SetText(VellUtil::ConvertMoney(Player().trophyexp()));
    HighestTrophicalTxt->SetText(VellUtil::ConvertMoney(Player().trophyexphighest()));
    WinBattleNumberTxt->SetText(VellUtil::ConvertMoney(Player().totalwin()));
    CardFoundNumberTxt->SetText(
        OutOf(Player().equippedskintypes_size(), std::ssize(ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS)));
}

void ProfileDialogControll::ShowMostUsed() {
    const PlayerData& profile = *PlayerData::Instance;
    const PlayerData::TrackingInfos most = profile.GetMostDeploySoldiers(int(MostUsedEquipmentSlots.size()));
    for (size_t i = 0; i < MostUsedEquipmentSlots.size(); ++i) {
        CharacterSoldierKind card;
        if (i < most.size())
            card = profile.GetCard(SOLDIER_RACE(most[i].soldierrace()), SOLDIER_CLASS(most[i].soldierclass()));
        ShowOrHide(*MostUsedEquipmentSlots[i], card);
    }
}

void ProfileDialogControll::ShowArena() {
    const MINI_MAP arena = PlayerData::Instance->GetCurrentMap();
    MapTitleTxt->SetText(LocalizeService::Instance->GetText("Arena_name_" + std::to_string(int(arena) + 1)));
    MapIconImg->SetSprite(ResourceManager::GetMiniMapIcon(arena));
}

// Always the first deck, whichever is played with.
void ProfileDialogControll::ShowDeck() {
    int cost = 0, cards = 0;
    for (size_t slot = 0; slot < BattleDeskArray.size(); ++slot) {
        const CharacterSoldierKind stored = Decks::CardIn(0, int(slot));
        CharacterSoldierKind card = PlayerData::Instance->GetCard(stored.SoldierRace, stored.SoldierClass);
        card.CardUpgradeLevel = 1;
        ShowOrHide(*BattleDeskArray[slot], card);
        if (IsEmpty(card)) continue;
        cost += BattleDeskArray[slot]->Cost();
        ++cards;
    }
    AverageEnergyCostTxt->SetText(cards == 0 ? "" : Decks::CostText(float(cost) / float(cards)));
}

void ProfileDialogControll::AskForRank() {
    OnGetRank(-1);
    FirebaseModuleManagerController::Instance->RealtimeDatabase_GC->GetLeaderBoardRank([dialog = Ref(this)](int rank) {
        if (dialog) dialog->OnGetRank(rank);
    });
}

void ProfileDialogControll::OnGetRank(int rank) {
    RankNumberTxt->SetText(rank < 1 ? "N/A" : std::to_string(rank));
}

void ProfileDialogControll::PrepareShowDialog() {
    Tween::DropAll(transform());
    transform().SetLocalScale({1, 1, 1});
    srContent->SetVertical(1);
}

void ProfileDialogControll::ShowDialog(const Callback&, bool) {
    Tween::Scale(&object(), 1, POP_SECONDS).From(0).Ease(Ease::Linear);
}

void ProfileDialogControll::HideDialog(const Callback& callback, bool isAnim) {
    typed_.Stop();
    textInputFiled->Cancel();
    Tween::DropAll(transform());
    IDialogGUIPanel::HideDialog(callback, isAnim);
    Tween::Scale(&object(), 0, POP_SECONDS).From(1).Ease(Ease::Linear);
}

void ProfileDialogControll::OnButtonRandomWinningAnou() {
    AudioController::Instance->PlayButtonSound();
    Identity::DrawAnnouncer(Random::Shared());
    WinningAnouTxt->SetText(Identity::AnnouncerLine());
    MenuGUI().GetTabStartBattleGUI()->SetAnnouceText(WinningAnouTxt->Text());
    Tween::Scale(&WinningAnouTxt->object(), 1, 0.25f).From(0.7f).Ease(Ease::OutBack);
}

void ProfileDialogControll::OnBtnEditUserName() {
    if (!textInputFiled->HasFocus()) return;
    UserNameTxt->SetText(textInputFiled->Text());
}

void ProfileDialogControll::OnBtnCompleteEditUserName() {
    if (IsEnabled() && object().IsActive()) typed_ = StartRoutine(*this, TakeName());
}

// The touch that ended the typing may be the one that closes the dialog: then the old name stays.
Routine ProfileDialogControll::TakeName() {
    while (!Input::Touches().empty()) co_await NextFrame{};
    if (Identity::Rename(textInputFiled->Text())) {
        MenuGUI().RefreshTopGUI();
        MenuGUI().GetTabStartBattleGUI()->RefreshRankInfo();
        FirebaseModuleManagerController::Instance->RealtimeDatabase_GC->SubmitScoreToLeaderBoard(Player().trophyexp());
    }
    ShowName();
}
