/*
 * Shows the player's progress and purse, and changes them through the profile's own methods where
 * it can. Created pairs each row with plain functions, and Cheat calls Refresh after them, so
 * these functions update only what lies outside the panel: the top bar, the map, the rank and the
 * star chest. Most changes to land, rank and trophies meet in AddTrophies, which takes a
 * difference and not a new total.
 */
#include "debug/cheats/CheatDialogController.h"
#include "debug/rules/CheatedProfile.h"
#include "design/Progression.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "menu/home/StarChestPanel.h"
#include "menu/home/StartBattleTabGUINew.h"
#include "menu/rules/DailyChests.h"
#include "online/RemoteConfigController.h"
#include "quests/rules/DailyQuestController.h"
#include "shop/offers/ShopOffers.h"
#include "shop/rules/ShopGoldenCardController.h"

using cheats::File, cheats::Profile;

REGISTER_COMPONENT(GameCheatSlotController);

namespace {

StartBattleTabGUINew& Home() {
    return *StartBattleTabGUINew::Instance;
}

void SaveAndShowPurse() {
    Profile().SavePlayerData(false, true);
    MenuGUI().RefreshTopGUI();
}

void AddTrophies(int trophies, bool forceDownRank) {
    Profile().AddTrophyExp(trophies, forceDownRank);
    Profile().SavePlayerData(false, true);
}

void OnButtonAddLevel() {
    // Grants just the experience that is still missing: with 100 needed and 30 gathered, 70 is
    // added.
    Profile().IncreasePlayerXP(File().design_data().nextlevelexppoint() - File().levelxp());
    SaveAndShowPurse();
}

void OnButtonReduceLevel() {
    Profile().DecreasePlayerLevel(1);
    Profile().SavePlayerData(false, true);
}

// Moves the player by setting his trophies to the threshold of the land. With 650 trophies and a
// threshold of 400 the difference is -250, which is why forceDownRank is passed as true. A
// threshold below leastTrophies leaves everything as it is.
void MoveToLand(int land, int leastTrophies) {
    const int trophies = DesignHelper::GetTroyphyExpUnlockToMap(land);
    if (trophies < leastTrophies) return;
    AddTrophies(trophies - File().trophyexp(), true);
    Home().RefreshMap();
}

void OnButtonAddLand() {
    // Lands 0 to 2 can step up, so 3 is the highest one reached here. The least of 1 refuses a
    // land whose threshold is 0, which would otherwise take all trophies away.
    if (const int land = int(Profile().GetCurrentMap()); land <= 2) MoveToLand(land + 1, 1);
}

void OnButtonReduceLand() {
    // The least is 0 here, because going down may rightly end at a threshold of 0.
    if (const int land = int(Profile().GetCurrentMap()); land >= 1) MoveToLand(land - 1, 0);
}

void OnButtonAddRank() {
    AddTrophies(File().design_data().maxranktrophyxp() - File().trophyexp(), false);
}

void OnButtonReduceRank() {
    Profile().ReduceRank(1);
    Profile().SavePlayerData(false, true);
}

void OnButtonAddRankLevel() {
    const userdata::Ser_PlayerDesignData& design = File().design_data();
    // Rank level 0 climbs to the threshold of level 2 and rank level 1 to that of level 3, as the
    // stored level counts from 0. At any higher level the button does nothing.
    if (File().ranklevel() == 0)
        AddTrophies(design.minranktrophylevel_2() - File().trophyexp(), false);
    else if (File().ranklevel() == 1)
        AddTrophies(design.minranktrophylevel_3() - File().trophyexp(), false);
}

void OnButtonReduceRankLevel() {
    Profile().ReduceRankLevel(1);
    Profile().SavePlayerData(false, true);
}

// The product is formed in 64 bits and clamped before it is narrowed to int, so a large balance
// cannot wrap round. With a factor of 5 and a least of 10000, a balance of 1000 gives 10000 and
// one of 30000 gives 150000.
int Times(int factor, int64_t balance, int least) {
    return int(std::clamp<int64_t>(factor * balance, least, INT32_MAX));
}

void OnButtonAddCoin() {
    Profile().AddCoin(Times(5, File().coin(), 10000));
    SaveAndShowPurse();
}

void OnButtonReduceCoin() {
    // From 50000 on a fifth is taken, so 60000 loses 12000; below that the step is a flat 10000.
    // Both rules give 10000 at the border, so the step has no jump there.
    Profile().AddCoin(File().coin() >= 50000 ? -int(File().coin() / 5) : -10000);
    SaveAndShowPurse();
}

void OnButtonAddGem() {
    Profile().AddGems(Times(2, File().money(), 500));
    SaveAndShowPurse();
}

void OnButtonReduceGem() {
    // The same scheme as for coins, with its border at 500: 600 gems lose 120, and 300 lose 100.
    Profile().AddGems(File().money() >= 500 ? -int(File().money() / 5) : -100);
    SaveAndShowPurse();
}

// A step is a fifth of a threshold chosen by the present rank, so it grows with the player's
// progress. Rank 0 at level 0 uses 100 instead, which makes a step of 20.
int TrophyStep() {
    const userdata::Ser_PlayerDesignData& design = File().design_data();
    if (File().ranklevel() == 0) return (File().rankid() == 0 ? 100 : design.minranktrophyxp()) / 5;
    return (File().ranklevel() == 1 ? design.minranktrophylevel_2() : design.minranktrophylevel_3()) / 5;
}

void StepTrophies(int direction) {
    AddTrophies(direction * TrophyStep(), true);
    Home().RefreshRankInfo();
    Home().RefreshMap();
}
void OnButtonAddTrophyExp() {
    StepTrophies(1);
}
void OnButtonReduceTrophyExp() {
    StepTrophies(-1);
}

void ResetSave() {
    Profile().ResetPlayerData();
}

void OnBtnResetDailyQuest() {
    if (!DailyQuestController::Instance) return;
    DailyQuestController::Instance->BeginDay();  // its pages and its badge follow
    Profile().SavePlayerData(true, true);
}

void ShowAndSaveStarChest() {
    Home().starChest->RefreshBreakWallChestGift();
    Home().starChest->RefreshBreakWallChestInfo();
    Profile().SavePlayerData(true, true);
}

void OnBtnAddStar() {
    // Once the star chests are used up no star is added, and nothing is redrawn or saved.
    if (StarChest::IsUsedUp()) return;
    StarChest::AddStars(1);
    ShowAndSaveStarChest();
}

void OnBtnResetStarChest() {
    cheats::ForgetStarChests();
    ShowAndSaveStarChest();
}

void OnBtnGoToNextDay() {
    cheats::EndGoldenDay();
    MenuController::Instance->Offers->ShopGoldenCardController_GO->CheckGoldenCardState();
}

}  // namespace

void GameCheatSlotController::Created() {
    CheatPanel::Created();
    // Puts the reducing button first in each row, and returns the label that Refresh will write
    // to.
    const auto steps = [this](const char* name, void (*reduce)(), void (*add)()) {
        return AddRow(name, {Cheat("Less", "-", reduce), Cheat("More", "+", add)});
    };
    AddHeading("Player");
    LevelTxt = steps("Level", OnButtonReduceLevel, OnButtonAddLevel);
    LandTxt = steps("Land", OnButtonReduceLand, OnButtonAddLand);
    RankTxt = steps("Rank", OnButtonReduceRank, OnButtonAddRank);
    RankLvlTxt = steps("Rank level", OnButtonReduceRankLevel, OnButtonAddRankLevel);
    CoinTxt = steps("Coins", OnButtonReduceCoin, OnButtonAddCoin);
    GemTxt = steps("Gems", OnButtonReduceGem, OnButtonAddGem);
    TrophyExpTxt = steps("Trophies", OnButtonReduceTrophyExp, OnButtonAddTrophyExp);
    StarCountTxt = AddRow("Stars", {Cheat("More", "+", OnBtnAddStar)});
    StarChestCountTxt = AddRow("Star chests", {Cheat("Reset", "Reset", OnBtnResetStarChest)});
    GoldenAvatarDayTxt = AddRow("Golden day", {Cheat("More", "+", OnBtnGoToNextDay)});
    // These last two rows have no number to show, so they use plain actions without a Refresh and
    // drop the returned label.
    AddRow("Daily quests", {{"Reset", "New day", OnBtnResetDailyQuest}});
    AddRow("Saved game", {{"Reset", "Reset", ResetSave}});
}

void GameCheatSlotController::Refresh() {
    using std::to_string;
    LevelTxt->SetText(to_string(File().level()));
    LandTxt->SetText(to_string(int(Profile().GetCurrentMap())));
    RankTxt->SetText(to_string(File().rankid()));
    RankLvlTxt->SetText(to_string(File().ranklevel()));
    CoinTxt->SetText(to_string(File().coin()));
    GemTxt->SetText(to_string(File().money()));
    TrophyExpTxt->SetText(to_string(File().trophyexp()));
    StarChestCountTxt->SetText(to_string(File().breakwallchestrewardedcount()) + "/" +
                               to_string(RemoteConfigController::GetMaxStarChestPerDay()));
    StarCountTxt->SetText(to_string(File().breakwallchestcurrentstep()) + "/" +
                          to_string(File().breakwallchestmaxstep()));
    GoldenAvatarDayTxt->SetText(to_string(File().shopcardgoldencurrentdaycount()));
}
