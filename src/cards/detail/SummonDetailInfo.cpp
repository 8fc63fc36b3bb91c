/*
 * Fills a small panel with a unit's name and four stats, each written as one text from the three
 * records of the minion, then brings it in above a button. Showing and hiding go through one
 * helper that moves the panel and fades its group together. The helper drops the running tweens
 * first, so either can break into the other.
 */
#include "cards/detail/SummonDetailInfo.h"

#include "design/DesignTexts.h"
#include "engine/draw/Group.h"
#include "engine/ui/Label.h"

REGISTER_COMPONENT(SummonDetailInfo);

constexpr float RISES_BY = 100;

void SummonDetailInfo::Describe(Fields& f) {
    f("title", title_, Needed);
    f("moveSpeed", moveSpeed_, Needed);
    f("hitPoints", hitPoints_, Needed);
    f("damage", damage_, Needed);
    f("attackSpeed", attackSpeed_, Needed);
}

void SummonDetailInfo::Show(const UnitLevels& minion, const UiRect& infoButton) {
    const auto write = [&](Label& label, auto textOf) {
        label.SetText(StatTexts::GetRichTextFormatStates(textOf(minion[0]), textOf(minion[1]), textOf(minion[2])));
    };
    title_->SetText(DesignHelper::GetUnitName(minion[0].JobClass));
    write(*moveSpeed_, [](const Ser_Soldier& unit) { return StatTexts::GetSpeedInfo(unit); });
    write(*hitPoints_, [](const Ser_Soldier& unit) { return StatTexts::Money(unit.Hp); });
    write(*damage_, [](const Ser_Soldier& unit) { return StatTexts::Money(unit.MaxDamage); });
    write(*attackSpeed_, [](const Ser_Soldier& unit) {
        return StatTexts::InSeconds(StatTexts::ShownSeconds(StatTexts::SecondsPerAttack(unit)));
    });

    const auto corners = infoButton.WorldCorners();
    object().SetActive(true);
    object().GetOrAdd<Group>()->alpha = 0;
    // The start lies RISES_BY below the middle of these two corners, so the rise of 100 ends on
    // that middle.
    transform().SetPosition((corners[1] + corners[2]) / 2 - Vec2{0, RISES_BY});
    Rise(1, 0.52f, Ease::OutBack);
}

void SummonDetailInfo::Hide() {
    Rise(0, 0.42f, Ease::InBack).Then([this] { object().SetActive(false); });
}

Tween SummonDetailInfo::Rise(float alpha, float seconds, Ease ease) {
    // A hide that still runs would end by switching the object off, even after a new Show.
    Tween::DropAll(*this);
    object().GetOrAdd<Group>()->FadeTo(alpha, seconds).Of(*this);
    // The goal is counted from the present place, so hiding moves the panel further up, not back
    // down.
    return Tween::LocalMoveY(&object(), transform().LocalPosition().y + RISES_BY, seconds).Ease(ease).Of(*this);
}
