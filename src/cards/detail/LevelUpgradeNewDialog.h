// The player's new level: its flag, and what it does for castle, gate and titan.
#pragma once

#include "cards/detail/RevealDialog.h"
#include "cards/rules/LevelUpGains.h"
#include "dialogs/DialogContents.h"

class Label;
class SkeletonRenderer;

class LevelUpgradeNewDialog : public DialogOf<::LevelUp, RevealDialog> {
public:
    LevelUpgradeNewDialog() : DialogOf(3, true) {}

    void Describe(Fields& f) override;
    void Assign(const ::LevelUp& news) override;
    void PrepareShowDialog() override;
    void ShowDialog(const Callback& callback, bool isAnim) override;
    void HideDialog(const Callback& callback, bool isAnim) override;  // the next level may follow

    // Moves the start of one of the six counts.
    enum class Counted { CastleHitPoint, CastleDamage, GateHitPoint, GateDamage, TitanHitPoint, TitanDamage };
    void UpdateCounting(Counted counted, float valueAdd);

    int LevelUp = 0;

private:
    Tween EnterGroup(int state) override;
    void OnGroupShown(int state) override;
    void IncreaseNumber(Ref<Label> guiText, LevelUpGains::Value value, float animTime);
    Routine PlaySoundCoroutine(float animTime);
    Ref<Label> LabelOf(size_t group, std::string_view path) const;

    Ref<Group> AvatarCanvasGroup;
    Ref<SkeletonRenderer> FlagVellAnimation_;
    std::vector<Ref<Group>> groups_;  // castle, gate, titan
    LevelUpGains gains_;
};
