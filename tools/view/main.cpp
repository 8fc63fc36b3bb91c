// Pictures of the game's content without a display. See USAGE.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <sstream>

#include "Play.h"
#include "Subject.h"
#include "app/Services.h"
#include "battle/client/AIOpponent.h"
#include "battle/sim/HeadlessBattle.h"
#include "engine/core/Files.h"
#include "engine/core/Settings.h"
#include "engine/platform/App.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/StoredSettings.h"
#include "foundation/TutorialSteps.h"
#include "profile/PlayerData.h"

namespace {

constexpr const char* USAGE =
    "usage: ./tool view KIND NAME [options]\n"
    "  scene NAME        a scene of the game\n"
    "  template NAME     one object, in the world or in the interface\n"
    "  skeleton NAME     eight phases of each animation; --look red+golden, --anim a,b\n"
    "  field ARENA,ARENA a battlefield; --units a,b,... on both sides, --anim anim_run, --dark yes: as shapes\n"
    "  unit A,B,...      units on a field; --act AttackWall (Stand, Walk, Bound, Death ...), --look red+golden\n"
    "  replay SEED       of the battle that plays by itself from this seed\n"
    "  sprite A,B,...    drawings by name\n"
    "  --time 3          after so many seconds; several (0.5,1,1.5) make one sheet\n"
    "  --film 3-4        thirty pictures a second between these times\n"
    "  --part X,Y,WxH    only this part of each picture, and not made smaller\n"
    "  --size 1920x1080  of the picture\n"
    "  --notch 90        keeps the sides free, as on some phones\n"
    "  --zoom 2          template, sprite: larger\n"
    "  --click X,Y@T     a finger, in pixels of the picture at a time; also --drag X,Y-X,Y@T\n"
    "  --tell COMMAND@T  in a battle, as if its host said it: \"CLIENT_SET_PILLAR_DESTROYED ENEMY 1@4\"\n"
    "  --arenas A,B      of a battle: HOLLY, ICE, MARSH, VOLCANO, SPACETOWN\n"
    "  --language fa     of the texts\n"
    "  --seed 7          of a battle, which plays by itself unless a finger is given\n"
    "  --ai 20           how strong the opponent is, 1 to 60\n"
    "  --own \"Giant Axe\", --enemy \"Dragon\"   the decks\n"
    "  --show LAYER      debug drawing\n"
    "  -o view.png       where the picture goes\n";

// Several pictures side by side, each smaller.
Bitmap Sheet(const std::vector<Bitmap>& pictures) {
    if (pictures.size() == 1) return pictures.front();
    const int columns = pictures.size() <= 4 ? 2 : 3, rows = (int(pictures.size()) + columns - 1) / columns;
    const int width = pictures.front().width / columns, height = pictures.front().height / columns;
    Bitmap sheet(width * columns, height * rows);
    for (int i = 0; i < int(pictures.size()); ++i)
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
                for (int c = 0; c < 3; ++c) {
                    int sum = 0;
                    for (int k = 0; k < columns * columns; ++k)
                        sum += pictures[size_t(i)].At(x * columns + k % columns, y * columns + k / columns)[c];
                    sheet.At(i % columns * width + x, i / columns * height + y)[c] = uint8_t(sum / (columns * columns));
                }
    return sheet;
}

// Parts of pictures at their own size, together about one and a half times as wide as high.
Bitmap Film(const std::vector<Bitmap>& pictures, int left, int top, int width, int height) {
    const float square = std::sqrt(1.5f * float(pictures.size()) * float(height) / float(width));
    const int columns = std::clamp(int(std::lround(square)), 1, int(pictures.size())),
              rows = (int(pictures.size()) + columns - 1) / columns;
    Bitmap film(width * columns, height * rows);
    for (int i = 0; i < int(pictures.size()); ++i)
        for (int y = 0; y < height; ++y)
            std::copy_n(pictures[size_t(i)].At(left, top + y), 3 * width,
                        film.At(i % columns * width, i / columns * height + y));
    return film;
}

void TakeDeck(const std::string& names) {
    PLAYER_SCENE_DATA::SLOTS = {};
    const Deck deck = DeckOf(names);
    for (size_t i = 0; i < PLAYER_SCENE_DATA::SLOTS.size(); ++i)
        PLAYER_SCENE_DATA::SLOTS[i] = {deck[i].SoldierRace, deck[i].SoldierClass, {}, 0};
}

Cards CardsOf(const std::string& names) {
    const Deck deck = DeckOf(names);
    return {deck.begin(), deck.end()};
}

bool SetArenas(const std::string& names) {
    const size_t comma = names.find(',');
    const auto home = FromName<MINI_MAP>(names.substr(0, comma));
    const auto enemy = comma == std::string::npos ? home : FromName<MINI_MAP>(names.substr(comma + 1));
    if (!home || !enemy) return false;
    PLAYER_SCENE_DATA::SELECTED_MINI_MAP = *home;
    AIOpponent::GivenMap = *enemy;
    return true;
}

}  // namespace

int main(int argc, char** argv) try {
    const Files::ScratchFolder folder;  // pictures don't depend on who makes them
    Subject subject;
    Play play;
    std::vector<float> times;
    Vec2 size{1920, 1080};
    std::string out = "view.png";
    float notch = 0;
    Vec2 film;
    int left = 0, top = 0, width = 0, height = 0;
    PLAYER_SCENE_DATA::BATTLE_SEED = 1;
    Settings::Set(PLAYER_PREF::AppLanguage, "en");  // whatever the game was last played in
    bool isClear = argc >= 3;
    if (isClear) subject = {argv[1], argv[2]};
    for (int i = 3; isClear && i < argc; i += 2) {
        const std::string option = argv[i], value = i + 1 < argc ? argv[i + 1] : "";
        if (option == "--time") {
            std::istringstream in(value);
            for (std::string time; std::getline(in, time, ',');) times.push_back(std::strtof(time.c_str(), nullptr));
        } else if (option == "--film")
            isClear = std::sscanf(value.c_str(), "%f-%f", &film.x, &film.y) == 2;
        else if (option == "--part")
            isClear = std::sscanf(value.c_str(), "%d,%d,%dx%d", &left, &top, &width, &height) == 4;
        else if (option == "--size")
            isClear = std::sscanf(value.c_str(), "%fx%f", &size.x, &size.y) == 2;
        else if (option == "--notch")
            notch = std::strtof(value.c_str(), nullptr);
        else if (option == "--click")
            isClear = play.AddClick(value);
        else if (option == "--drag")
            isClear = play.AddDrag(value);
        else if (option == "--tell")
            isClear = play.AddCommand(value);
        else if (option == "--arenas")
            isClear = SetArenas(value);
        else if (option == "--language")
            Settings::Set(PLAYER_PREF::AppLanguage, value);
        else if (option == "--seed")
            PLAYER_SCENE_DATA::BATTLE_SEED = std::strtoull(value.c_str(), nullptr, 10);
        else if (option == "--ai")
            PLAYER_SCENE_DATA::AI_LEVEL_FROM_CHEAT = std::atoi(value.c_str());
        else if (option == "--own")
            TakeDeck(value);
        else if (option == "--enemy")
            AIOpponent::GivenCards = CardsOf(value);
        else if (option == "-o")
            out = value;
        else
            isClear = subject.Take(option, value);
    }
    for (int i = 0; film.x + float(i) / 30 < film.y; ++i) times.push_back(film.x + float(i) / 30);
    isClear = isClear && left >= 0 && top >= 0 && width >= 0 && height >= 0 && left + width <= int(size.x) &&
              top + height <= int(size.y);
    if (!isClear) {
        std::fprintf(stderr, "%s", USAGE);
        return 2;
    }
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = !play.HasMoves();
    App app(Screen::Offscreen, size);
    app.SetNotch(notch);
    app.Step();
    StartServices();
    PlayerData::Instance->PlayerDataFile->set_currenttutorialstep(TUTORIAL_MAIN_STEP::COMPLETED);
    if (!subject.Start()) return 1;
    if (times.empty()) times.push_back(subject.UsualTime());
    std::sort(times.begin(), times.end());
    std::vector<Bitmap> pictures;
    for (int frame = 0; pictures.size() < times.size(); ++frame) {
        const float time = float(frame) * FRAME_SECONDS;
        while (pictures.size() < times.size() && times[pictures.size()] <= time + 1e-4f)
            pictures.push_back(app.Picture());
        play.Step(time, size);
        app.Step();
    }
    World::Clear();
    if (!(width > 0 ? Film(pictures, left, top, width, height) : Sheet(pictures)).Save(out))
        throw std::runtime_error(out + ": cannot be written");
    std::printf("%s\n", out.c_str());
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
