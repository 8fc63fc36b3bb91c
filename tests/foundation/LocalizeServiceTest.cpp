/*
 * Checks which language is chosen from the stored settings, how a text file is read and what
 * GetText gives for known and unknown keys. Choose writes the settings, then Initialize, or
 * PreLoad and Load, reads them, so that order matters. Persian is expected in the order in which
 * it is drawn, from left to right, and a change of language is told over the event bus.
 */
#include "foundation/LocalizeService.h"

#include <gtest/gtest.h>

#include "engine/core/Settings.h"
#include "engine/core/World.h"
#include "foundation/EventSystemService.h"
#include "foundation/MapConstants.h"
#include "foundation/StoredSettings.h"

namespace {
struct LocalizeServiceTest : testing::Test {
    using Type = LocalizeService::LanguageSelectType;
    Ref<LocalizeService> texts = Object::Create("texts")->Add<LocalizeService>();

    void Choose(const char* code, Type type) {
        Settings::Set(PLAYER_PREF::AppLanguage, code);
        Settings::Set(PLAYER_PREF::AppLanguageSelectType, int(type));
    }
    void TearDown() override {
        // The flag and the settings do not belong to the world, so clearing it would leave them to
        // the next test.
        LocalizeService::USE_ID_DEBUG = false;
        Settings::Remove(PLAYER_PREF::AppLanguage);
        Settings::Remove(PLAYER_PREF::AppLanguageSelectType);
        World::Clear();
    }
};
}  // namespace

TEST_F(LocalizeServiceTest, ChoosesTheLanguage) {
    struct Case {
        const char *stored, *fallback;
        Type type;
        const char* found;
    };
    // A stored code is found whatever its case. An unknown one gives way to the default language,
    // and if that is unknown too, to English. The device's language goes before the default, and a
    // type outside the enum does no harm.
    const Case CASES[] = {{"de", "en", Type::CUSTOM, "de"},
                          {"DE", "en", Type::CUSTOM, "de"},
                          {"", "fr", Type::DEVICE_DEFAULT, "en"},  // the tests' device speaks English
                          {"xx", "fr", Type::CUSTOM, "fr"},
                          {"", "fr", Type::GAME_DEFAULT, "fr"},
                          {"xx", "yy", Type(7), "en"}};
    for (const Case& c : CASES) {
        Choose(c.stored, c.type);
        texts->CurrentLocalizeConfig.DefaultLanguage = c.fallback;
        texts->Initialize();
        EXPECT_EQ(texts->GetCurrentGameLanguage(), c.found) << c.stored;
    }
}

TEST_F(LocalizeServiceTest, ReadsTheFile) {
    // The first line is a head and is skipped. A key that comes twice keeps its last text, so a is
    // z; columns after the second are dropped; c has no text and is left out; ~ becomes a line
    // break and the \r goes.
    const auto read = LocalizeService::ReadTexts("head\tline\na\tx~y\nb\tp\tq\nc\na\tz\r\nd\tone~two");
    EXPECT_EQ(read, (LocalizeService::Texts{{"a", "z"}, {"b", "p"}, {"d", "one\ntwo"}}));
    EXPECT_TRUE(LocalizeService::ReadTexts("only a head\tline").empty());
}

TEST_F(LocalizeServiceTest, MissingKeysReadAsThemselves) {
    EXPECT_EQ(texts->GetText("YES"), "YES") << "before anything is loaded";
    Choose("en", Type::CUSTOM);
    texts->Initialize();
    EXPECT_EQ(texts->GetText("YES"), "Yes");
    EXPECT_EQ(texts->GetText("yes"), "yes");
    LocalizeService::USE_ID_DEBUG = true;
    EXPECT_EQ(texts->GetText("YES"), "YES");
}

TEST_F(LocalizeServiceTest, PreloadHoldsOnlyTheFirstTexts) {
    Choose("en", Type::CUSTOM);
    texts->PreLoad();
    EXPECT_TRUE(texts->HasText("LOADING"));
    EXPECT_FALSE(texts->HasText("battle_win"));
    texts->Load();
    EXPECT_TRUE(texts->HasText("battle_win"));
}

TEST_F(LocalizeServiceTest, PersianComesInDisplayOrder) {
    Choose("fa", Type::CUSTOM);
    texts->Initialize();
    EXPECT_EQ(texts->GetText("YES"), "\uFEEA\uFEE0\uFE91") << "joined, its last letter first";
    const std::string& time = texts->GetText("purchase_description_8");
    // The text runs from right to left, so the third value stands before the first in the string.
    EXPECT_LT(time.find("{2}"), time.find("{0}"));
    const std::string& health = texts->GetText("Talent_text_9");  // "+[n] ..."
    EXPECT_GT(health.find("[n]"), 0u) << "what comes first stands at the right end";
    const std::string& targets = texts->GetText("Achievement_0_desc");
    EXPECT_NE(targets.find("[lv1]/[lv2]/[lv3]"), std::string::npos) << "15/200/500, like any number";
    // The parts are put in reverse order, as the string is already in drawing order.
    EXPECT_EQ(texts->Join({"rank", " ", "II"}), "II rank");
}

TEST_F(LocalizeServiceTest, TellsListenersOfTheChange) {
    struct Hearer : Component {
        std::string heard;
        // The parameters must have the types that are sent, since the bus casts its arguments and
        // throws when they do not fit.
        void Hear(const std::string& code, Type type) { heard = code + std::to_string(int(type)); }
    };
    auto bus = Object::Create("bus")->Add<EventSystemService>();
    // The bus has to be ready before Initialize below, which sends the event.
    bus->Initialize();
    auto hearer = Object::Create("hearer")->Add<Hearer>();
    bus->AddListener(nullptr, LocalizeService::EVENT_LANGUAGE_CHANGED, &*hearer, &Hearer::Hear);
    Choose("ru", Type::CUSTOM);
    texts->Initialize();
    EXPECT_EQ(hearer->heard, "ru2");
}

TEST(MapConstants, KeepsTheGamesOwnCodes) {
    EXPECT_EQ(MapConstants::LANG_ISO2_TO_ISO3.size(), 185u);
    EXPECT_EQ(MapConstants::LANG_ISO3_TO_ISO2.size(), 185u);
    EXPECT_EQ(MapConstants::LANG_SYSTEM_TO_ISO2.size(), 42u);
    // The tables differ on purpose here: the system's name leads to kr, the three letter code to
    // ko. Do not exchange one for the other.
    EXPECT_EQ(MapConstants::LANG_SYSTEM_TO_ISO2.at("Korean"), "kr");
    EXPECT_EQ(MapConstants::LANG_ISO3_TO_ISO2.at("kor"), "ko");
}
