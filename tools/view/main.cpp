// Pictures of the game's content without a display.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <iostream>
#include <sstream>

#include "Play.h"
#include "Subject.h"
#include "battle/client/AIOpponent.h"
#include "battle/sim/HeadlessBattle.h"
#include "engine/core/CommandLine.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Settings.h"
#include "engine/core/Text.h"
#include "engine/platform/App.h"
#include "foundation/LocalizeService.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/StoredSettings.h"
#include "foundation/TutorialSteps.h"
#include "profile/ChangeProfile.h"
#include "startup/Services.h"

namespace {

// Runs the game offscreen, takes pictures of one subject at chosen moments and saves them as one
// image. The options fill Subject, Play and a number of shared settings, such as the battle setup
// and the AI opponent's cards and map, so parsing has to be over before the app and its services
// start. The game is then stepped frame by frame, and the pictures collected on the way are joined
// by Film if a part was asked for, else by Sheet. The picture's path goes to stdout, log lines and
// errors go to stderr, and the exit code tells whether all went well.
constexpr const char* PURPOSE =
    "Pictures of the game's content, without a display.\n"
    "  scene NAME         a scene of the game\n"
    "  template NAME      one object, in the world or in the interface\n"
    "  skeleton NAME      eight phases of each animation\n"
    "  field ARENA,ARENA  a battlefield\n"
    "  unit A,B,...       units on a field\n"
    "  replay SEED        of the battle that plays by itself from this seed\n"
    "  sprite A,B,...     drawings by name\n";

// Several pictures side by side, each smaller.
Bitmap Sheet(const std::vector<Bitmap>& pictures) {
    // The list must not be empty, and all pictures are read at the size of the first. A single one
    // keeps its full size.
    if (pictures.size() == 1) return pictures.front();
    // The division rounds up, so a last row that is not full still gets its place: 5 pictures make
    // 3 columns and 2 rows.
    const int columns = pictures.size() <= 4 ? 2 : 3, rows = (int(pictures.size()) + columns - 1) / columns;
    // Both sides shrink by the number of columns, which keeps the proportions. Pixels that don't
    // divide evenly are dropped at the right and bottom: 1000 wide in 3 columns gives 333 each.
    const int width = pictures.front().width / columns, height = pictures.front().height / columns;
    Bitmap sheet(width * columns, height * rows);
    for (int i = 0; i < int(pictures.size()); ++i)
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
                for (int c = 0; c < 3; ++c) {
                    // An int, because up to nine bytes are added: 9 * 255 = 2295.
                    int sum = 0;
                    // Averages a square block of source pixels, row by row: with 3 columns, k = 5
                    // is the pixel 2 to the right and 1 down.
                    for (int k = 0; k < columns * columns; ++k)
                        sum += pictures[size_t(i)].At(x * columns + k % columns, y * columns + k / columns)[c];
                    sheet.At(i % columns * width + x, i / columns * height + y)[c] = uint8_t(sum / (columns * columns));
                }
    return sheet;
}

// Parts of pictures at their own size, together about one and a half times as wide as high.
Bitmap Film(const std::vector<Bitmap>& pictures, int left, int top, int width, int height) {
    // Follows from columns * rows = count and columns * width = 1.5 * rows * height. For 24 parts
    // of 100x100 this is the root of 36, so 6 columns and 4 rows, 600x400.
    const float square = std::sqrt(1.5f * float(pictures.size()) * float(height) / float(width));
    // Very wide parts could round to 0 columns, very high ones to more columns than there are
    // pictures; the clamp prevents both.
    const int columns = std::clamp(int(std::lround(square)), 1, int(pictures.size())),
              rows = (int(pictures.size()) + columns - 1) / columns;
    Bitmap film(width * columns, height * rows);
    for (int i = 0; i < int(pictures.size()); ++i)
        for (int y = 0; y < height; ++y)
            std::copy_n(pictures[size_t(i)].At(left, top + y), 3 * width,
                        film.At(i % columns * width, i / columns * height + y));
    return film;
}

// Overwrites every slot of the player's deck, so the given deck needs at least as many cards as
// there are slots.
void TakeDeck(const Deck& deck) {
    for (size_t i = 0; i < PLAYER_SCENE_DATA::SLOTS.size(); ++i)
        PLAYER_SCENE_DATA::setup.deck[i] = {deck[i].SoldierRace, deck[i].SoldierClass, {}, 0};
}

Cards CardsOf(const std::string& names) {
    const Deck deck = DeckOf(names);
    return {deck.begin(), deck.end()};
}

// One name serves both sides: "ICE" is ICE against ICE, "ICE,MARSH" gives the player ICE and the
// opponent MARSH. Both names are checked before anything is stored, so an unknown one changes
// nothing.
bool SetArenas(const std::string& names) {
    const size_t comma = names.find(',');
    const auto home = FromName<MINI_MAP>(names.substr(0, comma));
    const auto enemy = comma == std::string::npos ? home : FromName<MINI_MAP>(names.substr(comma + 1));
    if (!home || !enemy) return false;
    PLAYER_SCENE_DATA::setup.arena = *home;
    AIOpponent::GivenMap = *enemy;
    return true;
}

// For an option that can read any text.
template <class Action>
auto Any(Action action) {
    // The comma drops whatever the action returns, even void, and reports success.
    return [action](const std::string& text) { return action(text), true; };
}

// The handlers keep references to play and ownDeck, so both must outlive the parsing of the line.
void DescribeBattle(CommandLine& line, Play& play, std::optional<Deck>& ownDeck) {
    using Text = const std::string&;
    line.Option(
        "--click", [&](Text at) { return play.AddClick(at); }, "X,Y@T: a finger, in pixels, at a time");
    line.Option(
        "--drag", [&](Text way) { return play.AddDrag(way); }, "X,Y-X,Y@T");
    line.Option(
        "--tell", [&](Text command) { return play.AddCommand(command); },
        "in a battle, as if its host said it: \"CLIENT_SET_PILLAR_DESTROYED ENEMY 1@4\"; an input, like "
        "\"SPAWN_ARMY ENEMY 0 1 4 1 1 2 0 0 -1 -1@8\", is played by the match");
    line.Option("--arenas", SetArenas, "A,B of a battle: HOLLY, ICE, MARSH, VOLCANO, SPACETOWN");
    line.Option("--seed", PLAYER_SCENE_DATA::setup.seed, "of a battle, which plays by itself without a finger");
    line.Option("--ai", PLAYER_SCENE_DATA::AI_LEVEL_FROM_CHEAT, "how strong the opponent is, 1 to 60");
    line.Flag("--thoughts", AIManager::IS_TRACED, "what the AIs see, choose and do");
    line.Option("--own", Any([&](Text names) { ownDeck = DeckOf(names); }), "the deck: \"Giant Axe\"");
    line.Option("--enemy", Any([](Text names) { AIOpponent::GivenCards = CardsOf(names); }), "the other deck");
}

// Before the folder goes: the profile may still be on its way to the disk.
struct WorldsEnd {
    // Runs on every way out of main, exceptions included. As the guard is declared after the app
    // and the folder, it is destroyed before them.
    ~WorldsEnd() { World::Clear(); }
};

}  // namespace

int main(int argc, char** argv) try {
    const Files::ScratchFolder folder;  // pictures don't depend on who makes them
    Subject subject;
    Play play;
    std::optional<Deck> ownDeck;
    std::vector<float> times;
    Vec2 size{1920, 1080};
    std::string out = "view.png";
    float notch = 0;
    Vec2 film;
    int left = 0, top = 0, width = 0, height = 0;
    // Set before parsing, so that --seed can replace it; without the option each run uses the same
    // seed.
    PLAYER_SCENE_DATA::setup.seed = 1;
    std::string language = "en";  // whatever the game was last played in
    const auto takeTimes = [&](const std::string& list) {
        std::istringstream in(list);
        // Times are added to those already there, and one negative entry makes the whole option
        // fail.
        for (std::string time; std::getline(in, time, ',');) times.push_back(Text::ToFloat(time, -1));
        return !times.empty() && std::ranges::min(times) >= 0;
    };
    const auto takeFilm = [&](const std::string& text) {
        // Both ends must be readable and the first must be the smaller, so "4-3" is refused.
        return std::sscanf(text.c_str(), "%f-%f", &film.x, &film.y) == 2 && film.x < film.y;
    };
    const auto takePart = [&](const std::string& text) {
        return std::sscanf(text.c_str(), "%d,%d,%dx%d", &left, &top, &width, &height) == 4;
    };
    const auto takeLanguage = [&](const std::string& code) {
        language = code;
        return LocalizeConfig().IsAvailable(code);
    };
    CommandLine line("./tool view", PURPOSE);
    subject.Describe(line);
    line.Option("--time", takeTimes, "after so many seconds; several (0.5,1,1.5) make one sheet");
    line.Option("--film", takeFilm, "3-4: thirty pictures a second between these times");
    line.Option("--part", takePart, "X,Y,WxH: only this part of each picture, and not made smaller");
    line.Option("--size", size, "of the picture: 1920x1080");
    line.Option("--notch", notch, "keeps the sides free, as on some phones");
    line.Option("--language", takeLanguage, "of the texts: en kr de fr ru fa");
    line.Option("-o", out, "where the picture goes (view.png)");
    DescribeBattle(line, play, ownDeck);
    if (argc == 1) return std::fputs(line.Help().c_str(), stdout), 0;
    if (const auto exitCode = line.Parse(argc, argv)) return *exitCode;
    // Checked only now because --size may come after --part. In a picture 1920 wide, a part at
    // 1800 that is 200 wide ends at 2000 and is refused. Without --part all four are 0 and pass.
    if (std::min({left, top, width, height}) < 0 || left + width > int(size.x) || top + height > int(size.y))
        throw std::invalid_argument("the part does not lie in the picture");
    // The end itself is left out: 3-4 gives 30 times, from 3 to about 3.97. They join those from
    // --time.
    for (int i = 0; film.x + float(i) / 30 < film.y; ++i) times.push_back(film.x + float(i) / 30);
    Settings::Set(PLAYER_PREF::AppLanguage, language);
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = !play.HasMoves();
    bool isWhole = true;  // nothing that was asked for is missing in the picture
    const Log::SinkGuard quiet([&](LogLevel level, std::string_view said) {
        // Anything logged above or below Info counts as a fault and turns the exit code to 1, even
        // if the picture is saved. Info lines are shown only with --thoughts.
        isWhole &= level == LogLevel::Info;
        if (level != LogLevel::Info || AIManager::IS_TRACED) std::cerr << said << '\n';
    });
    App app(Screen::Offscreen, size);
    const WorldsEnd end;
    app.SetNotch(notch);
    app.Step();
    StartServices();
    ChangeProfile().set_currenttutorialstep(TUTORIAL_MAIN_STEP::COMPLETED);
    if (ownDeck) TakeDeck(*ownDeck);  // in place of the one that the profile has brought
    if (!subject.Start()) {
        if (isWhole) std::cerr << subject.Missing() << '\n';  // else the game has said more
        return 1;
    }
    if (times.empty()) times.push_back(subject.UsualTime());
    // The loop below only looks at the next time that is due, so they must ascend.
    std::sort(times.begin(), times.end());
    std::vector<Bitmap> pictures;
    for (int frame = 0; pictures.size() < times.size(); ++frame) {
        // Multiplied afresh for each frame, so rounding errors don't add up.
        const float time = float(frame) * FRAME_SECONDS;
        // A time between two frames gets the later one, and equal times each get a picture of the
        // same frame. The small margin keeps rounding from delaying a picture by a frame. Pictures
        // are taken before the step, so time 0 shows the subject before any move from the command
        // line.
        while (pictures.size() < times.size() && times[pictures.size()] <= time + 1e-4f)
            pictures.push_back(app.Picture());
        play.Step(time, size);
        app.Step();
    }
    // A width above 0 means that --part was given.
    if (!(width > 0 ? Film(pictures, left, top, width, height) : Sheet(pictures)).Save(out))
        throw std::runtime_error(out + ": cannot be written");
    std::printf("%s\n", out.c_str());
    return isWhole ? 0 : 1;
} catch (const std::exception& error) {
    // The locals of main are already destroyed here, so only the exception's own text can be used.
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
