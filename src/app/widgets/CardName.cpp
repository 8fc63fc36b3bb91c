#include "app/widgets/CardName.h"

#include <algorithm>

#include "design/DesignTexts.h"
#include "engine/ui/Label.h"

void ShowCardName(Label& plate, SOLDIER_CLASS soldierClass) {
    constexpr float SLIMMEST = 0.7f;
    plate.SetText(DesignHelper::GetUnitName(soldierClass));
    UiRect& rect = *plate.Get<UiRect>();
    const float room = rect.Size().x * plate.transform().LocalScale().x;
    const float slimness = std::clamp(room / std::max(plate.ContentSize().x, 1.0f), SLIMMEST, 1.0f);
    plate.transform().SetLocalScale({slimness, 1, 1});
    rect.SetSize({room / slimness, rect.Size().y});
}
