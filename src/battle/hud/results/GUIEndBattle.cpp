/*
 * Runs the end screen from the first fade to the press that leaves it. Initialize fills in the
 * texts, rewards and buttons and hides the groups; PlayAnimEndBattle then starts a chain of
 * delayed tweens: banner, band, names, medal, and from the medal the stars and rewards. AssignData
 * builds the statistics rows separately, and ShowStatistics switches between them and the results.
 * The three buttons that lead away share one lock, isLocked_, which opens when the buttons have
 * faded in and closes for good with the first press.
 */
#include "battle/hud/results/GUIEndBattle.h"

#include "app/audio/AudioController.h"
#include "app/loading/LoadingController.h"
#include "app/widgets/NotifyQuestController.h"
#include "battle/client/GameManagerController.h"
#include "battle/hud/ReplayBattleController.h"
#include "battle/hud/results/EndBattleAnimation.h"
#include "battle/hud/results/StatisticSlotController.h"
#include "battle/views/PoolingSystemHelper.h"
#include "design/Chests.h"
#include "design/ResourceManager.h"
#include "engine/core/World.h"
#include "engine/draw/Group.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/ScrollView.h"
#include "foundation/StoredSettings.h"
#include "foundation/TutorialSteps.h"
#include "foundation/VellUtil.h"
#include "menu/rules/WinningChest.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(GUIEndBattle);

constexpr float BAND_CLOSED = 123, BAND_OPEN = 958, BAND_LIFT = 350, PAGE_SECONDS = 0.15f, FADE_SECONDS = 0.25f;
constexpr float FIRST_VICTORY_SECONDS = 2.5f;  // goes on by itself, but lets the player see what he has won
constexpr int MOST_STATISTICS = 8;

static bool IsReplay() {
    return GameManagerController::IsIntoReplayMode();
}

static void Show(Group& group, bool isShown) {
    // A fade still running would go on changing the alpha that is set next.
    Tween::DropAll(group);
    group.alpha = isShown;
    group.interactable = group.blocksTouches = isShown;
}

// It takes touches once it is there.
static Tween FadeIn(Ref<Group> group, float seconds, std::function<void()> then = {}) {
    return group->FadeTo(1, seconds).Ease(Ease::Linear).Then([group, then] {
        group->interactable = group->blocksTouches = true;
        if (then) then();
    });
}

void GUIEndBattle::Side::Describe(Fields& f) {
    f("panel", NamePanel, Needed);
    f("name", Name, Needed);
    f("slogan", SloganTxt, Needed);
    f("medal", AnimWinningMedal, Needed);
    f("sparks", AnimWinningGroupPartical, Needed);
    f("starRow", StarCanvasGroup, Needed);
    f("stars", stars, Needed);
    f("statistics", StatisticScrollRect, Needed);
}

void GUIEndBattle::Side::Prepare(const Player& player) {
    Name->SetText(player.name);
    SloganTxt->SetText(player.slogan);
    // The profile's number is held to the pictures there are: with three pictures, 5 becomes 3 and
    // -1 becomes 0, so ShowStars never indexes past the end.
    numberStar = std::clamp(player.stars, 0, int(stars.size()));
    StarCanvasGroup->alpha = 0;
    for (const Ref<Image>& mark : stars) mark->SetAlpha(0);
    AnimWinningMedal->SetAlpha(0);
}

void GUIEndBattle::Side::SlideIn(float fromX) {
    // The place in the layout is taken as the goal, so the panel must be at rest when this is
    // called; in the middle of a slide, a wrong place would be kept.
    const Vec2 rest = NamePanel->AnchoredPosition();
    NamePanel->SetAnchoredX(rest.x + fromX);
    NamePanel->MoveTo(rest, 0.2f).Ease(Ease::OutBack).Delay(1.5f);
}

// Falls into its place from above the picture.
static Tween Stamp(Image& mark, float delay) {
    mark.transform().SetLocalScale({2.5f, 2.5f, 1});
    mark.FadeTo(1, FADE_SECONDS).Ease(Ease::Linear).Delay(delay);
    // Returns the scaling and not the fade, so a caller's Then runs when the mark lands. The fade
    // counts on Prepare having set the alpha to 0.
    return Tween::Scale(&mark.object(), 1, FADE_SECONDS).Ease(Ease::Linear).Delay(delay);
}

void GUIEndBattle::Side::ShowStars() {
    // Each star starts as the one before it lands: the third waits 0.5 seconds and lands at 0.75.
    // ShowStarsAndRewards waits just that long before it goes on.
    for (int i = 0; i < numberStar; ++i)
        Stamp(*stars[size_t(i)], FADE_SECONDS * float(i)).Then([] { AudioController::Instance->PlayGainStarSound(); });
}

void GUIEndBattle::Describe(Fields& f) {
    f("group", GUIEndBattleCanvasGroup, Needed);
    f("dim", PanelImage, Needed);
    f("band", LineBgImg, Needed);
    f("bandGroup", LineBgGroupCanvas, Needed);
    f("winBanner", winBanner_, Needed);
    f("loseBanner", loseBanner_, Needed);
    f("notifyController", notifyController, Needed);
    f("confetti", confetti_, Needed);
    f("home", home_, Needed);
    f("visitor", visitor_, Needed);
    f("rewards", rewardsGroup_, Needed);
    f("trophies", trophiesBlock_, Needed);
    f("trophiesText", TropicalBonusText, Needed);
    f("coins", coinsBlock_, Needed);
    f("coinsText", CoinBonusText, Needed);
    f("chest", chestBlock_, Needed);
    f("chestPicture", ChestRewardImg, Needed);
    f("chestName", ChestRewardTxt, Needed);
    f("slotsFull", slotsFullBlock_, Needed);
    f("chronicle", chronicle_, Needed);
    f("buttons", buttons_, Needed);
    f("ok", okButton_, Needed);
    f("replay", replayButton_, Needed);
    f("close", closeButton_, Needed);
    f("statisticsButton", StaticBtnCanvasGroup, Needed);
    f("backButton", BackStaticBtnCanvasGroup, Needed);
    f("statistics", StaticsPanelCGroup, Needed);
    f.Operation("OnBtnOkPress", [this] { OnBtnOkPress(); });
    f.Operation("OnBtnReplayPress", [this] { OnBtnReplayPress(); });
    f.Operation("OnBtnClosePress", [this] { OnBtnClosePress(); });
    f.Operation("OnBtnStatisticsPress", [this] { ShowStatistics(true); });
    f.Operation("OnBtnStatisticsBlackPress", [this] { ShowStatistics(false); });
}

void GUIEndBattle::LoadBanners() {
    // Sets each banner to the look it already has, inactive ones included, so that the work of
    // loading is done ahead of time.
    for (const Ref<SkeletonRenderer>& banner : object().GetAllInChildren<SkeletonRenderer>(Inactive::Included))
        banner->SetLook(std::string(banner->Look()));
}

void GUIEndBattle::AssignData(const userdata::StatisticsInformation& data) {
    object().SetActive(true);
    // A copy of its own, because the two routines go on reading it over many frames, after this
    // call has returned.
    statistics_ = std::make_shared<userdata::StatisticsInformation>(data);
    StartRoutine(*this, FillStatistics(&home_.StatisticScrollRect->content->object(), true));
    StartRoutine(*this, FillStatistics(&visitor_.StatisticScrollRect->content->object(), false));
}

Routine GUIEndBattle::FillStatistics(Ref<Object> contentView, bool isHome) {
    // A reference into statistics_, held across the waits: statistics_ must stay as it is until
    // both routines are done.
    const auto& units = isHome ? statistics_->playerunitstatistics() : statistics_->enemyunitstatistics();
    // The limit counts entries and not rows. If two of the first eight have no race or class, six
    // rows appear, and their names keep the gaps.
    for (int i = 0; i < std::min(units.size(), MOST_STATISTICS); ++i) {
        if (units[i].kind().soldierrace() == 0 || units[i].kind().soldierclass() == 0) continue;
        const Ref<Object> row = Instantiate(Template::Find("StatisticRow"), contentView);
        row->SetName("Slot_" + std::to_string(i + 1));
        row->Get<StatisticSlotController>()->Show(units[i]);
        co_await Seconds{9 * FRAME_SECONDS};  // portraits are loaded: never many in one frame
    }
}

void GUIEndBattle::Initialize(const Player& home, const Player& visitor, bool isWin,
                              const Settlement::Rewards& rewards) {
    Log::Info("Init end effect battle");
    object().SetActive(true);
    isWin_ = isWin;
    // Stored before HasCoinsOrChest and PrepareChest are called below, since both read the members
    // and not the parameters.
    rewards_ = rewards;
    home_.Prepare(home);
    visitor_.Prepare(visitor);
    winBanner_->Initialize();
    loseBanner_->Initialize();
    for (const Ref<Group>& group :
         {rewardsGroup_, buttons_, StaticBtnCanvasGroup, BackStaticBtnCanvasGroup, StaticsPanelCGroup})
        Show(*group, false);
    okButton_->SetActive(!IsReplay());
    replayButton_->SetActive(IsReplay());
    closeButton_->SetActive(IsReplay());
    chronicle_->SetActive(IsReplay());

    // 30 shows as "+30"; -12 brings its own minus and turns red. With 0 the whole block is hidden
    // further down.
    TropicalBonusText->SetText((rewards.trophies >= 1 ? "+" : "") + std::to_string(rewards.trophies));
    TropicalBonusText->color = rewards.trophies < 0 ? Color::Hex(0xFF8A8A) : Color{};
    CoinBonusText->SetText("+" + VellUtil::ConvertMoney(rewards.coins, ',', true));
    trophiesBlock_->SetActive(rewards.trophies != 0);
    coinsBlock_->SetActive(HasCoinsOrChest());
    PrepareChest();
}

void GUIEndBattle::PrepareChest() {
    const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
    // Full slots matter only after a victory. The notice and the chest exclude each other, as the
    // chest is shown only when isFull is false.
    const bool isFull = rewards_.areSlotsFull && isWin_;
    slotsFullBlock_->SetActive(isFull && HasCoinsOrChest());
    chestBlock_->SetActive(!isFull && rewards_.mayGiveChest && player.has_bonuswinningchestitemdata());
    // Without a shown chest there may be no chest data in the profile to read a design from.
    if (!chestBlock_->IsActiveSelf()) return;
    const int type = WinningChest::DesignOf(player.bonuswinningchestitemdata(), Random::Shared())._chest_type_id;
    ChestRewardTxt->SetText(DesignHelper::GetRewardChestNameFromID(type));
    ChestRewardImg->SetSprite(ResourceManager::GetChestIconFromAtlas(type));
}

// In seconds from the call: the dimming ends at 0.45 and starts the banner, the band comes down
// from 1 to 2, the names slide in from 1.5 to 1.7, the medal lands at 1.95, and the buttons are
// there at 2.6. Only then is the lock opened. Moving one delay means checking the others.
void GUIEndBattle::PlayAnimEndBattle() {
    const AudioClipDefines& clips = *AudioClipDefines::Instance;
    AudioController::Instance->PlaySound(isWin_ ? clips.EFFECT_WIN_END_BATTLE : clips.EFFECT_LOSE_END_BATTLE, 1);
    Show(*GUIEndBattleCanvasGroup, true);
    if (const auto controls = World::FindComponent<ReplayGUIController>()) controls->DisplayReplayGUI(false);
    // Fades from 0 to the alpha that the picture already has, so the strength of the dimming is
    // set in the layout.
    PanelImage->FadeTo(PanelImage->Alpha(), FADE_SECONDS).From(0).Ease(Ease::InCubic).Delay(0.2f).Then([this] {
        (isWin_ ? winBanner_ : loseBanner_)->PlayAnimation();
        confetti_->SetActive(isWin_);
        notifyController->Show(true);
    });

    const Vec2 rest = LineBgImg->AnchoredPosition();
    LineBgImg->SetAnchoredY(rest.y + 300);
    LineBgImg->MoveTo(rest, 1).Ease(Ease::OutBack).Delay(1);
    LineBgGroupCanvas->FadeTo(1, 1).From(0).Ease(Ease::Linear).Delay(1);
    home_.SlideIn(-1200);
    visitor_.SlideIn(1200);
    ShowMedal();
    FadeIn(buttons_, 0.3f, [this] { isLocked_ = false; }).Delay(2.3f);
    PoolingSystemHelper::ClearPool(false);
}

void GUIEndBattle::ShowMedal() {
    constexpr float QUIET = 0.8f;
    const Side &winner = isWin_ ? home_ : visitor_, &loser = isWin_ ? visitor_ : home_;
    loser.SloganTxt->FadeTo(QUIET, FADE_SECONDS).Delay(1.7f);
    // The medal's landing, 1.7 + 0.25 seconds after the start, sets off the sparks and everything
    // that follows.
    Stamp(*winner.AnimWinningMedal, 1.7f).Then([this, sparks = winner.AnimWinningGroupPartical] {
        sparks->Play();
        StartRoutine(*this, ShowStarsAndRewards());
    });
}

Routine GUIEndBattle::ShowStarsAndRewards() {
    for (Side* side : {&home_, &visitor_}) side->StarCanvasGroup->FadeTo(1, FADE_SECONDS).Ease(Ease::Linear);
    co_await Seconds{FADE_SECONDS};
    home_.ShowStars();
    visitor_.ShowStars();
    co_await Seconds{0.75f};
    FadeIn(StaticBtnCanvasGroup, FADE_SECONDS);
    FadeIn(rewardsGroup_, FADE_SECONDS);
    for (Object* block : rewardsGroup_->object().Children())
        Tween::Scale(block, 1, 0.4f).From(0.3f).Ease(Ease::OutBack);
    co_await Seconds{0.1f};
    // Only a live battle before the step BATTLE_2 goes on to leave by itself; in all other cases
    // the player has to press a button.
    if (IsReplay() || PlayerData::Instance->PlayerDataFile->currenttutorialstep() >= TUTORIAL_MAIN_STEP::BATTLE_2)
        co_return;
    for (float seen = 0; seen < FIRST_VICTORY_SECONDS;) {
        co_await NextFrame{};
        // ShowStatistics makes the buttons deaf while its page is open, so the clock stands still
        // then. Undisturbed, the loop begins about 3.05 seconds after PlayAnimEndBattle and leaves
        // at about 5.55.
        if (buttons_->interactable) seen += World::DeltaTime();  // not while he reads the statistics
    }
    // Goes through the same lock as a press: if the player was faster, nothing happens a second
    // time.
    OnBtnOkPress();
}

bool GUIEndBattle::LeaveStatistics() {
    if (!areStatisticsOpen_) return false;
    ShowStatistics(false);
    return true;
}

void GUIEndBattle::ShowStatistics(bool isShown) {
    areStatisticsOpen_ = isShown;
    isShown ? Pointer::TellMoving(LineBgImg->object(), 0) : Pointer::TellClosed();
    AudioController& audio = *AudioController::Instance;
    isShown ? audio.PlayButtonSound()
            : void(audio.PlaySound(AudioClipDefines::Instance->EFECT_TAP_ON_BUTTON_CANCEL, 1));
    // The move below is relative to where the band is now. An unfinished one has to reach its end
    // first, or opening by 350 and closing by -350 would no longer cancel out and the band would
    // drift.
    Tween::CompleteAll(*LineBgImg);
    LineBgImg->SizeTo({LineBgImg->Size().x, isShown ? BAND_OPEN : BAND_CLOSED}, PAGE_SECONDS).Ease(Ease::Linear);
    // Over the banner: a whole deck has room.
    LineBgImg->MoveTo(LineBgImg->AnchoredPosition() + Vec2{0, isShown ? BAND_LIFT : -BAND_LIFT}, PAGE_SECONDS)
        .Ease(Ease::Linear);
    for (const Ref<Group>& group :
         {rewardsGroup_, buttons_, StaticBtnCanvasGroup, home_.StarCanvasGroup, visitor_.StarCanvasGroup})
        Show(*group, !isShown);
    // Both are made deaf at once in either direction. When opening, the page waits 0.2 seconds,
    // until the band has finished its 0.15 seconds of growing; when closing, it fades out from
    // full alpha.
    for (const Ref<Group>& group : {StaticsPanelCGroup, BackStaticBtnCanvasGroup}) {
        Show(*group, false);
        if (isShown)
            FadeIn(group, PAGE_SECONDS).Delay(group == StaticsPanelCGroup ? 0.2f : 0);
        else
            group->FadeTo(0, PAGE_SECONDS).From(1);
    }
    notifyController->Pause(isShown);  // it would hide a name
    if (!isShown) return;
    for (Side* side : {&home_, &visitor_}) side->StatisticScrollRect->SetVertical(1);
}

// Says whether this press is the one that counts. It locks as it answers, so callers ask it last,
// after their own conditions; a refused press makes no sound.
bool GUIEndBattle::TakePress() {
    if (isLocked_) return false;
    AudioController::Instance->PlayButtonSound();
    return isLocked_ = true;
}

void GUIEndBattle::OnBtnOkPress() {
    if (!IsReplay() && TakePress()) GameManagerController::Instance->Exit.ResetGame();
}

void GUIEndBattle::OnBtnReplayPress() {
    if (IsReplay() && TakePress()) LoadingController::Instance->LoadingScene(SCENE_NAME::REPLAY);
}

void GUIEndBattle::OnBtnClosePress() {
    if (IsReplay() && TakePress()) ReplayBattleController::Instance->ExitScene();
}

// Texts and callback are taken by value, because the routine outlives the call that starts it.
// From 100 to 150, the label reads 25 halfway and jumps to 150 at the end. A duration of 0 skips
// the counting and shows the end number right after the delay.
Routine GUIEndBattle::CountingScoreAnimate(Ref<Label> text, int startNumber, int endNumber, float duration,
                                           float delayTime, std::string prefix, std::string affix,
                                           std::function<void()> callback) {
    co_await Seconds{delayTime};
    for (float elapsed = 0; elapsed < duration; elapsed += World::DeltaTime()) {
        text->SetText(prefix + std::to_string(int(elapsed / duration * float(endNumber - startNumber))) + affix);
        co_await NextFrame{};
    }
    text->SetText(prefix + std::to_string(endNumber) + affix);
    if (callback) callback();
}
