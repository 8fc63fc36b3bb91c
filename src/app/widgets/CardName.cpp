/*
 * Squeezes a word into a plate without changing the width it takes up on screen.
 */
#include "app/widgets/CardName.h"

#include <algorithm>

#include "design/DesignTexts.h"
#include "engine/ui/Label.h"

void ShowSlim(Label& plate, std::string_view word) {
    constexpr float SLIMMEST = 0.7f;
    plate.SetText(word);
    UiRect& rect = *plate.Get<UiRect>();
    // Width times scale stays the same, so repeated calls do not shrink the plate. With room for
    // 100, a word of 125 gets scale 0.8 and width 125.
    const float room = rect.Size().x * plate.transform().LocalScale().x;
    const float slimness = std::clamp(room / std::max(plate.ContentSize().x, 1.0f), SLIMMEST, 1.0f);
    plate.transform().SetLocalScale({slimness, 1, 1});
    rect.SetSize({room / slimness, rect.Size().y});
}

void ShowCardName(Label& plate, SOLDIER_CLASS soldierClass) {
    ShowSlim(plate, DesignHelper::GetUnitName(soldierClass));
}
