// A player with two accounts and three devices buys, is given gifts, signs in and out, answers, sleeps and is killed,
// on a bad line and while the tables change. A ledger knows what he was promised.
#include <unistd.h>

#include <cstdlib>
#include <map>
#include <set>

#include "../../online/Devices.h"
#include "design/EditedTables.h"
#include "engine/core/Random.h"
#include "online/KeptKingdoms.h"
#include "profile/ProfileOnDisk.h"
#include "quests/rules/DailyQuestController.h"
#include "shop/rules/IAPManagerController.h"
#include "shop/rules/OrderTerms.h"

namespace {

using Kingdom = userdata::SavedPlayerData;
constexpr const char* DEVICES[] = {"phone", "tablet", "old phone"};
constexpr const char* ACCOUNTS[] = {"rowena", "bram"};

class Ledger : public Devices {
protected:
    struct Entry {
        int gems = 0, coins = 0;
        int64_t paidAt = 0;
        bool wasSafe = false;       // it was in an account's copy, or in a kingdom without one for long
        bool isGivenUp = false;     // with its kingdom, by the player's own choice
        bool isMultiplied = false;  // with its kingdom, which he has put into a second account
    };
    struct Device {
        std::set<uint64_t> goods;  // of the kingdom on its disk
        std::string account;
    };

    static IAPManagerController& Till() { return *IAPManagerController::Instance; }
    static std::set<uint64_t> GoodsOf(const Kingdom& player) {
        return {player.grantedorders().begin(), player.grantedorders().end()};
    }
    std::optional<Kingdom> CopyOf(const std::string& userId) {
        const auto json = server->Value("USER_DATA/" + userId);
        return json ? std::optional(UserFirebaseSaveData::FromJson(*json).value().MainData) : std::nullopt;
    }
    std::string BookOf(const std::string& device) {
        return Files::Read(folder.path / device / "store_orders").value_or("");
    }

    void Open(const std::string& device) {
        Start(device, route ? route->trouble : online::DirectRoute::Trouble{});
        device_ = device;
        Object::Create("quests")->Add<DailyQuestController>();
        Object::Create("till")->Add<IAPManagerController>()->Initialize();
        Settle();
    }
    void Reopen(bool isKilled) {
        if (isKilled)
            Kill();
        else
            World::TellPaused(true);
        Open(device_);
    }

    // ---- what the player does ----

    void Buy() {
        static constexpr const char* PRODUCTS[] = {"cf_gem_0",       "cf_gem_1",        "cf_gem_2",
                                                   "cf_gem_3",       "cf_promo_land_1", "cf_promo_land_2",
                                                   "cf_promo_exp_1", "cf_promo_exp_2",  "cf_axe_sticker"};
        StorePurchaseService& store = *Till().Store;
        store.trouble = {
            .delay = Chance(3) ? chance.Real(0, 9) : 0.0f, .deliversTwice = Chance(5), .waitsForRestart = Chance(8)};
        std::optional<StoreOrder> asked;
        const ListenerKey key = store.Asking.Add([&](const StoreOrder& order) { asked = order; });
        Till().BuyProduct(PRODUCTS[chance.Int(0, int(std::size(PRODUCTS)))]);
        store.Asking.Remove(key);
        if (!asked) return;
        const userdata::OrderTerms terms = OrderTerms::In(*asked).value();
        Entry& entry = ledger[asked->id];
        entry = {terms.gems(), terms.coins(), now};
        for (const userdata::RewardItem& item : terms.soldpack().chest()) {
            if (item.id() == userdata::RewardItem::GEM) entry.gems += item.value();
            if (item.id() == userdata::RewardItem::COIN) entry.coins += item.value();
        }
        said += " " + asked->productId + "=" + std::to_string(asked->id % 1000);
        store.Pay();
    }
    void SignInOrOut() {
        if (CloudSave::Instance->IsConflictPopupActive()) return;
        if (!UserId().empty() && Chance(2)) {
            said += " out";
            Backend().Authentication_GC->SignOut();
            FacebookManagerController::Instance->LogOut();
            return Settle();
        }
        const std::string name = ACCOUNTS[chance.Int(0, 2)], before = UserId();
        said += " in " + name;
        if (!ids.contains(name)) SignIn(name, true);
        if (UserId() == before) SignIn(name, false);  // the account may be there, though its answer was lost
    }
    void Answer(bool isTired = false) {
        CloudSave& cloud = *CloudSave::Instance;
        if (!cloud.IsConflictPopupActive()) return;
        const CloudSave::Conflict conflict = *cloud.OpenConflict();
        if (cloud.IsBehind() || isTired || Chance(2)) {
            said += cloud.IsBehind() ? " follows" : " takes";
            if (!cloud.IsBehind())
                for (const uint64_t id : GoodsOf(Player())) MayGo(id);
            NoteMove();
            ASSERT_TRUE(cloud.useDataRemote());
            devices[device_].account = SaveHistory::OfProfile().account;
            Reopen(Chance(4));  // as the game does
        } else if (Chance(3)) {
            said += " closes";
            cloud.cancelConflict();
        } else {
            said += " keeps";
            if (const auto copy = CopyOf(conflict.firebaseUserId))
                for (const uint64_t id : GoodsOf(*copy)) MayGo(id);
            cloud.KeepLocal();
        }
    }
    // Who puts his whole kingdom into another account has it twice.
    void NoteMove() {
        const std::string& account = SaveHistory::OfProfile().account;
        const std::string before = std::exchange(devices[device_].account, account);
        if (before.empty() || before == account) return;
        for (const uint64_t id : GoodsOf(Player())) ledger[id].isMultiplied = true;
    }
    void MayGo(uint64_t id) {
        if (ledger[id].wasSafe) ledger[id].isGivenUp = true;
    }
    // On a device that is not among the three, the kingdom of an account is played on.
    void PlayElsewhere() {
        const auto account = ids.find(ACCOUNTS[chance.Int(0, 2)]);
        const auto json = account == ids.end() ? std::nullopt : server->Value("USER_DATA/" + account->second);
        if (!json) return;
        UserFirebaseSaveData copy = UserFirebaseSaveData::FromJson(*json).value();
        copy.SaveDeviceId = "elsewhere";
        copy.MainData.set_totalplayedtimeticks(copy.MainData.totalplayedtimeticks() + 1'000'000'000);
        std::string history = copy.History.ToText();
        const std::string mark =
            " " + std::to_string(chance.Int(1, 1 << 30)) + " " + std::to_string(copy.MainData.totalplayedtimeticks());
        copy.History = SaveHistory::FromText(history.insert(history.find(" @"), mark));
        server->SetValue("USER_DATA/" + account->second, copy.ToJson());
        said += " elsewhere " + account->first;
    }
    void GiveGift() {
        const std::string id = Profile().GetValidUserUID() == UserId() ? UserId() : PlayerData::GetDeviceId();
        const int coins = chance.Int(1, 1000);
        if (!server->Operate({"gift", id, "--coins", std::to_string(coins)}).Ok()) return;
        const std::string json = server->Value("GIFT_USER/" + id).value();
        const size_t at = json.find("gift_uid\":\"") + 11;
        gifts[json.substr(at, json.find('"', at) - at)] = {id, coins};
        said += " gift";
        ServerNotices::Instance->CheckAndAddGiftFromServer();
    }
    void TellOfGift() {
        if (!Profile().HasNews(userdata::News::GIFT)) return;
        Player().clear_waitingnews();
        ServerNotices::Instance->DeleteReceivedGiftFromServer();
    }
    void ChangeLine() {
        online::DirectRoute::Trouble& trouble = route->trouble;
        trouble = {};
        switch (chance.Int(0, 7)) {
            case 0: trouble.isGone = true; break;
            case 1: trouble.isSilent = true; break;
            case 2: trouble.failures = chance.Int(1, 4); break;
            case 3: trouble.delay = chance.Real(0, 2); break;
            default: break;
        }
        said += trouble.isGone ? " gone" : trouble.isSilent ? " silent" : trouble.failures ? " fails" : " line";
    }
    void Publish() {
        const std::string gems = std::to_string(chance.Int(1, 900)), coins = std::to_string(chance.Int(1, 9000));
        const bool isWithdrawn = Chance(2);
        EXPECT_TRUE(design::ReplaceTables(
            ShippedWith({{"iap", chance.Int(0, 4), "value", gems},
                         {"promo_land_pack", 0, "coin", coins},
                         {"promo_exp_offer", 0, "gem", gems},
                         {"promo_land_pack", 1, "id_store", isWithdrawn ? "cf_promo_land_99" : "cf_promo_land_2"}})));
        said += " tables";
    }

    void Step() {
        if (Chance(4)) route->trouble = {};
        const int before = chance.Int(0, 100);
        if (before < 25)
            Buy();
        else if (before < 40)
            Wait(chance.Real(0, 4));
        else if (before < 44)
            Wait(chance.Real(10, 40));
        else if (before < 54) {
            said += " to";
            Chance(3) ? Kill() : World::TellPaused(true);
            Open(DEVICES[chance.Int(0, 3)]);
            said += " " + device_;
        } else if (before < 58) {
            const bool isKilled = Chance(2);
            said += isKilled ? " killed" : " restart";
            Reopen(isKilled);
        } else if (before < 70)
            SignInOrOut();
        else if (before < 76)
            PlayElsewhere();
        else if (before < 80)
            GiveGift();
        else if (before < 84)
            TellOfGift();
        else if (before < 91)
            ChangeLine();
        else if (before < 94)
            Publish();
        else if (before < 97) {
            said += " sleeps";
            World::TellPaused(true);
            Settle();
            PlayElsewhere();
            World::TellPaused(false);
        } else
            now += chance.Int(0, 3) * 86400;
        if (Chance(2)) Touch();
        if (!Chance(4)) Answer();
        if (Chance(2)) Settle();
    }

    // ---- the audit ----

    void Check(const std::string& where, const Kingdom& player) {
        const std::set<uint64_t> goods = GoodsOf(player);
        EXPECT_EQ(int(goods.size()), player.grantedorders_size()) << where << ": an order has paid twice";
        int64_t gems = firstGems, coins = firstCoins;
        for (const uint64_t id : goods) gems += ledger[id].gems, coins += ledger[id].coins;
        const std::set<std::string> taken(player.takengifts().begin(), player.takengifts().end());
        EXPECT_EQ(int(taken.size()), player.takengifts_size()) << where << ": a gift was given twice";
        for (const std::string& gift : taken) coins += gifts[gift].coins;
        EXPECT_EQ(player.money(), gems) << where;
        EXPECT_EQ(player.coin(), coins) << where;
    }
    void Audit() {
        Profile().WaitForDisk();
        if (!UserId().empty()) ids[Backend().Authentication_GC->User->name] = UserId();
        NoteMove();
        devices[device_].goods = GoodsOf(Player());
        Check(device_, Player());

        std::map<uint64_t, int> accountsWith;
        std::set<uint64_t> found;
        for (const auto& [name, id] : ids) {
            const std::optional<Kingdom> copy = CopyOf(id);
            if (!copy) continue;
            Check(name, *copy);
            for (const uint64_t order : GoodsOf(*copy)) {
                ++accountsWith[order];
                ledger[order].wasSafe = true;
                found.insert(order);
            }
        }
        for (const char* name : DEVICES) {
            found.insert(devices[name].goods.begin(), devices[name].goods.end());
            const std::string book = BookOf(name);
            for (auto& [id, entry] : ledger) {
                if (book.find(std::to_string(id) + " :") != book.npos)
                    found.insert(id);
                else if (devices[name].account.empty() && devices[name].goods.contains(id))
                    entry.wasSafe = true;
            }
        }
        for (auto& [id, entry] : ledger) {
            const bool isFresh = now - entry.paidAt < 7 * 86400;
            EXPECT_TRUE(found.contains(id) || (entry.isGivenUp && !isFresh)) << id % 1000 << " is lost";
            EXPECT_TRUE(accountsWith[id] < 2 || entry.isMultiplied) << id % 1000 << " pays in two accounts";
        }
        // A gift leaves the server only when its account has it, or the disk of a device without one.
        for (auto& [id, gift] : gifts) {
            const std::optional<Kingdom> copy = CopyOf(gift.whose);
            const bool isOfAccount = gift.whose.starts_with("user-");
            if (!isOfAccount || copy)
                gift.wasSafe |= std::ranges::count((isOfAccount ? *copy : Player()).takengifts(), id) > 0;
            const bool isOnServer = server->Value("GIFT_USER/" + gift.whose).value_or("").find(id) != std::string::npos;
            EXPECT_TRUE(isOnServer || gift.wasSafe) << "a gift is lost";
        }
    }

    bool HasArrived(const GrantedOrder& order) {
        const std::optional<Kingdom> copy = CopyOf(order.kingdom);
        return order.kingdom.empty() || (copy && GoodsOf(*copy).contains(order.id));
    }
    // With a good line, all that is still in a book reaches the account that it belongs to.
    void ExpectAllArrives() {
        route->trouble = {};
        for (const char* device : DEVICES) {
            Open(device);
            for (int attempt = 0; attempt < 8; ++attempt) {
                Touch();
                Profile().SavePlayerData(true);  // as whoever plays on
                Wait(3);
                if (CloudSave::Instance->IsConflictPopupActive()) {
                    Answer(true);
                    continue;
                }
                const std::vector<GrantedOrder>& waiting = Till().Store->Granted();
                const auto of = std::ranges::find_if(waiting, [&](const auto& order) { return !HasArrived(order); });
                if (of == waiting.end()) break;
                for (const auto& [name, id] : ids)
                    if (id == of->kingdom && id != UserId()) SignIn(name, false);
            }
            Wait(3);
            Audit();
            EXPECT_TRUE(Till().Store->Unconfirmed().empty()) << device;
            for (const GrantedOrder& order : Till().Store->Granted())
                EXPECT_TRUE(HasArrived(order)) << device << " still waits with " << order.id % 1000;
        }
    }

    bool Chance(int oneIn) { return chance.Int(0, oneIn) == 0; }

    Random chance{1};
    std::map<uint64_t, Entry> ledger;
    struct Gift {
        std::string whose;
        int coins = 0;
        bool wasSafe = false;
    };
    std::map<std::string, Gift> gifts;  // by id
    std::map<std::string, Device> devices;
    std::map<std::string, std::string> ids;  // of the accounts, by name
    std::string device_, said;
    int64_t firstGems = 0, firstCoins = 0;
};

TEST_F(Ledger, WhatIsPaidForIsNeverLostChangedOrDoubled) {
    const char* const wanted = std::getenv("LEDGER_STEPS");
    const char* const first = std::getenv("LEDGER_SEED");
    constexpr int STEPS_OF_A_LIFE = 200;
    if (wanted) alarm(0);  // he may take his time
    int steps = wanted ? std::atoi(wanted) : 60;
    int orders = 0, moved = 0;
    for (int life = first ? std::atoi(first) : 1; steps > 0 && !HasFailure(); ++life) {
        SCOPED_TRACE("LEDGER_SEED=" + std::to_string(life));
        Stop();
        std::filesystem::remove_all(folder.path);
        server = nullptr;
        server = std::make_shared<online::LocalServer>(folder.path / "server", online::LocalServer::Pace::Stepped);
        route = nullptr;
        ledger.clear(), gifts.clear(), devices.clear(), ids.clear();
        chance = Random(uint64_t(life));
        Open(DEVICES[0]);
        firstGems = Player().money(), firstCoins = Player().coin();
        for (int step = 0; step < STEPS_OF_A_LIFE && steps > 0 && !HasFailure(); ++step, --steps) {
            said += "\n" + std::to_string(step) + ":";
            Step();
            said += "   [" + device_ + ", " + (UserId().empty() ? "nobody" : Backend().Authentication_GC->User->name) +
                    (CloudSave::Instance->IsConflictPopupActive() ? ", asked" : "") + ", " +
                    std::to_string(Player().money()) + " gems]";
            Audit();
        }
        if (!HasFailure()) ExpectAllArrives();
        orders += int(ledger.size());
        moved += int(std::ranges::count_if(ledger, [](const auto& entry) { return entry.second.isMultiplied; }));
        if (HasFailure()) std::printf("%s\n", said.c_str());
        said.clear();
    }
    EXPECT_GT(orders, 0);
    if (wanted) std::printf("%d orders, %d of them moved into a second account\n", orders, moved);
}

}  // namespace
