// The language files fit together, and the fonts can write them.
#include <gtest/gtest.h>

#include <regex>
#include <set>
#include <sstream>

#include "engine/core/Content.h"
#include "engine/draw/Font.h"
#include "engine/draw/Text.h"
#include "foundation/LocalizeService.h"

namespace {
// Reads each language into keys and texts in the order of its file, then compares them with the
// English ones place by place and asks the font for every letter.
struct Entry {
    std::string key, text;
};

// Splits at the first tab and drops lines without one. A missing file gives an empty list.
std::vector<Entry> Read(const std::string& language) {
    std::vector<Entry> entries;
    std::istringstream in(Content::Read("localize/lang_" + language + ".txt").value_or(""));
    for (std::string line; std::getline(in, line);)
        if (const size_t tab = line.find('\t'); tab != std::string::npos)
            entries.push_back({line.substr(0, tab), line.substr(tab + 1)});
    return entries;
}

// Marks such as {name} or [name] may change places in a translation, but each must come as often
// as in English.
std::multiset<std::string> Marks(const std::string& text) {
    static const std::regex MARK(R"(\{\w+\}|\[\w+\])");
    return {std::sregex_token_iterator(text.begin(), text.end(), MARK), {}};
}
}  // namespace

TEST(Project, LanguagesHaveTheSameKeysAndMarks) {
    const std::vector<Entry> english = Read("en");
    ASSERT_GT(english.size(), 500u);
    std::set<std::string> keys;
    for (const Entry& entry : english) EXPECT_TRUE(keys.insert(entry.key).second) << entry.key << " is there twice";
    for (const std::string& language : LocalizeConfig().AvailableLanguages) {
        const std::vector<Entry> texts = Read(language);
        // Must stop here on a difference, since the loop uses one index for both lists.
        ASSERT_EQ(texts.size(), english.size()) << language;
        for (size_t i = 1; i < texts.size(); ++i) {
            ASSERT_EQ(texts[i].key, english[i].key) << language;
            EXPECT_EQ(Marks(texts[i].text), Marks(english[i].text)) << language << " " << texts[i].key;
        }
    }
}

TEST(Project, FontsHaveEveryLetterOfTheTexts) {
    for (const std::string& language : LocalizeConfig().AvailableLanguages)
        for (const Entry& entry : Read(language)) {
            const std::string shown = DisplayOrder(entry.text);
            for (std::string_view rest = shown; !rest.empty();) {
                // Takes the letter off the front of the rest, which is what ends the loop.
                const char32_t letter = Font::NextLetter(rest);
                EXPECT_TRUE(Font::Has(letter))
                    << language << " " << entry.key << ": U+" << std::hex << uint32_t(letter);
            }
        }
}
