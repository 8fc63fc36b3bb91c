/*
 * Steps one image through a row of sprites, round and round, while State is PLAYING. SetClipData
 * brings the row and rewinds it, PlayClip fades the image in, and StopClip hides it and empties
 * the row, so a stopped clip needs new sprites before it can show any again. PauseClip keeps row
 * and place, and PlayClip goes on from there.
 */
#include "cards/preview/SpriteClip.h"

REGISTER_COMPONENT(SpriteClip);

void SpriteClip::Describe(Fields& f) {
    f("Clip", Clip, Needed);
    f("ClipDuration", ClipDuration);
}

// The sprites are held as plain pointers, so they must outlive their use here.
void SpriteClip::SetClipData(std::vector<const Sprite*> sprites) {
    Sprites = std::move(sprites);
    ResetClip();
}

void SpriteClip::ResetClip() {
    CurrentFrame_ = 0;
    ClipUpdateTime_ = 0;
    Clip->SetSprite(Sprites.empty() ? nullptr : Sprites.front());
}

void SpriteClip::PlayClip(bool isAnim) {
    if (State == CLIP_STATE::PLAYING) return;
    State = CLIP_STATE::PLAYING;
    DisplayClip(true);
    // Finishes the fade that DisplayClip has just begun.
    if (!isAnim) Tween::CompleteAll(*Clip);
}

void SpriteClip::StopClip() {
    if (State == CLIP_STATE::INIT || State == CLIP_STATE::STOP) return;
    State = CLIP_STATE::STOP;
    DisplayClip(false);
    ClearSprites();
}

void SpriteClip::ClearSprites() {
    SetClipData({});
}

void SpriteClip::DisplayClip(bool isDisplay, std::function<void()> callback) {
    // A fade still running would go on changing the colour after the image was hidden.
    Tween::DropAll(*Clip);
    if (isDisplay) {
        Clip->ColorTo({}, 0.25f).Ease(Ease::Linear).Then(std::move(callback));
        return;
    }
    Initialize();
    if (callback) callback();
}

// One step a frame at most: it falls behind rather than leaving a sprite out.
void SpriteClip::Update(float dt) {
    if (State != CLIP_STATE::PLAYING || Sprites.empty()) return;
    const float secondsPerSprite = ClipDuration / float(Sprites.size());
    ClipUpdateTime_ += dt;
    if (ClipUpdateTime_ < secondsPerSprite) return;
    // Keeps the remainder so the pace holds: 4 sprites in 1 second take 0.25 each, and a frame of
    // 0.3 carries 0.05 over.
    ClipUpdateTime_ -= secondsPerSprite;
    CurrentFrame_ = (CurrentFrame_ + 1) % Sprites.size();
    Clip->SetSprite(Sprites[CurrentFrame_]);
}
