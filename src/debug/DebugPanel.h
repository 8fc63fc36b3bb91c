// A plain list of names, values and buttons, put together by code.
#pragma once

#include <functional>
#include <initializer_list>

#include "engine/ui/Label.h"
#include "foundation/VellGameObject.h"

class DebugPanel : public VellGameObject {
protected:
    struct Action {
        const char* name;  // of its object
        const char* caption;
        std::function<void()> run;
    };
    void AddHeading(std::string_view text);
    // Returns the label of its value. "name" without a value: only buttons.
    Ref<Label> AddRow(std::string_view name, std::initializer_list<Action> actions = {});
    void AddButton(const Action& action, Ref<Object> parent, const char* look = "DebugButton");
};
