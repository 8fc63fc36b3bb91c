// A year of all offers together. The player comes and goes, rises through levels and arenas, buys now and then, and
// his clock sometimes jumps back. The test keeps its own book of what was shown when.
#include <map>
#include <set>

#include "OfferWorld.h"
#include "design/ShopTables.h"
#include "quests/rules/DailyQuestController.h"
#include "shop/rules/Catalogue.h"
#include "shop/rules/DailyDealCountDownManager.h"
#include "shop/rules/DailyDeals.h"
#include "shop/rules/OffersOnSale.h"
#include "shop/rules/PackGrant.h"
#include "shop/rules/PackOffers.h"
#include "shop/rules/ShopCoinPromotionController.h"
#include "shop/rules/ShopGemPromotionController.h"
#include "shop/rules/ShopGoldenCardController.h"

namespace {

// The offers under test announce showings and withdrawals, which the Entry books record on their
// own. Poll compares the books with what the shop reports, so either side's mistake shows.
class YearOfOffers : public OfferWorld, public testing::WithParamInterface<int> {
protected:
    struct Entry {
        const char* name;
        int lasts, leastPause, mostPause;  // seconds; the pauses are those after an offer has run out
        int pauseAfterSale;
        int64_t awaitedFrom = 0;  // from then on the next one comes as soon as one fits the player
        bool isShown = false;
        // dueAt is the earliest moment for a withdrawal. endedAt is when the offer last ran out; a
        // sale resets it to 0, so no least pause applies.
        int64_t dueAt = 0, endedAt = 0;
        int showings = 0, expiries = 0, sales = 0;
    };

    YearOfOffers() {
        chance = Random(uint64_t(GetParam()));
        Object::Create("quests")->Add<DailyQuestController>()->Initialize();
        for (const AvatarShopItem& skin : DesignHelper::GetDesignAllShopAvatarSkinItem())
            PlayerData::Instance->UnlockCharacterCardPiece(skin.Kind, 1);
        Keep(*gems.offer, gemBook), Keep(*coins.offer, coinBook), Keep(*land.offer, landBook);
        Keep(*level.offer, levelBook);
        // The golden card is held to its day from both sides: not sooner than a day after the last
        // one, and, by ExpectNoneIsLate, no later than the first poll after that. nextGoldenDay
        // starts at 0, so the first poll must bring one.
        golden->Published.Add([this] {
            EXPECT_GE(now, nextGoldenDay) << "golden card";
            nextGoldenDay = now + DAY;
        });
    }

    void Keep(TimedOffer& offer, Entry& book) {
        offer.Published.Add([this, &book] {
            EXPECT_FALSE(book.isShown) << book.name << " is doubled";
            // When another land's pack takes over, withdrawal and publication share one moment.
            // The withdrawal has just set endedAt to now, which exempts the successor from the
            // 48-hour pause.
            const bool isSwap = &book == &landBook && now == book.endedAt;  // for the pack of another land
            if (!isSwap) EXPECT_GE(now, book.endedAt + book.leastPause) << book.name << " is back too soon";
            book.isShown = true, book.dueAt = now + book.lasts, ++book.showings;
        });
        offer.Withdrawn.Add([this, &book] {
            // A sale has already cleared isShown, so a withdrawal that follows it is ignored and
            // only offers that ran out unsold count as expiries.
            if (!std::exchange(book.isShown, false)) return;
            EXPECT_GE(now, book.dueAt) << book.name << " has ended too soon";
            book.endedAt = now, book.awaitedFrom = now + book.mostPause, ++book.expiries;
        });
    }
    // Call this before the purchase itself: a withdrawal during the purchase would otherwise be
    // booked as an early expiry. The next offer is awaited after 48 hours for coins, one hour for
    // level packs and at once for the others.
    void Sell(Entry& book) {
        book.isShown = false, book.endedAt = 0, book.awaitedFrom = now + book.pauseAfterSale, ++book.sales;
    }
    bool Wants(int percent) { return chance.Int(0, 100) < percent; }

    // Works out from the profile and the design tables whether an offer fits the player now. It is
    // late only if it is not shown, something fits and awaitedFrom has come.
    void ExpectNoneIsLate() const {
        const PlayerData& profile = *PlayerData::Instance;
        const auto isUnsold = [&](const auto& row) { return !soldOnce.contains(std::string(row.id_store)); };
        const bool coinsFit = std::ranges::any_of(design::Rows<design::coin_offer>(), [&](const auto& row) {
            return player->trophyexp() >= row.min_trophy_require && player->trophyexp() <= row.max_trophy_require &&
                   player->coin() <= row.max_user_coin_require;
        });
        const bool landFits = std::ranges::any_of(design::Rows<design::promo_land_pack>(), [&](const auto& row) {
            return row.land_require == int(profile.GetCurrentMap()) && isUnsold(row);
        });
        const bool levelFits = std::ranges::any_of(design::Rows<design::promo_exp_offer>(), [&](const auto& row) {
            // The pack recorded as current does not count as its own successor, so if it alone
            // fits, nothing is late.
            return player->level() >= row.min_offer_level_ && player->level() <= row.max_offer_level_ &&
                   isUnsold(row) && row.id_store != player->currentpromotionlevelpackshopitem().idstore();
        });
        const std::pair<const Entry&, bool> offers[] = {
            {gemBook, profile.RetriggerGemPromotion && player->level() >= 2},
            {coinBook, profile.RetriggerCoinPromotion && coinsFit},
            {landBook, landFits},
            {levelBook, levelFits}};
        for (const auto& [book, fits] : offers)
            EXPECT_TRUE(book.isShown || !fits || now < book.awaitedFrom) << book.name << " is late";
        EXPECT_LT(now, nextGoldenDay) << "the golden card is late";
    }

    void Poll() {
        gems->Poll(), coins->Poll(), land->Poll(), level->Poll(), golden->Poll(), deals->Poll(chance);
        ExpectNoneIsLate();
        // Must follow ExpectNoneIsLate, which reads these flags: while a flag is down, a missing
        // offer does not count as late.
        PlayerData::Instance->RetriggerCoinPromotion &= !coinBook.isShown;  // as the shop page does
        PlayerData::Instance->RetriggerGemPromotion &= !gemBook.isShown;

        EXPECT_EQ(coinBook.isShown, ShopCoinPromotionController::OnSale().has_value());
        EXPECT_EQ(gemBook.isShown, ShopGemPromotionController::OnSale().has_value());
        EXPECT_EQ(landBook.isShown, OffersOnSale::LandPack(true) != nullptr);
        EXPECT_EQ(levelBook.isShown, OffersOnSale::LevelPack(true) != nullptr);
        for (const Entry* book : {&coinBook, &gemBook, &levelBook})
            if (book->isShown) EXPECT_LT(now, book->dueAt) << book->name << " is overdue";
        // A land pack that shows again stays until there is a successor.
        if (player->currentpromotionlandpackshopitem().currentstate() == PACK_STATE::SHOWING)
            EXPECT_LT(now, landBook.dueAt);
        EXPECT_GT(DailyDeals::SecondsLeft(), 0);
        EXPECT_FALSE(DailyDeals::OnOffer().empty());
    }

    // soldOnce is kept for the whole year, so the insertion fails however far apart two sales of a
    // product are.
    void BuyPack(const std::string& product, Entry& book) {
        EXPECT_TRUE(soldOnce.insert(product).second) << product << " was on sale again";
        Sell(book);
        PackGrant::Grant(product, PackGrant::TermsOf(product, chance).value(), chance);
    }

    void GoShopping() {
        if (const auto item = ShopCoinPromotionController::OnSale();
            item && player->money() >= item->Price && Wants(10)) {
            Sell(coinBook);
            EXPECT_EQ(coins->Buy(*item), ShopCoinPromotionController::Sale::Bought);
            EXPECT_EQ(coins->Buy(*item), ShopCoinPromotionController::Sale::Over);
        }
        if (const auto item = ShopGemPromotionController::OnSale(); item && Wants(10)) {
            Sell(gemBook);
            EXPECT_EQ(DeliverGems(player->currentgempromotionitem()), item->Value);
        }
        if (const auto* pack = OffersOnSale::LandPack(true); pack && Wants(3))
            BuyPack(std::string(pack->idstore()), landBook);
        if (const auto* pack = OffersOnSale::LevelPack(true); pack && Wants(8))
            BuyPack(std::string(pack->idstore()), levelBook);
        // Buy stands last so that it is tried only when the skin is wanted. The prefix keeps the
        // skin's number apart from the pack products in the same set.
        if (const auto skin = OffersOnSale::GoldenAvatar(); skin && Wants(5) && ShopGoldenCardController::Buy(*skin))
            EXPECT_TRUE(soldOnce.insert("skin " + std::to_string(skin->ShopItemID)).second);

        const DailyDeals::Deal gift = DailyDeals::OnOffer().front();
        // The start time of the deals stands for the day, so a second successful gift under the
        // same start time fails.
        if (DailyDeals::Buy(gift) == DailyDeals::Outcome::Done)
            EXPECT_TRUE(daysWithGift.insert(player->timebeginshowdailydealiap()).second) << "two gifts in a day";
        EXPECT_GE(std::min(player->coin(), player->money()), 0);
    }

    // Gives the seconds to pass, negative when the clock is set back. A draw of 3 goes back by up
    // to two days, 5 stays away one to three weeks, 44 up to an hour, and 45 one to thirty hours.
    int DrawAbsence() {
        const int kind = chance.Int(0, 100);
        if (kind < 4) return -chance.Int(MINUTE, 2 * DAY);
        if (kind < 6) return chance.Int(7 * DAY, 21 * DAY);
        return kind < 45 ? chance.Int(MINUTE, HOUR) : chance.Int(HOUR, 30 * HOUR);
    }

    Watched<ShopGemPromotionController> gems{chance};
    Watched<ShopCoinPromotionController> coins{chance};
    Watched<LandPackOffer> land{chance};
    Watched<LevelPackOffer> level{chance};
    Watched<ShopGoldenCardController> golden{chance};
    Ref<DailyDealCountDownManager> deals = Object::Create("deals")->Add<DailyDealCountDownManager>();
    // The gem offer is first awaited a day after the start. The other books leave awaitedFrom at 0
    // and expect an offer as soon as one fits.
    Entry gemBook{"gem offer", DAY, 4 * HOUR, 4 * HOUR, 0, now + DAY};
    Entry coinBook{"coin offer", DAY, 4 * HOUR, 48 * HOUR, 48 * HOUR};
    Entry landBook{"land pack", DAY, 48 * HOUR, 143 * HOUR, 0};
    Entry levelBook{"level pack", 16 * HOUR, HOUR, HOUR, HOUR};
    int64_t nextGoldenDay = 0;
    std::set<std::string> soldOnce;
    std::set<int> daysWithGift;
};

TEST_P(YearOfOffers, EveryKindComesAndGoesOnTimeAndNothingIsSoldTwice) {
    constexpr int YEAR = 365 * DAY;
    const int64_t begin = now;
    // latest is the furthest moment reached, so a clock set back takes no levels or trophies from
    // the player.
    for (int64_t latest = now; now - begin < YEAR && !HasFailure(); latest = std::max(latest, now)) {
        // Computed in 64 bits, because a year of seconds times 3000 does not fit an int. Halfway
        // through, the player has level 7, 1500 trophies and map 2. The result stays below whole,
        // so the level does not pass 13.
        const auto share = [&](int whole) { return int((latest - begin) * whole / YEAR); };
        SCOPED_TRACE("day " + std::to_string((now - begin) / DAY));
        player->set_level(1 + share(13));
        player->set_trophyexp(share(3000));
        player->set_coin(chance.Int(0, 1500));
        PlayerData::Instance->SetCurrentMap(MINI_MAP(share(5)));

        Restart();
        DailyDealCountDownManager::CatchUp(chance);
        for (int polls = chance.Int(1, 6); polls > 0; --polls) {
            Poll();
            if (Wants(40)) GoShopping();
            Pass(chance.Int(1, 10 * MINUTE));
        }
        Pass(DrawAbsence());
    }

    // These floors keep the test from passing on a year in which too little happened to try the
    // rules.
    EXPECT_GT(gemBook.showings, 60);
    EXPECT_GT(coinBook.showings, 15);
    EXPECT_GT(golden.showings, 80);
    EXPECT_GT(daysWithGift.size(), 80u);
    for (const Entry* book : {&gemBook, &coinBook, &landBook, &levelBook}) EXPECT_GT(book->expiries, 0) << book->name;
    EXPECT_GT(std::min(gemBook.sales, coinBook.sales), 0);
    EXPECT_GT(landBook.sales + levelBook.sales, 0);
}

INSTANTIATE_TEST_SUITE_P(Seeds, YearOfOffers, testing::Values(1, 6, 14));

}  // namespace
