/*
 * Shows either a ban or a gift in one notice, with dialogType choosing between them. For a ban,
 * Update rewrites the text about once a second, and the ban is lifted when its time runs out. A
 * gift's text is written once, and confirming it removes the news entry from the profile.
 */
#include "dialogs/system/ServerMsgDialog.h"

#include "engine/ui/Image.h"
#include "foundation/EventSystemService.h"
#include "foundation/LocalizeService.h"
#include "foundation/TimeService.h"
#include "profile/AccountNotes.h"
#include "profile/Player.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(ServerMsgDialog);

static const LocalizeService& Texts() {
    return *LocalizeService::Instance;
}

static int BanSecondsLeft() {
    // Negative once the ban has run out, so callers clamp it or test for less than 1.
    return TimeService::ConvertTimeStamp(Player().timefreefromban()) - TimeService::GetCurrentTimeStampUTC();
}

// A Russian text names the word's three forms: that for 1, 21 ..., that for 2 to 4, 22 ..., and that for all others.
static std::string_view FormFor(int count, std::string_view forms) {
    const int last = count % 10;
    const bool isTeen = count / 10 % 10 == 1;
    // The number says how many forms to skip: 21 skips none, 3 skips one, 5 and 12 skip two. The
    // teens are tested by the tens digit, so 112 goes with 12 and not with 2.
    for (int skipped = isTeen || last == 0 || last > 4 ? 2 : last == 1 ? 0 : 1; skipped > 0; --skipped)
        forms.remove_prefix(forms.find('|') + 1);  // none: 0
    return forms.substr(0, forms.find('|'));
}

static std::string GiftText(const userdata::News& gift) {
    // Takes the first reward with this id and writes its amount and the fitting word; a gift
    // without one yields a single space.
    const auto goods = [&](userdata::RewardItem::RewardItemID id, const char* key) {
        for (const userdata::News::Reward& reward : gift.rewards())
            if (reward.item().id() == id)
                return Texts().Join({std::to_string(reward.item().value()), " ",
                                     FormFor(reward.item().value(), Texts().GetText(key)), " "});
        return std::string(" ");
    };
    using Item = userdata::RewardItem;
    return Texts().Join(
        {Texts().GetText("msg_server_receive"), " ", goods(Item::COIN, "COINS"), goods(Item::GEM, "GEM")});
}

void ServerMsgDialog::Describe(Fields& f) {
    SystemNotice::Describe(f);
    f("picture", picture_, Needed);
    f.Operation("OnUpdateBtnTouch", [this] { OnUpdateBtnTouch(); });
}

void ServerMsgDialog::Initialized() {
    Instance = this;
    object().SetActive(false);
}

void ServerMsgDialog::ShowDialog(MSG_TYPE type, const userdata::News* gift) {
    const bool isBan = type == MSG_TYPE::BANNED_USER;
    dialogType = type;
    // Only the pointer is kept, so the entry must stay alive until the player confirms and
    // ForgetNews gets it.
    gift_ = gift;
    PopIn({0, 0.15f, Ease::OutBack, 0.05f});
    picture_->SetSprite(isBan ? "barred_gate" : "gift");
    TitleTxt->SetText(Texts().GetText(isBan ? "msg_server_blocked_acc" : "msg_server_congrat"));
    BtnTxt->SetText(Texts().GetText("OK"));
    if (isBan)
        ShowBanText();
    else
        DescTxt->SetText(gift != nullptr && gift->rewards_size() > 0 ? GiftText(*gift)
                                                                     : Texts().GetText("msg_server_receive_2"));
}

void ServerMsgDialog::ShowBanText() {
    // Time that has run out shows as 0, not as a negative duration.
    const int left = std::max(BanSecondsLeft(), 0);
    const auto line = [](const char* key, const std::string& value) {
        return "\n " + Texts().Join({Texts().GetText(key), ": ", value});
    };
    const std::string& reason = Player().banreason();  // the operator need not give one
    DescTxt->SetText(Texts().GetText("msg_server_blocked_title") +
                     (reason.empty() ? "" : line("msg_server_reason", DisplayOrder(reason))) +
                     line("msg_server_time_ban", TimeService::TimeDurationToStringDay(left)));
    // This also holds on opening: a ban that is already over is lifted and the notice hidden in
    // the same call.
    if (left == 0) RemoveBan();
}

void ServerMsgDialog::Update(float dt) {
    // The timer adds up only while a ban is open, since the earlier conditions end the test first.
    if (!IsOpen() || dialogType != MSG_TYPE::BANNED_USER || (timer += dt) < 1) return;
    timer = 0;
    ShowBanText();
}

void ServerMsgDialog::Cancel() {
    // Cancelling a gift counts as confirming it, so it is forgotten as well.
    dialogType == MSG_TYPE::BANNED_USER ? SystemNotice::Cancel() : OnUpdateBtnTouch();
}

void ServerMsgDialog::RemoveBan() {
    HideDialog();
    AccountNotes::SetBan(0, Player().banreason());
}

void ServerMsgDialog::OnUpdateBtnTouch() {
    if (!IsOpen()) return;
    // With less than one second left the button lifts the ban; before that it quits the game.
    if (dialogType == MSG_TYPE::BANNED_USER) return BanSecondsLeft() < 1 ? RemoveBan() : EventSystemService::AppQuit();
    HideDialog();
    PlayerData::Instance->ForgetNews(gift_);
}
