#include "battle/hud/results/GUIEndBattle.h"

#include "app/audio/AudioController.h"
#include "engine/draw/Group.h"
#include "foundation/LocalizeService.h"

REGISTER_COMPONENT(GUIEndBattle);

constexpr float FADE_SECONDS = 0.25f;
constexpr float PLATES_AFTER = 0.5f, PLATE_SECONDS = 0.35f, PLATES_COME_FROM = 1400;
constexpr float STARS_AFTER = 0.9f, STAR_SECONDS = 0.25f, STAR_EVERY = 0.25f, STAR_FROM_SCALE = 2.4f;
constexpr float BUTTONS_AFTER = 1.8f, BUTTONS_SECONDS = 0.3f;

void GUIEndBattle::Side::Describe(Fields& f) {
    f("plate", plate, Needed);
    f("name", name, Needed);
    f("stars", stars, Needed);
}

void GUIEndBattle::Describe(Fields& f) {
    f("group", group_, Needed);
    f("banner", banner_, Needed);
    f("title", title_, Needed);
    f("buttons", buttons_, Needed);
    f("confetti", confetti_, Needed);
    f("home", home_, Needed);
    f("visitor", visitor_, Needed);
}

void GUIEndBattle::Show(bool isWin, const Player& home, const Player& visitor) {
    object().SetActive(true);
    const AudioClipDefines& clips = *AudioClipDefines::Instance;
    AudioController::Instance->PlaySound(isWin ? clips.EFFECT_WIN_END_BATTLE : clips.EFFECT_LOSE_END_BATTLE, 1);
    title_->SetText(LocalizeService::Instance->GetText(isWin ? "battle_win" : "battle_lose"));
    banner_->Show(isWin ? "banner_win" : "banner_lose", "blue");
    banner_->SetAnimation("01_appear", false);
    banner_->skeleton.QueueAnimation("02_play", true);

    confetti_->SetActive(isWin);
    group_->alpha = 0;
    group_->FadeTo(1, FADE_SECONDS);
    ShowSide(home_, home, -PLATES_COME_FROM);
    ShowSide(visitor_, visitor, PLATES_COME_FROM);
    buttons_->transform().SetLocalScale({0, 0, 1});
    Tween::Scale(&buttons_->object(), 1, BUTTONS_SECONDS).Ease(Ease::OutBack).Delay(BUTTONS_AFTER);
}

void GUIEndBattle::ShowSide(Side& side, const Player& player, float comesFromX) {
    side.name->SetText(player.name);
    const Vec2 place = side.plate->AnchoredPosition();
    side.plate->SetAnchoredX(place.x + comesFromX);
    side.plate->MoveTo(place, PLATE_SECONDS).Ease(Ease::OutBack).Delay(PLATES_AFTER);
    for (size_t i = 0; i < side.stars.size(); ++i) {
        const Ref<Image>& star = side.stars[i];
        star->object().SetActive(int(i) < player.stars);
        if (int(i) >= player.stars) continue;
        star->SetAlpha(0);
        const float after = STARS_AFTER + STAR_EVERY * float(i);
        const Vec3 rest = star->transform().LocalScale();
        star->transform().SetLocalScale(rest * STAR_FROM_SCALE);
        star->FadeTo(1, STAR_SECONDS / 2).Delay(after);
        Tween::Scale(&star->object(), rest, STAR_SECONDS).Ease(Ease::InBack).Delay(after).Then([] {
            AudioController::Instance->PlayGainStarSound();
        });
    }
}
