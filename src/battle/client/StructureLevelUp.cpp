/*
 * Changes the drawings of castle, wall, cannon and fences to those of an arena and level, at once
 * or with a fade, and plays the sound and music of the castle's rise. A look or sprite name is
 * first built from side, arena and level; a routine then fades the old drawing out, swaps it while
 * unseen and fades the new one in. Skeletons share PlayTransformAnimCoroutine, while the fences
 * are plain sprites with a routine of their own. The effect light stands apart: it is shown by its
 * alpha and hides itself when its animation completes.
 */
#include "battle/client/StructureLevelUp.h"

#include "app/audio/AudioController.h"
#include "battle/client/GameManagerController.h"
#include "engine/draw/Atlas.h"

REGISTER_COMPONENT(CastleLevelUp);
REGISTER_COMPONENT(WallLevelUp);
REGISTER_COMPONENT(CannonLevelUp);
REGISTER_COMPONENT(FenceLevelUp);
REGISTER_COMPONENT(LevelUpSpineEff);

// The old drawing goes in 0.25 s and the new one comes in 0.5 s.
constexpr float ANIM_TIME = 0.5f, FADE_OUT = ANIM_TIME / 2;
constexpr float MUSIC_FADE = 3;
constexpr Color CLEAR{1, 1, 1, 0}, WHITE;

std::string StructureLook(bool isHome, MINI_MAP arena, int level) {
    // Indexed by the value of MINI_MAP, so the order must follow the enum.
    constexpr std::string_view ARENAS[] = {"", "+ice", "+marsh", "+volcano", "+sky"};
    std::string look = isHome ? "blue" : "red";
    // A value outside the table, also a negative one, which the cast makes huge, adds no arena.
    // Red at index 3 and level 3 gives "red+volcano+lv3"; level 1 has no suffix.
    if (size_t(arena) < std::size(ARENAS)) look += ARENAS[size_t(arena)];
    if (level > 1) look += "+lv" + std::to_string(level);
    return look;
}

// What plays goes on with the new drawing.
Routine LevelUpTransformation::PlayTransformAnimCoroutine(Ref<SkeletonRenderer> skeleton, std::string look, bool isAnim,
                                                          std::string_view thenLoops) {
    // Skeleton and look are taken by value because the routine outlives the call. thenLoops is
    // only a view, so its text must live as long as the routine; the callers here pass literals.
    if (isAnim) {
        // Asked for before the fade, so that the 0.25 s of fading are available for getting the
        // new drawing ready.
        Atlas::Prepare("art/" + skeleton->SkeletonName() + "/" + look);
        skeleton->AlphaTo(0, FADE_OUT).Ease(Ease::Linear);
        co_await Seconds{FADE_OUT};
    }
    // The structure may have been destroyed during the wait, so the Ref is tested again after each
    // one.
    if (!skeleton) co_return;
    skeleton->SetLook(look);
    if (!thenLoops.empty()) {
        // Replaces whatever was playing by this loop at normal speed. Without a name the present
        // animation is kept.
        skeleton->SetAnimation(thenLoops, true);
        skeleton->timeScale = 1;
    }
    if (!isAnim) co_return;
    // The new look gets one frame while still invisible before it fades in.
    co_await NextFrame{};
    if (skeleton) skeleton->AlphaTo(1, ANIM_TIME).Ease(Ease::Linear);
}

// ---- castle ----

void CastleLevelUp::LevelUpCastle(bool isHome, int level, MINI_MAP mapID, bool isAnim) {
    PlayLevelUpSound(isHome, level);
    // Runs side by side with the music routine; both first wait FADE_OUT, so with a fade the music
    // changes at about the time of the look.
    StartRoutine(*this,
                 PlayTransformAnimCoroutine(Get<SkeletonRenderer>(), StructureLook(isHome, mapID, level), isAnim));
    StartRoutine(*this, StepMusic(level, isAnim));
}

void CastleLevelUp::PlayLevelUpSound(bool isHome, int level) {
    // Level 1 is the look at the start and makes no sound. From level 2 on the enemy's rise is
    // always heard, the own one except at level 2 of a lesson.
    if (level <= 1) return;
    const AudioClipDefines& clips = *AudioClipDefines::Instance;
    if (!isHome)
        AudioController::Instance->PlaySound(clips.EFFECT_ENEMY_UPGRADE, 1);
    else if (!Game().Setup.IsLesson() || level != 2)
        AudioController::Instance->PlaySound(clips.EFFECT_UPGRADE, 1);
}

Routine CastleLevelUp::StepMusic(int level, bool isAnim) {
    if (isAnim) co_await Seconds{FADE_OUT};
    co_await NextFrame{};
    AudioController& audio = *AudioController::Instance;
    // Outside lessons a rise to level 2 or more sets the music of that level. A castle at level 1
    // keeps to the level the audio already has, so it doesn't turn the music back; a lesson goes
    // by the castle's own level.
    if (!Game().Setup.IsLesson() && level >= 2) {
        audio.PlayInGameLevelMusic(level);
        co_return;
    }
    const int musicLevel = Game().Setup.IsLesson() ? level : audio.AudioInGameLevel();
    audio.PlayMusicCheckDuplicate(audio.GetInGameLevelAudioClip(musicLevel), true, MUSIC_FADE, MUSIC_FADE);
}

// ---- wall and cannon ----

void WallLevelUp::Describe(Fields& f) {
    f("top", TopSkeletonAnimation, Needed);
    f("bottom", BottomSkeletonAnimation, Needed);
    f("gate", GateSkeletonAnimation, Needed);
}

void WallLevelUp::LeveUpWalls(bool isHome, int level, MINI_MAP mapID, bool isAnim) {
    const std::string look = StructureLook(isHome, mapID, level);
    // Top and bottom run in separate routines with the same times, so they fade together.
    StartRoutine(*this, PlayTransformAnimCoroutine(TopSkeletonAnimation, look, isAnim));
    StartRoutine(*this, PlayTransformAnimCoroutine(BottomSkeletonAnimation, look, isAnim));
    // The gate belongs to the arena and stays as it is at every level.
    if (level == 1) GateSkeletonAnimation->SetLook(look);
}

void CannonLevelUp::Describe(Fields& f) {
    f("body", CannonBodySkeletonAnimation, Needed);
    f("foot", CannonFootSkeletonAnimation, Needed);
}

void CannonLevelUp::LevelUpCannon(bool isHome, int level, MINI_MAP mapID, bool isAnim) {
    const std::string look = StructureLook(isHome, mapID, level);
    // Body and foot are separate skeletons and each goes into its own standing loop after the
    // swap, so a shot being played at that moment is cut off.
    StartRoutine(*this,
                 PlayTransformAnimCoroutine(CannonBodySkeletonAnimation, look, isAnim, "anim_stand_cannon_body"));
    StartRoutine(*this, PlayTransformAnimCoroutine(CannonFootSkeletonAnimation, look, isAnim, "anim_stand_wheel"));
}

// ---- fences ----

void FenceLevelUp::Describe(Fields& f) {
    f("topBlue", FenceTopBlue, Needed);
    f("bottomBlue", FenceBottomBlue, Needed);
    f("topRed", FenceTopRed, Needed);
    f("bottomRed", FenceBottomRed, Needed);
}

std::string FenceLevelUp::GetLevelUpSpriteName(MINI_MAP miniMapID, int level, bool isHome) {
    constexpr std::string_view MAPS[] = {"grassland", "iceberg", "orc", "volcano"};
    // Other values fall back to "volcano", and levels other than 2 and 3 to "lv01". Index 2, level
    // 2 and isHome true give "wall_orc_castle_red_lv02".
    const std::string_view map = size_t(miniMapID) < std::size(MAPS) ? MAPS[size_t(miniMapID)] : "volcano";
    const std::string_view levelWord = level == 2 ? "lv02" : level == 3 ? "lv03" : "lv01";
    // The sheet names a fence by whom it keeps out.
    return "wall_" + std::string(map) + "_castle_" + (isHome ? "red" : "blue") + "_" + std::string(levelWord);
}

// Belongs to the fence, whose fall ends it.
static Routine TransformSpriteCoroutine(Ref<SpriteRenderer> fence, std::string sprite, bool isAnim) {
    // Loaded before it is seen: the first one may need a new texture, for which a frame is too short.
    const std::shared_ptr<const Sprite> drawing = HasSprite(sprite) ? HoldSprite(sprite) : nullptr;
    // The handle taken above lives in the routine's frame and keeps the sprite loaded through the
    // wait until the swap.
    if (isAnim) {
        fence->ColorTo(CLEAR, FADE_OUT).Ease(Ease::Linear);
        co_await Seconds{FADE_OUT};
    }
    // Needs no test of the Ref after the wait, as the routine is tied to the fence and ends with
    // it.
    fence->SetSprite(drawing ? sprite : "");
    if (isAnim) fence->ColorTo(WHITE, ANIM_TIME).Ease(Ease::Linear);
}

void FenceLevelUp::LevelUpFenceBlue(int upLevel, MINI_MAP mapID, bool isAnim) {
    const std::string sprite = GetLevelUpSpriteName(mapID, upLevel, true);
    // Started on each fence and not on this component: if one falls during the fade, its routine
    // stops and the other fence's goes on.
    StartRoutine(*FenceTopBlue, TransformSpriteCoroutine(FenceTopBlue, sprite, isAnim));
    StartRoutine(*FenceBottomBlue, TransformSpriteCoroutine(FenceBottomBlue, sprite, isAnim));
}

void FenceLevelUp::LevelUpFenceRed(int upLevel, MINI_MAP mapID, bool isAnim) {
    const std::string sprite = GetLevelUpSpriteName(mapID, upLevel, false);
    for (const Ref<SpriteRenderer>& fence : {FenceTopRed, FenceBottomRed}) {
        StartRoutine(*fence, TransformSpriteCoroutine(fence, sprite, isAnim));
        const Vec3 scale = fence->transform().LocalScale();
        // Turns the present sign round instead of setting it: x 1 becomes -1, and another call
        // with level 3 would make it 1 again. So call it once for each rise to level 3.
        if (upLevel == 3) fence->transform().SetLocalScale({-scale.x, scale.y, scale.z});
    }
}

// ---- the light ----

void LevelUpSpineEff::Created() {
    VellGameObject::Created();
    LevelUpAnimation_ = Get<SkeletonRenderer>();
    sparkles_ = GetInChildren<Particles>();
    // Hides the light when an animation has run through, so whoever plays one needn't put it out.
    LevelUpAnimation_->skeleton.completed.Add(this, &LevelUpSpineEff::State_End);
    LevelUpAnimation_->color.a = 0;
}

void LevelUpSpineEff::PlaySpineAnimation(std::string_view name, bool playHide) {
    // Played once and not looped, since the light is to go out on completion. With playHide the
    // animation runs unseen.
    LevelUpAnimation_->SetAnimation(name, false);
    LevelUpAnimation_->color.a = playHide ? 0 : 1;
}

void LevelUpSpineEff::ResetSpineAnimation() {
    // Ends the animation early, so the alpha is set here and not left to State_End. The setup pose
    // removes what the broken-off animation had changed.
    LevelUpAnimation_->skeleton.ClearTrack();
    LevelUpAnimation_->skeleton.ShowSetupPose();
    LevelUpAnimation_->color.a = 0;
}
