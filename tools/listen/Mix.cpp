/*
 * Lets the game play, measures what it would have sounded like and sets each figure beside the
 * band it should fall in. Battle, Menu and Chest each run a Driver while a Tape keeps the sound
 * requests, then render the tape and measure the result. Clips needs no running game and measures
 * the stored clips directly. A report that is out of band is still returned whole: judging it is
 * left to the caller, through IsRight.
 */
#include "Mix.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <map>

#include "Checkout.h"
#include "Clips.h"
#include "MenuTour.h"
#include "Script.h"
#include "Tape.h"
#include "app/audio/AudioController.h"
#include "battle/client/GameManagerController.h"
#include "engine/scene/Scenes.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/TutorialSteps.h"
#include "profile/ChangeProfile.h"

namespace {

using Mix::Report, Mix::Value;

// Marks the open side of a band. Band() recognises it by exact comparison, so open sides must be
// given as ANY or -ANY and nothing near it.
constexpr double ANY = 1000;

// With the default tolerance a target of -18 accepts -19 to -17.
Value About(std::string what, double heard, double target, double tolerance = 1) {
    return {std::move(what), heard, target - tolerance, target + tolerance};
}

// Seconds in, samples out. Both ends are held within the sound, so a start before zero is moved to
// zero and a stretch beyond the end comes back empty. The caller must keep `to` from being
// negative or less than `from`.
Stereo Cut(const Stereo& x, double from, double to) {
    const size_t begin = std::min(x.size(), size_t(std::max(from, 0.0) * RATE)),
                 end = std::min(x.size(), size_t(to * RATE));
    return {{x.left.begin() + long(begin), x.left.begin() + long(end)},
            {x.right.begin() + long(begin), x.right.begin() + long(end)}};
}

// Samples beyond the knee of the mixer's soft ceiling, in percent.
double Bent(const Stereo& x) {
    size_t bent = 0;
    for (const Samples* side : {&x.left, &x.right})
        bent += size_t(std::ranges::count_if(*side, [](double v) { return std::abs(v) > 0.6; }));
    // x.size() counts one side, hence the 2. In 48000 samples a side, 48 bent ones make 0.05 %,
    // just what AddPeaks allows.
    return 100 * double(bent) / double(2 * x.size());
}

// Measures report.heard and appends, so it must come after heard is filled and after values is
// assigned: an assignment later on would wipe these out.
void AddPeaks(Report& report, const std::string& of) {
    report.values.push_back({of + ": loudest 0.4 s", Loudness::Loudest(report.heard), -ANY, -11});
    report.values.push_back({of + ": true peak", Loudness::TruePeak(report.heard), -ANY, -1});
    report.values.push_back({of + ": % bent by the ceiling", Bent(report.heard), 0, 0.05});
}

// What a phone's speaker leaves of it.
Stereo OnPhone(const Stereo& x) {
    const auto speaker = [](const Samples& side) {
        return Filter(Filter(side, 450, 0.7, Pass::High), 11000, 0.7, Pass::Low);
    };
    return {speaker(x.left), speaker(x.right)};
}

// What the recipes call each clip: "heavy".
std::map<std::string, std::string> WeightsOfClips() {
    std::map<std::string, std::string> weights;
    for (const auto& entry : std::filesystem::directory_iterator(std::filesystem::path(SOURCES) / "assets/sounds")) {
        std::ifstream in(entry.path());
        for (std::string line; std::getline(in, line);) {
            // A line such as "clip ATK_X weight=heavy@2" gives ATK_X the weight "heavy": the name
            // runs from the fifth character to the next space, the weight to a space, an "@" or
            // the end of the line. If a clip is listed twice, the line read last wins.
            const size_t key = line.find(" weight=");
            if (!line.starts_with("clip ") || key == line.npos) continue;
            const size_t name = line.find(' ', 5), begin = key + 8;
            weights[line.substr(5, name - 5)] = line.substr(begin, line.find_first_of(" @", begin) - begin);
        }
    }
    return weights;
}

// In the cue's own bands, when it stands out most.
double OverMusic(const Tape::Request& cue, const Stereo& music) {
    // As long as the stretch that StandsOut looks at, so five steps cover the cue's first second
    // without gaps. Once the cue is over its slice is empty, counts as silence and yields -100,
    // which cannot beat a step where it was heard. The music must come from the same tape as the
    // cue, since cue.when is counted from that tape's beginning.
    constexpr double STEP = 0.2;
    const Stereo sound = ReadClip(*cue.clip, cue.take, double(cue.volume));
    double best = -ANY;
    for (double at = 0; at < 1; at += STEP)
        best = std::max(best, StandsOut(Middle(Cut(sound, at, at + STEP)),
                                        Middle(Cut(music, cue.when + at, cue.when + at + STEP))));
    return best;
}

void AddMusic(Report& report, const Clip& music) {
    const Stereo x = ReadClip(music);
    const double loud = Loudness::Whole(x), peak = Loudness::TruePeak(x);
    // The mean square of both sides together. Taken in dB from the peak it tells how far the peaks
    // rise above the average: a peak of -1 over an average of -14 gives 13, within the band.
    double power = 0;
    for (const Samples* side : {&x.left, &x.right})
        for (const double v : *side) power += v * v / double(2 * x.size());
    report.values.push_back(About(music.Name(), loud, -15, 0.5));
    report.values.push_back({music.Name() + ": true peak", peak, -ANY, -1});
    report.values.push_back({music.Name() + ": peak over average", peak - Decibels(power), 12, 14});
}

}  // namespace

std::string Mix::Value::Band() const {
    char text[64];
    if (lowest == -ANY)
        std::snprintf(text, sizeof text, "at most %.2f", highest);
    else if (highest == ANY)
        std::snprintf(text, sizeof text, "at least %.2f", lowest);
    else
        std::snprintf(text, sizeof text, "%.2f to %.2f", lowest, highest);
    return text;
}

Report Mix::Battle(uint64_t seed) {
    DriverOptions options;
    options.seed = seed;
    Driver game(options);
    game.StartIn("");
    ChangeProfile().set_currenttutorialstep(TUTORIAL_MAIN_STEP::COMPLETED);
    // Shared by the whole process, so it is put back before returning, or the next game run here
    // would play by itself too.
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = true;
    // Made before the scene is loaded, so that the battle's very first sounds are kept as well.
    const Tape tape;
    std::map<const Clip*, int> dropped;
    AudioController::Instance->SoundDropped.Add([&](const Clip* clip) {
        if (clip) ++dropped[clip];
    });
    Scenes::Load("GameScene");
    game.WaitUntil(
        [] { return GameManagerController::Instance && GameManagerController::Instance->IsCompleteBattle(); },
        "the battle's end", 900);
    // Taken before the extra wait: the battle's loudness is measured up to here, while the tape
    // runs on for the jingle that follows.
    const double end = tape.Seconds();
    game.Wait(8);

    Report report;
    report.heard = tape.Play();
    const Stereo effects = tape.Play(Tape::Part::Effects), music = tape.Play(Tape::Part::Music);
    int drops = 0, lostCues = 0, sounds = 0;
    std::string lost;
    for (const auto& [clip, times] : dropped) {
        drops += times;
        lostCues += clip->Header().isCue ? times : 0;
        lost += " " + clip->Name() + " " + std::to_string(times);
    }
    // Without a single cue on the tape, faintest stays at ANY and passes its band.
    double faintest = ANY, jingle = 0;
    for (const Tape::Request& request : tape.Requests()) {
        // The kind must be tested first: requests other than Start carry no clip.
        if (request.kind != Tape::Request::Start || request.clip->IsMusic()) continue;
        ++sounds;
        if (request.clip->Name() == "EFFECT_WIN_END_BATTLE" || request.clip->Name() == "EFFECT_LOSE_END_BATTLE")
            jingle = request.when;
        if (request.clip->Header().isCue) faintest = std::min(faintest, OverMusic(request, music));
    }
    // Dropped sounds are added to the started ones, so the share is of all that were wanted: 3
    // dropped beside 297 started make 1 %, the most that is allowed.
    sounds += drops;
    report.values = {
        About("battle", Loudness::Whole(Cut(report.heard, 0, end)), -18),
        About("battle: effects alone", Loudness::Whole(Cut(effects, 0, end)), -19.5),
        About("battle: music alone", Loudness::Whole(Cut(music, 0, end)), -23),
        {"battle: % of its sounds dropped", 100.0 * drops / sounds, 0, 1},
        {"battle: cues dropped", double(lostCues), 0, 0},
        {"battle: faintest cue over the music", faintest, 6, ANY},
    };
    AddPeaks(report, "battle");
    // A difference of two loudnesses: a jingle at -14 after fighting at -18 gives 4. Cut moves the
    // start to zero if the jingle comes within the first 30 s.
    report.values.push_back({"its end: first 5 s over the 30 s before",
                             Loudness::Whole(Cut(report.heard, jingle, jingle + 5)) -
                                 Loudness::Whole(Cut(report.heard, jingle - 30, jingle)),
                             0, 6});
    report.remarks.push_back("seed " + std::to_string(seed) + ": " + std::to_string(int(end)) + " s, " +
                             std::to_string(sounds) + " sounds" + (lost.empty() ? "" : ", dropped:" + lost));
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
    return report;
}

Report Mix::Menu() {
    Driver game;
    // Unlike in Battle, the tape runs before the game is started, so the way into the menu is
    // heard and measured too.
    const Tape tape;
    MenuTour::StartInMenu(game);
    game.Wait(20);
    Report report;
    report.heard = tape.Play();
    report.values = {About("menu", Loudness::Whole(report.heard), -21)};
    AddPeaks(report, "menu");
    return report;
}

Report Mix::Chest() {
    Driver game;
    const Tape tape;
    MenuTour::StartInMenu(game);
    Script::Run(game,
                "wait 1; chest; calendar 1d; wait 1; tap ChestSlot0; wait 1.2; tap OpenChest; wait 2.2;"
                "tap OpenChest; wait 1.2; tap OpenChest; wait 4",
                "chest");
    Report report;
    report.heard = tape.Play();
    // A tolerance of 2 in place of the usual 1: anything from -21 to -17 will do.
    report.values = {About("chest", Loudness::Whole(report.heard), -19, 2)};
    AddPeaks(report, "chest");
    return report;
}

Report Mix::Clips() {
    Report report;
    // The name must belong to a clip, as the result of Find is dereferenced at once. Nothing is
    // put into report.heard, so this report adds no sound of its own.
    const auto heard = [](const char* name, double volume) { return ReadClip(*Clip::Find(name), 0, volume); };
    report.values = {
        About("wall archer", Loudness::Loudest(heard("ATK_TOWER", 1)), -25),
        About("cannon", Loudness::Loudest(heard("ATK_BASE", 1)), -23.5),
        About("fire", Loudness::Whole(heard("EFFECT_FIRE", 1)), -34),
        About("win: first 5 s", Loudness::Whole(Cut(heard("EFFECT_WIN_END_BATTLE", 1), 0, 5)), -16),
        About("defeat: first 5 s", Loudness::Whole(Cut(heard("EFFECT_LOSE_END_BATTLE", 1), 0, 5)), -16),
        About("button", Loudness::Loudest(heard("EFFECT_TAP_ON_BUTTON", 1)), -21),
    };
    const std::map<std::string, double> CLASSES = {{"light", -24}, {"middle", -22}, {"heavy", -20}, {"titan", -16}};
    std::map<std::string, std::vector<std::pair<double, std::string>>> loud, phone;
    for (const auto& [name, weight] : WeightsOfClips()) {
        const Stereo x = heard(name.c_str(), 0.5);
        // A weight missing from CLASSES throws here, so a new one in the recipes needs a level
        // above.
        const double level = CLASSES.at(weight);
        loud[weight].emplace_back(Loudness::Loudest(x) - level, name);
        phone[weight].emplace_back(Loudness::Loudest(OnPhone(x)) - level, name);
    }
    for (auto& [weight, clips] : loud) {
        // Sorted from quietest to loudest. If the two ends are within the band, so is everything
        // between them, so only these are reported; a class with one clip shows it twice. Adding
        // the level back turns the offset into a loudness again: 0.6 over "heavy" reads -19.4.
        std::ranges::sort(clips);
        for (const auto& [off, name] : {clips.front(), clips.back()})
            report.values.push_back(About(weight + " units: " + name, CLASSES.at(weight) + off, CLASSES.at(weight)));
        // Here the offset itself is the value, and only the clip that suffers most from the small
        // speaker is shown.
        const auto& [below, weakest] = std::ranges::min(phone[weight]);
        report.values.push_back({weight + " units on a phone: " + weakest, below, -4, 4});
    }
    for (const char* name :
         {"BG_INGAME_MAIN_MENU", "BG_INGAME_LOADING", "BG_INGAME_LEVEL_1", "BG_INGAME_LEVEL_2", "BG_INGAME_LEVEL_3"})
        AddMusic(report, *Clip::Find(name));
    return report;
}
