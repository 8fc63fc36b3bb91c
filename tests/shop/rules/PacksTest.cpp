/*
 * Follows the land and level packs through their lives: shown, cooling down, shown again, replaced
 * or bought. The fixture turns what the offers tell into a string of plus and minus signs, and
 * After moves the clock, polls one offer and returns the signs that came. The state itself lives
 * in the player's profile, which the offers, OffersOnSale and PackGrant share, so a grant can end
 * a showing. Most tests step to one second before a limit and then across it.
 */
#include <set>

#include <gmock/gmock.h>

#include "OfferWorld.h"
#include "design/Cards.h"
#include "design/EditedTables.h"
#include "profile/ChangeProfile.h"
#include "profile/RewardCards.h"
#include "quests/rules/DailyQuestController.h"
#include "shop/rules/OffersOnSale.h"
#include "shop/rules/PackGrant.h"
#include "shop/rules/PackOffers.h"

using testing::ElementsAre;

class Packs : public OfferWorld {
protected:
    Packs() {
        Object::Create("quests")->Add<DailyQuestController>();
        // Both offers write to the same string, so After must empty it on each call.
        for (TimedOffer* offer : std::initializer_list<TimedOffer*>{land.get(), level.get()}) {
            offer->chance = &chance;
            offer->ReadTimings();
            offer->Published.Add([this] { told += "+"; });
            offer->Withdrawn.Add([this] { told += "-"; });
        }
    }

    const auto& Land() const { return player->currentpromotionlandpackshopitem(); }
    const auto& Level() const { return player->currentpromotionlevelpackshopitem(); }
    static void Reach(int arena) { PlayerData::Instance->SetCurrentMap(MINI_MAP(arena)); }

    // What the offer tells at its first poll after that time: + published, - withdrawn.
    std::string After(int seconds, const Ref<TimedOffer>& offer) {
        Pass(seconds);
        offer->Poll();
        // Takes the signs and leaves the string empty, so the next call reports nothing old.
        return std::exchange(told, {});
    }
    // Brings the land pack to its second showing. Pauses last at most 143 hours, so after 144 the
    // pack must be back whatever pause was drawn. A failed ASSERT leaves just this helper, and the
    // test itself goes on.
    void ShowLandPackAgain() {
        After(0, land), After(24 * HOUR, land);
        ASSERT_EQ(After(144 * HOUR, land), "+");
    }

    Ref<LandPackOffer> land = Object::Create("land")->Add<LandPackOffer>();
    Ref<LevelPackOffer> level = Object::Create("level")->Add<LevelPackOffer>();
    std::string told;
};

// The level pack starts at step 6 and the land pack at step 8. An empty string at the later steps
// means that nothing new is told, not that the pack has gone.
TEST_F(Packs, TheLevelPackBeginsTwoLessonsBeforeTheLandPack) {
    Reach(1);
    const std::tuple<int, const char*, const char*> cases[] = {{5, "", ""}, {6, "+", ""}, {7, "", ""}, {8, "", "+"}};
    for (const auto& [step, ofLevel, ofLand] : cases) {
        player->set_currenttutorialstep(step);
        EXPECT_EQ(After(0, level), ofLevel) << step;
        EXPECT_EQ(After(0, land), ofLand) << step;
    }
}

// A showing lasts 24 hours. The pause is drawn when the showing ends and kept in the profile in
// hours.
TEST_F(Packs, ALandPackShowsForADayAndComesBackWithinAWeek) {
    EXPECT_EQ(After(0, land), "") << "the first land has no pack";
    Reach(1);
    ASSERT_EQ(After(0, land), "+");
    EXPECT_EQ(std::tuple(Land().idstore(), Land().chestname()), std::tuple("cf_promo_land_1", "lightning chest"));
    EXPECT_EQ(After(23 * HOUR, land), "");
    EXPECT_EQ(land->GetTimeString(), "Ends in 01:00:00");
    EXPECT_EQ(After(HOUR - 1, land), "");

    std::set<int> pauses;
    for (int round = 0; round < 600; ++round) {
        // 23 hours and then an hour less a second have already passed, so the first showing needs
        // one more second to end. Later rounds begin right at publication and need the whole 24
        // hours.
        ASSERT_EQ(After(round == 0 ? 1 : 24 * HOUR, land), "-");
        pauses.insert(player->landpacktimenextshow());
        ASSERT_EQ(After(player->landpacktimenextshow() * HOUR - 1, land), "");
        ASSERT_EQ(After(1, land), "+");
        ASSERT_EQ(Land().currentstate(), PACK_STATE::SHOWING_AGAIN);
    }
    // The shortest and the longest pause: from two days up to an hour less than six. The 600
    // rounds are there so that both ends come up.
    EXPECT_EQ(std::pair(*pauses.begin(), *pauses.rbegin()), std::pair(48, 143));
}

// These settings are minutes taken off the built-in lengths: 60 turn the 16 hours of a level pack
// into 15, and 30 take half an hour off the land pack's day.
TEST_F(Packs, RemoteSettingsShortenShowingsAndPauses) {
    remote->Activate({{"Promo_Land_Pack_ReduceTimeAvailable", "30"},
                      {"Promo_Land_Pack_ReduceWaitingDuration", "90"},
                      {"Promo_Level_Pack_ReduceTimeAvailable", "60"}});
    // The constructor has already read the timings, so the new settings have to be read again.
    land->ReadTimings(), level->ReadTimings();
    Reach(1);
    After(0, land), After(0, level);
    EXPECT_EQ(level->GetTimeAvailable(), 15 * HOUR);
    ASSERT_EQ(After(24 * HOUR - 1800, land), "-");
    // Replaces the pause that was drawn by a known one. The reduction of 90 minutes counts as one
    // whole hour here, so 48 hours become 47.
    player->set_landpacktimenextshow(48);
    EXPECT_EQ(After(47 * HOUR - 1, land), "");
    EXPECT_EQ(After(1, land), "+");
}

// In its own land a pack needs no luck; in a higher land rate_offer_at_higher_land decides. The
// edits put packs 1 and 2 both in land 3 and set the rates of packs 0 and 1 to 0 and 100.
TEST_F(Packs, TheLandsOwnPackComesFirstAndLowerOnesByChance) {
    const EditedTables tables({{"promo_land_pack", 0, "rate_offer_at_higher_land", "0"},
                               {"promo_land_pack", 1, "land_require", "3"},
                               {"promo_land_pack", 1, "rate_offer_at_higher_land", "100"}});
    const auto picks = [&] {
        std::set<int> ids;
        for (int i = 0; i < 300; ++i) ids.insert(land->GetNewPromotionLandPackItem().promotionid());
        return ids;
    };
    Reach(3);
    EXPECT_THAT(picks(), ElementsAre(2)) << "the later of two";
    Reach(4);
    EXPECT_THAT(picks(), ElementsAre(1)) << "0 never wins, 100 always";
    player->add_promotionlandpackowneditems(1);
    // With pack 1 owned, pack 2 has its own chance, and -1 is the result when no pack wins.
    EXPECT_THAT(picks(), ElementsAre(-1, 2));
}

// After its second showing a pack gives way to another one, if there is one. An unseen pack
// follows in the same poll, hence minus and plus together.
TEST_F(Packs, AnotherLandPackFollowsASecondShowing) {
    Reach(1);
    ShowLandPackAgain();
    Reach(0);
    // The 24 hours are over, but with no pack for land 0 the old one stays on show.
    EXPECT_EQ(After(24 * HOUR, land), "") << "it stays while there is no other";
    Reach(2);
    EXPECT_EQ(After(0, land), "-+");
    EXPECT_EQ(std::pair(Land().promotionid(), Land().currentstate()), std::pair(1, int(PACK_STATE::SHOWING)));

    ShowLandPackAgain();
    // Marks pack 2 as shown before. It then becomes the current pack without being published and
    // has to wait 4 hours first.
    player->add_promotionlandpackshoweditems(2);
    Reach(3);
    EXPECT_EQ(After(24 * HOUR, land), "-") << "one that was shown before waits";
    EXPECT_EQ(std::pair(Land().promotionid(), player->landpacktimenextshow()), std::pair(2, 4));
}

// EndCoolDown answers false both while the pack is still showing and when the land has nothing to
// put in its place. In the second case pack 0 stays in its cool-down, untouched.
TEST_F(Packs, ANewLandEndsTheCoolDownOnlyIfItHasAPack) {
    Reach(1);
    After(0, land);
    EXPECT_FALSE(land->EndCoolDown());
    After(24 * HOUR, land);
    Reach(0);
    EXPECT_FALSE(land->EndCoolDown());
    EXPECT_EQ(std::pair(Land().promotionid(), Land().currentstate()), std::pair(0, int(PACK_STATE::COOL_DOWN)));
    Reach(2);
    EXPECT_TRUE(land->EndCoolDown());
    // The new pack gets a full day, whatever was left of the pause.
    EXPECT_EQ(land->GetTimeAvailable(), 24 * HOUR);
}

// The pack shown last is never the next one, so at a level with a single pack even 100 hours bring
// nothing until the level changes.
TEST_F(Packs, TwoLevelPacksInARowDiffer) {
    // Takes the pop-up that is due at the start, so that the next true can come only from the
    // first pack's publication.
    EXPECT_TRUE(LevelPackOffer::TakePopUp());
    ASSERT_EQ(After(0, level), "+");
    EXPECT_TRUE(LevelPackOffer::TakePopUp()) << "once more for the first pack";
    EXPECT_EQ(After(16 * HOUR - 1, level), "");
    EXPECT_EQ(After(1, level), "-");
    EXPECT_EQ(After(100 * HOUR, level), "") << "this level has no other";

    player->set_level(4);
    // The pause ran out long ago during the 100 hours, so a new level brings its pack at the next
    // poll.
    EXPECT_EQ(After(0, level), "+");
    EXPECT_FALSE(LevelPackOffer::TakePopUp());
    player->set_level(7);
    EXPECT_EQ(After(16 * HOUR, level), "-");
    // The pause is rounded up to whole hours: after 3599 seconds there is nothing, and the next
    // second brings the pack.
    EXPECT_EQ(After(HOUR - 1, level), "") << "four minutes are a whole hour";
    EXPECT_EQ(After(1, level), "+");
    EXPECT_EQ(Level().name(), "commander pack");
}

TEST_F(Packs, OnlyWhatIsStillSoldAndOfUseIsOffered) {
    Reach(1);
    After(0, land), After(0, level);
    const auto areOffered = [] {
        return std::pair(bool(OffersOnSale::LandPack(true)), bool(OffersOnSale::LevelPack(true)));
    };
    EXPECT_EQ(areOffered(), std::pair(true, true));
    {
        // The pack on show keeps its product id, which the edited table no longer lists. That is
        // enough to take the land pack off sale while the level pack stays.
        const EditedTables withdrawn{{{"promo_land_pack", 0, "id_store", "cf_promo_land_9"}}};
        EXPECT_EQ(areOffered(), std::pair(false, true));
    }
    // With each card at level 13 no piece is of use, and both packs go, although the tables list
    // them.
    for (const CharacterSoldierKind& card : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS) {
        PlayerData::Instance->UnlockCharacterCardPiece(card, 1);
        ChangePart(*PlayerData::Instance->FindCard(card.SoldierRace, card.SoldierClass)).set_cardupgradelevel(13);
    }
    EXPECT_EQ(areOffered(), std::pair(false, false));
}

// The rows build on each other. The first two buy packs that are not on show and leave both
// showings alone; the last two buy the ones on show and end them, the land pack in NONE and the
// level pack in COOL_DOWN.
TEST_F(Packs, ThePackThatWasPaidForArrivesWhateverIsOnSale) {
    Reach(1);
    After(0, land), After(0, level);
    struct Case {
        const char* productId;
        int coins, gems, pieces, landState, levelState;
    };
    constexpr Case CASES[] = {
        {"cf_promo_land_3", 10000, 0, 280, PACK_STATE::SHOWING, PACK_STATE::SHOWING},
        {"cf_promo_exp_3", 4000, 300, 222, PACK_STATE::SHOWING, PACK_STATE::SHOWING},
        {"cf_promo_land_1", 1000, 0, 125, PACK_STATE::NONE, PACK_STATE::SHOWING},
        {"cf_promo_exp_1", 2000, 100, 125, PACK_STATE::NONE, PACK_STATE::COOL_DOWN},
    };
    for (const Case& c : CASES) {
        SCOPED_TRACE(c.productId);
        const int64_t coins = player->coin(), gems = player->money();
        // value() throws if the product is not a pack, so a wrong id ends the test here.
        const userdata::OrderTerms terms = PackGrant::TermsOf(c.productId, chance).value();
        const BoughtPack pack = PackGrant::Grant(c.productId, terms, chance);
        // The chest may hold coins besides pieces. They are counted apart, because the coins in
        // the table above are those of the pack alone.
        int pieces = 0, chestCoins = 0;
        for (const auto& [item, before] : pack.chest)
            (DesignHelper::RarityOfPieces(item.id()) ? pieces : chestCoins) += item.value();
        EXPECT_EQ(pieces, c.pieces);
        EXPECT_EQ(player->coin() - coins, c.coins + chestCoins);
        EXPECT_EQ(player->money() - gems, c.gems);
        EXPECT_EQ(std::pair(Land().currentstate(), Level().currentstate()), std::pair(c.landState, c.levelState));
    }
    // Ids in the order of purchase. They count from 0, so cf_promo_land_3 is pack 2.
    EXPECT_THAT(player->promotionlandpackowneditems(), ElementsAre(2, 0));
    EXPECT_THAT(player->promotionlevelpackowneditems(), ElementsAre(2, 0));
    EXPECT_EQ(After(200 * HOUR, land) + After(0, level), "");
    for (const char* other : {"", "cf_gem_1"}) EXPECT_FALSE(PackGrant::TermsOf(other, chance)) << other;
}
