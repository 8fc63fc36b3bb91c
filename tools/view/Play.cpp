/*
 * Turns short texts into timed finger moves and battle commands, and plays them while a view runs.
 * The Add methods fill two lists; Step, called with the current time, first tells the commands
 * that are due and then moves each finger one stage on. Entries stay in their lists and carry
 * their own state, so each command is told once and each move runs once.
 */
#include "Play.h"

#include <cstdio>
#include <sstream>

#include "battle/client/ClientKingdom.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/net/NetworkServerController.h"
#include "engine/core/Input.h"
#include "engine/draw/Picture.h"

// A click is a drag that stays in place for 0.1 seconds.
bool Play::AddClick(const std::string& text) {
    Vec2 at;
    float time = 0;
    if (std::sscanf(text.c_str(), "%f,%f@%f", &at.x, &at.y, &time) != 3) return false;
    moves_.push_back({at, at, time, 0.1f});
    return true;
}

bool Play::AddDrag(const std::string& text) {
    Vec2 from, to;
    float time = 0;
    if (std::sscanf(text.c_str(), "%f,%f-%f,%f@%f", &from.x, &from.y, &to.x, &to.y, &time) != 5) return false;
    moves_.push_back({from, to, time, 0.5f});
    return true;
}

// Splits at the last @, so the command itself may contain one. A time that is no number reads as
// 0, which makes the command due at once.
bool Play::AddCommand(const std::string& text) {
    const size_t at = text.rfind('@');
    if (at == std::string::npos) return false;
    commands_.push_back({text.substr(0, at), std::strtof(text.c_str() + at + 1, nullptr)});
    return true;
}

// The host's own match knows nothing of it.
static void Tell(const std::string& text) {
    std::istringstream in(text);
    std::string name;
    in >> name;
    const Ref<GameManagerController> battle = GameManagerController::Instance;
    const auto id = FromName<COMMAND_ID>(name);
    if (!battle || !id || !battle->Client_GC->EnemyKingdom())
        return Log::Warning("no battle, or no such command: " + text);
    std::vector<std::string> words;
    for (std::string word; in >> word;)
        words.push_back(word == "HOME"    ? battle->Client_GC->ClientID
                        : word == "ENEMY" ? battle->Client_GC->EnemyKingdom()->ClientID
                                          : word);
    CommandList list;
    list.Add(*id, std::vector<Parameter>(words.begin(), words.end()));
    // The order of the enum decides the way: commands up to and including this one go in through
    // the server, later ones straight to the client.
    if (id <= COMMAND_ID::UPDATE_STAMINA_PROCESS)
        return battle->NetworkServer_GC->ExecuteInput(*id, std::vector<Parameter>(words.begin(), words.end()));
    KingdomManagerClient& client = *battle->Client_GC;
    // The own side has risen before its host says so.
    if (id == COMMAND_ID::CLIENT_SET_UPGRADE && !words.empty() && words[0] == client.ClientID)
        client.HomeKingdom()->Upgrade();
    else
        client.ExecuteCommand(list[0]);
}

void Play::Step(float time, Vec2 pixels) {
    for (Told& told : commands_)
        if (!told.isOver && time >= told.time) {
            told.isOver = true;
            Tell(told.command);
        }
    const Vec2 canvas = Picture::CanvasSize(pixels);
    // Pixels count from the top and the canvas from the bottom. In a picture of 1920 x 1080, the
    // point 960,270 lies at half the width and three quarters of the height.
    const auto toCanvas = [&](Vec2 p) { return Vec2{p.x / pixels.x * canvas.x, (1 - p.y / pixels.y) * canvas.y}; };
    for (size_t i = 0; i < moves_.size(); ++i) {
        Move& move = moves_[i];
        // The index serves as the finger's number, so moves that overlap in time don't disturb
        // each other.
        const int finger = int(i);
        if (move.state == Move::Over || time < move.start) continue;
        const Vec2 position = toCanvas(Lerp(move.from, move.to, (time - move.start) / move.seconds));
        // One event per call: even if a frame lasts longer than the whole move, the finger goes
        // down in one step and up in a later one.
        if (move.state == Move::Waiting) {
            Input::FingerDown(finger, position);
            move.state = Move::Down;
        } else if (time < move.start + move.seconds) {
            Input::FingerMoved(finger, position);
        } else {
            Input::FingerUp(finger, position);
            move.state = Move::Over;
        }
    }
}
