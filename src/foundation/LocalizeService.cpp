/*
 * Picks the language from the stored choice, the device and the configured default, loads that
 * language's text file into one table and answers look-ups from it. PreLoad and Initialize both
 * read the settings, settle the code and fill the table; Load skips the settings and goes on with
 * the code in memory. Each fill replaces the former table and then announces the change, so
 * listeners already see the new texts. ChangeLanguage takes the same path through the stored
 * settings.
 */
#include "foundation/LocalizeService.h"

#include <algorithm>

#include "engine/core/Content.h"
#include "engine/core/Log.h"
#include "engine/core/Settings.h"
#include "engine/core/Text.h"
#include "engine/draw/Text.h"
#include "foundation/EventSystemService.h"
#include "foundation/NativeService.h"
#include "foundation/StoredSettings.h"

// Returns the list's own spelling, not the caller's: "DE" finds "de". ResolveLanguage needs that,
// since the code becomes part of a file name and is compared exactly elsewhere. The pointer leads
// into AvailableLanguages and holds until that list changes.
const std::string* LocalizeConfig::Find(std::string_view code) const {
    const auto found = std::find_if(AvailableLanguages.begin(), AvailableLanguages.end(),
                                    [&](const std::string& one) { return Text::Lower(one) == Text::Lower(code); });
    return found == AvailableLanguages.end() ? nullptr : &*found;
}

void LocalizeService::Describe(Fields& f) {
    f("AvailableLanguages", CurrentLocalizeConfig.AvailableLanguages);
    f("DefaultLanguage", CurrentLocalizeConfig.DefaultLanguage);
}

void LocalizeService::ReadSettings() {
    selectLanguageCode_ = Settings::Text(PLAYER_PREF::AppLanguage, "");
    // With nothing stored the type is DEVICE_DEFAULT, so ResolveLanguage may ask the device.
    selectLanguageType_ = LanguageSelectType(Settings::Int(PLAYER_PREF::AppLanguageSelectType, 0));
}

// The first offered one wins: the selected code, the device's language, the default, the head of
// the list. A stored "ja" of type CUSTOM skips the device and ends at "en". Only the member
// changes; the stored setting stays.
void LocalizeService::ResolveLanguage() {
    const LocalizeConfig& config = CurrentLocalizeConfig;
    const std::string* language = config.Find(selectLanguageCode_);
    if (!language && selectLanguageType_ == LanguageSelectType::DEVICE_DEFAULT)
        language = config.Find(NativeService::GetDeviceLanguage());
    if (!language) language = config.Find(config.DefaultLanguage);
    // The last resort, so AvailableLanguages must hold at least one entry.
    if (!language) language = &config.AvailableLanguages.front();
    selectLanguageCode_ = *language;
}

LocalizeService::Texts LocalizeService::ReadTexts(std::string_view file) {
    Texts texts;
    // The search starts at the end of the head line. A file without a line break has nothing after
    // its head and gives an empty table.
    size_t lineEnd = file.find('\n');
    while (lineEnd < file.size()) {
        const size_t begin = lineEnd + 1;
        // The last line may lack its line break; the end of the file then closes it.
        lineEnd = std::min(file.find('\n', begin), file.size());
        const std::string_view line = file.substr(begin, lineEnd - begin);
        const size_t tab = line.find('\t');
        if (tab == std::string_view::npos) continue;
        // Without a second tab the length is huge and substr cuts it at the end of the line. In
        // "OK", tab, "Ja", tab, "note" the tabs are at 2 and 5, so the length is 2.
        std::string text(line.substr(tab + 1, line.find('\t', tab + 1) - tab - 1));
        // Files with Windows line ends would otherwise leave a carriage return at the end of a
        // text.
        std::erase(text, '\r');
        std::replace(text.begin(), text.end(), '~', '\n');
        texts.insert_or_assign(std::string(line.substr(0, tab)), std::move(text));
    }
    return texts;
}

void LocalizeService::Fill(const std::string& resource) {
    // A file that cannot be read counts as an empty one: the warning is logged and keys appear as
    // texts.
    texts_ = ReadTexts(Content::Read(resource + ".txt").value_or(""));
    missing_.clear();
    // Turned once, here: a look-up costs the same in every language.
    if (selectLanguageCode_ == "fa")
        for (auto& [key, text] : texts_) text = DisplayOrder(text);
    if (texts_.empty()) Log::Warning("texts: " + resource + " holds none, keys are shown instead");
    DispatchEventChange();
}

void LocalizeService::Initialize() {
    ReadSettings();
    Load();
    // Comes last because it sets isInitDone, for which start-up waits.
    GameService::Initialize();
}

void LocalizeService::PreLoad() {
    ReadSettings();
    ResolveLanguage();
    Fill("localize/lang_preload_" + selectLanguageCode_);
}

void LocalizeService::Load() {
    ResolveLanguage();
    Fill("localize/lang_" + selectLanguageCode_);
}

// The result is a reference, so an unknown key needs a string that stays: it is kept in missing_
// as its own text. Further entries do not move those strings, but the next Fill drops them.
const std::string& LocalizeService::GetText(std::string_view textKey) const {
    if (!USE_ID_DEBUG) {
        const auto found = texts_.find(textKey);
        if (found != texts_.end()) return found->second;
    }
    const auto known = missing_.find(textKey);
    return known != missing_.end() ? known->second : missing_.emplace(textKey, textKey).first->second;
}

std::string LocalizeService::Join(std::initializer_list<std::string_view> parts) const {
    std::string joined;
    // Persian parts go in at the front: "A", "B", "C" become "CBA". The letters within a part keep
    // their order, as Fill has already turned the loaded texts.
    for (const std::string_view part : parts) joined.insert(selectLanguageCode_ == "fa" ? 0 : joined.size(), part);
    return joined;
}

std::string LocalizeService::GetCurrentLanguageLocalized() const {
    if (selectLanguageCode_ == "kr") return "한국어";
    if (selectLanguageCode_ == "de") return "Deutsch";
    if (selectLanguageCode_ == "fr") return "Français";
    if (selectLanguageCode_ == "ru") return "Русский";
    // This name does not come from the table, so it is turned here as Fill turns the texts.
    if (selectLanguageCode_ == "fa") return DisplayOrder("فارسی");
    return "English";
}

// The settings must be written first, because Initialize reads the language back from them.
// LanguageChosen follows when the new texts are in place.
void LocalizeService::ChangeLanguage(const std::string& newLangCode, LanguageSelectType type) {
    Settings::Set(PLAYER_PREF::AppLanguage, newLangCode);
    Settings::Set(PLAYER_PREF::AppLanguageSelectType, int(type));
    Settings::Save();
    Initialize();
    LanguageChosen();
}

void LocalizeService::SeekToNextLanguage() {
    const std::vector<std::string>& all = CurrentLocalizeConfig.AvailableLanguages;
    const size_t current = size_t(std::find(all.begin(), all.end(), selectLanguageCode_) - all.begin());
    // Wraps at the end: from "fa", index 5 of 6, (5 + 1) % 6 leads back to "en".
    ChangeLanguage(all[(current + 1) % all.size()], LanguageSelectType::CUSTOM);
}

void LocalizeService::DispatchEventChange() {
    // Without the bus the texts still load, just unannounced. Listeners must take a std::string
    // and a LanguageSelectType; an int for the second would not match and would end the dispatch.
    if (EventSystemService::Instance)
        EventSystemService::Instance->DispatchAll(EVENT_LANGUAGE_CHANGED, selectLanguageCode_, selectLanguageType_);
}

REGISTER_COMPONENT(LocalizeService);
