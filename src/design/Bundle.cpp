/*
 * Checks that a bundle just read keeps what the readers of its tables rely on. FindFault hands it
 * to a Check, whose Run takes one group of tables after the other and returns the first complaint,
 * or nothing if all hold. At and Each fetch rows and note the table and position, from which Need
 * builds its message, so a row must be fetched before it is judged. The checks go on after a
 * fault, though only the first is kept, so later ones must bear tables that already failed.
 * IdInName turns numbered names into indices from 0.
 */
#include "design/Bundle.h"

#include <array>

#include "design/CardTables.h"
#include "design/ChestTables.h"
#include "design/Chests.h"
#include "design/Parameters.h"
#include "design/QuestTables.h"
#include "design/ShopTables.h"
#include "engine/core/Text.h"
#include "foundation/Enums.h"

namespace design {
namespace {

constexpr int CYCLES = 2, QUEST_DIFFICULTIES = 4, TITAN_NUMBERS = 3;
// 1e7 times 100 is 1e9, while an int ends at about 2.1e9.
constexpr float HIGHEST_PRICE = 1e7f;  // times a percentage it still fits an int

class Check {
public:
    explicit Check(const Bundle& bundle) : bundle_(bundle) {}

    std::optional<std::string> Run() {
        Parameters();
        Units();
        Upgrades();
        Lands();
        Chests();
        WinningChests();
        Quests();
        Wares();
        Offers();
        GemChain();
        return fault_;
    }

private:
    void Parameters() {
        // A 0 in either would end in a division by 0.
        for (const ParameterRow divisor :
             {ParameterRow::ENERGY_REFILL_RATE_TIME, ParameterRow::OPEN_WINNING_CHEST_MINUTE_PER_GEM})
            Need(At<parameters>(static_cast<int>(divisor)).value > 0, "must be above 0");
        for (int i = 0; i < TITAN_NUMBERS; ++i)
            Need(::Text::ToFloat(At<titan_parameters>(i).value).has_value(), "is no number");
    }

    // Each soldier of a squad is simulated, and each rarity has its frame.
    void Units() {
        constexpr int LARGEST_SQUAD = 30;
        constexpr std::array<Text, 4> RARITIES = {"common", "rare", "epic", "immortal"};
        // Columns are found by name and type in all tables, so a new table with a size or rarity
        // column is covered without a change here. At is not used, so table_ and row_ are set by
        // hand.
        for (const Bundle::LoadedTable& table : bundle_.tables) {
            table_ = table.kind->name;
            for (const Column& column : table.kind->columns) {
                const bool isSize = column.type == Column::Int && (column.name == "size" || column.name == "Size");
                const bool isRarity = column.type == Column::String && column.name == "rarity";
                // For a column that is neither, the condition fails at once and no row is read.
                for (row_ = 0; (isSize || isRarity) && row_ < static_cast<int>(table.count); ++row_) {
                    // Rows lie one after the other, rowSize bytes each. The casts below are right
                    // only because the column's type was compared above.
                    const std::byte* const cell = table.rows.get() + size_t(row_) * table.kind->rowSize + column.offset;
                    if (isSize) {
                        const int size = *reinterpret_cast<const int*>(cell);
                        Need(size >= 1 && size <= LARGEST_SQUAD, "no squad has the size ", size);
                    } else {
                        const Text rarity = *reinterpret_cast<const Text*>(cell);
                        Need(std::ranges::count(RARITIES, rarity) == 1, "no rarity ", rarity);
                    }
                }
            }
        }
    }

    void Upgrades() {
        const auto needPrice = [&](const auto& row) {
            Need(row.piece_require > 0, "asks for no pieces");
            NeedAmounts({row.coin_require, row.xp_gain});
        };
        Each<upgrade_common_price>(needPrice);
        Each<upgrade_rare_price>(needPrice);
        Each<upgrade_epic_price>(needPrice);
        Each<upgrade_immortal_price>(needPrice);
    }

    void Lands() {
        Each<Drop>([&](const Drop& row) {
            NeedAmounts({row.plus_coin_1, row.reduce_trophy_1, row.plus_trophy_1, row.plus_coin_2, row.reduce_trophy_2,
                         row.plus_trophy_2});
        });
        Rising(&Rank::max_trophy);
        Rising(&land_unlock::trophy_require);
        Each<land_unlock>([&](const land_unlock& row) {
            const auto lands = bundle_.Rows<Land_Name>();
            // A name that is not found gives the number of rows, which the next check refuses
            // before MINI_MAP is asked.
            const auto land = static_cast<int>(std::ranges::find(lands, row.name, &Land_Name::name) - lands.begin());
            Need(land < Count<Land_Name>() && !NameOf(MINI_MAP(land)).empty(), "no land ", row.name);
            // Land 3, for example, reaches up to row 7, so Drop must have at least 8 rows.
            Need(2 * land + 1 < Count<Drop>(), "Drop lacks the rows of ", row.name);
        });
    }

    void Chests() {
        ForEachTreasure([&]<class Treasure>(int, Treasure) {
            Each<Treasure>([&](const Treasure& row) { NeedChestType(row.chest_id); });
            // After Each, row_ stands for the whole table, so a missing land is told without a row
            // number.
            for (int land = 0; land <= DesignHelper::HIGHEST_CHEST_LAND; ++land)
                Need(Has(&Treasure::land_id, land), "no row for land ", land);
        });
        NeedChest(At<star_chest_rule>(0).treasure_id);
        Need(At<star_chest_rule>(0).star_require > 0, "asks for no stars");
        Each<levelup_treasure>([&](const auto& row) { NeedChestOfRewards(row); });
        Each<daily_quest_treasure>([&](const auto& row) { NeedChestOfRewards(row); });
    }

    void WinningChests() {
        Rising(&general_cycle::trophy_require);
        // Together with the rising order this gives every trophy count from 0 up a cycle to fall
        // into.
        Need(At<general_cycle>(0).trophy_require <= 0, "a new player has no cycle");
        Each<general_cycle>([&](const general_cycle& row) {
            // "cycle_2" gives 1, the highest that passes. A name without a number becomes -1 and
            // fails.
            Need(IsBelow(IdInName(row.cycle).value_or(-1), CYCLES), "no cycle ", row.cycle);
        });
        const auto needChests = [&](const auto& row) {
            for (const Text name : ChestsOf(row)) NeedChest(name);
        };
        Each<cycle_1>(needChests);
        Each<cycle_2>(needChests);
        Each<turorial_Chest>([&](const turorial_Chest& row) { NeedChest(row.treasure_id); });
    }

    void Quests() {
        Each<Achievement>([&](const Achievement& row) { Need(row.id == row_, "the id is not the position"); });
        // How many difficulties have been seen so far, which is also the next new one allowed. 0,
        // 0, 1, 2 passes; after 0 alone a 2 fails, as it is not below 2. Going back to an earlier
        // one is allowed.
        int difficulties = 0;
        Each<daily_quest>([&](const daily_quest& row) {
            // A quest that cannot be drawn must not count as filling its difficulty.
            if (!CanBeDrawn(row)) return;
            Need(IsBelow(row.difficulty, difficulties + 1), "out of order: difficulty ", row.difficulty);
            if (row.difficulty == difficulties) ++difficulties;
        });
        // The count is also the first difficulty missing: with only 0, 1 and 2 present, the
        // complaint names 3.
        Need(difficulties >= QUEST_DIFFICULTIES, "no quest of difficulty ", difficulties);
    }

    void Wares() {
        Each<iap>([&](const iap& ware) {
            Need(ware.value >= 0 && ware.price >= 0 && ware.price <= HIGHEST_PRICE, "amount or price out of range");
        });
        // These are positions fixed in the code, not ids, so a row moved within iap would put
        // another ware in their place.
        for (const int position : IAP_DESIGN_INDEX_ID::ROYAL_CHESTS) NeedChest(At<iap>(position).name);
        for (const int position : IAP_DESIGN_INDEX_ID::STORE_PRODUCTS) NeedProduct(At<iap>(position).id_store);
    }

    void Offers() {
        Each<coin_offer>([&](const coin_offer& offer) {
            Need(offer.coin_offer_id == row_, "the id is not the position");
            NeedWare(offer.coin_id);
            // The lower rate may reach 99, the upper one 100.
            Need(IsBelow(offer.min_off_rate, 100) && IsBelow(offer.max_off_rate, 101), "the rate is no discount");
        });
        const auto needPack = [&](const auto& pack) {
            NeedChest(pack.treasure_id);
            NeedProduct(pack.id_store);
        };
        Each<promo_land_pack>(needPack);
        Each<promo_exp_offer>(needPack);
        Each<daily_deal_chest_offer>([&](const auto& offer) {
            NeedChest(offer.offer_treasure);
            NeedAmounts({offer.cost_coin, offer.cost_gem});
        });
        Each<daily_deal_piece>([&](const daily_deal_piece& deal) {
            for (const int pieces : {deal.min_land_0, deal.max_land_0, deal.min_land_1, deal.max_land_1,
                                     deal.min_land_2, deal.max_land_2, deal.min_land_3, deal.max_land_3})
                NeedAmounts({pieces, int64_t{pieces} * deal.coin_per_piece});
        });
    }

    void GemChain() {
        Each<gem_offer_cycle>([&](const gem_offer_cycle& link) {
            // Below 0 the link offers nothing itself and only leads on.
            if (link.offer_1 >= 0) NeedWare(link.offer_1);
            for (const auto next : {&gem_offer_cycle::buy_next_cycle, &gem_offer_cycle::notbuy_next_cycle}) {
                Need(IsBelow(link.*next, Count<gem_offer_cycle>()), "leads to the missing row ", link.*next);
                Need(ReachesOffer(link, next), "the chain reaches no offer");
            }
        });
    }

    // Follows one choice all the way, always bought or always not bought. After as many steps as
    // there are rows the walk must have come round in a circle: two rows without offers that lead
    // to each other stop after 2 steps with false. A missing next row leaves the link where it is,
    // which ends in false too.
    bool ReachesOffer(gem_offer_cycle link, int gem_offer_cycle::*next) const {
        const auto links = bundle_.Rows<gem_offer_cycle>();
        for (size_t step = 0; step < links.size() && link.offer_1 < 0; ++step)
            if (IsBelow(link.*next, Count<gem_offer_cycle>())) link = links[static_cast<size_t>(link.*next)];
        return link.offer_1 >= 0;
    }

    // A price below 0 would pay the buyer.
    void NeedAmounts(std::initializer_list<int64_t> amounts) {
        for (const int64_t amount : amounts) Need(amount >= 0 && amount <= INT32_MAX, "amount or price out of range");
    }
    void NeedChest(Text name) {
        Need(IsBelow(IdInName(name).value_or(-1), DesignHelper::CHEST_COUNT), "no chest ", name);
    }
    void NeedChestType(int type) { Need(IsBelow(type, Count<chest_list>()), "chest_list has no row ", type); }
    void NeedWare(int id) { Need(Has(&iap::id, id), "iap has no id ", id); }
    void NeedProduct(Text id) { Need(!id.empty() && id != "none", "no product of the store"); }
    void NeedChestOfRewards(const auto& row) {
        NeedChestType(row.chest);
        for (const int id : {row.reward_1, row.reward_2})
            Need(userdata::RewardItem::RewardItemID_IsValid(id), "no reward ", id);
    }

    template <class Row>
    void Rising(int Row::*column) {
        // The lowest int lets the first row pass with any value. Equal neighbours pass as well.
        int before = INT32_MIN;
        Each<Row>([&](const Row& row) {
            Need(row.*column >= before, "trophies must not fall");
            before = row.*column;
        });
    }

    static bool IsBelow(int index, int count) { return index >= 0 && index < count; }
    template <class Row>
    int Count() const {
        return static_cast<int>(bundle_.Of<Row>().count);
    }
    template <class Row>
    bool Has(int Row::*column, int value) const {
        return std::ranges::count(bundle_.Rows<Row>(), value, column) > 0;
    }

    // These two say of which table and row the next fault is told.
    template <class Row>
    const Row& At(int position) {
        // The position is not checked against the table's size, so the caller must know that the
        // row exists.
        table_ = bundle_.Of<Row>().kind->name;
        row_ = position;
        return bundle_.Rows<Row>()[static_cast<size_t>(position)];
    }
    template <class Row>
    void Each(auto check) {
        for (int position = 0; position < Count<Row>(); ++position) check(At<Row>(position));
        // What is asked after the loop concerns the table, not its last row.
        row_ = WHOLE_TABLE;
    }

    void Need(bool holds, Text complaint, int number) {
        // The number becomes text only on a failure, so the many checks that hold build no string.
        if (!holds) Need(holds, complaint, std::to_string(number));
    }
    void Need(bool holds, Text complaint, Text what = {}) {
        // The first fault stays, since later ones may only follow from it.
        if (holds || fault_) return;
        const std::string row = row_ == WHOLE_TABLE ? "" : ", row " + std::to_string(row_);
        fault_ = std::string(table_) + row + ": " + std::string(complaint) + std::string(what);
    }

    static constexpr int WHOLE_TABLE = -1;
    const Bundle& bundle_;
    Text table_;
    int row_ = WHOLE_TABLE;
    std::optional<std::string> fault_;
};

}  // namespace

// Reads the number between the first underscore and the next, or the end, and counts from 0:
// "treasure_17" gives 16. Without an underscore or a readable number there is no result.
std::optional<int> IdInName(Text name) {
    const size_t mark = name.find('_');
    if (mark == name.npos) return std::nullopt;
    name.remove_prefix(mark + 1);
    name = name.substr(0, name.find('_'));
    while (name.starts_with(' ')) name.remove_prefix(1);
    while (name.ends_with(' ')) name.remove_suffix(1);
    const std::optional<int> number = ::Text::ToInt(name);
    if (!number) return std::nullopt;
    // Raised to 0 before the subtraction, so the lowest int cannot overflow. 0 and negative
    // numbers all give -1, which IsBelow refuses.
    return std::max(*number, 0) - 1;
}

std::optional<std::string> FindFault(const Bundle& bundle) {
    return Check(bundle).Run();
}

}  // namespace design
