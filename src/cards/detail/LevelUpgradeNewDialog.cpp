/*
 * Presents a new player level: first the avatar, then three groups whose hit points and damage
 * count up from the old values. Assign works out the gains and writes the starting numbers, and
 * ShowDialog starts the base class's reveal once the avatar has grown. That reveal calls
 * EnterGroup and then OnGroupShown for one group after another. States count from 1, while groups_
 * and gains_ are indexed from 0. HideDialog ends what still runs before the menu goes on.
 */
#include "cards/detail/LevelUpgradeNewDialog.h"

#include "app/audio/AudioController.h"
#include "cards/rules/StatTexts.h"
#include "engine/core/World.h"
#include "engine/draw/Group.h"
#include "engine/draw/SkeletonRenderer.h"
#include "engine/ui/Label.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "menu/top/MenuTopPanelController.h"

REGISTER_COMPONENT(LevelUpgradeNewDialog);

using StatTexts::GetRichTextFormatStatesGreen, StatTexts::Money, StatTexts::White;

constexpr std::string_view HIT_POINTS = "HitPoints/NumberTxt", DAMAGE = "Damage/NumberTxt";
// Indexed by group, so it needs an entry for each of the three groups given to the base class.
constexpr float COUNT_SECONDS[] = {0.5f, 0.5f, 1};

void LevelUpgradeNewDialog::Describe(Fields& f) {
    RevealDialog::Describe(f);
    f("AvatarCanvasGroup", AvatarCanvasGroup, Needed);
    f("FlagVellAnimation", FlagVellAnimation_, Needed);
    f("groups", groups_, Needed);
}

Ref<Label> LevelUpgradeNewDialog::LabelOf(size_t group, std::string_view path) const {
    return groups_[group]->object().Find(path)->Get<Label>();
}

void LevelUpgradeNewDialog::Assign(const ::LevelUp& news) {
    LevelUp = news.level;
    // Clears the flag of an earlier level; a level outside the range below leaves it empty.
    FlagVellAnimation_->skeleton.SetEmptyAnimation();
    if (LevelUp >= 1 && LevelUp <= GAME_SETTING::MAX_PLAYER_LEVEL)
        FlagVellAnimation_->SetAnimation("lv" + std::to_string(LevelUp), true);

    gains_ = LevelUpGains::Of(LevelUp);
    // The position in groups_ selects the defender, so both lists must keep the same order, and
    // gains_ needs an entry for each group.
    for (size_t i = 0; i < groups_.size(); ++i) {
        const auto& [hitPoints, damage] = gains_.defenders[i];
        LabelOf(i, HIT_POINTS)->SetText(White(Money(hitPoints.before)));
        LabelOf(i, DAMAGE)->SetText(White(Money(damage.before)));
        LabelOf(i, "HitPoints/Bonus/BonusTxt")->SetText(GetRichTextFormatStatesGreen(Money(hitPoints.increment)));
        LabelOf(i, "Damage/Bonus/BonusTxt")->SetText(GetRichTextFormatStatesGreen(Money(damage.increment)));
    }
}

void LevelUpgradeNewDialog::PrepareShowDialog() {
    RevealDialog::PrepareShowDialog();
    AvatarCanvasGroup->alpha = 0;
    for (const Ref<Group>& group : groups_) {
        // An earlier showing has faded the bonuses to 0, so they must be made visible again.
        for (const char* const bonus : {"HitPoints/Bonus", "Damage/Bonus"})
            group->object().Find(bonus)->Get<Group>()->alpha = 1;
        group->alpha = 0;
        group->transform().SetLocalScale({2, 2, 2});
    }
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_LEVEL_UP, 1);
}

void LevelUpgradeNewDialog::ShowDialog(const Callback& callback, bool isAnim) {
    RevealDialog::ShowDialog(callback, isAnim);
    AvatarCanvasGroup->FadeTo(1, 0.15f).Of(*this);
    // Until this growth ends, no entrance and no wait is running, so a tap on skip has nothing to
    // hurry.
    Tween::Scale(&AvatarCanvasGroup->object(), 1, 0.5f).From(0.5f).Ease(Ease::OutBack).Of(*this).Then([this] {
        ShowPartlyInfoGroup(1);
    });
}

void LevelUpgradeNewDialog::HideDialog(const Callback& callback, bool isAnim) {
    RevealDialog::HideDialog(callback, isAnim);
    // Without this the avatar's tween could still start the reveal in a closed dialog. It comes
    // before the menu is told, because the next level may open this dialog again and its new
    // tweens must survive.
    Tween::DropAll(*this);
    MenuController::Instance->DoneShowLevelUpProcess();
    MenuGUI().TopGUIPanel_GC->TakeNextLevel();
    MenuGUI().RefreshTopGUI();
}

// State 1 is groups_[0]. Fade and shrinking run together, and the tween is returned so that the
// base class can complete or drop it.
Tween LevelUpgradeNewDialog::EnterGroup(int state) {
    const Ref<Group> group = groups_[size_t(state - 1)];
    return Sequence()
        .Append(group->FadeTo(1, animationSpeed).Ease(Ease::OutQuart))
        .Join(Tween::Scale(&group->object(), 1, animationSpeed).Ease(Ease::OutQuart))
        .Start();
}

void LevelUpgradeNewDialog::OnGroupShown(int state) {
    const size_t group = size_t(state - 1);
    IncreaseNumber(LabelOf(group, HIT_POINTS), gains_.defenders[group].hitPoints, COUNT_SECONDS[group]);
    IncreaseNumber(LabelOf(group, DAMAGE), gains_.defenders[group].damage, COUNT_SECONDS[group]);
    groups_[group]->object().Find("Sparkles")->Get<Effect>()->Restart();
    // Started on this dialog, so the base class stops the sound when it hides.
    StartRoutine(*this, PlaySoundCoroutine(0.3f));
}

// The value is captured by copy, so a later UpdateCounting does not move a count already running.
// With 100 before and an increase of 20, a progress of 10.7 is cut to 10 and shows 110; the end
// shows 120.
void LevelUpgradeNewDialog::IncreaseNumber(Ref<Label> guiText, LevelUpGains::Value value, float animTime) {
    const auto show = [guiText, value](float more) { guiText->SetText(White(Money(value.before + int(more)))); };
    Tween::Value(0, float(value.increase), animTime, show).Ease(Ease::Linear).Of(*this).Then([this, guiText] {
        FadeBonus(*guiText->object().Parent());
    });
}

void LevelUpgradeNewDialog::UpdateCounting(Counted counted, float valueAdd) {
    if (counted == Counted::GateHitPoint && valueAdd > 0)
        AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_NUMBER_INCREASE, 1);
    // Relies on the order of Counted, hit points before damage for each defender: GateDamage is 3,
    // so 3 / 2 gives group 1, and the odd number picks damage.
    auto& [hitPoints, damage] = gains_.defenders[size_t(counted) / 2];
    (size_t(counted) % 2 == 0 ? hitPoints : damage).UpdateCounting(valueAdd);
}

Routine LevelUpgradeNewDialog::PlaySoundCoroutine(float animTime) {
    // Asks for the sound once a frame: with frames of 0.125 seconds and a limit of 0.3 it plays at
    // 0, 0.125 and 0.25.
    for (float time = 0; time <= animTime; time += World::DeltaTime()) {
        AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_NUMBER_INCREASE, 1);
        co_await NextFrame{};
    }
}
