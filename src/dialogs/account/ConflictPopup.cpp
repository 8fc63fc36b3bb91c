/*
 * Lays the local and the cloud profile side by side and lets the player choose which one to keep.
 * Show works out which was played last and which is further on; the helpers above it fill in one
 * kingdom at a time. The buttons only pass the choice on, to CloudSave for the local profile and
 * to OnlineScreens for the cloud's.
 */
#include "dialogs/account/ConflictPopup.h"

#include <cstdio>

#include "app/audio/AudioController.h"
#include "design/Progression.h"
#include "dialogs/account/OnlineScreens.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "foundation/TimeService.h"
#include "foundation/VellUtil.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(ConflictPopup);

namespace {

void Write(Object& kingdom, std::string_view path, std::string_view text) {
    kingdom.Find(path)->Get<Label>()->SetText(text);
}

std::string DateText(int stamp) {
    const DateTime time = TimeService::ToDateTime(stamp);
    char text[64];
    // Padded with zeros to a fixed width, as in "2024-03-07  09:05".
    std::snprintf(text, sizeof text, "%04d-%02d-%02d  %02d:%02d", time.year, time.month, time.day, time.hour,
                  time.minute);
    return text;
}

// A kingdom is being played while it is compared: what counts is when it was saved before that.
bool IsInPlay(const UserFirebaseSaveData& ownSave) {
    // A save less than a minute old counts as being played: 40 seconds ago does, 60 does not.
    return TimeService::GetTotalSecondsFromNow(ownSave.SaveTimestamp) < TimeService::MINUTE_SECONDS;
}

std::string WhenPlayed(const UserFirebaseSaveData& save, bool isLast, bool isNow) {
    const LocalizeService& texts = *LocalizeService::Instance;
    // Being played now goes before everything else, and no date is given.
    if (isNow) return texts.GetText("conflict_now");
    return texts.Join({texts.GetText(isLast ? "conflict_last" : "conflict_before"), " ", DateText(save.SaveTimestamp)});
}

void ShowKingdom(Object& kingdom, const UserFirebaseSaveData& save, bool isLast, bool isNow) {
    const userdata::SavedPlayerData& player = save.MainData;
    // A negative count would have no arena, so it is looked up as 0.
    const MINI_MAP arena = DesignHelper::GetCurrentMapBaseOnTrophyExp(std::max(0, player.trophyexp()));
    // Arenas count from 0 and their pictures from 1: arena 0 shows "map_1".
    kingdom.Find("Island")->Get<Image>()->SetSprite("map_" + std::to_string(int(arena) + 1));
    Write(kingdom, "Facts/Name", player.playername());
    const std::string when = WhenPlayed(save, isLast, isNow);
    // The same text goes into one of two labels, and the other is emptied, so that nothing remains
    // from an earlier showing.
    Write(kingdom, "Facts/Last", isLast ? when : "");
    Write(kingdom, "Facts/When", isLast ? "" : when);
    Write(kingdom, "Facts/Level/Caption", std::to_string(player.level()));
    Write(kingdom, "Facts/Trophies/Caption", VellUtil::ConvertMoney(player.trophyexp()));
    Write(kingdom, "Facts/Cards/Caption", std::to_string(player.equippedskintypes_size()));
    Write(kingdom, "Facts/Coins/Caption", VellUtil::ConvertMoney(player.coin()));
    Write(kingdom, "Facts/Gems/Caption", VellUtil::ConvertMoney(player.money()));
}

// Green, and in the light.
void Recommend(Object& kingdom, Button& button, bool isBetter) {
    kingdom.Find("Light")->SetActive(isBetter);
    button.Get<Image>()->SetSprite(isBetter ? "btn_green" : "btn_blue");
}

}  // namespace

void ConflictPopup::Describe(Fields& f) {
    Popup::Describe(f);
    f("contentText", contentText, Needed);
    f("localKingdom", localKingdom_, Needed);
    f("remoteKingdom", remoteKingdom_, Needed);
    f("buttonLocal", buttonLocal, Needed);
    f("buttonRemote", buttonRemote, Needed);
    f.Operation("OnButtonLocal", [this] { OnButtonLocal(); });
    f.Operation("OnButtonRemote", [this] { OnButtonRemote(); });
}

void ConflictPopup::Show(const CloudSave::Conflict& conflict) {
    const LocalizeService& texts = *LocalizeService::Instance;
    const bool isReadable = conflict.dataRemote.has_value();
    const bool isInPlay = IsInPlay(conflict.dataLocal);  // whatever the clock was when the other one was saved
    // The cloud's save is last only if it is strictly newer; with equal stamps the local one is. A
    // local kingdom in play is last in any case.
    const bool isRemoteLast =
        !isInPlay && isReadable && conflict.dataRemote->SaveTimestamp > conflict.dataLocal.SaveTimestamp;
    // A copy, so that the conflict keeps its own data. Only the player data is replaced below; the
    // time of the save stays.
    UserFirebaseSaveData local = conflict.dataLocal;
    local.MainData = *PlayerData::Instance->PlayerDataFile;  // he may have fought a battle since
    ShowKingdom(*localKingdom_, local, !isRemoteLast, isInPlay);
    remoteKingdom_->Find("Facts")->SetActive(isReadable);
    remoteKingdom_->Find("Island")->SetActive(isReadable);
    remoteKingdom_->Find("Unknown")->SetActive(!isReadable);
    // What cannot be read cannot be chosen either.
    buttonRemote->SetInteractable(isReadable);
    // Must return here, since dataRemote is empty and is dereferenced next. Neither kingdom is
    // recommended then.
    if (!isReadable) return contentText->SetText(texts.GetText("conflict_unreadable"));
    const UserFirebaseSaveData& remote = *conflict.dataRemote;
    const char* const question = conflict.isKept ? "conflict_kept_detail" : "link_account_alert_detail";
    contentText->SetText(
        VellUtil::Replace(texts.GetText(question), "{x_level_x}", std::to_string(remote.MainData.level())));
    if (conflict.isKept) Write(*remoteKingdom_, "Where/Caption", texts.GetText("conflict_kept"));
    ShowKingdom(*remoteKingdom_, remote, isRemoteLast, false);
    // Judged by progress and not by time, so the kingdom played last need not be the one
    // recommended. With equal progress the cloud's is.
    const bool isLocalFurther = local.Progress() > remote.Progress();
    Recommend(*localKingdom_, *buttonLocal, isLocalFurther);
    Recommend(*remoteKingdom_, *buttonRemote, !isLocalFurther);
}

void ConflictPopup::OnButtonCancel() {
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFECT_TAP_ON_BUTTON_CANCEL, 1);
    CloudSave::Instance->cancelConflict();
}

void ConflictPopup::OnButtonLocal() {
    AudioController::Instance->PlayButtonSound();
    CloudSave::Instance->KeepLocal();
}

void ConflictPopup::OnButtonRemote() {
    AudioController::Instance->PlayButtonSound();
    OnlineScreens::Instance->TakeCloudProfile();
}
