// Shows the text of a key in the label beside it, in the player's language. Scenes write no words of their own.
#pragma once

#include "engine/core/Object.h"
#include "foundation/LocalizeService.h"

class AutoLocalizeUIText : public Component {
public:
    std::string TextKey;
    std::string AloneTextKey;  // the words while the game plays without a shared server, if others
    bool RegEventOnLangChange = true;

    void Describe(Fields& f) override;
    void Created() override { Follow(); }
    void Enabled() override { Follow(); }
    void Destroyed() override;

    void OnLanguageChange(const std::string& code, LocalizeService::LanguageSelectType type);

private:
    void Follow();
};
