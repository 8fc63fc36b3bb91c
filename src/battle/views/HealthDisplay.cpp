/*
 * Draws a bar of hit points from sliced sprites, and in HealthTextDisplay a number with it. A
 * change stores the old and the new share and restarts one clock; Animate advances that clock and
 * the fade, and Draw derives the fill, the flash and the lost piece from it. Created has to find
 * the sprites before anything is drawn.
 */
#include "battle/views/HealthDisplay.h"

#include <cmath>

#include "engine/core/Tween.h"
#include "engine/draw/Atlas.h"
#include "foundation/VellUtil.h"

REGISTER_COMPONENT(HealthDisplay);
REGISTER_COMPONENT(HealthTextDisplay);

constexpr float CHANGE_SECONDS = 0.2f, FLASH_SECONDS = 0.1f, FADE_SECONDS = 0.2f, REST_SECONDS = 0.2f;
constexpr float FLASH_ALPHA = 0.3f, LOST_ALPHA = 0.3f;
constexpr int ORDER_IN_FRONT = 3;  // while it changes
constexpr float EDGE = 1.5f;       // of the frame around the fill
constexpr float LEAST_SEEN = 7;    // of the fill, as long as there is any
constexpr float POP = 0.35f, HIT_POP_SECONDS = 0.15f, LEVEL_POP_SECONDS = 0.6f;
constexpr float BEAT = 0.12f, BEAT_SECONDS = 0.9f;  // of a structure that is about to fall

void HealthDisplay::Describe(Fields& f) {
    Renderer::Describe(f);
    f("fill", fill);
    f("length", length);
}

void HealthDisplay::Created() {
    frame_ = &FindSprite("health_frame");
    fill_ = &FindSprite(fill);
    flash_ = &FindSprite("health_flash");
    width_ = length;
}

void HealthDisplay::Initialize(int maxHP) {
    struct Row {
        int hp;
        float factor;
    };
    constexpr Row ROWS[] = {{39, 0.8f},   {100, 1.2f},  {400, 1.4f},      {600, 1.8f},
                            {1000, 2.4f}, {2400, 3.2f}, {INT32_MAX, 4.3f}};
    // Takes the first row whose hp is not below maxHP: 100 gives 1.2, 101 gives 1.4, so a length
    // of 24 becomes 33.6. The last row holds the largest int, which ends the search for any value.
    const Row* row = ROWS;
    while (maxHP > row->hp) ++row;
    // Has to come before the width is set, because Reset puts it back to the plain length.
    Reset();
    width_ = length * row->factor;
}

void HealthDisplay::Reset() {
    width_ = length;
    from_ = to_ = 1;
    // Far beyond the longest animation, so the bar counts as at rest.
    secondsSinceChange_ = 1000;
    alpha_ = 0;
    flashes_ = isFading_ = false;
    order = 0;
}

void HealthDisplay::UpdateHealthCoreByTween(float percent, bool isDisplay, bool isDisplayEffect) {
    // Starts from the last target, even if the bar was still on its way there.
    from_ = to_;
    to_ = Clamp01(percent);
    secondsSinceChange_ = 0;
    flashes_ = isDisplayEffect;
    order = ORDER_IN_FRONT;
    DisplayHealth(isDisplay, false);
}

void HealthDisplay::DisplayHealth(bool isDisplay, bool isAnim) {
    // Only hiding can fade; showing is immediate. A fade starts from the present alpha, so a
    // hidden bar stays hidden.
    isFading_ = !isDisplay && isAnim;
    if (!isFading_) alpha_ = isDisplay ? 1 : 0;
}

Affine HealthDisplay::ReadablePlace() const {
    const bool isMirrored = transform().Scale().x < 0;
    // The second flip cancels the owner's, so that the bar empties the same way and the digits
    // stay legible.
    return isMirrored ? SpritePlace() * Affine{-1, 0, 0, 1, 0, 0} : SpritePlace();
}

void HealthDisplay::Animate(float dt) {
    if (alpha_ <= 0) return;
    if (isFading_) alpha_ = std::max(0.0f, alpha_ - dt / FADE_SECONDS);
    const float over = CHANGE_SECONDS + (flashes_ ? FLASH_SECONDS : 0);
    // Comparing before and after the step finds the one frame in which the change ends, so the
    // fade of an empty bar is started once.
    const bool wasOver = secondsSinceChange_ >= over;
    secondsSinceChange_ += dt;
    if (!wasOver && secondsSinceChange_ >= over && to_ <= 0 && FadesWhenEmpty()) DisplayHealth(false, true);
    // With a flash the bar stays in front for 0.2 + 0.1 + 0.2 = 0.5 seconds. An empty one keeps
    // its order until the next change or Reset.
    if (secondsSinceChange_ >= over + REST_SECONDS && to_ > 0) order = 0;
}

void HealthDisplay::Draw(DrawList& list) {
    if (alpha_ <= 0) return;
    const float height = frame_->size.y,
                part = Lerp(from_, to_, ApplyEase(Ease::OutQuad, Clamp01(secondsSinceChange_ / CHANGE_SECONDS)));
    const Affine place = ReadablePlace() * Affine{1, 0, 0, 1, -width_ / 2, -height / 2};
    list.AddSliced(*frame_, place, {width_, height}, Color{1, 1, 1, alpha_});
    // What is lost keeps a shade of its colour: an almost empty bar still reads as one, and as whose.
    const Affine inside = place * Affine{1, 0, 0, 1, EDGE, EDGE};
    list.AddSliced(*fill_, inside, {width_ - 2 * EDGE, height - 2 * EDGE}, Color{1, 1, 1, alpha_ * LOST_ALPHA});
    // At a width of 24 the inside is 21, and a tenth of it would be 2.1; it is drawn as 7. When
    // the target is 0 the minimum is off, so the fill can shrink to nothing.
    const Vec2 left{std::max((width_ - 2 * EDGE) * part, to_ > 0 ? LEAST_SEEN : 0), height - 2 * EDGE};
    if (left.x > 0) list.AddSliced(*fill_, inside, left, Color{1, 1, 1, alpha_});
    if (!flashes_) return;
    const float rise = secondsSinceChange_ / FLASH_SECONDS,
                fall = (CHANGE_SECONDS + FLASH_SECONDS - secondsSinceChange_) / FLASH_SECONDS;
    // The lower of the two ramps gives a rise over 0.1 seconds, full strength, and a fall from 0.2
    // to 0.3. At 0.05 and at 0.25 it is 0.5.
    const float flash = Clamp01(std::min(rise, fall));
    if (flash <= 0) return;
    if (left.x > 0) list.AddSliced(*flash_, inside, left, Color{1, 1, 1, alpha_ * flash * FLASH_ALPHA});
    // What this blow took shines brightest: one sees how hard it was.
    const float whole = width_ - 2 * EDGE, taken = std::max(whole * (from_ - to_), LEAST_SEEN);
    // The lost piece gets a minimum width too and is moved left to stay inside. From 1 to 0.9 of
    // 21 it would be 2.1 wide at 18.9, but is drawn 7 wide at 14.
    if (from_ > to_)
        list.AddSliced(*flash_, inside * Affine{1, 0, 0, 1, std::min(whole * to_, whole - taken), 0},
                       {taken, height - 2 * EDGE}, Color{1, 1, 1, alpha_ * flash});
}

// ---- with the number ----

void HealthTextDisplay::Describe(Fields& f) {
    HealthDisplay::Describe(f);
    f("letterSize", letterSize);
}

void HealthTextDisplay::Initialize(int health) {
    // The width stays the plain length here; the table for soldiers is not used.
    Reset();
    popLeft_ = 0;
    Show(health);
}

void HealthTextDisplay::Show(int health) {
    TextStyle style;
    style.size = letterSize;
    style.outline = letterSize / 5;
    text_.Set(VellUtil::ConvertMoney(std::max(health, 0)), style);
}

void HealthTextDisplay::UpdateHealthCoreByTween(int currentHP, int maxHP, bool isDisplay) {
    // A maxHP of 0 or less counts as empty instead of dividing by it.
    HealthDisplay::UpdateHealthCoreByTween(maxHP > 0 ? float(currentHP) / float(maxHP) : 0, isDisplay, true);
    Show(currentHP);
    Pop(HIT_POP_SECONDS);
}

void HealthTextDisplay::Upgrade(int currentHp) {
    Show(currentHp);
    if (Alpha() > 0) Pop(LEVEL_POP_SECONDS);
}

void HealthTextDisplay::Pop(float seconds) {
    if (popLeft_ > 0) return;  // the number that is still popping shows the new value
    popLeft_ = popSeconds_ = seconds;
}

void HealthTextDisplay::Animate(float dt) {
    HealthDisplay::Animate(dt);
    popLeft_ = std::max(0.0f, popLeft_ - dt);
    // A phase from 0 to 1 that wraps; outside danger it returns to 0, where the beat adds nothing.
    beat_ = IsInDanger() ? std::fmod(beat_ + dt / BEAT_SECONDS, 1.0f) : 0;
}

void HealthTextDisplay::Draw(DrawList& list) {
    HealthDisplay::Draw(list);
    if (Alpha() <= 0) return;
    constexpr Color ALARM{1, 0.6f, 0.5f, 1};
    // The pop is half a sine: 1 at its start, 1.35 halfway, 1 at its end. The beat uses only the
    // positive half of its wave, so the number swells, then rests. popSeconds_ begins at 1, which
    // keeps the division valid before the first pop.
    const float scale =
        1 + POP * std::sin(PI * popLeft_ / popSeconds_) + BEAT * std::max(0.0f, std::sin(2 * PI * beat_));
    const Vec2 size = text_.Size();
    // The offset grows with the scale, which keeps the number centred while it pops.
    text_.Draw(list, ReadablePlace() * Affine{scale, 0, 0, scale, -size.x / 2 * scale, letterSize * 0.3f},
               (IsInDanger() ? ALARM : Color{}).WithAlpha(Alpha()));
}
