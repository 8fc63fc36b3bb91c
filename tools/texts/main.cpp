// Checks the texts that players read.
#include <cstdio>
#include <fstream>
#include <map>
#include <regex>
#include <set>
#include <sstream>

#include "Checkout.h"
#include "engine/core/CommandLine.h"
#include "engine/core/Content.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Settings.h"
#include "engine/platform/App.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiRect.h"
#include "foundation/LocalizeService.h"
#include "foundation/StoredSettings.h"
#include "startup/Services.h"

namespace fs = std::filesystem;

namespace {

// The list is copied once, on first use, so the reference handed out stays valid for the whole run
// and callers can loop over it.
const std::vector<std::string>& Languages() {
    static const std::vector<std::string> languages = LocalizeConfig().AvailableLanguages;
    return languages;
}

struct Entry {
    std::string key, text;
};
// Skips the first line unread and splits the others at their first tab; later tabs stay in the
// text, and lines without a tab are dropped. A file that can't be read gives an empty list, not an
// error. The order of the file is kept, because CompareLanguages pairs entries by position.
std::vector<Entry> ReadLanguage(const std::string& language) {
    std::vector<Entry> entries;
    std::istringstream in(Content::Read("localize/lang_" + language + ".txt").value_or(""));
    std::string line;
    std::getline(in, line);
    while (std::getline(in, line))
        if (const size_t tab = line.find('\t'); tab != std::string::npos)
            entries.push_back({line.substr(0, tab), line.substr(tab + 1)});
    return entries;
}

// A multiset ignores order but keeps counts. "{0} of {1}" matches "{1}: {0}", since translations
// may turn a sentence around, but "{0} {0}" does not match "{0}".
std::multiset<std::string> MarksIn(const std::string& text) {
    static const std::regex MARK(R"(\{\w+\}|\[\w+\])");
    return {std::sregex_token_iterator(text.begin(), text.end(), MARK), {}};
}

// Compares by position, so each language file must list the same keys in the same order as the
// English one, not merely the same set.
int CompareLanguages(const std::vector<Entry>& english) {
    int faults = 0;
    for (const std::string& language : Languages()) {
        const std::vector<Entry> others = ReadLanguage(language);
        // Runs to the longer of the two lists, so that extra entries at the end of either one are
        // noticed. With 3 English entries and 2 others, i = 2 is reported.
        for (size_t i = 0; i < std::max(english.size(), others.size()); ++i) {
            if (i >= english.size() || i >= others.size() || english[i].key != others[i].key) {
                // Either list may have run out here, but i is below the larger size, so whenever
                // English is too short the other list still has an entry to name.
                std::printf("%s: keys differ from English from \"%s\" on\n", language.c_str(),
                            (i < english.size() ? english : others)[i].key.c_str());
                ++faults;
                // One missing line shifts the pairs after it, so only the first difference of a
                // language is told and counted. The marks of later entries then go unchecked until
                // the keys agree.
                break;
            }
            if (MarksIn(english[i].text) == MarksIn(others[i].text)) continue;
            std::printf("%s: other marks than in English: %s\n", language.c_str(), english[i].key.c_str());
            ++faults;
        }
    }
    return faults;
}

// What code and scenes ask for. A literal that ends in "_" or a blank stands for all keys that begin with it.
struct Asked {
    std::map<std::string, std::string> keys;  // and where
    std::set<std::string> anywhere;           // every literal: keys also stand in tables of the code

    // Searches the raw text of the files with patterns and parses nothing, so a call inside a
    // comment counts as well.
    Asked() {
        // CALL needs the closing parenthesis right after the literal: GetText("medal_" + rank) is
        // no complete key and reaches only LITERAL. FIELD takes a value with or without quotes up
        // to a quote, comma, brace or line end; an empty value does not match and so asks for
        // nothing.
        static const std::regex CALL(R"re((GetText|Localized|HasText)\("([^"]+)"\s*\))re"),
            LITERAL(R"re("((?:[^"\\\n]|\\.)*)")re"), FIELD(R"re(TextKey: *"?([^",}\n ][^",}\n]*))re");
        for (const char* folder : {"src", "assets/scenes", "assets/templates"})
            for (const auto& entry : fs::recursive_directory_iterator(fs::path(SOURCES) / folder)) {
                if (!entry.is_regular_file()) continue;
                std::ifstream file(entry.path());
                const std::string text{std::istreambuf_iterator<char>(file), {}};
                const bool isCode = std::string(folder) == "src";
                // Hands one capture group of each match to take. The group differs by pattern: in
                // CALL the first holds the function's name and the second the key.
                const auto all = [&](const std::regex& pattern, int group, auto take) {
                    for (std::sregex_iterator m(text.begin(), text.end(), pattern), end; m != end; ++m)
                        take((*m)[size_t(group)].str());
                };
                const auto ask = [&](const std::string& key) {
                    // emplace leaves an existing entry alone, so a missing key is reported once,
                    // with the first file in which it was found.
                    keys.emplace(key, fs::relative(entry.path(), SOURCES).string());
                };
                if (!isCode) all(FIELD, 1, ask);
                if (isCode) all(CALL, 2, ask);
                // Literals go into their own set because most strings in code need not be keys. In
                // keys, each of them without a text would count as a fault.
                if (isCode) all(LITERAL, 1, [&](const std::string& literal) { anywhere.insert(literal); });
            }
    }
    bool Wants(const std::string& key) const {
        if (keys.count(key) || anywhere.count(key)) return true;
        // Tries each beginning that ends in an underscore: for "shop_item_3" first "shop_", then
        // "shop_item_". The underscore is part of what is looked up, so a literal "shop" does not
        // cover that key.
        for (size_t end = key.find('_'); end != std::string::npos; end = key.find('_', end + 1))
            if (anywhere.count(key.substr(0, end + 1))) return true;
        return false;
    }
};

// Only keys that are asked for and have no text are faults. Texts that nothing asks for are
// counted and, if wished, named, but leave the result alone, as the search can miss keys put
// together in other ways.
int CheckKeys(const std::vector<Entry>& english, bool tellsUnused) {
    const Asked asked;
    std::set<std::string> known;
    for (const Entry& entry : english) known.insert(entry.key);
    int faults = 0, unused = 0;
    for (const auto& [key, place] : asked.keys) {
        if (known.count(key)) continue;
        std::printf("%s: asks for \"%s\", which has no text\n", place.c_str(), key.c_str());
        ++faults;
    }
    for (const Entry& entry : english) {
        if (asked.Wants(entry.key)) continue;
        if (tellsUnused) std::printf("nothing asks for %s\n", entry.key.c_str());
        ++unused;
    }
    std::printf("%zu texts in %zu languages, nothing asks for %d of them\n", english.size(), Languages().size(),
                unused);
    return faults;
}

// Stores the language as the player's own choice, then initializes the service again. Callers do
// this before they create objects, so that labels are built under the new language.
void Speak(const std::string& language) {
    Settings::Set(PLAYER_PREF::AppLanguage, language);
    Settings::Set(PLAYER_PREF::AppLanguageSelectType, int(LocalizeService::LanguageSelectType::CUSTOM));
    LocalizeService::Instance->Initialize();
}

// Climbs to the root first and adds names on the way back, which gives "Canvas/Panel/Title"
// without a leading slash.
std::string PathOf(const Object& object) {
    return (object.Parent() ? PathOf(*object.Parent()) + "/" : "") + object.Name();
}

int CheckLabels(const Object& screen, const std::string& what, const std::string& language) {
    int faults = 0;
    for (const Ref<Label>& label : screen.GetAllInChildren<Label>()) {
        const Ref<UiRect> rect = label->Get<UiRect>();
        if (!rect || label->Text().empty()) continue;
        const Vec2 room = rect->Size(), needed = label->Block().Size();
        // Allows 2% more width and 15% more height than the rectangle has: 200 x 40 accepts a text
        // of up to 204 x 46. Rectangles without a positive width are passed over, since nothing
        // can be measured against them.
        if (room.x <= 0 || (needed.x <= room.x * 1.02f && needed.y <= room.y * 1.15f)) continue;
        std::printf("%s, %s: \"%s\" is %.0f x %.0f, %s has %.0f x %.0f\n", what.c_str(), language.c_str(),
                    label->Text().c_str(), needed.x, needed.y, PathOf(label->object()).c_str(), room.x, room.y);
        ++faults;
    }
    return faults;
}

// Builds each scene and template anew for each language rather than switching the language under
// existing labels.
int CheckFitting(App& app) {
    int faults = 0;
    for (const char* folder : {"scenes", "templates"})
        for (const auto& entry : fs::directory_iterator(Content::Folder() / folder)) {
            const std::string name = entry.path().stem().string();
            if (name == SCENE_NAME::INIT_SINGLETON) continue;
            for (const std::string& language : Languages()) {
                Speak(language);
                Ref<Object> canvas;
                if (folder == std::string("scenes")) {
                    Scenes::Load(name);
                } else {
                    canvas = Object::Create("Canvas");
                    canvas->Add<Canvas>();
                    const Ref<Object> object = Instantiate(Template::Find(name), canvas);
                    if (!object || !object->Get<UiRect>()) {
                        canvas->Destroy();
                        // Leaves just the loop over languages: whether a template has a UiRect
                        // does not depend on the language, so the next template follows.
                        break;  // nothing to read in the world
                    }
                }
                for (int i = 0; i < 3; ++i) app.Step();
                // A canvas exists only in the case of a template. A scene brings its own objects,
                // so there the roots of the world are searched.
                if (canvas) {
                    faults += CheckLabels(*canvas, name, language);
                    canvas->Destroy();
                } else {
                    for (const Object* root : World::Roots()) faults += CheckLabels(*root, name, language);
                }
                app.Step();
            }
        }
    return faults;
}

// Puts 68 texts on a picture, two columns of 34 rows; 70 entries make two pages, the second with
// two lines. An empty list writes no picture.
void ShowSheet(App& app, const std::string& language) {
    constexpr int ROWS = 34;
    Speak(language);
    const std::vector<Entry> entries = ReadLanguage(language);
    for (size_t first = 0, page = 1; first < entries.size(); first += 2 * ROWS, ++page) {
        const Ref<Object> canvas = Object::Create("Sheet");
        canvas->Add<Canvas>();
        for (size_t i = first; i < std::min(entries.size(), first + 2 * ROWS); ++i) {
            const Ref<Object> line = Object::Create("Line", canvas);
            const Ref<UiRect> rect = line->Add<UiRect>();
            rect->SetAnchor(Anchor::TopLeft);
            rect->SetSize({930, 30});
            // Whole-number division picks the column and the remainder the row. The entry at
            // offset 35 lands in column 1, row 1, at x = 970 and y = -46; y falls because the
            // anchor is at the top. The second column ends at 1900.
            rect->SetAnchoredPosition({20 + 950 * float((i - first) / ROWS), -15 - 31 * float((i - first) % ROWS)});
            TextStyle style;
            style.size = 20;
            style.smallest = 9;
            style.wraps = false;
            // Persian is read from right to left, so its lines start at the right edge.
            style.alignX = language == "fa" ? AlignX::Right : AlignX::Left;
            const Ref<Label> label = line->Add<Label>();
            label->SetStyle(style);
            // Asks the service by key instead of using the text just read, so the picture shows
            // what the program itself would get.
            label->SetText(LocalizeService::Instance->GetText(entries[i].key));
        }
        // The new sheet needs a frame before its picture is taken.
        app.Step();
        const std::string file = "texts-" + language + "-" + std::to_string(page) + ".png";
        app.Picture().Save(file);
        std::printf("%s\n", file.c_str());
        canvas->Destroy();
        app.Step();
    }
}

}  // namespace

int main(int argc, char** argv) {
    std::string language;
    bool namesUnused = false;
    CommandLine line("./tool texts",
                     "Names keys that are asked for and missing, marks that differ between languages, and texts that "
                     "do not fit into their labels in any scene or template.");
    line.Flag("--unused", namesUnused, "also names the texts that nothing asks for");
    const auto takeLanguage = [&](const std::string& code) {
        language = code;
        return LocalizeConfig().IsAvailable(code);
    };
    line.Option("--sheet", takeLanguage, "shows all texts of this language as pictures, texts-fa-1.png and so on");
    // A value here means that the run ends with this exit code, before the app is started.
    if (const auto exitCode = line.Parse(argc, argv)) return *exitCode;
    try {
        // Declared before the app, so it is destroyed after it and outlasts whatever the app does
        // while closing.
        const Files::ScratchFolder folder;
        App app(Screen::Offscreen, {1920, 1080});
        Log::SetEnabled(false);
        StartServices();
        int faults = 0;
        if (!language.empty()) {
            ShowSheet(app, language);
        } else {
            const std::vector<Entry> english = ReadLanguage("en");
            // C++ does not fix the order in which these calls run. They don't build on one
            // another: the first two work on files, and only the third changes the language and
            // the world. Each runs even if another finds faults.
            faults = CompareLanguages(english) + CheckKeys(english, namesUnused) + CheckFitting(app);
        }
        // Empties the world while the app still exists; the app itself goes only when the block is
        // left.
        World::Clear();
        return faults ? 1 : 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
