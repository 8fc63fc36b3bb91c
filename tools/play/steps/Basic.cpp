// The steps that know nothing of any screen.
#include <cstdio>
#include <map>

#include "Script.h"
#include "Sight.h"
#include "engine/core/Input.h"
#include "engine/core/Text.h"
#include "engine/scene/Scenes.h"

PLAY_STEP(start, "[SCENE]: from the first scene; or with all services at once in that one (\"\": in none)") {
    // The number of words decides, not their content, so an empty name still goes to StartIn.
    words.Count() == 0 ? game.Start() : game.StartIn(words[0]);
}
PLAY_STEP(scene, "NAME: loads it") {
    Scenes::Load(words[0]);
    game.Step(2);
}
PLAY_STEP(quit, ": closes the window") {
    game.Quit();
}
PLAY_STEP(kill, ": ends the game without a word") {
    game.Kill();
}
PLAY_STEP(restart, ": quits, unless it has ended, and starts as the last time") {
    game.Restart();
}
PLAY_STEP(wait, "SECONDS | TARGET [AT_MOST]: until it is seen, at rest and within reach") {
    // Only the first character is looked at: 5 and 10m are times, and a target beginning with a
    // digit, such as 960,540, would be read as one too.
    if (Text::ToFloat(words[0].substr(0, 1))) return game.Wait(words.Seconds(0));
    game.WaitFor(words[0], words.Count() > 1 ? words.Seconds(1) : 30);
}
PLAY_STEP(gone, "TARGET [AT_MOST]: waits until it is not seen") {
    game.WaitGone(words[0], words.Count() > 1 ? words.Seconds(1) : 30);
}
PLAY_STEP(calendar, "TIME: so much passes: 90, 10m, 3h, 1d") {
    // The cast drops fractions: 1.5 seconds become 1.
    game.MoveCalendar(int64_t(words.Seconds(0)));
}
PLAY_STEP(clock, "TIME: the device's clock is put forward or back by so much, and no time passes") {
    game.SetClock(int64_t(words.Seconds(0)));
}
PLAY_STEP(away, "TIME: the game is in the background for so long") {
    game.Background(words.Seconds(0));
}
PLAY_STEP(hang, "TIME: the game stands still for so long") {
    game.Hang(words.Seconds(0));
}
PLAY_STEP(tap, "TARGET: Name, Row/Claim, Row#3, text:Yes or 960,540") {
    game.Tap(words[0]);
}
PLAY_STEP(drag, "FROM TO [SECONDS]") {
    game.Drag(words[0], words[1], words.Count() > 2 ? words.Seconds(2) : 0.4f);
}
PLAY_STEP(press, "TARGET: a finger goes down and stays") {
    game.Press(game.TouchPlace(words[0]));
}
PLAY_STEP(move, "TARGET: the finger moves there") {
    game.MoveTo(game.Place(words[0]));
}
PLAY_STEP(release, ": the finger leaves") {
    game.Release();
}
PLAY_STEP(finger, "N down TARGET | N to TARGET | N up: one of several; takes no time, so \"wait 0.05\" follows") {
    // Static, because down, to and up are separate calls of this step. Up names no target and
    // lifts the finger at the place remembered here; for a number not used before, the map
    // supplies a fresh Vec2.
    static std::map<int, Vec2> places;
    const int finger = words.Int(0);
    // The assignment inside the call stores the place and passes it on at once.
    if (words[1] == "down") return Input::FingerDown(finger, places[finger] = game.TouchPlace(words[2]));
    if (words[1] == "up") return Input::FingerUp(finger, places[finger]);
    // Checked after down and up have returned, so only to gets past this line.
    if (words[1] != "to") throw Driver::Failure("a finger goes down, to a place or up");
    Input::FingerMoved(finger, places[finger] = game.Place(words[2]));
}
PLAY_STEP(scroll, "TARGET: drags its list until it is within reach") {
    game.ScrollTo(words[0]);
}
PLAY_STEP(type, "TEXT") {
    game.Type(words[0]);
}
PLAY_STEP(erase, "N: letters") {
    // Each letter is one backspace: 3 types three of them. N must not be negative, since the cast
    // to size_t would turn it into a huge length.
    game.Type(std::string(size_t(words.Int(0)), '\b'));
}
PLAY_STEP(enter, ": the enter key") {
    game.Type("\n");
}
PLAY_STEP(back, ": the back key") {
    game.Back();
}
PLAY_STEP(expect, "[TARGET] TEXT: is read there, or anywhere") {
    // The comparison doubles as an index, true being 1 and false 0. With two words the first is
    // the target and the second the text; with one, that word is the text.
    game.ExpectText(words.Count() > 1 ? words[0] : "", words[words.Count() > 1]);
}
PLAY_STEP(picture, "NAME") {
    std::printf("%s\n", game.Picture(words[0]).c_str());
}
PLAY_STEP(look, ": prints what can be tapped, and all texts") {
    for (const Ref<Object>& object : Sight::Touchable()) {
        const Vec2 at = Sight::Middle(*object);
        // Gives path and middle in whole units, in the form the tap step takes, such as 960,540.
        std::printf("%s at %.0f,%.0f\n", Sight::PathOf(*object).c_str(), at.x, at.y);
    }
    std::printf("%s", game.TextOf("").c_str());
}
