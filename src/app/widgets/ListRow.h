// One line of a list on paper: picture, title, small print, and a value at its end. Template "ListRow"; a screen adds
// what else it needs (a bar, a button) as children. An empty list shows the template "EmptyNote".
#pragma once

#include "engine/core/Object.h"

class Image;
class Label;
struct Sprite;

class ListRow : public Component {
public:
    void Describe(Fields& f) override;

    // Title and small print are drawn as plain text: they may be other people's words.
    void Show(const Sprite* icon, std::string_view title, std::string_view detail = {}, std::string_view value = {});
    void SetHighlighted(bool isHighlighted);  // gold: the player's own line, or one that is ready

private:
    Ref<Image> plate_, icon_;
    Ref<Label> title_, detail_, value_;
};
