#include "online/ServerNotices.h"

#include <algorithm>
#include <sstream>

#include "engine/core/Settings.h"
#include "foundation/EventSystemService.h"
#include "foundation/TimeService.h"
#include "online/AuthenticationController.h"
#include "online/CloudSave.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/RealtimeDatabaseController.h"
#include "online/link/Link.h"
#include "profile/AccountNotes.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(ServerNotices);

namespace {

constexpr const char* APPLIED_TROPHY_NOTICE = "AppliedTrophyNotice";  // stored setting: "user id score"
constexpr const char* FRESH_GIFTS = "FreshGifts";                     // for each its time, user, id, coins and gems

PlayerData& Recipient() {
    return *PlayerData::Instance;
}

RealtimeDatabaseController& Realtime() {
    return *FirebaseModuleManagerController::Instance->RealtimeDatabase_GC;
}

// The profile's account may belong to another server; this one then knows the player by his device.
std::string PlayerId() {
    const std::string id = Recipient().GetValidUserUID();
    return id == AuthenticationController::SignedInId() ? id : PlayerData::GetDeviceId();
}

// What an account is sent must not go to a profile that the player may be about to give up for the cloud's.
bool IsProfileInQuestion() {
    return PlayerId() == AuthenticationController::SignedInId() && !CloudSave::Instance->IsSettled();
}

bool HasTaken(const userdata::SavedPlayerData& player, const std::string& giftId) {
    return player.gift_lastuid() == giftId || std::ranges::count(player.takengifts(), giftId) > 0;
}

// What this device has taken within a week, like the fresh orders of the store.
struct FreshGift {
    int64_t takenAt;
    std::string user;
    ServerGiftNode gift;
};

std::vector<FreshGift> FreshGifts() {
    constexpr int64_t STAYS_FRESH = 7 * TimeService::DAY_SECONDS;
    std::vector<FreshGift> gifts;
    std::istringstream stored(Settings::Text(FRESH_GIFTS));
    for (FreshGift fresh{};
         stored >> fresh.takenAt >> fresh.user >> fresh.gift.gift_uid >> fresh.gift.add_coin >> fresh.gift.add_gem;)
        if (TimeService::UnixNow() - fresh.takenAt <= STAYS_FRESH) gifts.push_back(fresh);
    return gifts;
}

void RememberGift(const std::string& user, const ServerGiftNode& gift) {
    std::vector<FreshGift> gifts = FreshGifts();
    if (std::ranges::count(gifts, gift.gift_uid, [](const FreshGift& fresh) { return fresh.gift.gift_uid; }) > 0)
        return;
    gifts.push_back({TimeService::UnixNow(), user, gift});
    std::ostringstream text;
    for (const FreshGift& fresh : gifts)
        text << fresh.takenAt << ' ' << fresh.user << ' ' << fresh.gift.gift_uid << ' ' << fresh.gift.add_coin << ' '
             << fresh.gift.add_gem << ' ';
    Settings::Set(FRESH_GIFTS, text.str());
    Settings::Save();
}

// The server takes the caller from the session, and deletes nobody else's.
void SendDeleteGiftRequest(const char* function, const std::string& userId, const std::string& more = "") {
    if (online::Link* const link = online::Link::Current)
        link->Get("/" + (function + ("?uid=" + online::UrlEncoded(userId))) + more, nullptr);
}

}  // namespace

void ServerNotices::Initialize() {
    appliedTrophyNotice_ = Settings::Text(APPLIED_TROPHY_NOTICE);
    EventSystemService& bus = *EventSystemService::Instance;
    bus.AddListener(nullptr, FirebaseModuleManagerController::FIREBASE_READY, this, &ServerNotices::OnReady);
    bus.AddListener(nullptr, AuthenticationController::FIREBASE_LOGIN_COMPLETE, this, &ServerNotices::FollowPlayer);
    bus.AddListener(nullptr, AuthenticationController::FIREBASE_LOGOUT, this, &ServerNotices::FollowPlayer);
    Recipient().Loaded.Add(this, &ServerNotices::OnProfileLoaded);
    Recipient().Saved.Add(this, &ServerNotices::OnSaved);
    CloudSave::Instance->Safe.Add(this, &ServerNotices::OnSafe);
    SingleService::Initialize();
}

// The server or the profile: either may be there first.
void ServerNotices::OnReady() {
    if (Recipient().PlayerDataFile == nullptr) return;
    if (!banUser_.empty()) CheckBanThisUser();
    if (!trophyUser_.empty()) CheckResetTrophyThisUser();
    OnProfileLoaded();
}

void ServerNotices::OnProfileLoaded() {
    if (!Recipient().IsNewPlayer()) CheckAndAddGiftFromServer();
}

void ServerNotices::FollowPlayer(const std::string&) {
    const std::string id = PlayerId();
    if (!banUser_.empty() && banUser_ != id) CheckBanThisUser();
    if (std::exchange(trophiesWait_, false) || (!trophyUser_.empty() && trophyUser_ != id)) CheckResetTrophyThisUser();
    if (giftWaits_) CheckAndAddGiftFromServer();
}

void ServerNotices::CheckBanThisUser(std::function<void(bool)> callback) {
    if (!banCallback_) banCallback_ = std::move(callback);
    banUser_ = PlayerId();
    Realtime().CheckBannedUserAsync(banUser_, [this](bool, const auto& ban) { TakeBan(ban); });
}

void ServerNotices::TakeBan(const std::optional<PlayerBannedNode>& ban) {
    IsBanned = ban && TimeService::ConvertTimeStamp(ban->FreeTime) > TimeService::GetCurrentTimeStampUTC();
    AccountNotes::SetBan(IsBanned ? ban->FreeTime : 0, IsBanned ? ban->Reason : ban ? BAN_HAS_RUN_OUT : "");
    if (banCallback_) banCallback_(IsBanned);
}

bool ServerNotices::IsBannedUser() {
    return PlayerData::Instance && Recipient().PlayerDataFile && Recipient().PlayerDataFile->isbanned();
}

void ServerNotices::CheckResetTrophyThisUser() {
    trophyUser_ = PlayerId();
    Realtime().CheckResetTrophyUserAsync(trophyUser_, [this](bool, const auto& notice) { TakeTrophies(notice); });
}

void ServerNotices::TakeTrophies(const std::optional<ForceSetTrophyNode>& notice) {
    if (!notice) {
        if (appliedTrophyNotice_.starts_with(trophyUser_ + " ")) RememberTrophyNotice("");
        return Log::Info("No force trophy for this user!!!");
    }
    if (notice->UserID != trophyUser_) return;
    trophiesWait_ = IsProfileInQuestion();
    if (trophiesWait_) return;
    // One whose deletion has failed must not take the trophies won since.
    const std::string name = trophyUser_ + " " + std::to_string(notice->Score);
    if (name == appliedTrophyNotice_) return DeleteResetTrophyFromServer();
    appliedTrophyNotice_ = name;
    Recipient().ForceSetTrophy(notice->Score);
    IsForceResetTrophy = true;
    WhenOnDisk([this] { RememberTrophyNotice(appliedTrophyNotice_); });
}

void ServerNotices::RememberTrophyNotice(const std::string& notice) {
    Settings::Set(APPLIED_TROPHY_NOTICE, notice);
    Settings::Save();
    appliedTrophyNotice_ = notice;
}

void ServerNotices::CheckAndAddGiftFromServer() {
    giftWaits_ = IsProfileInQuestion();
    if (giftWaits_) return;
    const std::string id = PlayerId();
    Realtime().CheckGiftFromServerAsync(id, [this, id](bool, const std::optional<ServerGiftNode>& gift) {
        if (!gift) return;
        giftUser_ = id;
        giftId_ = gift->gift_uid;
        if (!HasTaken(*Recipient().PlayerDataFile, giftId_)) {
            RememberGift(id, *gift);
            return TakeGift(*gift);
        }
        if (!Recipient().HasNews(userdata::News::GIFT)) DeleteReceivedGiftFromServer();  // an earlier run had no time
    });
}

void ServerNotices::TakeGift(const ServerGiftNode& gift) {
    Log::Info("[GIFT SERVER] Added Gift: " + gift.gift_uid);
    AccountNotes::AddGift(gift.gift_uid);
    userdata::News& news = Recipient().AddNews(userdata::News::GIFT);
    const auto tell = [&](userdata::RewardItem::RewardItemID id, int amount) {
        if (amount < 1) return;
        userdata::RewardItem& item = *news.add_rewards()->mutable_item();
        item.set_id(id);
        item.set_value(amount);
    };
    tell(userdata::RewardItem::COIN, gift.add_coin);
    tell(userdata::RewardItem::GEM, gift.add_gem);
    if (gift.add_coin > 0) Recipient().AddGiftCoin(gift.add_coin);
    if (gift.add_gem > 0) Recipient().AddGiftMoney(gift.add_gem);
    Recipient().SavePlayerData(true);
}

void ServerNotices::DeleteBanFromServer() {
    SendDeleteGiftRequest("deleteBan", PlayerId());
}

void ServerNotices::DeleteResetTrophyFromServer() {
    WhenOnDisk([id = PlayerId()] { SendDeleteGiftRequest("deleteResetTrophy", id); });
}

void ServerNotices::DeleteReceivedGiftFromServer() {
    if (giftId_.empty()) {  // an earlier run has taken it
        giftUser_ = PlayerId();
        giftId_ = Recipient().PlayerDataFile->gift_lastuid();
    }
    isGiftTold_ = true;
    Recipient().SaveAtEndOfFrame();
}

// A gift is deleted by its name: a newer one stays.
void ServerNotices::OnSafe(const userdata::SavedPlayerData& saved, bool isInAccount) {
    if (isInAccount) GiveAgain();
    if (!isGiftTold_ || !HasTaken(saved, giftId_)) return;
    isGiftTold_ = false;
    SendDeleteGiftRequest("deleteGift", giftUser_, "&gift=" + online::UrlEncoded(giftId_));
}

// The account may hold another kingdom by now, by a choice made here or on another device. The answer to its last save
// may come after the sign-out, when the player is a guest again: a guest's gift does not belong in there.
void ServerNotices::GiveAgain() {
    if (!CloudSave::Instance->IsSettled()) return;
    for (const FreshGift& fresh : FreshGifts())
        if (fresh.user == PlayerId() && !HasTaken(*Recipient().PlayerDataFile, fresh.gift.gift_uid))
            TakeGift(fresh.gift);
}

void ServerNotices::RemoveUserFromLeaderBoard(const std::string& uId) {
    SendDeleteGiftRequest("removeLeaderboard", uId);
}

void ServerNotices::WhenOnDisk(std::function<void()> action) {
    if (Recipient().IsOnDisk()) return action();
    afterSave_.push_back(std::move(action));
    Recipient().SaveAtEndOfFrame();
}

void ServerNotices::OnSaved() {
    if (afterSave_.empty()) return;
    for (std::function<void()>& action : std::exchange(afterSave_, {})) WhenOnDisk(std::move(action));
}
