// Shows a row of sprites in one image, one after the other and round again.
#pragma once

#include "engine/ui/Image.h"
#include "foundation/VellGameObject.h"

class SpriteClip : public VellGameObject {
public:
    enum class CLIP_STATE { INIT, STOP, PAUSE, PLAYING };

    Ref<Image> Clip;
    float ClipDuration = 1;  // of one pass
    CLIP_STATE State = CLIP_STATE::INIT;

    void Initialize() { Clip->color = {0, 0, 0, 0}; }
    void SetClipData(std::vector<const Sprite*> sprites);
    void ResetClip();
    void PlayClip(bool isAnim);  // without animation it is seen at once
    void PauseClip() { State = CLIP_STATE::PAUSE; }
    void StopClip();  // and forgets its sprites
    void ClearSprites();
    void DisplayClip(bool isDisplay, std::function<void()> callback = nullptr);

    void Describe(Fields& f) override;
    void Update(float dt) override;

private:
    std::vector<const Sprite*> Sprites;
    size_t CurrentFrame_ = 0;
    float ClipUpdateTime_ = 0;
};
