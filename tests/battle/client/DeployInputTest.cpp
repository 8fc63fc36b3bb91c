/*
 * Plays battles through synthetic touches and checks what becomes of the cards: a press on a card
 * brings up a squad, a move carries it over the field, and a release deploys it, puts it back or
 * leaves it selected. Touches go into Input and take effect when World::Step runs a frame, so the
 * helpers step after feeding a touch. Results are read at several stations: the hand, the
 * spawner's dragged and waiting squads, the client's army, and the match that decides. The deck,
 * the input and the GUI controller are global, so a test writes the deck before it opens its
 * battle, and the helpers work only after that.
 */
#include <array>
#include <sstream>

#include "BattleScene.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/FieldController.h"
#include "battle/client/SpawnController.h"
#include "battle/hud/BattleLesson.h"
#include "battle/hud/FieldGUI.h"
#include "battle/hud/GUIController.h"
#include "battle/hud/GUISlotManager.h"
#include "battle/hud/GUIStamina.h"
#include "battle/net/InProcessConnection.h"
#include "battle/sim/HeadlessBattle.h"
#include "engine/core/Input.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/draw/Camera.h"
#include "foundation/PlayerSceneData.h"

namespace {

// Enough to pay for a card at any price tested here. Tests set it again before a deployment, so
// that an earlier purchase cannot make a later card too expensive.
constexpr float FULL_STAMINA = 10;
// Stands for "no squad is dragged". The tests' fingers stay within about 9 units of the middle, so
// no real place comes near it, and distance checks against a goal fail by a wide margin.
constexpr Vec2 NOWHERE{-100, -100};

// The player of a battle: a finger, and a hand of four known cards.
class DeployInput : public BattleScene {
protected:
    // The flag is cleared after the base class has set up, so that this value is the one in force
    // when a test opens its battle.
    void SetUp() override {
        BattleScene::SetUp();
        PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
    }
    // The deck is emptied first, so a short list leaves the remaining places at their defaults
    // instead of at the cards of an earlier test. It must hold no more cards than the deck has
    // places. Stamina is set after the eight seconds have run, since it would otherwise be
    // whatever that time made of it, and one more step lets the hand react to it.
    static void OpenWith(std::vector<SOLDIER_CLASS> cards) {
        PLAYER_SCENE_DATA::setup.deck = {};
        for (size_t i = 0; i < cards.size(); ++i)
            PLAYER_SCENE_DATA::setup.deck[i] = {RaceOf(cards[i]), cards[i], {}, 0};
        Open(1);
        RunFor(8);
        Home().StaminaManager.SetCurrentStamina(FULL_STAMINA);
        World::Step();
    }
    static GUISlotManager& Hand() { return *GUIController::Instance->player.hand; }
    // Cards in the hand are searched before the waiting ones, so of two alike the playable one is
    // found. A missing card throws with its name instead of handing a null to the test. The result
    // refers to the slot object, which changes rows when its card is played; a test that needs the
    // card now in a given position must ask the hand again.
    static GUISlot& Card(SOLDIER_CLASS soldierClass) {
        for (const auto* row : {&Hand().CurrentSlots, &Hand().WaittingSlots})
            for (const Ref<GUISlot>& card : *row)
                if (card->Info().SoldierClass == soldierClass) return *card;
        throw std::runtime_error("no card of " + std::string(NameOf(soldierClass)));
    }
    static Vec2 PlaceOf(const GUISlot& card) { return card.transform().Position().xy(); }
    // Input takes screen coordinates while the tests think in field coordinates, so field places
    // pass through here. Places of cards are used as they are, because the hand already lies on
    // the screen.
    static Vec2 OnScreen(Vec2 field) { return Camera::Main()->ToScreen(field); }

    // The step makes the press take effect before the next event of the same finger arrives. This
    // helper and the next two use finger 0; tests that need a second finger call Input themselves.
    static void Press(Vec2 screen) {
        Input::FingerDown(0, screen);
        World::Step();
    }
    // Three frames, not one, give the squad time to follow the finger before a test reads its
    // place.
    static void MoveTo(Vec2 screen) {
        Input::FingerMoved(0, screen);
        for (int i = 0; i < 3; ++i) World::Step();
    }
    static void LetGo(Vec2 screen) {
        Input::FingerUp(0, screen);
        for (int i = 0; i < 3; ++i) World::Step();
    }
    static void Tap(Vec2 screen) {
        Press(screen);
        LetGo(screen);
    }
    // From the hand over the field's border to its goal.
    static void Drag(const GUISlot& card, Vec2 field) {
        // The finger is still down at the end, so a test can look at the squad before it lets go.
        // The stop at (-2, -1) lies on the player's own half, so that the goal is reached from the
        // field and not in one leap from the hand.
        Press(PlaceOf(card));
        MoveTo(OnScreen({-2, -1}));
        MoveTo(OnScreen(field));
    }
    static void RefillStamina() { Home().StaminaManager.SetCurrentStamina(FULL_STAMINA); }
    // A selected squad is already in the army but still in the state STAND, as are the archers on
    // the wall, so neither counts. A released squad that waits for the host is not in the army, so
    // adding the waiting list counts nothing twice.
    static int DeployedSquads() {
        const auto isDeployed = [](const Ref<ClientTeamSoldier>& squad) { return squad->State != TEAM_STATE::STAND; };
        return int(std::ranges::count_if(Home().Army, isDeployed)) + int(Game().Spawner_GC->WaitingTeams().size());
    }
    // Returns NOWHERE when no squad is dragged, so callers can compare places without testing for
    // null.
    static Vec2 DraggedTo() {
        const Ref<ClientTeamSoldier> squad = Game().Spawner_GC->GetDraggingSelectedTeam();
        return squad ? squad->transform().Position().xy() : NOWHERE;
    }

private:
};

// Writes down what a guest tells the host.
struct Wiretap final : MatchConnection {
    // Keeps a reference, so the wrapped connection must outlive this one. Questions about identity
    // and ping are passed on.
    explicit Wiretap(MatchConnection& line) : line(line) {}
    int IdentifyID() const override { return line.IdentifyID(); }
    int OtherIdentifyID() const override { return line.OtherIdentifyID(); }
    int GetPing() const override { return line.GetPing(); }
    bool IsRoomCreator() const override { return line.IsRoomCreator(); }
    // Answered here and not by the wrapped line: to the game the link is up throughout, and a wish
    // to stop it has no effect.
    bool IsConnected() const override { return true; }
    void StopConnecting() override {}
    void OnPhotonSendMessage(std::string_view text) override {
        // To the thousandth: a place has been to the screen and back.
        if (text.starts_with("1 5 ")) {
            // The message is read as a row of numbers and written anew with each one rounded:
            // 0.50004 becomes 500.04, then 500, then 0.5. Without this, the tiny error of the way
            // to the screen and back would break the comparison of strings. Reading ends at the
            // first word that is not a number.
            std::istringstream values{std::string(text)};
            std::string& rounded = deploys.emplace_back();
            for (float value = 0; values >> value;)
                rounded += (rounded.empty() ? "" : " ") + Text::Of(std::round(value * 1000) / 1000);
        }
        // Passed on unrounded and whatever its kind; the copy above is for the test alone.
        line.OnPhotonSendMessage(text);
    }
    MatchConnection& line;
    std::vector<std::string> deploys;
};

}  // namespace

TEST_F(DeployInput, TheOtherHalfRefusesSquadsButNoFingerOnTheHand) {
    OpenWith({SOLDIER_CLASS::Giant, SOLDIER_CLASS::Swordman, SOLDIER_CLASS::Cavalry, SOLDIER_CLASS::Gunner});
    // Looks the image up and reads its colour anew at each call, so two calls around a move can be
    // compared.
    const auto forbidden = [] { return Game().FieldGUI_GC->object().Find("Red")->Get<Image>()->color; };
    std::optional<Color> shade;
    for (size_t i = 0; i < 4; ++i) {
        const GUISlot& card = *Hand().CurrentSlots[i];
        RefillStamina();
        Press(PlaceOf(card));
        World::Step();
        // In the first round shade is empty, so the colour is compared with itself and the check
        // holds trivially. From the second round on it must equal the colour of the card before:
        // each card begins with the same shade, whatever the last drag did.
        EXPECT_EQ(forbidden(), shade.value_or(forbidden())) << i;
        shade = forbidden();
        MoveTo(OnScreen({-2, -1}));
        MoveTo(OnScreen({3, 0.5f}));
        EXPECT_NE(forbidden(), *shade) << i;
        // Let go over its own card, the squad is not deployed, so the hand keeps its four cards
        // for the next round.
        MoveTo(PlaceOf(card));
        LetGo(PlaceOf(card));
    }
}

TEST_F(DeployInput, SquadStandsWhereTheRulesAllow) {
    struct Case {
        const char* name;
        SOLDIER_CLASS card;
        Vec2 finger;
        float left, right, low, high;  // where the squad may end up
    };
    constexpr float NEAR = 0.01f;
    // Each case gives a box, not a point. On free ground it reaches just 0.01 around the finger;
    // where a squad is pushed aside it leaves room for where the push ends. With the finger at x =
    // 3, the Giant must come to rest between -1.5 and -0.1, on its own side.
    const Case cases[] = {
        {"free ground", SOLDIER_CLASS::Giant, {-2, 0.5f}, -2 - NEAR, -2 + NEAR, 0.5f - NEAR, 0.5f + NEAR},
        {"the other half: back to the limit", SOLDIER_CLASS::Giant, {3, 0.5f}, -1.5f, -0.1f, 0.4f, 0.6f},
        {"beyond the upper border", SOLDIER_CLASS::Giant, {-2, 2.59f}, -2.1f, -1.9f, 1.5f, 2.5f},
        {"a ground squad on its own castle: in front of it", SOLDIER_CLASS::Giant, {-7, 0}, -6.6f, -4.4f, -1.5f, 1.5f},
        {"beside a fence: out of it", SOLDIER_CLASS::Giant, {-4.2f, -1.5f}, -3.9f, -3, -1.6f, -1.4f},
        {"an air squad above that fence", SOLDIER_CLASS::Balloon, {-4.2f, -1.5f}, -4.3f, -4.1f, -1.6f, -1.4f},
        {"a cannon ball on its own castle: beside it", SOLDIER_CLASS::CannonBall, {-7, 0}, -6.6f, -4.4f, -1.5f, 1.5f},
        {"one on the other castle", SOLDIER_CLASS::CannonBall, {7, 0}, 6.9f, 7.1f, -0.1f, 0.1f},
    };
    OpenWith({SOLDIER_CLASS::Giant, SOLDIER_CLASS::Balloon, SOLDIER_CLASS::Swordman, SOLDIER_CLASS::CannonBall});
    for (const Case& c : cases) {
        Home().StaminaManager.SetCurrentStamina(FULL_STAMINA);
        Drag(Card(c.card), c.finger);
        RunFor(0.6f);  // a structure pushes slowly
        const Vec2 place = DraggedTo();
        EXPECT_TRUE(Game().Spawner_GC->CanDeploy()) << c.name;
        EXPECT_TRUE(place.x >= c.left && place.x <= c.right && place.y >= c.low && place.y <= c.high)
            << c.name << ": " << place.x << " " << place.y;
        const Vec2 hand = PlaceOf(Card(c.card));
        MoveTo(hand);
        // A place that may not be deployed to makes the release below harmless, so the next case
        // starts with an unchanged army.
        EXPECT_FALSE(Game().Spawner_GC->CanDeploy()) << c.name << ", then back over the hand";
        LetGo(hand);
        // Without this tap, the next press on the same card, as in the Giant cases in a row, could
        // count as a second tap, which puts a card back.
        Tap(PlaceOf(Card(SOLDIER_CLASS::Swordman)));  // another card takes the selection over
    }
    EXPECT_EQ(Home().Army.size(), 3u) << "two archers and what is selected: nothing was deployed";
}

TEST_F(DeployInput, ReleaseDeploysAndTheNextCardComes) {
    OpenWith({SOLDIER_CLASS::Giant, SOLDIER_CLASS::Swordman, SOLDIER_CLASS::Balloon, SOLDIER_CLASS::Cavalry,
              SOLDIER_CLASS::Gunner});
    // Five cards fill the four places of the hand and leave one waiting. The release must swap the
    // two: the waiting card takes place 2, and the played one becomes the first that waits.
    GUISlot& played = *Hand().CurrentSlots[2];
    const Ref<GUISlot> next = Hand().WaittingSlots[0];
    // Read before the release, so that the check below does not depend on what the slot holds
    // after it was played.
    const SOLDIER_CLASS kind = played.Info().SoldierClass;
    Drag(played, {-2, 0});
    EXPECT_LT(Distance(DraggedTo(), Vec2{-2, 0}), 0.001f) << "it is where the finger is";
    LetGo(OnScreen({-2, 0}));
    EXPECT_LT(Home().StaminaManager.GetCurrentStamina(), FULL_STAMINA);
    EXPECT_EQ(Hand().CurrentSlots[2], next);
    EXPECT_EQ(Hand().WaittingSlots[0], &played);
    EXPECT_FALSE(played.IsActiveDeploy());
    // The release merely asks for the squad; this time lets the match create it and the client's
    // view take over its TeamID.
    RunFor(0.3f);
    const std::vector<ServerTeamSoldier*> squads(Match().GetKingdom(Home().ClientID)->TeamSoldiers.begin(),
                                                 Match().GetKingdom(Home().ClientID)->TeamSoldiers.end());
    EXPECT_EQ(squads.back()->TeamBestJob, kind);
    EXPECT_EQ(Home().Army.back()->TeamID, squads.back()->TeamID) << "the view that waited is the host's squad now";
}

// Daily quests ask for cheap and for expensive cards.
TEST_F(DeployInput, ACardOfTheMiddlePriceCountsAsNeither) {
    // Cost 3 must raise the cheap counter, cost 5 the expensive one, and cost 4 neither.
    const struct {
        SOLDIER_CLASS card;
        int cost, cheap, expensive;
    } cases[] = {
        {SOLDIER_CLASS::Spearman, 3, 1, 0}, {SOLDIER_CLASS::Shaman, 4, 0, 0}, {SOLDIER_CLASS::Cavalry, 5, 0, 1}};
    OpenWith({SOLDIER_CLASS::Spearman, SOLDIER_CLASS::Shaman, SOLDIER_CLASS::Cavalry, SOLDIER_CLASS::Giant});
    PlayerData& profile = *PlayerData::Instance;
    for (const auto& c : cases) {
        // The counters belong to the profile and keep growing from card to card, so each card is
        // judged by the difference it makes.
        const int cheap = profile.deployLowTimes, expensive = profile.deployHighTimes;
        RefillStamina();
        Drag(Card(c.card), {-2, 0});
        LetGo(OnScreen({-2, 0}));
        // Rounding removes the fraction by which stamina may have moved in the frames since the
        // refill: a level of 7.02 becomes 7, and 10 - 7 gives the Spearman's cost of 3.
        EXPECT_EQ(FULL_STAMINA - std::round(Home().StaminaManager.GetCurrentStamina()), c.cost) << NameOf(c.card);
        EXPECT_EQ(profile.deployLowTimes - cheap, c.cheap) << NameOf(c.card);
        EXPECT_EQ(profile.deployHighTimes - expensive, c.expensive) << NameOf(c.card);
    }
}

TEST_F(DeployInput, ASquadIsPutOnTheOtherHalfOnceItsWallHasFallen) {
    OpenWith({SOLDIER_CLASS::Giant, SOLDIER_CLASS::Swordman, SOLDIER_CLASS::Cavalry, SOLDIER_CLASS::Gunner});
    for (const bool hasFallen : {false, true}) {
        // Damage far beyond what the wall can bear. The order of the two rounds matters, since the
        // wall stays down once it has fallen.
        if (hasFallen) Match().GetKingdom(Enemy().ClientID)->GetWallPillar().Injure(1'000'000, {});
        RunFor(1);
        Home().StaminaManager.SetCurrentStamina(FULL_STAMINA);
        Drag(*Hand().CurrentSlots[0], {2, 0.5f});
        LetGo(OnScreen({2, 0.5f}));
        RunFor(0.1f);
        // Read from the match and not from the client's view, so it shows where the squad was
        // really put. The finger was at x = 2 both times: with the wall standing the squad is held
        // back between -1 and 0, afterwards it stands at 2.
        const float x = Match().GetKingdom(Home().ClientID)->TeamSoldiers.back()->Position().x;
        EXPECT_TRUE(hasFallen ? std::abs(x - 2) < 0.1f : x > -1 && x <= 0) << x;
    }
}

TEST_F(DeployInput, TapSelectsAndTheNextTapPlaces) {
    OpenWith({SOLDIER_CLASS::Giant, SOLDIER_CLASS::Swordman, SOLDIER_CLASS::Balloon, SOLDIER_CLASS::Cavalry});
    GUISlot& giant = Card(SOLDIER_CLASS::Giant);
    Tap(PlaceOf(giant));
    EXPECT_TRUE(giant.IsActiveDeploy());
    const size_t squads = Home().Army.size();
    Tap(PlaceOf(Card(SOLDIER_CLASS::Balloon)));
    EXPECT_FALSE(giant.IsActiveDeploy()) << "only one is selected";
    // The Giant's squad is gone and the Balloon's has taken its place, so the number stays the
    // same.
    EXPECT_EQ(Home().Army.size(), squads);

    GUIController::Instance->PauseBtnClick();
    World::Step();
    Tap(OnScreen({-2, 0}));
    EXPECT_TRUE(Card(SOLDIER_CLASS::Balloon).IsActiveDeploy()) << "a touch on the pause screen is not for the field";
    GUIController::Instance->ResumeBtnClick();
    // This touch begins right after the click on the resume button and must be ignored however
    // long it is held. The half second after its release separates the next tap from that click,
    // and that tap does place the squad.
    Press(OnScreen({-2, 0.5f}));
    RunFor(0.5f);
    LetGo(OnScreen({-2, 0.5f}));
    EXPECT_TRUE(Card(SOLDIER_CLASS::Balloon).IsActiveDeploy()) << "nor is the second half of a double click on it";
    RunFor(0.5f);
    Tap(OnScreen({-2, 0.5f}));
    RunFor(0.3f);
    EXPECT_FALSE(Card(SOLDIER_CLASS::Balloon).IsActiveDeploy());
    EXPECT_EQ(Home().Army.back()->TeamBestJob, SOLDIER_CLASS::Balloon);
    EXPECT_EQ(Home().Army.back()->State, TEAM_STATE::DEPLOY);
}

TEST_F(DeployInput, AStickerTappedTwicePlacesNothingAndHoldsUpNoOtherFinger) {
    OpenWith({SOLDIER_CLASS::Giant, SOLDIER_CLASS::Swordman, SOLDIER_CLASS::Balloon, SOLDIER_CLASS::Cavalry});
    Tap(PlaceOf(Card(SOLDIER_CLASS::Giant)));
    // Counted while the Giant is selected; its squad still stands by and is not part of the
    // number.
    const int squads = DeployedSquads();
    // Opens the stickers, waits until they can be touched, taps the first text slot found and
    // returns its place, so that the test can tap there again after the panel has done its work.
    const auto send = [] {
        GUIController::Instance->OnStickerChatTouch();
        RunFor(0.6f);
        const Vec2 sticker = World::Find("StickerTextSlot")->transform.Position().xy();
        Tap(sticker);
        return sticker;
    };
    const Vec2 sticker = send();
    RunFor(0.2f);
    // The Giant is still selected, so a tap that fell through to the field would place it here.
    Tap(sticker);
    EXPECT_EQ(DeployedSquads(), squads);
    send();
    // Begins directly after the sticker was sent, with no pause: that touch must not keep the hand
    // from answering.
    Drag(Card(SOLDIER_CLASS::Swordman), {-2, 0});
    LetGo(OnScreen({-2, 0}));
    EXPECT_EQ(DeployedSquads(), squads + 1);
}

TEST_F(DeployInput, CardWaitsRaisedForItsStamina) {
    OpenWith({SOLDIER_CLASS::Giant, SOLDIER_CLASS::Swordman, SOLDIER_CLASS::Balloon, SOLDIER_CLASS::Cavalry});
    GUISlot& giant = Card(SOLDIER_CLASS::Giant);
    const float cost = float(giant.Info().Cost);
    // Just too little. The gap of 0.1 has to last through the step and the four frames of the tap,
    // or the card would be payable before the check.
    Home().StaminaManager.SetCurrentStamina(cost - 0.1f);
    World::Step();
    Tap(PlaceOf(giant));
    // The card is selected although it cannot be paid yet; what is missing is the squad on the
    // field. No further touch follows, so the squad below appears because of the stamina alone.
    EXPECT_TRUE(giant.IsActiveDeploy());
    EXPECT_FALSE(Game().Spawner_GC->GetDraggingSelectedTeam());
    Home().StaminaManager.SetCurrentStamina(cost);
    World::Step();
    EXPECT_TRUE(Game().Spawner_GC->GetDraggingSelectedTeam()) << "its placement begins by itself";
}

// The host's half is on the right of a guest's screen.
TEST_F(DeployInput, GuestAsksInTheHostsCoordinates) {
    const auto [own, other] = InProcessConnection::Pair({8, 90}, {7, 20});
    // Sits between the game and its end of the pair, so what the guest sends is recorded on its
    // way to the host.
    Wiretap line(*own);
    PLAYER_SCENE_DATA::setup.deck = {
        {{SOLDIER_RACE::Human, SOLDIER_CLASS::Giant, {}, 0}, {SOLDIER_RACE::Human, SOLDIER_CLASS::Balloon, {}, 0}}};
    Open(2);
    Game().PlayOnline(line);
    KingdomJoin join;
    join.name = "Host";
    join.cards = DeckOf("Swordman Giant");
    HeadlessPeer host(join, {.seed = 1}, other.get());
    // Both sides compute their frame before either line delivers, so neither sees a message in the
    // middle of its own step. Time passes for the host only in here; World::Step alone moves just
    // the guest.
    const auto run = [&, &own = own, &other = other](int frames) {
        for (int i = 0; i < frames; ++i) {
            World::Step();
            host.Step(BATTLE_FRAME);
            own->Deliver(*Game().NetworkServer_GC);
            other->Deliver(host.network);
        }
    };
    World::Step();
    // The guest introduces itself first and the host 30 frames later. The 600 frames after that
    // let the match get under way on both sides.
    own->SendIdentity();
    run(30);
    other->SendIdentity();
    run(60 * 10);
    // The coordinates expected below are mirrored only for a guest, so going on as host would make
    // no sense.
    ASSERT_FALSE(GameManagerController::GetIsHost());

    // Drag and LetGo step the guest's world alone: nothing is delivered and the host does not
    // move. Both requests are therefore written down by the wiretap but still unanswered when the
    // host is lost.
    const auto deploy = [&](SOLDIER_CLASS kind, Vec2 place) {
        Home().StaminaManager.SetCurrentStamina(FULL_STAMINA);
        Drag(Card(kind), place);
        LetGo(OnScreen(place));
    };
    deploy(SOLDIER_CLASS::Giant, {-3, 0.5f});
    deploy(SOLDIER_CLASS::Balloon, {-1.5f, -1});
    // The x coordinate changes its sign on the way out and y does not: the Giant placed at (-3,
    // 0.5) is asked for at (3, 0.5), the Balloon at (-1.5, -1) for (1.5, -1).
    const std::vector<std::string> expected = {"1 5 8 0 1 4 1 1 3 0.5 -8.1 -1 -1", "1 5 8 1 1 8 1 1 1.5 -1 -8.1 -1 -1"};
    EXPECT_EQ(line.deploys, expected);

    // The host is lost before he has heard of them: the match that goes on here has both.
    Game().SwitchOnlineBattleToOffline();
    RunFor(0.5f);
    const std::vector<ServerTeamSoldier*>& squads = Match().GetKingdom("8")->TeamSoldiers;
    ASSERT_EQ(squads.size(), 4u) << "with two archers";
    // Back in the guest's own view: what was sent as 3 must stand at -3 here. The first two squads
    // are the archers, so the placed ones follow at 2 and 3 in the order of their release.
    EXPECT_NEAR(squads[2]->Position().x, -3, 0.01f);
    EXPECT_NEAR(squads[3]->Position().x, -1.5f, 0.01f);
    EXPECT_EQ(Home().Army.size(), 4u);
    // The game was given a reference to the local connection, so the world is cleared while that
    // still exists.
    World::Clear();
}

TEST_F(DeployInput, ASquadThatWaitsForTheHostRisesWithItsKingdom) {
    OpenWith({SOLDIER_CLASS::Giant});
    Drag(Card(SOLDIER_CLASS::Giant), {-2, 0});
    // LetGo and a longer run would take more frames; with two steps the squad is still waiting for
    // the host.
    Input::FingerUp(0, OnScreen({-2, 0}));
    World::Step();
    World::Step();
    // These are the two archers. A released squad has left the army and joins it again when the
    // match has confirmed it.
    ASSERT_EQ(Home().Army.size(), 2u) << "it waits";
    // The upgrade is asked for while the squad still waits. Its view was made before the upgrade,
    // so its health must be brought into line with the squad in the match.
    GUIController::Instance->OnUpgradeBtnPress();
    RunFor(0.5f);
    EXPECT_EQ(Home().Army.back()->Soldiers.front()->GetCurrentHp(),
              Match().GetKingdom(Home().ClientID)->TeamSoldiers.back()->Soldiers.front()->GetCurrentHP());
}

TEST_F(DeployInput, WhatIsLetGoInTheLastMomentIsNotSeenInTheEnd) {
    OpenWith({SOLDIER_CLASS::Giant});
    Drag(Card(SOLDIER_CLASS::Giant), {-2, 0});
    // Again just two frames, so that the battle ends while the squad is still waiting to be
    // confirmed.
    Input::FingerUp(0, OnScreen({-2, 0}));
    World::Step();
    World::Step();
    Game().Exit.ForceEndGameFromMenu(0);
    for (int frame = 0; frame < 60; ++frame) {
        // Searches whole object trees and not the army, because a waiting squad is not in the army
        // and would escape the check. A Giant may exist if it is inactive or parked above y = 100,
        // far off the field.
        for (const Object* root : World::Roots())
            for (const Ref<ClientTeamSoldier>& squad : root->GetAllInChildren<ClientTeamSoldier>(Inactive::LeftOut))
                ASSERT_TRUE(squad->TeamBestJob != SOLDIER_CLASS::Giant || squad->transform().Position().y > 100);
        World::Step();
    }
}

TEST_F(DeployInput, ARestingThumbDoesNotDrawTheSquadAway) {
    OpenWith({SOLDIER_CLASS::Giant});
    Tap(PlaceOf(Card(SOLDIER_CLASS::Giant)));
    constexpr int THUMB = 1, FINGER = 2;
    // The thumb rests on a button of the GUI and stays down until the end, while another finger
    // places the selected squad. The squad has to follow that finger and not the touch that began
    // first.
    const Vec2 button = GUIController::Instance->object().Find("Hud/Stickers")->transform.Position().xy();
    Input::FingerDown(THUMB, button);
    World::Step();
    Input::FingerDown(FINGER, OnScreen({-2, 1}));
    World::Step();
    Input::FingerUp(FINGER, OnScreen({-2, 1}));
    RunFor(0.3f);
    EXPECT_EQ(Home().Army.back()->State, TEAM_STATE::DEPLOY);
    EXPECT_LT(Distance(Home().Army.back()->transform().Position().xy(), Vec2{-2, 1}), 0.01f);
    Input::FingerUp(THUMB, button);
    World::Step();
}

TEST_F(DeployInput, AThumbThatLayThereBeforeTheCardWasTappedDoesNotPlaceIt) {
    OpenWith({SOLDIER_CLASS::Giant});
    constexpr int THUMB = 1;
    // This touch is older than the selection, and its end comes after it. Lifting it must not be
    // taken for the tap that chooses a place.
    Input::FingerDown(THUMB, OnScreen({-5, -1}));
    RunFor(0.1f);
    Tap(PlaceOf(Card(SOLDIER_CLASS::Giant)));
    Input::FingerUp(THUMB, OnScreen({-5, -1}));
    RunFor(0.1f);
    EXPECT_TRUE(Card(SOLDIER_CLASS::Giant).IsActiveDeploy()) << "it still waits for its place";
    // The same finger may place the squad once it touches anew: what counts is when the touch
    // began, not which finger it is.
    Input::FingerDown(THUMB, OnScreen({-2, 1}));
    RunFor(0.1f);
    Input::FingerUp(THUMB, OnScreen({-2, 1}));
    RunFor(0.3f);
    EXPECT_LT(Distance(Home().Army.back()->transform().Position().xy(), Vec2{-2, 1}), 0.01f);
}

TEST_F(DeployInput, ASecondFingerDoesNotDrawADraggedSquadAway) {
    OpenWith({SOLDIER_CLASS::Giant});
    Tap(PlaceOf(Card(SOLDIER_CLASS::Giant)));
    Drag(Card(SOLDIER_CLASS::Giant), {-2, 1});
    // Finger 0 keeps holding the squad at (-2, 1) throughout. Neither the touch nor the lift of
    // finger 1 elsewhere on the field may move or deploy it.
    Input::FingerDown(1, OnScreen({-3, -1}));
    RunFor(0.1f);
    EXPECT_LT(Distance(DraggedTo(), Vec2{-2, 1}), 0.01f);
    Input::FingerUp(1, OnScreen({-3, -1}));
    RunFor(0.1f);
    EXPECT_LT(Distance(DraggedTo(), Vec2{-2, 1}), 0.01f);
}

TEST_F(DeployInput, OnlyALiftedFingerDeploysAndASelectedCardCanBePutBack) {
    OpenWith({SOLDIER_CLASS::Giant, SOLDIER_CLASS::Balloon});
    GUISlot& giant = Card(SOLDIER_CLASS::Giant);
    const int squads = DeployedSquads();
    // Both halves are needed: a card can be raised without a squad, as when its stamina is
    // missing, and then the place alone would not show it.
    const auto isAtRest = [&] { return DraggedTo() == NOWHERE && !giant.IsActiveDeploy(); };

    Drag(giant, {-2, 0});
    // Ends the touch without a lift, as when the system takes it away. A release here would deploy
    // the squad, a cancelled touch must not.
    Input::CancelTouches();
    RunFor(0.1f);
    EXPECT_TRUE(isAtRest()) << "a call while it is dragged";

    Drag(giant, {-2, 0});
    GUIController::Instance->PauseBtnClick();
    RunFor(0.1f);
    LetGo(OnScreen({-2, 0}));
    EXPECT_TRUE(isAtRest()) << "the pause screen covers the field";
    GUIController::Instance->ResumeBtnClick();

    Tap(PlaceOf(giant));
    // The card was selected by a tap, so this press shows its squad on the field and the lift
    // would place it. The cancelled touch drops the selection too.
    Press(OnScreen({-2, 0}));
    Input::CancelTouches();
    RunFor(0.1f);
    EXPECT_TRUE(isAtRest()) << "a call while its place is shown";

    Tap(PlaceOf(giant));
    EXPECT_TRUE(giant.IsActiveDeploy());
    Tap(PlaceOf(giant));
    EXPECT_TRUE(isAtRest()) << "a second tap";

    // These places lie outside the field on the left, on the right and above. A release there
    // leaves the card selected, so the tap on it puts it back for the next round.
    for (const Vec2 edge : {Vec2{-8.6f, 0}, Vec2{8.6f, 0}, Vec2{-2, 3}}) {
        Drag(giant, edge);
        EXPECT_FALSE(Game().Spawner_GC->CanDeploy()) << edge.x;
        LetGo(OnScreen(edge));
        Tap(PlaceOf(giant));
    }
    // With no card selected, a tap on free ground has nothing to place.
    Tap(OnScreen({-2, 0}));
    EXPECT_TRUE(isAtRest());
    EXPECT_EQ(DeployedSquads(), squads);
}

TEST_F(DeployInput, ASquadStandsWhereItWasLastSeen) {
    OpenWith({SOLDIER_CLASS::Giant});
    // Covers both ways to show a squad: dragged from the hand, and tapped first with the finger
    // then set down on the field.
    for (const bool isTappedBefore : {false, true}) {
        RefillStamina();
        GUISlot& giant = Card(SOLDIER_CLASS::Giant);
        if (isTappedBefore) Tap(PlaceOf(giant));
        Press(isTappedBefore ? OnScreen({-5.5f, 0.3f}) : PlaceOf(giant));
        MoveTo(OnScreen({-5.5f, 0.3f}));
        MoveTo(OnScreen({-7.9f, 0.5f}));  // behind the castle: it glides around
        Vec2 seen = DraggedTo();
        Input::FingerUp(0, OnScreen({-7.9f, 0.5f}));
        // The squad may still be gliding when the finger lifts, and it is handed over a few frames
        // later. Its place is noted as long as it is dragged, so seen ends as the last one shown;
        // the waiting squad must be there and not under the finger.
        for (int frame = 0; frame < 3 && Game().Spawner_GC->WaitingTeams().empty(); ++frame) {
            World::Step();
            if (DraggedTo() != NOWHERE) seen = DraggedTo();
        }
        ASSERT_EQ(Game().Spawner_GC->WaitingTeams().size(), 1u);
        EXPECT_LT(Distance(Game().Spawner_GC->WaitingTeams()[0]->transform().Position().xy(), seen), 0.01f);
        // Empties the waiting list, as the next round expects exactly one squad in it.
        RunFor(0.5f);
    }
}

// So many frames lie between the end of one touch and the next one, on another card. A mouse is always finger 0.
TEST_F(DeployInput, ThumbsTakeTurnsAndEachCardAnswers) {
    // A touch lasts 20 frames and the next card begins 20 + pause frames after the last. With a
    // pause of -6 card 1 starts at frame 14 while card 0 is held until 20, so two thumbs overlap
    // by 6 frames. A mouse has one finger and therefore gets no negative pause.
    constexpr int CARDS = 20, TO_FIELD = 4, TO_END = 20;
    const Vec2 goals[] = {{-2, 1}, {-2, -1}};
    for (const auto& [isMouse, pause] :
         {std::pair{false, -6}, {false, -3}, {false, 0}, {false, 1}, {false, 2}, {true, 0}, {true, 1}, {true, 2}}) {
        SCOPED_TRACE((isMouse ? "mouse " : "thumbs ") + std::to_string(pause));
        using enum SOLDIER_CLASS;
        OpenWith({Swordman, Giant, Gunner, Priest, Huntress, Axe, Balloon, Skeleton});
        int answered = 0;
        // The extra 40 frames let the last touch finish: with a pause of -6 card 19 starts at
        // frame 266 and ends at 286, within the 320 frames run.
        for (int frame = 0; frame < CARDS * (TO_END + pause) + 2 * TO_END; ++frame) {
            for (int card = 0; card < CARDS; ++card) {
                // The age is negative before the card's turn. With a pause of 0, one card ends in
                // the frame in which the next begins; lower cards are handled first, so the lift
                // comes before the new press, which a mouse depends on.
                const int age = frame - card * (TO_END + pause), finger = isMouse ? 0 : 1 + card % 2;
                const Vec2 goal = goals[card % 2];
                if (age == 0) Input::FingerDown(finger, PlaceOf(*Hand().CurrentSlots[size_t(card % 4)]));
                if (age == TO_FIELD) Input::FingerMoved(finger, OnScreen(goal));
                if (age != TO_END) continue;
                // Checked just before the lift: the squad must be near its own finger's goal even
                // if the other thumb is already on the next card. With no squad dragged, NOWHERE
                // is too far away to count.
                answered += Distance(DraggedTo(), goal) < 0.5f;
                Input::FingerUp(finger, OnScreen(goal));
            }
            RefillStamina();
            World::Step();
        }
        EXPECT_EQ(answered, CARDS);
    }
}

TEST_F(DeployInput, ACardThatIsTappedBesideAHeldSquadIsSelectedAfterIt) {
    using enum SOLDIER_CLASS;
    constexpr int OTHER_THUMB = 1;
    OpenWith({Giant, Balloon});
    const int squads = DeployedSquads();
    Drag(Card(Giant), {-2, 1});
    // This tap begins and ends while finger 0 holds the Giant. It must be remembered and take
    // effect after the Giant is released, without being repeated.
    Input::FingerDown(OTHER_THUMB, PlaceOf(Card(Balloon)));
    World::Step();
    Input::FingerUp(OTHER_THUMB, PlaceOf(Card(Balloon)));
    RunFor(0.5f);
    EXPECT_LT(Distance(DraggedTo(), Vec2{-2, 1}), 0.5f) << "the squad in hand stays there";
    RefillStamina();
    LetGo(OnScreen({-2, 1}));
    EXPECT_EQ(DeployedSquads(), squads + 1);
    EXPECT_TRUE(Card(Balloon).IsActiveDeploy());
    // The Giant has just been paid for, so the Balloon needs stamina again to be placed.
    RefillStamina();
    Tap(OnScreen({-2, -1}));
    EXPECT_EQ(DeployedSquads(), squads + 2);
}

// Whatever three fingers do: no squad is left hanging, nothing stays lit, and a free hand takes the next card.
TEST_F(DeployInput, AHastyPlayerLosesNoTouch) {
    using enum SOLDIER_CLASS;
    constexpr int FINGERS = 3, ROUNDS = 300;
    const std::vector cards = {Swordman, Giant, Gunner, TheDeath, Huntress, BallistaTower, Balloon, Skeleton};
    OpenWith(cards);
    // A fixed seed makes each run play the same touches, so a failure can be repeated.
    Random chance(7);
    std::array<bool, FINGERS> isDown{};
    // The round's touches in order, with a dot for each frame run between them. It is printed on
    // failure and shows how the state came about.
    std::string story;
    const auto ground = [] { return Game().FieldGUI_GC->object().GetInChildren<Image>(); };
    const auto step = [&] {
        RefillStamina();
        World::Step();
        // Once the battle is over the rules below are no longer checked; the loop opens a new
        // battle in the next round.
        if (Game().IsCompleteBattle()) return;
        const Ref<ClientTeamSoldier> held = Game().Spawner_GC->GetDraggingSelectedTeam();
        for (const Ref<ClientTeamSoldier>& squad : Home().Army) {
            // A squad may stand by on the wall or in the player's hand. One that stands by
            // elsewhere was left behind by a touch that was lost.
            const bool isGhost = squad->State == TEAM_STATE::STAND && !squad->standsOnWall && squad != held;
            ASSERT_FALSE(isGhost) << story;
        }
        // The ground is lit exactly as long as a squad is held: light without a squad fails just
        // as a squad without light does.
        ASSERT_EQ(ground()->Alpha() > 0, bool(held)) << story;
        const auto isRaised = [](const Ref<GUISlot>& card) { return card->IsActiveDeploy(); };
        ASSERT_LE(std::ranges::count_if(Hand().CurrentSlots, isRaised), 1) << story;
    };
    for (int round = 0; round < ROUNDS; ++round) {
        // A fresh battle after 49 rounds and then every 50, or sooner if the last one ended. No
        // finger is down at this point, because each round lifts its fingers before it closes.
        if (round % 50 == 49 || Game().IsCompleteBattle()) OpenWith(cards);
        story = "round " + std::to_string(round) + ": ";
        for (int act = 0; act < 20; ++act) {
            // The upper bound is not included: fingers are 0 to 2, and slots further down 0 to 3.
            const int finger = chance.Int(0, FINGERS);
            const bool isOnCard = chance.Int(0, 2) == 0;
            const Vec2 field{chance.Real(-9, 9), chance.Real(-3, 3)};
            const Vec2 place = isOnCard ? PlaceOf(*Hand().CurrentSlots[size_t(chance.Int(0, 4))]) : OnScreen(field);
            // A finger that is up can only go down; one that is down moves or lifts with equal
            // chance. This keeps the touches in an order real fingers could produce.
            const bool isMoved = isDown[size_t(finger)] && chance.Int(0, 2) == 0;
            story += std::to_string(finger) +
                     (isMoved                  ? " to "
                      : isDown[size_t(finger)] ? " up "
                                               : " down ") +
                     std::to_string(int(place.x)) + "," + std::to_string(int(place.y)) + "; ";
            if (isMoved) {
                Input::FingerMoved(finger, place);
            } else {
                isDown[size_t(finger)] ? Input::FingerUp(finger, place) : Input::FingerDown(finger, place);
                isDown[size_t(finger)] = !isDown[size_t(finger)];
            }
            for (int frames = chance.Int(0, 5); frames > 0; --frames) {
                story += ". ";
                // A failed ASSERT inside step leaves just that lambda; this wrapper ends the whole
                // test as well.
                ASSERT_NO_FATAL_FAILURE(step());
            }
        }
        // Lifts what is still down and clears the mark in one go, so the next round starts with
        // free fingers.
        for (int finger = 0; finger < FINGERS; ++finger)
            if (std::exchange(isDown[size_t(finger)], false)) Input::FingerUp(finger, OnScreen({-2, 0}));
        for (int frames = 0; frames < 5; ++frames) ASSERT_NO_FATAL_FAILURE(step());
        if (Game().IsCompleteBattle()) continue;
        // The value -1 means that no finger holds the hand any more. Otherwise the press that
        // follows could not be accepted.
        ASSERT_EQ(SpawnController::CurrentActiveFingerID, -1) << story;

        Press(PlaceOf(*Hand().CurrentSlots[0]));
        ASSERT_EQ(SpawnController::CurrentActiveFingerID, 0) << story << "and the next card is dead";
        // Cancelled, not lifted, because a lift would count as a tap on the card and carry a
        // selection into the next round.
        Input::CancelTouches();
        for (int frames = 0; frames < 2; ++frames) ASSERT_NO_FATAL_FAILURE(step());
    }
}

// A lesson lets one card through, to one place.
TEST_F(DeployInput, LessonDecidesWhatIsPlayedAndWhere) {
    struct Lesson final : BattleLesson {
        SOLDIER_CLASS DeployTutClass() const override { return SOLDIER_CLASS::Giant; }
        bool AllowsCard(SOLDIER_CLASS card) const override { return card == DeployTutClass(); }
        // Ties permission to the upper half of the field, so the same squad is refused at y = -1
        // and accepted at y = 1.
        bool AllowsDeploy(const ClientTeamSoldier& squad) const override { return squad.transform().Position().y > 0; }
        Vec2 GetGUIDeployMarkPostion() const override { return OnScreen({-2, 1}); }
        void CardTouched(bool) override {}
        void Deployed() override { ++deployed; }
        void SoulsCounted() override {}
        void OnBackKey() override {}
        bool ExplainsSoul(Ref<UiRect>) override { return false; }
        bool ExplainsTitanCard(Ref<UiRect>) override { return false; }
        int deployed = 0;
    } lesson;
    OpenWith({SOLDIER_CLASS::Swordman, SOLDIER_CLASS::Giant, SOLDIER_CLASS::Balloon, SOLDIER_CLASS::Cavalry});
    BattleLesson::Current = &lesson;
    Drag(Card(SOLDIER_CLASS::Balloon), {-2, 1});
    EXPECT_EQ(DraggedTo(), NOWHERE);
    LetGo(OnScreen({-2, 1}));
    // The refused place does not end the drag: the finger moves on to a permitted one and releases
    // there, which must count as one deployment.
    Drag(Card(SOLDIER_CLASS::Giant), {-2, -1});
    EXPECT_FALSE(Game().Spawner_GC->CanDeploy());
    MoveTo(OnScreen({-2, 1}));
    LetGo(OnScreen({-2, 1}));
    EXPECT_EQ(lesson.deployed, 1);
}

// They are drawn further apart than they stand.
TEST_F(DeployInput, ThePlacesOfTheMatchKeepASquadOffTheFence) {
    OpenWith({SOLDIER_CLASS::Skeleton});
    Drag(Card(SOLDIER_CLASS::Skeleton), {-4.3f, 0.9f});
    // The push off the fence takes time, so the place is read after it has settled. The finger
    // stays at y = 0.9, and the squad ends 0.42 below it.
    RunFor(1);
    EXPECT_NEAR(DraggedTo().y, 0.48f, 0.01f);
}

TEST_F(DeployInput, NoTitanTakesThePlaceOfACard) {
    using enum SOLDIER_CLASS;
    OpenWith({Swordman, Giant, Gunner, Priest, Huntress, Axe, Horde, Skeleton});
    // Eight cards put four in the hand and four in the waiting row. The six titans must join that
    // row without replacing a card, which makes ten slots that are not empty.
    for (int titan = 0; titan < 6; ++titan) Hand().AddTitanCardSlot(Home(), 3);
    EXPECT_EQ(std::ranges::count_if(Hand().WaittingSlots, [](const Ref<GUISlot>& card) { return !card->IsEmpty(); }),
              4 + 6);
}

TEST_F(DeployInput, InALessonACardThatCannotBePaidDoesNotGlow) {
    OpenWith({SOLDIER_CLASS::Giant});
    Game().Setup.mode = GAME_MODE::TUTORIAL;
    // Touching is allowed, so the glow depends on whether the Giant can be paid: with full stamina
    // it shows, with 0.5 it does not.
    GUIController::Instance->TutorialCanTouchCard = true;
    for (const float stamina : {FULL_STAMINA, 0.5f}) {
        Home().StaminaManager.SetCurrentStamina(stamina);
        RunFor(0.1f);
        EXPECT_EQ(Card(SOLDIER_CLASS::Giant).object().Find("Face/Content/Glow")->IsActive(), stamina == FULL_STAMINA);
    }
}

TEST_F(DeployInput, ThePriceEndsShortWhereItTakesAllWholeUnits) {
    OpenWith({SOLDIER_CLASS::Giant});
    // Five whole units and a half. A cost of 4 leaves a whole unit over, a cost of 5 takes the
    // last one.
    Home().StaminaManager.SetCurrentStamina(5.5f);
    World::Step();
    const Ref<GUIStaminaType2> bar = GUIController::Instance->player.GetGUIStaminaType2();
    const auto widthOf = [&](int cost) {
        bar->DisplayConsumeArea(cost);
        return bar->object().Find("Fills/Cost")->Get<UiRect>()->Size().x;
    };
    // A quarter of the width for 4 is one unit. If that were 20, a cost of 5 would measure 5 * 20
    // - 4 = 96 instead of 100.
    EXPECT_NEAR(widthOf(5), widthOf(4) / 4 * 5 - 4, 0.01f);
}

TEST_F(DeployInput, TheKingdomsBarCountsACooldownDown) {
    OpenWith({SOLDIER_CLASS::Giant});
    const Ref<Object> view = GUIController::Instance->object().Find("Hud/Kingdom/Cooldown");
    EXPECT_FALSE(view->IsActive());
    // Starts the cooldown the bar shows. After 2 seconds 13 are left, so it lasts about 15, and
    // after 15.1 in total the view must be hidden again.
    Home().UpgradeForTut();
    RunFor(2);
    EXPECT_EQ(view->GetInChildren<Label>()->Text(), "00:13");
    RunFor(13.1f);
    EXPECT_FALSE(view->IsActive());
}
