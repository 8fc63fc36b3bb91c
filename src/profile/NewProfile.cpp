/*
 * Builds the records that a new player starts from, and the empty ones that stand for an offer,
 * quest or chest not yet given. InitSavedPlayerData fills in the starting values and leaves the
 * rest to Repair at its end. It returns a plain value without id, name or title; PlayerData copies
 * that into its own storage and adds them.
 */
#include "profile/NewProfile.h"

#include "design/Cards.h"
#include "design/Progression.h"
#include "foundation/TimeService.h"
#include "profile/PlayerData.h"
#include "profile/ProfileRepair.h"
#include "save/StoredCard.h"

namespace {

constexpr int FIRST_GEMS = 200, FIRST_COINS = 1000;
constexpr int STARS_OF_FIRST_CHEST = 12;
constexpr int FIRST_LOGIN_REWARD_WAITS_SINCE = 2 * TimeService::HOUR_SECONDS;

}  // namespace

userdata::DailyDealShopItem InitDailyDealShopItem() {
    userdata::DailyDealShopItem item;
    item.set_shopitemid(userdata::DAILY_DEAL_NONE);
    return item;
}

userdata::DailyQuestData InitDailyQuestData() {
    userdata::DailyQuestData quest;
    // In these records -1 means nothing chosen. It is written out because a fresh record would
    // show the field's default instead, which could pass for a real entry.
    quest.set_id(-1);
    return quest;
}

userdata::DailyQuestChestData InitDailyQuestChestData() {
    userdata::DailyQuestChestData chest;
    chest.set_id(-1);
    return chest;
}

userdata::GemPromotionItemData InitGemPromotionItemData() {
    userdata::GemPromotionItemData item;
    item.set_cycleid(-1);
    item.set_gemid(-1);
    item.set_offerstep(-1);
    item.set_displayduration(-1);
    item.set_waitingduration(-1);
    item.set_firstpurchasegemid(-1);
    // Counting begins when the record is made, so one made earlier and kept has already used up
    // part of its time.
    item.set_timebegincount(TimeService::GetCurrentTimeStamp());
    return item;
}

// Serves both kinds of pack, which share no base beyond the message but have setters of the same
// names. A further kind must have these five fields.
template <class Pack>
static Pack EmptyPack(userdata::SHOP_ITEM_ID id) {
    Pack pack;
    pack.set_shopitemid(id);
    pack.set_promotionid(-1);
    pack.set_chesttypeid(-1);
    pack.set_currentstate(-1);
    pack.set_begintimecount(TimeService::GetCurrentTimeStamp());
    return pack;
}
userdata::PromotionLandPackShopItem InitPromotionLandPackShopItem() {
    return EmptyPack<userdata::PromotionLandPackShopItem>(userdata::PROMOTION_LAND_PACK);
}
userdata::PromotionLevelPackShopItem InitPromotionLevelPackShopItem() {
    return EmptyPack<userdata::PromotionLevelPackShopItem>(userdata::PROMOTION_LEVEL_PACK);
}

userdata::SavedPlayerData InitSavedPlayerData() {
    // Read once, so that the times set from it below agree to the second.
    const int now = TimeService::GetCurrentTimeStamp();
    userdata::SavedPlayerData player;

    player.set_level(1);
    *player.mutable_design_data() = DesignHelper::GetDesignPlayerData(1, 0);
    player.set_money(FIRST_GEMS);
    player.set_coin(FIRST_COINS);
    player.set_maxremainstaminaforenterbattle(DesignHelper::GetDesignMaxStaminaAtLevel(1));
    // Copied from the maximum, which must be set first: the player starts with full stamina.
    player.set_remainstaminaforenterbattle(player.maxremainstaminaforenterbattle());
    player.set_lastesttimegivestamina(now);
    player.set_lastestupdatefirebasestorgetime(now);
    player.set_currenttutorialstep(-1);
    player.add_unlockmap(static_cast<int>(MINI_MAP::HOLLY));
    player.set_ishighquality(true);
    player.set_isfirstshowrate(true);

    for (const ::CharacterSoldierKind& card : DesignHelper::GetDesignOriginalTeam()) {
        // Empty places in the team design are passed over. Each remaining card gets two records,
        // the card itself and its usage counter, added in the same pass so that both lists run in
        // the same order.
        if (card.SoldierRace == ::SOLDIER_RACE::NoneRace || card.SoldierClass == ::SOLDIER_CLASS::NoneClass) continue;
        WriteCard(card, *player.add_equippedskintypes());
        userdata::PlayerUsageUnit& usage = *player.add_usageunits();
        usage.set_soldierrace(static_cast<int>(card.SoldierRace));
        usage.set_soldierclass(static_cast<int>(card.SoldierClass));
    }
    for (const ::CharacterSoldierKind& card : ALL_AVAILABLE_CHARACTER_CARDS::DEFAULT_UNLOCK_GOLDEN_CHARACTERS)
        WriteCard(card, *player.add_unlockgoldenskintypes());
    player.add_unlockablestickersets(userdata::STICKER_GUNNER);
    player.add_unlockablestickersets(userdata::TEXT);

    player.set_dailycurrentday(1);
    player.set_dailycurrentvip(1);
    // The day of the login reward is dated two hours back: at a start at 7200, it began at 0.
    player.set_dailydatedaybegintimedata(now - FIRST_LOGIN_REWARD_WAITS_SINCE);
    player.set_timebegindailyquest(now);
    player.set_timebeginshowdailydealiap(PlayerData::GetDailyDealThreshHold());
    player.set_currentdaybegincountwinningchestreward(PlayerData::GetWinningChestThreshHold());
    player.set_breakwallchestmaxstep(STARS_OF_FIRST_CHEST);
    player.set_breakwallchestrewardid(-1);

    player.set_timebeginforfirstpromo(now);
    player.set_timebegincoinpromotionstate(now);
    player.set_currentcoinpromotionid(-1);
    player.set_shopcardgoldencurrentdaycount(-1);
    // The count of the golden shop card starts a full day in the past, with -1 as its day.
    player.set_shopcardgoldenbegincounttime(now - TimeService::DAY_SECONDS);
    player.set_prevusexptomebook(-1);
    player.set_prevusetrophytomebook(-1);

    // Comes last because it works on the filled record; the daily quests and other lists of fixed
    // length are not made above.
    Repair(player);  // makes the empty slots and the list of achievements
    // With its player id still empty, this record would not be accepted by the loader.
    // CreateNewPlayer sets the id before the first save.
    return player;
}
