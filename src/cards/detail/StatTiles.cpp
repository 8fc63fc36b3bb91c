#include "cards/detail/StatTiles.h"

#include "engine/core/Text.h"
#include "engine/draw/Group.h"
#include "engine/ui/Label.h"

REGISTER_COMPONENT(StatTiles);

Ref<Group> StatTiles::Tile(Stat stat) const {
    return object().Find(std::string(NameOf(stat)) + "Panel")->Get<Group>();
}

void StatTiles::Show(const StatSheet& sheet) {
    for (const EnumName& stat : EnumNames<Stat>::All()) {
        const StatRow& row = sheet[Stat(stat.value)];
        Object& tile = Tile(Stat(stat.value))->object();
        tile.SetActive(row.isShown);
        tile.Find("NumberTxt")->Get<Label>()->SetText(row.value);
        tile.Find("Bonus")->SetActive(row.isBonusShown && !row.bonus.empty());
        tile.Find("Bonus/BonusTxt")->Get<Label>()->SetText(row.bonus);
    }
    Tile(Stat::SummonNumber)->object().Find("Name")->Get<Label>()->SetText(sheet.minionName);
}

void StatTiles::ArrangeItem() {
    for (Object* tile : object().Children())
        tile->SetActive(Text::ToFloat(tile->Find("NumberTxt")->Get<Label>()->Text(), 1) > 0);
}
