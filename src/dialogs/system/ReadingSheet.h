// A longer text of ours, to be read and closed.
#pragma once

#include <string>
#include <string_view>

#include "dialogs/Popup.h"

class Label;
class Template;

class ReadingSheet : public Sheet {
public:
    // Of "terms_" it shows "terms_1_title", "terms_1", "terms_2_title" and so on.
    static void Open(std::string_view titleKey, const std::string& texts);

    void Describe(Fields& f) override;
    void Cancel() override;

private:
    void AddRow(const Template* kind, const std::string& textKey);

    Ref<Label> title_;
    Ref<Object> rows_;
    const Template *heading_ = nullptr, *text_ = nullptr;
};
