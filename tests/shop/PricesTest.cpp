// While the operator publishes other prices, the player pays what the button before him says.
#include <gtest/gtest.h>

#include <sstream>

#include "Script.h"
#include "design/GameDesignScriptableObject.h"
#include "design/Tables.h"
#include "dialogs/DialogController.h"
#include "engine/core/Content.h"
#include "engine/core/Files.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/RemoteConfigController.h"
#include "profile/ChangeProfile.h"
#include "shop/Belongings.h"

namespace {

// One row makes one parametrised run of both tests below. The name becomes part of the gtest name,
// so it must be unique and hold only letters, digits and underscores.
struct PricedCase {
    const char* name;
    const char* steps;  // from the menu to where only the last tap is missing
    const char* button;
    bool isFromTables;  // else the price was fixed when the offer was made
};

// A macro and not a constant, because the compiler joins only neighbouring literals into the one
// string that a constexpr row can point to.
#define IN_THE_SHOP "tab shop; wait 1; "
constexpr PricedCase PRICED[] = {
    {"CardUpgrade", "detail Swordman; wait 1", "InstantBuyBtn", true},
    {"Talent", "detail Swordman; wait 1; tap TalentBtn; wait 0.6; tap Talent2Left; wait 0.5", "BuyTalent", true},
    {"WonChest", "chest; chest; tap ChestSlot1", "Footer/Buy", true},
    {"RoyalChest", IN_THE_SHOP "scroll ShopRoyalChestItemSlot; tap ShopRoyalChestItemSlot", "Footer/Buy", true},
    {"Coins", IN_THE_SHOP "scroll ShopPremiumTradingItemSlot; tap ShopPremiumTradingItemSlot", "Footer/Buy", true},
    {"CoinOffer", IN_THE_SHOP "coin_offer 1 50; stall 0; tap CoinPromotionSlot", "Footer/Buy", true},
    {"GoldenSkin", IN_THE_SHOP "golden Cavalry; wait 0.5; scroll GoldenAvatarSlot; tap GoldenAvatarSlot", "Footer/Buy",
     true},
    {"DailyChest", IN_THE_SHOP "scroll Deal2; tap Deal2", "Footer/Buy", false},
    {"DailyPieces", IN_THE_SHOP "scroll Deal3; tap Deal3", "Footer/Buy", false},
};

// The shipped tables with everything at three times its price.
std::string DearTables() {
    // These are matched as whole column names, so a price column that gets another name in the
    // tables keeps its shipped price here and has to be added.
    constexpr std::string_view PRICES[] = {"price",       "coin_require", "talent_lv_2",
                                           "talent_lv_3", "reset_price",  "coin_per_piece",
                                           "cost_coin",   "cost_gem",     "unlock_hour"};
    std::istringstream lines(Content::Read("tables.txt").value());
    std::string tables;
    // Both variables live across lines. isPrice belongs to the table being read, and isHeader is
    // true only for the line right after a "table " line.
    std::vector<bool> isPrice;
    bool isHeader = false;
    for (std::string line; std::getline(lines, line); tables += "\n") {
        const bool isTable = line.starts_with("table ");
        if (isHeader) isPrice.clear();
        // The <= keeps empty cells at the end. For "a\t" the second pass starts at 2, the size of
        // the line, and yields an empty cell, so the tab is written back.
        for (size_t column = 0, begin = 0; begin <= line.size(); ++column) {
            const size_t end = std::min(line.find('\t', begin), line.size());
            std::string cell = line.substr(begin, end - begin);
            // A header cell counts up to its colon, so "price:int" would match "price". In later
            // rows a flagged cell has to be a number, or stoi throws. "12" becomes "36", and "1.5"
            // becomes "4.500000".
            if (isHeader)
                isPrice.push_back(std::ranges::count(PRICES, cell.substr(0, cell.find(':'))) > 0);
            else if (!isTable && column < isPrice.size() && isPrice[column])
                cell = cell.find('.') != cell.npos ? std::to_string(3 * std::stod(cell))
                                                   : std::to_string(3 * std::stoi(cell));
            tables += (column > 0 ? "\t" : "") + cell;
            begin = end + 1;
        }
        // Set only after the cells are done, so that the "table " line itself is copied unchanged
        // and the next one is read as the header.
        isHeader = isTable;
    }
    return tables;
}

class Prices : public testing::TestWithParam<PricedCase> {
protected:
    // The driver is a member and so exists before this body runs. Each case begins in the menu
    // with the same purse.
    Prices() {
        Script::Run(game, "menu; purse 90000 90000; upgradable Swordman 2 30");
        FirebaseModuleManagerController::Instance->RemoteConfig_GC->Activate({{"Find_match_bot_low_level", "0"}});
    }
    // As it comes in from the server.
    static void Publish() {
        // The file goes first, so that the new tables are already in place when the flag asks for
        // them.
        Files::Write(GameDesignScriptableObject::Download(), DearTables());
        GameDesignScriptableObject::Instance->SetNeedUpdateFromAssetBundle();
    }
    int PriceOnButton() {
        game.WaitFor(GetParam().button);
        std::string text = game.TextOf(GetParam().button);  // its first number: 1,400
        text.erase(0, text.find_first_of("0123456789"));
        // Without a further sign find_first_not_of gives npos, and min then keeps the whole rest.
        text.resize(std::min(text.size(), text.find_first_not_of("0123456789,")));
        std::erase(text, ',');
        // The leading zero lets a text without digits come out as 0 where stoi would throw.
        // "01400" is still read as 1400.
        return std::stoi("0" + text);
    }
    // Says the price.
    int Buy() {
        const int shown = PriceOnButton();
        // The sums start with what is owned, gain what the purchase brings and lose what is owned
        // afterwards, which leaves the amount paid. With 90000 coins, a price of 1400 and a reward
        // of 500 coins, 90000 + 500 - 89100 = 1400.
        int64_t coins = Belongings().coins, gems = Belongings().gems;
        // Older news would be counted as rewards of this purchase.
        ChangeProfile().clear_waitingnews();
        game.Tap(GetParam().button);
        for (const auto& news : PlayerData::Instance->PlayerDataFile->waitingnews())
            for (const auto& reward : news.rewards()) {
                if (reward.item().id() == userdata::RewardItem::COIN) coins += reward.item().value();
                if (reward.item().id() == userdata::RewardItem::GEM) gems += reward.item().value();
            }
        coins -= Belongings().coins, gems -= Belongings().gems;
        // A button without a number reads as 0 and would agree with a tap that takes nothing.
        EXPECT_GT(shown, 0);
        // The currency that was not used comes out as 0, so the larger difference is the price.
        EXPECT_EQ(std::max(coins, gems), shown);
        return shown;
    }
    Driver game;
};

TEST_P(Prices, StayWhileTheyAreOnTheScreen) {
    Script::Run(game, GetParam().steps);
    const int before = PriceOnButton();
    Publish();
    game.Wait(0.5f);
    // Two things are checked: the button still shows the old number, and Buy compares that number
    // with what left the purse.
    EXPECT_EQ(Buy(), before);
}

TEST_P(Prices, AreNewAfterASearchThatWasBrokenOff) {
    Script::Run(game, GetParam().steps);
    const int before = PriceOnButton();
    DialogController::Instance->HideAllDialog({}, false);
    Publish();
    bool isTaken = false;
    // The search for a battle is where the new tables are taken, so the test waits for this signal
    // before it cancels.
    GameDesignScriptableObject::Instance->Taken.Add([&] { isTaken = true; });
    Script::Run(game, "tab battle; wait 1; tap FightBtn");
    game.WaitUntil([&] { return isTaken; }, "the new tables");
    Script::Run(game, "wait 0.5; tap CancelSearchBtn; wait 2");
    Script::Run(game, GetParam().steps);
    const int after = Buy();
    // Both sides are booleans. A price from the tables must have risen, as from 1400 to 4200, and
    // a price fixed with its offer must not have.
    EXPECT_EQ(after > before, GetParam().isFromTables);
}

INSTANTIATE_TEST_SUITE_P(Shop, Prices, testing::ValuesIn(PRICED), [](const auto& info) { return info.param.name; });

}  // namespace
