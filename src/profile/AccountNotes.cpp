#include "profile/AccountNotes.h"

#include "profile/ChangeProfile.h"

void AccountNotes::SetUser(const std::string& userId) {
    ChangeProfile().set_firebaseuserid(userId);
}

void AccountNotes::SetHash(const std::string& tag) {
    ChangeProfile().set_hashsave(tag);
}

// Heard at every start: mostly there is nothing new.
void AccountNotes::SetBan(int freeTime, const std::string& reason) {
    const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
    const bool isBanned = freeTime != 0;
    if (player.isbanned() == isBanned && player.timefreefromban() == freeTime && player.banreason() == reason) return;
    ChangeProfile().set_isbanned(isBanned);
    ChangeProfile().set_timefreefromban(freeTime);
    ChangeProfile().set_banreason(reason);
}

void AccountNotes::AddGift(const std::string& giftId) {
    ChangeProfile().set_gift_lastuid(giftId);
    ChangeProfile().add_takengifts(giftId);
}

bool AccountNotes::MarkAsSpender() {
    if (PlayerData::Instance->PlayerDataFile->isspender()) return false;
    ChangeProfile().set_isspender(true);
    return true;
}
