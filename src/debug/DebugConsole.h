// What "./run --debug" adds to the game: the options page on F1, the cheat dialog in the menu, a switch that empties
// the shop's stalls, the AI's buttons in a battle. Without it none of them exists.
#pragma once

#include "engine/core/Object.h"

class DebugConsole : public Component {
public:
    static void Install();

    void Describe(Fields& f) override;
    void Created() override;
    void Update(float dt) override;

private:
    void TogglePage() { page_->SetActive(!page_->IsActiveSelf()); }
    void Furnish(const std::string& scene);

    Ref<Object> page_;
};
