#include "Script.h"
#include "Sight.h"
#include "Visitor.h"
#include "WayHome.h"
#include "engine/core/Input.h"
#include "engine/core/World.h"
#include "engine/scene/Scenes.h"
#include "profile/ChangeProfile.h"

namespace {

class Monkey : Visitor {
public:
    using Visitor::Visitor;

    void Play(int actions, bool isRich) {
        if (isRich) MakeRich();
        game.Start();
        for (int i = 0; i < actions; ++i) {
            try {
                chance.Int(0, 150) == 0 ? ComeToItsSenses() : Act();
            } catch (const Driver::Failure& failure) {
                if (game.IsRunning()) Stuck(failure.what());  // else it has found the way out
            }
            if (!game.IsRunning()) StartAgain(false);
            CountErrors();
        }
        Leave(false);
        visit.days += int((World::Now() - game.options.now) / DAY);
    }

private:
    static constexpr int DAY = 86400;

    void MakeRich() {
        Script::Run(game, "menu; collect 26; fill_deck");
        for (auto& card : *ChangeProfile().mutable_equippedskintypes())
            card.set_currentownedcardpieces(chance.Int(0, 2000));
        PlayerData::Instance->AddCoin(400000);
        PlayerData::Instance->AddGems(40000);
        PlayerData::Instance->AddTrophyExp(chance.Int(100, 4000), false);
        game.Quit();
        game.options.skipsPopUp = game.options.skipsCalendar = false;
    }

    // Buttons that lead nowhere are no way on: from wherever it has got to, a sensible player must find his way.
    void ComeToItsSenses() {
        Note("look for the way on");
        GoHome(game);
    }

    void Act() {
        const std::vector<Ref<Object>> touchable = WaitForAWayOn();
        if (touchable.empty()) return Stuck("nothing to touch in " + Scenes::Current());
        Object& target = Choose(touchable);
        const Vec2 place = *Sight::Reach(target);
        const int roll = chance.Int(0, 1000);
        if (roll < 680) {
            Note("tap " + Sight::PathOf(target));
            game.TapAt(place);
            if (roll < 60) game.TapAt(place);
        } else if (roll < 760) {
            Note("tap anywhere");
            game.TapAt(Anywhere());
        } else if (roll < 930) {
            Note("drag " + Sight::PathOf(target));
            game.DragAt(roll < 880 ? place : Anywhere(), Anywhere(), chance.Real(0.03f, 0.3f));
        } else if (roll < 970) {
            Note("back");
            game.Back();
        } else if (roll < 980) {
            Note("type");
            game.Type(roll < 975 ? "<color=red>\xC3\xA4 '" : "\b7\n");
        } else if (roll < 995) {
            const int seconds = chance.Int(-3600, roll < 990 ? 4 * 3600 : 3 * DAY);
            Note("calendar " + std::to_string(seconds));
            roll % 3 == 0 ? game.Background(std::abs(seconds)) : game.MoveCalendar(seconds);
        } else {
            StartAgain(roll < 998);
        }
        // Mostly in a hurry.
        game.Step(chance.Int(0, 10) == 0 ? chance.Int(60, 240) : chance.Int(0, 25));
    }

    // Of a few, what it has touched least: the buttons that are on every screen would keep it out of the corners.
    Object& Choose(const std::vector<Ref<Object>>& touchable) {
        const auto any = [&] { return touchable[size_t(chance.Int(0, int(touchable.size())))]; };
        const auto touches = [&](const Ref<Object>& object) -> int& { return touches_[Sight::PathOf(*object)]; };
        Ref<Object> chosen = any();
        for (int looks = chance.Int(0, 12); looks > 0; --looks) chosen = std::ranges::min(chosen, any(), {}, touches);
        ++touches(chosen);
        return *chosen;
    }

    std::vector<Ref<Object>> WaitForAWayOn() {
        for (int look = 0; look < 2 * STUCK_SECONDS; ++look, game.Wait(0.5f))
            if (std::vector<Ref<Object>> touchable = Sight::Touchable(); !touchable.empty()) return touchable;
        return {};
    }

    Vec2 Anywhere() { return {chance.Real(0, Input::ScreenSize().x), chance.Real(0, Input::ScreenSize().y)}; }

    std::map<std::string, int> touches_;  // by path
};

}  // namespace

Visit PlayAsMonkey(const DriverOptions& options, int actions) {
    Visit visit;
    for (const bool isRich : {false, true}) Monkey(options, visit).Play(actions / 2, isRich);
    return visit;
}
