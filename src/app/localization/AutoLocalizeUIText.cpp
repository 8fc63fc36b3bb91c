/*
 * Fetches the text for a key and puts it into the label on the same object, when created, when
 * enabled and at each change of language it listens for.
 */
#include "app/localization/AutoLocalizeUIText.h"

#include "engine/ui/Label.h"
#include "foundation/EventSystemService.h"
#include "online/ServerConnection.h"

void AutoLocalizeUIText::Describe(Fields& f) {
    f("TextKey", TextKey);
    f("AloneTextKey", AloneTextKey);
    f("RegEventOnLangChange", RegEventOnLangChange);
}

void AutoLocalizeUIText::Follow() {
    if (RegEventOnLangChange && EventSystemService::Instance)
        EventSystemService::Instance->AddListener(nullptr, LocalizeService::EVENT_LANGUAGE_CHANGED, this,
                                                  &AutoLocalizeUIText::OnLanguageChange);
    // The handler ignores its arguments, so empty ones do for the first text. This runs without
    // the listener, too.
    OnLanguageChange({}, {});
}

void AutoLocalizeUIText::Destroyed() {
    // The service may be gone before this object, as when the game closes.
    if (EventSystemService::Instance)
        EventSystemService::Instance->RemoveListener(nullptr, LocalizeService::EVENT_LANGUAGE_CHANGED, this,
                                                     &AutoLocalizeUIText::OnLanguageChange);
}

void AutoLocalizeUIText::OnLanguageChange(const std::string&, LocalizeService::LanguageSelectType) {
    const Ref<Label> label = Get<Label>();
    // Without a TextKey the label keeps its words, even if AloneTextKey is set.
    if (label && !TextKey.empty() && LocalizeService::Instance)
        label->SetText(LocalizeService::Instance->GetText(
            !AloneTextKey.empty() && ServerConnection::OwnServer() ? AloneTextKey : TextKey));
}

REGISTER_COMPONENT(AutoLocalizeUIText);
