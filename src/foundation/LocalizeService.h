// Every text that a player reads, by its key, in the player's language. The texts lie in assets/texts, a file a
// language.
#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/Event.h"
#include "foundation/GameService.h"

struct LocalizeConfig {
    std::vector<std::string> AvailableLanguages = {"en", "kr", "de", "fr", "ru", "fa"};
    std::string DefaultLanguage = "en";

    const std::string* Find(std::string_view code) const;  // in any letter case; null when it is not offered
    bool IsAvailable(std::string_view code) const { return Find(code) != nullptr; }
};

class LocalizeService : public SingleService<LocalizeService> {
public:
    static constexpr const char* EVENT_LANGUAGE_CHANGED =
        "Localize.Language.Changed";          // with the code and the type below
    static inline bool USE_ID_DEBUG = false;  // every text reads as its key

    enum class LanguageSelectType { DEVICE_DEFAULT = 0, GAME_DEFAULT = 1, CUSTOM = 2 };

    LocalizeConfig CurrentLocalizeConfig;
    Event<> LanguageChosen;  // by ChangeLanguage, with the new texts loaded: the game has to begin again

    void Describe(Fields& f) override;
    void Initialize() override;  // the event bus must stand before
    void PreLoad();              // the few texts that are needed while the rest loads
    void Load();

    // A key without a text reads as itself. Persian comes in display order, its letters joined.
    // Good until the language changes.
    const std::string& GetText(std::string_view textKey) const;
    bool HasText(std::string_view textKey) const { return texts_.find(textKey) != texts_.end(); }

    // Texts and numbers one behind the other, as the language is read: Persian begins on the right.
    std::string Join(std::initializer_list<std::string_view> parts) const;

    const std::string& GetCurrentGameLanguage() const { return selectLanguageCode_; }
    LanguageSelectType GetSelectLanguageType() const { return selectLanguageType_; }
    std::string GetCurrentLanguageLocalized() const;  // the language's name for itself
    bool IsSupportedLanguage(std::string_view code) const { return CurrentLocalizeConfig.IsAvailable(code); }

    // Stores the choice and starts the game anew in that language.
    void ChangeLanguage(const std::string& newLangCode, LanguageSelectType type);
    void SeekToNextLanguage();
    void DispatchEventChange();

    struct Hash {
        using is_transparent = void;
        size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
    };
    using Texts = std::unordered_map<std::string, std::string, Hash, std::equal_to<>>;
    // A head line, then "key TAB text" a line; what follows a second tab is a note, "~" breaks the line, and of two
    // texts for a key the later one counts.
    static Texts ReadTexts(std::string_view file);

private:
    void ReadSettings();
    void ResolveLanguage();
    void Fill(const std::string& resource);

    Texts texts_;
    mutable Texts missing_;
    std::string selectLanguageCode_ = "en";
    LanguageSelectType selectLanguageType_ = LanguageSelectType::DEVICE_DEFAULT;
};
