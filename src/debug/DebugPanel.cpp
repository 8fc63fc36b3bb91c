/*
 * Builds its rows from templates and fills them by looking up children by name, so "DebugRow" must
 * contain "Name", "Buttons" and "Value".
 */
#include "debug/DebugPanel.h"

#include "engine/scene/Template.h"
#include "engine/ui/Button.h"

void DebugPanel::AddHeading(std::string_view text) {
    Instantiate(Template::Find("DebugHeading"), &object())->Get<Label>()->SetText(text);
}

Ref<Label> DebugPanel::AddRow(std::string_view name, std::initializer_list<Action> actions) {
    const Ref<Object> row = Instantiate(Template::Find("DebugRow"), &object());
    row->SetName(name);
    row->Find("Name")->Get<Label>()->SetText(name);
    // The length of the caption picks the look: "+" gets the small step button, "Reset" the wide
    // one. The length is in bytes, so one character outside ASCII counts as long.
    for (const Action& action : actions)
        AddButton(action, row->Find("Buttons"),
                  std::string_view(action.caption).size() > 1 ? "DebugButton" : "DebugStep");
    return row->Find("Value")->Get<Label>();
}

void DebugPanel::AddButton(const Action& action, Ref<Object> parent, const char* look) {
    const Ref<Object> button = Instantiate(Template::Find(look), parent);
    button->SetName(action.name);
    button->GetInChildren<Label>(Inactive::Included)->SetText(action.caption);
    button->Get<Button>()->clicked.Add(action.run);
}
