/*
 * Puts the text components on a label and checks what they make of its text, scale, size and
 * style. The components react as the world is stepped or when the language service announces a
 * change, so each test sets values, lets that happen and then reads the label. The fixture clears
 * the world afterwards.
 */
#include <gtest/gtest.h>

#include "app/localization/AutoLocalizeUIText.h"
#include "app/localization/TextFitting.h"
#include "engine/core/Settings.h"
#include "engine/core/World.h"
#include "foundation/StoredSettings.h"
#include "startup/Services.h"

namespace {
struct LocalizedTextTest : testing::Test {
    Ref<Object> object = Object::Create("label");
    Ref<Label> label = object->Add<Label>();
    void TearDown() override { World::Clear(); }
};

// What a scene file would set.
template <class T, class Set>
Ref<T> AddWith(Ref<Object> object, Set set) {
    // Added while the object is inactive, the component gets its values before it first becomes
    // active, as it would from a scene.
    object->SetActive(false);
    const Ref<T> component = object->Add<T>();
    set(*component);
    object->SetActive(true);
    return component;
}
}  // namespace

TEST_F(LocalizedTextTest, LabelFollowsTheLanguage) {
    Settings::Set(PLAYER_PREF::AppLanguage, "en");
    object->SurviveSceneLoads();
    StartServices();
    AddWith<AutoLocalizeUIText>(object, [](AutoLocalizeUIText& t) { t.TextKey = "YES"; });
    EXPECT_EQ(label->Text(), "Yes");
    Settings::Set(PLAYER_PREF::AppLanguage, "de");
    // Makes the service take up the stored language, and the label follows without being touched.
    LocalizeService::Instance->Initialize();
    EXPECT_EQ(label->Text(), "Ja");
    object->SetActive(false);
    // Shows keys instead of texts, so "YES" can be told from the "Ja" that stood there before. The
    // switch is static and must be put back, or later tests would see keys.
    LocalizeService::USE_ID_DEBUG = true;
    LocalizeService::Instance->DispatchEventChange();
    LocalizeService::USE_ID_DEBUG = false;
    EXPECT_EQ(label->Text(), "YES") << "also while it is hidden";
    Settings::Remove(PLAYER_PREF::AppLanguage);
}

TEST_F(LocalizedTextTest, LongTextsGetSmaller) {
    AddWith<UITextAutoScaleFontScaleController>(object, [](auto& f) {
        // Two limits part three scales: up to 10 characters 1, up to 20 0.8, beyond that 0.5.
        f.TextCharNumberLevels = {10, 20};
        f.TextFontScaleLevels = {{1, 1, 1}, {0.8f, 0.8f, 1}, {0.5f, 0.5f, 1}};
    });
    // The coloured text counts as 15 characters, not the 37 with its marks, and "Ärgerlich!" as 10
    // although it takes 11 bytes in UTF-8.
    const std::pair<const char*, float> CASES[] = {{"1234567890", 1},
                                                   {"12345678901", 0.8f},
                                                   {"1234567890123456789012345", 0.5f},
                                                   {"<color=yellow>123456789012345</color>", 0.8f},
                                                   {"Ärgerlich!", 1}};
    World::Step();
    for (const auto& [text, scale] : CASES) {
        label->SetText(text);
        for (int i = 0; i < 21; ++i) World::Step();
        EXPECT_EQ(object->transform.LocalScale().x, scale) << text;
    }
}

TEST_F(LocalizedTextTest, AnotherTextMayDecideTheSize) {
    const auto other = Object::Create("other")->Add<Label>();
    other->SetText("<b>123456789012");
    AddWith<UITextAutoScaleFontSizeController>(object, [&](auto& f) {
        // With its mark the other text has 15 characters, past 10 and 14, but there are only two
        // sizes, so the third range takes the last one, 30.
        f.TextCharNumberLevels = {10, 14, 20};
        f.TextFontSizeLevels = {40, 30};
        f.RelationTxt = other;
    });
    World::Step();
    World::Step();
    EXPECT_EQ(label->Style().size, 30) << "marks count, and the last size serves all longer texts";
}

TEST_F(LocalizedTextTest, TitlesAreSpacedCapitals) {
    TextStyle shaded = label->Style();
    shaded.shadow = {3, -3};
    label->SetStyle(shaded);
    label->SetText("Königs Größe, Победа");
    const auto left = Object::Create("left out", object);
    // The tag spares this child the spacing but not the capitals.
    left->AddTag("NotAutoAddSpacingLetterComponent");
    left->Add<Label>()->SetText("abc");
    object->Add<LetterSpacingHelper>();
    World::Step();
    World::Step();
    // The ß stays, having no single capital in the usual mapping, while umlauts and Cyrillic
    // letters change.
    EXPECT_EQ(label->Text(), "KÖNIGS GRÖßE, ПОБЕДА");
    EXPECT_EQ(label->Style().spacing, 0.08f);
    EXPECT_EQ(label->Style().shadow, (Vec2{0, -2}));
    EXPECT_EQ(left->Get<Label>()->Text(), "ABC");
    EXPECT_EQ(left->Get<Label>()->Style().spacing, 0);
}
