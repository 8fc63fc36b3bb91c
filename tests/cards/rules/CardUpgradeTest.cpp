/*
 * Checks the rules for buying upgrades, talents and whole talent trees directly on the player
 * data, without any screen. The fixture puts one owned card into a chosen state and sets the
 * balance; a purchase then reports whether it was done, refused or too dear, and the stored values
 * are compared with what that answer implies. A second group covers player levels: how experience
 * is turned into levels one at a time, and how the gains shown for a level join up with those of
 * the next.
 */
#include "cards/rules/CardUpgrade.h"

#include "cards/rules/LevelUpGains.h"
#include "cards/rules/TalentChoice.h"
#include "design/Cards.h"
#include "design/NewPlayer.h"
#include "design/Talents.h"
#include "profile/ChangeProfile.h"

namespace {

using enum Payment;
using Tree = TalentBranchIndices;

const CharacterSoldierKind SWORDS{SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman};
// A new player does not have this card, so purchases for it must be refused whatever the balance.
const CharacterSoldierKind NOT_OWNED{SOLDIER_RACE::Undead, SOLDIER_CLASS::Dragon};

// The helpers change the player's stored data itself, so a test or a case in a loop has to set up
// what it depends on before it buys.
struct CardPurchases : NewPlayer {
    // The card is looked up and dereferenced, so it must already be among the player's cards. Left
    // out, the tree is all zeros, which means that no talent has been chosen.
    static void Own(int level, int pieces, const Tree& tree = {}) {
        PlayerData::StoredCard& card =
            ChangePart(*PlayerData::Instance->FindCard(SWORDS.SoldierRace, SWORDS.SoldierClass));
        card.set_cardupgradelevel(level);
        card.set_currentownedcardpieces(pieces);
        PlayerData::Instance->UnlockTalentTreeForSoldier(SWORDS.SoldierRace, SWORDS.SoldierClass, tree);
    }
    static Tree StoredTree() {
        return PlayerData::Instance->GetDataSoldierTalentBranchIndices(SWORDS.SoldierRace, SWORDS.SoldierClass);
    }
    // Takes the price from the design data for the card's stored level, so the cases vary only the
    // balance and the card, never the price.
    static CardUpgrade::Result Upgrade(const CharacterSoldierKind& card = SWORDS) {
        const auto stored = PlayerData::Instance->GetCard(card.SoldierRace, card.SoldierClass);
        return CardUpgrade::BuySoldier(card.SoldierRace, card.SoldierClass,
                                       DesignHelper::GetDesignSoldierUpgradeInfo(stored)._unlock_price);
    }
    const TalentPrices prices = *DesignHelper::GetDesignSoldierTalentUnlockPrice(SWORDS);
};

// Of 3 pieces the upgrade uses 2, and the 5 coins are spent to the last. The data must not be left
// dirty: coins, pieces and experience are already saved together when the call returns.
TEST_F(CardPurchases, AnUpgradeTakesCoinsAndPiecesAndGrantsItsExperienceInOneSave) {
    Own(1, 3);
    Player().set_coin(5);  // exactly its price
    const CardUpgrade::Result result = Upgrade();

    ASSERT_EQ(result.purchase, Done);
    EXPECT_FALSE(PlayerData::Instance->IsDataDirty());
    const CharacterSoldierKind card = PlayerData::Instance->GetCard(SWORDS.SoldierRace, SWORDS.SoldierClass);
    EXPECT_EQ(card.CardUpgradeLevel, 2);
    EXPECT_EQ(card.CurrentOwnedCardPieces, 1);
    EXPECT_EQ(Player().coin(), 0);
    EXPECT_EQ(Player().levelxp(), result.gain.xpBefore + 4);
}

// The whole record is compared in serialized form, so a change to a field that no case names would
// be found as well.
TEST_F(CardPurchases, AnUpgradeThatFailsChangesNothing) {
    struct Case {
        const char* name;
        CharacterSoldierKind card;
        int level, pieces, coins;
        Payment outcome;
    };
    const Case CASES[] = {{"a coin short", SWORDS, 1, 2, 4, TooDear},
                          {"a piece short", SWORDS, 1, 1, 999, Refused},
                          {"at the top", SWORDS, 13, 9999, 999999, Refused},
                          {"not owned", NOT_OWNED, 1, 9999, 999999, Refused}};
    for (const Case& c : CASES) {
        Own(c.level, c.pieces);
        Player().set_coin(c.coins);
        // Taken after the setup and just before the purchase, so that only the purchase can make a
        // difference.
        const std::string before = Player().SerializeAsString();
        EXPECT_EQ(Upgrade(c.card).purchase, c.outcome) << c.name;
        EXPECT_EQ(Player().SerializeAsString(), before) << c.name;
    }
}

// The upgrade from level 9 grants enough experience for several levels, but the purchase itself
// raises the player by one only, from 1 to 2. The rest is taken one level per call, until the
// experience left is below what the next level asks for.
TEST_F(CardPurchases, MuchExperienceIsTakenLevelByLevel) {
    Own(9, 9999);
    Player().set_coin(999999);
    const XpGain first = Upgrade().gain;
    EXPECT_TRUE(first.isLevelUp);
    EXPECT_EQ(first.levelBefore, 1);
    EXPECT_EQ(Player().level(), 2);

    const XpGain second = CardUpgrade::TakeNextLevel();
    EXPECT_TRUE(second.isLevelUp);
    EXPECT_EQ(second.levelBefore, 2);
    while (CardUpgrade::TakeNextLevel().isLevelUp) continue;
    EXPECT_LT(Player().levelxp(), Player().design_data().nextlevelexppoint());
}

TEST_F(CardPurchases, EachLevelBeginsWhereTheLastEnded) {
    // Starts at 3 because the level before it is looked at too, and 2 is the first level that can
    // be reached.
    for (int level = 3; level <= GAME_SETTING::MAX_PLAYER_LEVEL; ++level)
        for (size_t i = 0; i < 3; ++i) {
            const LevelUpGains::Value last = LevelUpGains::Of(level - 1).defenders[i].hitPoints;
            EXPECT_GT(last.increase, 0);
            EXPECT_EQ(last.increase, last.increment);
            EXPECT_EQ(LevelUpGains::Of(level).defenders[i].hitPoints.before, last.before + last.increase);
        }
}

// The argument is what is still missing from the goal, cut to a whole number: 7.9 leaves the value
// 7 short. The pairs run on the same value in this order. At -5 the goal is reached and not
// passed, and the later 9.0 must not take the value back below it.
TEST_F(CardPurchases, ACountNeverPassesTheNewLevel) {
    LevelUpGains::Value value = LevelUpGains::Of(2).defenders[0].hitPoints;
    const int goal = LevelUpGains::Of(3).defenders[0].hitPoints.before;
    for (const auto& [valueAdd, missing] : {std::pair{7.9f, 7}, {2.0f, 2}, {-5.0f, 0}, {9.0f, 0}}) {
        value.UpdateCounting(valueAdd);
        EXPECT_EQ(value.before, goal - missing) << valueAdd;
    }
}

// The middle entry of the tree belongs to talent level 2 and the last to level 3. There 0 means
// not chosen, 1 and 2 are the two sides, and 3 marks a choice that was reset and may be made again
// for nothing.
TEST_F(CardPurchases, ATalentIsPaidOnlyWhenItCanBeChosen) {
    const int two = prices.unlockLevel2, three = prices.unlockLevel3;
    struct Case {
        const char* name;
        Tree stored;
        TalentOption option;
        int coins;
        Payment outcome;
        Tree after;
        int coinsAfter;
    };
    // Choosing the true side stores 1, the false side 2. From {0, 2, 0} with one coin more than
    // the price, the second talent gives {0, 2, 1} and leaves 1 coin. Level 3 is refused while
    // level 2 is open, and so is the other side of a level already decided.
    const Case CASES[] = {
        {"the first", {}, {2, false}, two, Done, {0, 2, 0}, 0},
        {"the second", {0, 2, 0}, {3, true}, three + 1, Done, {0, 2, 1}, 1},
        {"a coin short", {}, {2, true}, two - 1, TooDear, {}, two - 1},
        {"the second first", {}, {3, true}, three, Refused, {}, three},
        {"the other side", {0, 1, 0}, {2, false}, two, Refused, {0, 1, 0}, two},
        {"free after a reset", {0, 3, 3}, {2, true}, 0, Done, {0, 1, 3}, 0},
        {"and so the second", {0, 1, 3}, {3, false}, 0, Done, {0, 1, 2}, 0},
    };
    for (const Case& c : CASES) {
        Own(1, 0, c.stored);
        Player().set_coin(c.coins);
        // The full price is passed even for the cases after a reset, so it is the stored 3 that
        // makes them free with 0 coins.
        EXPECT_EQ(TalentChoice::Choose(SWORDS, c.option, c.option.level == 2 ? two : three), c.outcome) << c.name;
        EXPECT_EQ(StoredTree(), c.after) << c.name;
        EXPECT_EQ(Player().coin(), c.coinsAfter) << c.name;
    }
    Player().set_coin(999999);
    EXPECT_EQ(TalentChoice::Choose(NOT_OWNED, {}, two), Refused);
}

// A chosen side turns into 3, while an entry that is still 0 stays 0: {0, 2, 0} becomes {0, 3, 0},
// so the talent never bought is not given away. A tree that was already reset is refused and costs
// no gems.
TEST_F(CardPurchases, AResetCostsGemsOnlyWhenThereIsSomethingToReset) {
    struct Case {
        Tree stored;
        int gems;
        Payment outcome;
        Tree after;
    };
    const Case CASES[] = {{{0, 1, 2}, prices.reset, Done, {0, 3, 3}},
                          {{0, 2, 0}, prices.reset, Done, {0, 3, 0}},
                          {{0, 3, 3}, prices.reset, Refused, {0, 3, 3}},
                          {{0, 1, 0}, prices.reset - 1, TooDear, {0, 1, 0}}};
    for (const Case& c : CASES) {
        Own(1, 0, c.stored);
        Player().set_money(c.gems);
        EXPECT_EQ(TalentChoice::Reset(SWORDS, prices.reset), c.outcome);
        EXPECT_EQ(StoredTree(), c.after);
        EXPECT_EQ(Player().money(), c.outcome == Done ? 0 : c.gems);
    }
}

// Sets both talent levels in one purchase, paid in stones instead of coins. The two failing calls
// come first and must leave the 5 stones untouched, or the third could not be paid.
TEST_F(CardPurchases, AWholeTreeCostsTalentStones) {
    Player().set_talentstone(5);
    EXPECT_EQ(TalentChoice::BuyTalent(6, SWORDS, {0, 1, 2}), TooDear);
    EXPECT_EQ(TalentChoice::BuyTalent(5, NOT_OWNED, {0, 1, 2}), Refused);
    EXPECT_EQ(TalentChoice::BuyTalent(5, SWORDS, {0, 1, 2}), Done);
    EXPECT_EQ(StoredTree(), (Tree{0, 1, 2}));
    EXPECT_EQ(Player().talentstone(), 0);
}

}  // namespace
