/*
 * Fills a list row's parts in one call and swaps its plate to highlight it; nothing is kept beyond
 * what the widgets show.
 */
#include "app/widgets/ListRow.h"

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

REGISTER_COMPONENT(ListRow);

void ListRow::Describe(Fields& f) {
    f("plate", plate_, Needed);
    f("icon", icon_, Needed);
    f("title", title_, Needed);
    f("detail", detail_, Needed);
    f("value", value_, Needed);
}

void ListRow::Show(const Sprite* icon, std::string_view title, std::string_view detail, std::string_view value) {
    icon_->object().SetActive(icon != nullptr);
    icon_->SetSprite(icon);
    title_->SetText(title);
    // Show sets both states each time, so a reused row gets its small print back.
    detail_->object().SetActive(!detail.empty());
    detail_->SetText(detail);
    value_->SetText(value);
}

void ListRow::SetHighlighted(bool isHighlighted) {
    plate_->SetSprite(isHighlighted ? "panel_row_gold" : "panel_row");
}
