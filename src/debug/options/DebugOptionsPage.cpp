// A section for each category of DebugOptions, a button or a field for each member.
#include "debug/DebugPanel.h"
#include "debug/options/DebugOptions.h"
#include "engine/core/Text.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"

// Builds the options page from the table once, then keeps it true to the owners. User input goes
// through an option's write function, and Update reads the value back in every frame, so the page
// shows what the owner really holds even when a write was limited or the value changed elsewhere.
// The two lists at the end pair each option with the control that Update must refresh.
class DebugOptionsPage : public DebugPanel {
public:
    void Created() override {
        DebugPanel::Created();
        const std::span<const DebugOption> all = DebugOptions::All();
        // Each round takes one run of equal categories. The first entry has a category of its own,
        // so the first round covers 0 to 1 and the next starts at 1. Since all[first] matches
        // itself, end moves on by at least one and the loop comes to an end.
        for (size_t first = 0, end = 0; first < all.size(); first = end) {
            std::vector<const DebugOption*> section;
            for (; end < all.size() && all[end].category == std::string_view(all[first].category); ++end)
                section.push_back(&all[end]);
            // Stable, so that entries with the same number stay in table order: "Win Battle" and
            // "Pass Tutorial", both 0, keep their places ahead of "Lose Battle" with 1.
            std::ranges::stable_sort(section, {}, &DebugOption::sort);
            AddSection(section);
        }
    }

    // The owners may change their values at any time.
    void Update(float) override {
        // Set quietly, or each refresh would count as a click and write the value back to its
        // owner.
        for (const auto& [option, toggle] : switches_) toggle->SetQuietly(option->read() != 0);
        for (const auto& [option, field] : numbers_)
            if (!field->HasFocus()) field->SetText(Text::Of(option->read()));
    }

private:
    void AddSection(const std::vector<const DebugOption*>& section) {
        // An empty category gets no heading, but still a grid of its own.
        if (*section.front()->category != '\0') AddHeading(section.front()->category);
        const Ref<Object> grid = Instantiate(Template::Find("DebugSection"), &object());
        for (const DebugOption* option : section) {
            switch (option->kind) {
                case DebugOption::Action:
                    AddButton({option->displayName, option->displayName, option->run}, grid);
                    break;
                case DebugOption::Switch: AddSwitch(*option, grid); break;
                case DebugOption::Integer:
                case DebugOption::Decimal: AddNumber(*option, grid); break;
            }
        }
    }

    static Ref<Object> AddField(const char* look, const DebugOption& option, Ref<Object> grid) {
        const Ref<Object> field = Instantiate(Template::Find(look), grid);
        field->SetName(option.displayName);
        field->Find("Name")->Get<Label>()->SetText(option.displayName);
        return field;
    }

    void AddSwitch(const DebugOption& option, Ref<Object> grid) {
        const Ref<Toggle> toggle = AddField("DebugSwitch", option, grid)->GetInChildren<Toggle>();
        // The reference outlives this call because it points into the table itself and not into
        // the section list, which is gone after Created.
        toggle->changed.Add([&option](bool isOn) { option.write(isOn); });
        switches_.emplace_back(&option, toggle);
    }

    void AddNumber(const DebugOption& option, Ref<Object> grid) {
        const auto set = [&option](float value) {
            const float unit = option.kind == DebugOption::Integer ? 1 : 1000;  // steps of 0.1 must not drift
            // Rounds first and then limits. For a Decimal, 0.40000004 becomes 400 / 1000 and so
            // 0.4; for an Integer, 2.6 becomes 3. With limits of 0 and 10, an entry of 12 is
            // written as 10.
            option.write(std::clamp(std::round(value * unit) / unit, option.least, option.most));
        };
        const Ref<Object> number = AddField("DebugNumber", option, grid);
        // Steps from the owner's present value and not from the text in the field, which may be
        // half typed.
        number->Find("Less")->Get<Button>()->clicked.Add([&option, set] { set(option.read() - option.increment); });
        number->Find("More")->Get<Button>()->clicked.Add([&option, set] { set(option.read() + option.increment); });
        const Ref<InputField> field = number->GetInChildren<InputField>();
        field->ended.Add([set](const std::string& text) {
            // Text that is no number, an infinity or a NaN is dropped, and Update restores the
            // real value once the field has lost the focus.
            if (const auto value = Text::ToFloat(text); value && std::isfinite(*value)) set(*value);
        });
        numbers_.emplace_back(&option, field);
    }

    std::vector<std::pair<const DebugOption*, Ref<Toggle>>> switches_;
    std::vector<std::pair<const DebugOption*, Ref<InputField>>> numbers_;
};
REGISTER_COMPONENT(DebugOptionsPage);
