// The three skin buttons of the detail dialog: each shows the unit in its skin, the one that is worn pulses.
#pragma once

#include "engine/core/Routine.h"
#include "foundation/CharacterSoldierKind.h"
#include "foundation/VellGameObject.h"

class Image;

class SkinColumn : public VellGameObject {
public:
    static bool HasSkins(const CharacterSoldierKind& card);
    static bool IsUnlocked(const CharacterSoldierKind& card, SOLDIER_SKIN_TYPE skin);

    void Show(const CharacterSoldierKind& card);
    void MoveHighlight(SOLDIER_SKIN_TYPE to);
    void HideActiveSkinBtnImg(SOLDIER_SKIN_TYPE skin, bool isAnim);
    Ref<Object> ButtonOf(SOLDIER_SKIN_TYPE skin) const { return object().Child(size_t(skin)); }

private:
    Ref<Image> HighlightOf(SOLDIER_SKIN_TYPE skin) const;
    void StartActiveSkinBtnImg(SOLDIER_SKIN_TYPE skin);
    Routine ActiveSkinCoroutine(SOLDIER_SKIN_TYPE to);

    SOLDIER_SKIN_TYPE lit_{};
    RoutineHandle ActiveCoroutine_;
};
