/*
 * Writes a sheet of stats into tiles that are found by the stat's name followed by "Panel".
 * ArrangeItem judges by the texts in the tiles, so it belongs after Show, whose choice of visible
 * tiles it overrides.
 */
#include "cards/detail/StatTiles.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/draw/Group.h"
#include "engine/ui/Label.h"

REGISTER_COMPONENT(StatTiles);

void StatTiles::Describe(Fields& f) {
    f("TextCharNumberLevels", TextCharNumberLevels);
    f("TextFontScaleLevels", TextFontScaleLevels);
}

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
    // A value that is not a number counts as 1, which keeps its tile visible.
    for (Object* tile : object().Children())
        tile->SetActive(Text::ToFloat(tile->Find("NumberTxt")->Get<Label>()->Text(), 1) > 0);
}

// Skips marks from '<' to '>', brackets included: "<b>12</b>" has 2 letters.
static int LettersOutsideMarks(std::string_view text) {
    std::string seen;
    bool isInMark = false;
    for (const char letter : text) {
        isInMark |= letter == '<';
        if (!isInMark) seen += letter;
        isInMark &= letter != '>';
    }
    return int(Text::CountLetters(seen));
}

void StatTiles::UpdateFontSize(Label& label) const {
    if (TextFontScaleLevels.empty()) return;
    const int letters = LettersOutsideMarks(label.Text());
    float scale = TextFontScaleLevels.back();
    // Runs backwards so that the smallest fitting limit wins, which needs rising limits. With the
    // defaults, 14 letters take 0.8 from limit 20, then 0.9 from limit 16, and fail at 12.
    for (size_t i = std::min(TextCharNumberLevels.size(), TextFontScaleLevels.size()); i-- > 0;)
        if (letters <= TextCharNumberLevels[i]) scale = TextFontScaleLevels[i];
    label.transform().SetLocalScale({scale, scale, 1});
}
