#include "shop/rules/PackOffers.h"

#include <algorithm>

#include "foundation/TimeService.h"
#include "foundation/TutorialSteps.h"
#include "online/RemoteConfigController.h"
#include "profile/ChangeProfile.h"
#include "profile/NewProfile.h"
#include "shop/rules/Offers.h"

REGISTER_COMPONENT(LandPackOffer);
REGISTER_COMPONENT(LevelPackOffer);

using userdata::PromotionLandPackShopItem;
using userdata::PromotionLevelPackShopItem;

namespace {

// From the start of one showing of a land pack to the next: three days to a week.
constexpr int LAND_PACK_LEAST_HOURS = 72, LAND_PACK_MOST_HOURS = 168;
constexpr int HOURS_BEFORE_OTHER_LAND_PACK = 4;

const PromotionLandPackShopItem& SavedLandPack() {
    return PlayerData::Instance->PlayerDataFile->currentpromotionlandpackshopitem();
}
PromotionLandPackShopItem& ChangeLandPack() {
    return *ChangeProfile().mutable_currentpromotionlandpackshopitem();
}

const PromotionLevelPackShopItem& SavedLevelPack() {
    return PlayerData::Instance->PlayerDataFile->currentpromotionlevelpackshopitem();
}
PromotionLevelPackShopItem& ChangeLevelPack() {
    return *ChangeProfile().mutable_currentpromotionlevelpackshopitem();
}

void BeginPackState(auto& pack, int state) {
    pack.set_currentstate(state);
    pack.set_begintimecount(TimeService::GetCurrentTimeStamp());
}

int SecondsLeftOfPack(int begin, int hours, int lessMinutes) {
    const int end = TimeService::AddMinutes(TimeService::AddHours(begin, hours), -lessMinutes);
    return end - TimeService::GetCurrentTimeStamp();
}

// Packs wait in whole hours, whatever the minutes of their settings.
int MinutesInPackState(const auto& pack) {
    return TimeService::GetTotalHoursFromNow(pack.begintimecount()) * 60;
}

}  // namespace

// ---- land pack ----

void LandPackOffer::ReadTimings() {
    const auto remote = RemoteConfigController::GetLandPackPromotionInfos();
    ReduceTimeAvailable = remote.ReduceTimeAvailable;
    ReduceWaitingDuration = remote.ReduceWaitingDuration;
    UseTimings("land pack promotion",
               {{"ReduceTimeAvailable", ReduceTimeAvailable}, {"ReduceWaitingDuration", ReduceWaitingDuration}},
               remote.UpdateDuration);
}

int LandPackOffer::GetTimeAvailable() const {
    const PromotionLandPackShopItem& pack = SavedLandPack();
    return SecondsLeftOfPack(pack.begintimecount(), pack.normalshowduration(), ReduceTimeAvailable);
}

void LandPackOffer::CheckPromotionLandPackState() {
    if (!IsTutorialPast(TUTORIAL_MAIN_STEP::BATTLE_5)) return;
    switch (SavedLandPack().currentstate()) {
        case PACK_STATE::NONE: return PickFirst();
        case PACK_STATE::SHOWING:
            if (!CountDown()) BeginCoolDown(DrawCoolDown());
            return;
        case PACK_STATE::COOL_DOWN:
            if (IsCoolDownOver() && EndCoolDown()) Publish();
            return;
        case PACK_STATE::SHOWING_AGAIN:
            if (!CountDown()) PickAfterShowingAgain();
            return;
    }
}

void LandPackOffer::PickFirst() {
    const PromotionLandPackShopItem pack = GetNewPromotionLandPackItem();
    if (pack.promotionid() < 0) return;
    const bool isFirstShow = PlayerData::Instance->IsPromotionLandPackFirstShow(pack.promotionid());
    ChangeLandPack() = pack;
    BeginPackState(ChangeLandPack(), isFirstShow ? PACK_STATE::SHOWING : PACK_STATE::SHOWING_AGAIN);
    if (isFirstShow) Publish();
}

void LandPackOffer::PickAfterShowingAgain() {
    const PromotionLandPackShopItem pack = GetNewPromotionLandPackItem();
    if (pack.promotionid() < 0) return;
    if (pack.promotionid() == SavedLandPack().promotionid()) return BeginCoolDown(DrawCoolDown());

    ChangeLandPack() = pack;
    if (!PlayerData::Instance->IsPromotionLandPackFirstShow(pack.promotionid()))
        return BeginCoolDown(HOURS_BEFORE_OTHER_LAND_PACK);
    BeginPackState(ChangeLandPack(), PACK_STATE::SHOWING);
    Withdraw();  // the old pack's button goes with it
    Publish();
}

int LandPackOffer::DrawCoolDown() {
    const int shown = SavedLandPack().normalshowduration();
    return chance->Int(LAND_PACK_LEAST_HOURS - shown, LAND_PACK_MOST_HOURS - shown);
}

void LandPackOffer::BeginCoolDown(int hours) {
    ChangeProfile().set_landpacktimenextshow(hours);
    BeginPackState(ChangeLandPack(), PACK_STATE::COOL_DOWN);
    Withdraw();
}

bool LandPackOffer::IsCoolDownOver() const {
    const int64_t hours = PlayerData::Instance->PlayerDataFile->landpacktimenextshow();
    return MinutesInPackState(SavedLandPack()) >= hours * 60 - ReduceWaitingDuration;
}

bool LandPackOffer::EndCoolDown() {
    if (SavedLandPack().currentstate() != PACK_STATE::COOL_DOWN) return false;
    const PromotionLandPackShopItem pack = GetNewPromotionLandPackItem();
    if (pack.promotionid() < 0) return false;
    ChangeLandPack() = pack;
    BeginPackState(ChangeLandPack(), PACK_STATE::SHOWING_AGAIN);
    return true;
}

PromotionLandPackShopItem LandPackOffer::GetNewPromotionLandPackItem() {
    const PlayerData& profile = *PlayerData::Instance;
    const int land = static_cast<int>(profile.GetCurrentMap());
    auto packs = DesignHelper::GetDesignAllAvailablePromotionLandPackItems(land);
    std::erase_if(packs, [&](const auto& pack) { return profile.IsPromotionLandPackPurchased(pack.promotionid()); });

    PromotionLandPackShopItem* picked = nullptr;
    for (PromotionLandPackShopItem& pack : packs)
        if (pack.landrequire() == land) picked = &pack;
    for (PromotionLandPackShopItem& pack : packs)
        if (!picked && pack.appearrateathigherland() >= chance->Int(1, 101)) picked = &pack;
    if (!picked) return InitPromotionLandPackShopItem();

    const ChestDesignInfo chest =
        DesignHelper::GetDesignPromotionLandPackRewardItem(picked->rewardtreasure(), land, *chance);
    picked->mutable_rewarditems()->Assign(chest._reward_item_list.begin(), chest._reward_item_list.end());
    picked->set_chesttypeid(chest._chest_type_id);
    picked->set_chestname(std::string(DesignHelper::GetRewardUnlocalizeChestNameFromID(chest._chest_type_id)));
    picked->set_currentstate(PACK_STATE::SHOWING);
    picked->set_begintimecount(TimeService::GetCurrentTimeStamp());
    return *picked;
}

// ---- level pack ----

bool LevelPackOffer::TakePopUp() {
    PlayerData& profile = *PlayerData::Instance;
    if (!profile.PlayerDataFile || !IsTutorialPast(TUTORIAL_MAIN_STEP::BATTLE_4 - 1)) return false;
    return !std::exchange(profile.hasShowOffer, true);
}

void LevelPackOffer::ReadTimings() {
    const auto remote = RemoteConfigController::GetLevelPackPromotionInfos();
    TimeWaitingForNewPack = remote.TimeWaitingForNewPack;
    ReduceTimeAvailable = remote.ReduceTimeAvailable;
    UseTimings("level pack promotion",
               {{"TimeWaitingForNewPack", TimeWaitingForNewPack}, {"ReduceTimeAvailable", ReduceTimeAvailable}},
               remote.UpdateDuration);
}

int LevelPackOffer::GetTimeAvailable() const {
    const PromotionLevelPackShopItem& pack = SavedLevelPack();
    return SecondsLeftOfPack(pack.begintimecount(), pack.hoursduration(), ReduceTimeAvailable);
}

void LevelPackOffer::CheckPromotionLevelPackState() {
    if (!IsTutorialPast(TUTORIAL_MAIN_STEP::BATTLE_4 - 1)) return;
    switch (SavedLevelPack().currentstate()) {
        case PACK_STATE::NONE: return ShowNewPack();
        case PACK_STATE::SHOWING:
            if (CountDown()) return StillOnSale();
            BeginPackState(ChangeLevelPack(), PACK_STATE::COOL_DOWN);
            return Withdraw();
        case PACK_STATE::COOL_DOWN:
            if (MinutesInPackState(SavedLevelPack()) >= TimeWaitingForNewPack) ShowNewPack();
            return;
    }
}

void LevelPackOffer::ShowNewPack() {
    const PromotionLevelPackShopItem pack = GetNewPromotionLevelPackItem();
    if (pack.promotionid() < 0) return;
    if (SavedLevelPack().currentstate() == PACK_STATE::NONE) PlayerData::Instance->hasShowOffer = false;
    ChangeLevelPack() = pack;
    BeginPackState(ChangeLevelPack(), PACK_STATE::SHOWING);
    Publish();
}

PromotionLevelPackShopItem LevelPackOffer::GetNewPromotionLevelPackItem() {
    const PlayerData& profile = *PlayerData::Instance;
    const auto packs = DesignHelper::GetDesignAllAvailablePromotionLevelPackItems(
        profile.PlayerDataFile->level(), static_cast<int>(profile.GetCurrentMap()), *chance);
    return packs.empty() ? InitPromotionLevelPackShopItem() : packs[size_t(chance->Int(0, int(packs.size())))];
}
