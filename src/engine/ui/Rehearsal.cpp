/*
 * Draws every Graphic below a screen into a list that is then thrown away, so that pictures and
 * letters are ready beforehand, and has both stores put away afterwards.
 */
#include "engine/ui/Rehearsal.h"

#include "engine/draw/Atlas.h"
#include "engine/draw/Font.h"
#include "engine/draw/Picture.h"
#include "engine/ui/Graphic.h"

void Rehearse(const Object& screen) {
    const Vec2 pixels = Picture::LastPixels();
    if (pixels.x <= 0) return;  // nobody looks
    const float perUnit = pixels.x / Picture::CanvasSize(pixels).x;
    DrawList unseen;
    unseen.Begin(pixels);
    unseen.PushView({perUnit, 0, 0, -perUnit, 0, pixels.y});
    for (const Ref<Graphic>& graphic : screen.GetAllInChildren<Graphic>(Inactive::Included)) {
        const Affine place = graphic->transform().ToWorld();
        // A scale of zero flattens the drawing to nothing; the default placement gives it a size
        // to be drawn at.
        const bool waitsToPopUp = place.Determinant() == 0;
        Picture::Guarded(unseen, graphic->object().Name(),
                         [&] { graphic->Draw(unseen, waitsToPopUp ? Affine{} : place); });
    }
    Font::MakeRoom();
    Atlas::MakeRoom();
}

void PutRehearsedAway() {
    Atlas::PutAway();
    Font::PutAway();
}
