// What the operator can do to one player: a ban, a trophy count, a gift. Each changes the profile when it is heard and
// raises a flag, or adds news; the menu shows it and has the notice deleted.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "foundation/GameService.h"
#include "online/DatabaseNodes.h"
#include "save/userdata.pb.h"

class ServerNotices : public SingleService<ServerNotices> {
public:
    static constexpr const char* BAN_HAS_RUN_OUT = "DeleteBan";  // the profile's banReason until the notice is deleted

    bool IsBanned = false;  // its end and its reason stand in the profile
    bool IsForceResetTrophy = false;

    void Initialize() override;

    // Both listen for the rest of the run, and follow the player into an account and out of it.
    void CheckBanThisUser(std::function<void(bool isBanned)> callback = {});
    void CheckResetTrophyThisUser();
    void CheckAndAddGiftFromServer();  // by itself, whenever a stored profile has been loaded
    static bool IsBannedUser();        // as the profile has it

    // The last two wait until what the notice brought is on the disk, a gift also until it is safe (CloudSave.h).
    void DeleteBanFromServer();
    void DeleteResetTrophyFromServer();
    void DeleteReceivedGiftFromServer();
    void RemoveUserFromLeaderBoard(const std::string& uId);

private:
    void OnReady();
    void OnProfileLoaded();
    void FollowPlayer(const std::string& userId);
    void TakeBan(const std::optional<PlayerBannedNode>& ban);
    void TakeTrophies(const std::optional<ForceSetTrophyNode>& notice);
    void TakeGift(const ServerGiftNode& gift);
    void GiveAgain();
    void RememberTrophyNotice(const std::string& notice);
    void OnSafe(const userdata::SavedPlayerData& saved, bool isInAccount);
    void WhenOnDisk(std::function<void()> action);
    void OnSaved();

    std::function<void(bool)> banCallback_;
    std::string banUser_, trophyUser_;               // who is listened for; empty: not yet
    std::string giftUser_, giftId_;                  // the one that the server has, as far as is known
    bool isGiftTold_ = false;                        // to the player: it can be deleted once it is safe
    bool trophiesWait_ = false, giftWaits_ = false;  // until it is settled which profile the account holds
    std::string appliedTrophyNotice_;                // until the server has deleted it
    std::vector<std::function<void()>> afterSave_;
};
