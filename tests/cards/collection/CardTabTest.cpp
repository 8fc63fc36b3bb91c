/*
 * Plays the card page of the menu by scripted taps and drags and compares what it shows with what
 * is kept. A test opens the page through CardTab::Open with a prepared profile, acts through Run
 * or the driver, and reads the outcome from Decks and the views. ExpectAgreement then lets all
 * come to rest and holds slots, saved file, battle data and collection against each other. The
 * last test does the same with random input.
 */
#include <gtest/gtest.h>

#include <set>

#include "MenuTour.h"
#include "Script.h"
#include "cards/collection/CardActionBars.h"
#include "cards/collection/CardTabGUIControllerNew.h"
#include "cards/collection/CardTouches.h"
#include "cards/collection/EquippmentHideSlotGUI.h"
#include "cards/collection/EquippmentSlotGUI.h"
#include "cards/collection/ScrollRectCardDesk.h"
#include "design/Cards.h"
#include "dialogs/DialogController.h"
#include "engine/core/Input.h"
#include "engine/core/Random.h"
#include "engine/draw/Group.h"
#include "menu/MenuGUIController.h"
#include "profile/GameDataHelper.h"
#include "profile/PlayerData.h"

namespace {

using enum SOLDIER_CLASS;
using Classes = std::vector<SOLDIER_CLASS>;
using Lesson = CardTabGUIControllerNew::Lesson;

struct CardTab : testing::Test {
    void Open(const std::string& preparation) {
        MenuTour::StartInMenu(game, [&] { Run(preparation); });
        Run("tap TabCard; wait 1");
    }
    void Run(const std::string& script) { Script::Run(game, script); }
    static CardTabGUIControllerNew& Tab() { return *CardTabGUIControllerNew::Instance; }

    // One entry for each place of the active deck, NoneClass where it is empty. Slots are named
    // from 1 and indexed from 0, so Slot4 is InDeck()[3].
    static Classes InDeck() {
        Classes classes;
        for (const CharacterSoldierKind& card : Decks::Active()) classes.push_back(card.SoldierClass);
        return classes;
    }
    // The collection's cards in the order they are laid. What Shown() gives without an
    // EquippmentSlotGUI is left out, so a place counts cards only and begins at 0.
    static std::vector<Ref<EquippmentSlotGUI>> Laid() {
        std::vector<Ref<EquippmentSlotGUI>> cards;
        for (const Ref<UiRect>& card : Tab().EquippedScrollview->Shown())
            if (card->Get<EquippmentSlotGUI>()) cards.push_back(card->Get<EquippmentSlotGUI>());
        return cards;
    }
    static std::string NameOfLaid(size_t place) { return Laid().at(place)->object().Name(); }
    static float Scrolled() { return Tab().EquippedScrollview->Position().x; }

    // Once all has come to rest: the screen, the file and the next battle hold the same deck, and every card is seen
    // once.
    void ExpectAgreement() {
        // Cards must have stopped and the write must be done before anything is compared, or the
        // checks would catch a state between two.
        game.Wait(1);
        PlayerData::Instance->WaitForDisk();
        google::protobuf::Arena arena;
        const userdata::PlayerDecks* file = GameDataHelper::LoadPlayerEquipmentDeckCard(arena);
        ASSERT_NE(file, nullptr);
        ASSERT_EQ(file->deckactiveindex(), Decks::ActiveIndex());
        Decks::HandOverToBattle();

        // Multisets, so that a card shown both in a slot and in the collection counts twice in
        // seen and differs from owned.
        std::multiset<SOLDIER_CLASS> seen, owned;
        float x = 0;
        for (size_t slot = 0; slot < Tab().EquippmentSlots.size(); ++slot) {
            const EquippmentSlotGUI& view = *Tab().EquippmentSlots[slot];
            ASSERT_EQ(int(view.Card().SoldierClass), file->decks(file->deckactiveindex()).classes(int(slot))) << slot;
            ASSERT_EQ(view.Card().SoldierClass, PLAYER_SCENE_DATA::SLOTS[slot].soldierClass) << slot;
            ASSERT_EQ(view.Card().SoldierSkinType, PLAYER_SCENE_DATA::SLOTS[slot].skin) << slot;
            // exchange hands out the last slot's x and stores this one's, so the slots must stand
            // strictly from left to right: with 100 and then 250, 100 is tested against 0 and 250
            // against 100.
            ASSERT_GT(view.ContentPosition().x, std::exchange(x, view.ContentPosition().x)) << slot;
            ASSERT_FALSE(view.IsAway()) << slot;
            ASSERT_EQ(GroupAlpha(*view.TransformContent), 1) << slot;
            if (!IsEmpty(view.Card())) seen.insert(view.Card().SoldierClass);
        }
        std::set<std::pair<float, float>> places;
        for (const Ref<EquippmentSlotGUI>& view : Laid()) {
            seen.insert(view->Card().SoldierClass);
            const Vec2 place = view->Get<UiRect>()->AnchoredPosition();
            ASSERT_TRUE(places.emplace(place.x, place.y).second) << view->object().Name();
            // A card that waits for a slot or has its action bar open may stand away from its
            // place; no other may.
            const bool isChosen =
                view == Tab().CardWaitingForSlot() || view == CollectionPanel::Instance->EquipmentSlot_;
            ASSERT_TRUE(isChosen || !view->IsAway()) << view->object().Name();
        }
        for (const Ref<EquippmentSlotGUI>& view : Tab().ScrollViewSlots) {
            owned.insert(view->Card().SoldierClass);
            ASSERT_FALSE(Decks::SlotOf(view->Card()) && view->object().IsActive()) << view->object().Name();
        }
        ASSERT_EQ(int(owned.size()), PlayerData::Instance->GetNumSoldierUnlocked());
        ASSERT_EQ(seen, owned);
        ASSERT_FALSE(MenuGUI().DeActivePnl->IsActive());
    }

    Driver game;
};

}  // namespace

TEST_F(CardTab, AFoundCardMovesInAndUseTakesItToTheFirstEmptySlot) {
    Open("find Axe 1");
    const size_t all = ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS.size();
    const std::string ofAll = "/" + std::to_string(all);
    Run("expect Found 6" + ofAll + "; tap TabShop; find Skeleton 3; tap TabCard; wait 1; expect Found 7" + ofAll);
    EXPECT_EQ(NameOfLaid(1), "CardSkeleton") << "in its place by stamina";
    // The five cards of the first deck, Axe and Skeleton are owned by now; the rest are hidden.
    EXPECT_EQ(Tab().HideSlots.size(), all - 7);
    EXPECT_TRUE(std::ranges::is_sorted(Tab().HideSlots, {}, [](const auto& view) { return view->RequireArena; }));

    Run("expect CardSkeleton New; tap CardSkeleton; wait Use; tap Use");
    EXPECT_EQ(InDeck(), (Classes{Swordman, Huntress, Cavalry, Giant, Gunner, Skeleton, NoneClass, NoneClass}));
    EXPECT_EQ(PlayerData::Instance->GetNumNewUnits(), 1);
    ExpectAgreement();
}

TEST_F(CardTab, InAFullDeckTheCardWaitsForTheTappedOne) {
    Open("collect 32; fill_deck");
    const Classes before = InDeck();
    // Noted before the taps, since another card may lie at place 2 once this one has moved into
    // the deck.
    const SOLDIER_CLASS chosen = Laid()[2]->Card().SoldierClass;
    Run("tap " + NameOfLaid(2) + "; wait Use; tap Use; wait ChooseReplaced");
    EXPECT_EQ(InDeck(), before);
    Run("tap Slot4; gone ChooseReplaced 0.1");
    EXPECT_EQ(InDeck()[3], chosen);
    ExpectAgreement();
}

TEST_F(CardTab, ACardThatIsOnlyLookedAtStandsOutWhileItIsPressed) {
    Open("fill_deck");
    EquippmentSlotGUI& card = *Tab().EquippmentSlots[0];
    const Ref<TouchHandler> handler = card.object().Add<TouchHandler>();
    const auto sizeAfter = [&](PointerKind kind) {
        PointerEvent event;
        event.kind = kind;
        handler->OnPointer(event);
        game.Wait(0.5f);
        return card.TransformContent->transform.LocalScale().x;
    };
    EXPECT_GT(sizeAfter(PointerKind::Down), 1);
    EXPECT_FLOAT_EQ(sizeAfter(PointerKind::Up), 1);
}

TEST_F(CardTab, ADraggedCardStaysUnderTheFingerAndOnlyASlotKeepsIt) {
    Open("collect 32; fill_deck");
    const Classes before = InDeck();
    const Ref<EquippmentSlotGUI> card = Laid()[4];
    const std::string choose = "tap " + NameOfLaid(4) + "; wait Use; tap Use; wait 0.5";

    Run(choose);
    game.Press(card->ContentPosition());
    // This point is no slot, so letting go there has to leave the deck as it was and the page
    // unscrolled.
    game.MoveTo({400, 200});
    game.Step();
    EXPECT_LT(Distance(card->ContentPosition(), {400, 200}), 1);
    game.Release();
    EXPECT_EQ(InDeck(), before);
    ExpectAgreement();
    EXPECT_EQ(Scrolled(), 0);

    Run(choose);
    game.DragAt(card->ContentPosition(), game.Place("Slot7"), 0.15f);  // as fast as a swipe to the next tab
    EXPECT_EQ(InDeck()[6], card->Card().SoldierClass);
    EXPECT_TRUE(Tab().IsActive);
    ExpectAgreement();
}

TEST_F(CardTab, DeckCardsTradePlacesWithCardsButNotWithEmptySlots) {
    Open("find Axe 1");
    // From Swordman, Huntress, Cavalry, Giant, Gunner the first drag swaps Cavalry and Giant. The
    // second ends on an empty slot, so Gunner stays fifth. The third puts Axe in the place of
    // Swordman, who goes back to the collection.
    Run("drag Slot3 Slot4; wait 1; drag Slot5 Slot7; wait 1; drag Slot1 CardAxe");
    EXPECT_EQ(InDeck(), (Classes{Axe, Huntress, Giant, Cavalry, Gunner, NoneClass, NoneClass, NoneClass}));
    ExpectAgreement();
}

TEST_F(CardTab, ABarClosesAtASecondTapAndAtAScrollWhichMovesNoCard) {
    Open("collect 32; fill_deck");
    const std::string card = NameOfLaid(8);
    Run("tap " + card + "; wait Use; tap " + card + "; gone Use 0.5; tap " + card + "; wait Use");
    // The third tap has opened the bar again. A pull of 300 to the left must be taken as a scroll,
    // which is checked before the finger is lifted.
    game.Press(game.Place(card));
    game.MoveTo(game.Place(card) - Vec2{300, 0});
    EXPECT_FALSE(Tab().ItemBeingDragged);
    EXPECT_GT(Scrolled(), 0);
    game.Release();
    game.Wait(0.5f);
    EXPECT_FALSE(game.Find("Use"));
}

TEST_F(CardTab, SortsGoRoundAndEveryChangeOfDecksKeepsTheOrder) {
    Open("collect 32");
    // Takes a pointer to a getter and tests the laid cards by it. Equal neighbours pass, since
    // only a rise breaks the order.
    const auto isFalling = [](auto value) {
        return std::ranges::is_sorted(Laid(), std::greater(), [value](const auto& view) { return (*view.*value)(); });
    };
    EXPECT_TRUE(isFalling(&EquippmentSlotGUI::CostNumber));
    Run("tap Sort; expect Sort Rarity");
    EXPECT_TRUE(isFalling(&EquippmentSlotGUI::Rarity));
    Run("tap Sort; expect Sort Level");
    EXPECT_TRUE(isFalling(&EquippmentSlotGUI::Level));
    Run("tap Sort; expect Sort Stamina");
    for (const char* change :
         {"tap Deck2; wait 1", "tap Deck1; wait 1", "tap CardAxe; wait Use; tap Use; tap Slot1; wait 1"}) {
        Run(change);
        EXPECT_TRUE(isFalling(&EquippmentSlotGUI::CostNumber)) << change;
    }
}

TEST_F(CardTab, DecksAreKeptApartAndTheChosenOneSurvivesAKill) {
    Open("find Axe 1");
    // Axe goes to the first empty slot of Deck3, and the program is killed a tenth of a second
    // later, so both the chosen deck and its new card have to outlive that. Deck1 must still have
    // the same slot empty.
    Run("tap Deck3; wait 1; tap CardAxe; wait Use; tap Use; wait 0.1; kill; start Menu; wait TabCard; tap TabCard");
    EXPECT_EQ(Decks::ActiveIndex(), 2);
    EXPECT_EQ(InDeck()[5], Axe);
    Run("wait Deck1; tap Deck1");
    EXPECT_EQ(InDeck()[5], NoneClass);
    ExpectAgreement();
}

TEST_F(CardTab, TheNumbersOnThePage) {
    Open("find Axe 1; upgradable Swordman 12 4999");
    // The averages fit a count over filled slots only: 3.2 over five cards makes 16, and with a
    // sixth card of 4 it is 20 / 6, shown as 3.3. Over all eight slots the first would be 2.
    Run("expect Average 3.2; expect Slot1 4,999/5000; expect HiddenBalloon Human");
    Run("tap CardAxe; wait Use; tap Use; expect Average 3.3");
}

TEST_F(CardTab, TheDeckRefusesWhatWouldBreakIt) {
    Open("find Axe 1");
    const Classes before = InDeck();
    EXPECT_FALSE(Decks::Equip(5, {SOLDIER_RACE::Human, Giant}));    // is in it
    EXPECT_FALSE(Decks::Equip(5, {SOLDIER_RACE::Undead, Dragon}));  // is not owned
    // Axe is owned and not in the deck, so only the place can be refused: the eight slots are
    // numbered 0 to 7.
    EXPECT_FALSE(Decks::Equip(8, {SOLDIER_RACE::Orc, Axe}));
    EXPECT_FALSE(Decks::Equip(0, {}));
    EXPECT_FALSE(Decks::Select(3));
    EXPECT_EQ(InDeck(), before);
}

TEST_F(CardTab, ThePageFollowsTheProfileAndASecondStartDoublesNothing) {
    Open("collect 12; fill_deck");
    PlayerData::Instance->ChangeDataSoldierSkin(SOLDIER_RACE::Human, Giant, SOLDIER_SKIN_TYPE::Ultimate);
    Run("find Swordman 500; wait 0.1; expect Slot1 500/; tap Slot1; wait Upgrade");
    ExpectAgreement();
    EXPECT_EQ(PLAYER_SCENE_DATA::SLOTS[3].skin, SOLDIER_SKIN_TYPE::Ultimate);

    // Counted before the second start, which has to leave as many views as there were.
    const size_t views = Tab().EquippedScrollview->content->object().ChildCount();
    Tab().Initialize();
    Tab().Open({}, false);
    ExpectAgreement();
    EXPECT_EQ(Tab().EquippedScrollview->content->object().ChildCount(), views);
}

TEST_F(CardTab, OnlyCardsOfOpenArenasShowTheirDetails) {
    Open("find Axe 1");
    // Skeleton stands for a card whose arena is still closed, Balloon for one whose arena is open.
    // The half second gives a dialog time to appear, so its absence means something.
    Run("tap HiddenSkeleton; wait 0.5");
    EXPECT_FALSE(MenuGUI().DialogPnl->IsCharacterDetailInfoActive());
    Run("tap HiddenBalloon; wait 0.5");
    EXPECT_TRUE(MenuGUI().DialogPnl->IsCharacterDetailInfoActive());
    Run("back; wait CardAxe; wait 0.5; tap CardAxe; wait Info; tap Info; wait 0.5");
    EXPECT_TRUE(MenuGUI().DialogPnl->IsCharacterDetailInfoActive());
    EXPECT_EQ(MenuGUI().cardSelected->Name(), "CardAxe");
}

TEST_F(CardTab, ALessonPointsAtTheCardWithTheMostPieces) {
    Open("find Giant 1");
    EXPECT_FALSE(Tab().PointAtCollectionCard(Lesson::Upgrade));
    EXPECT_FALSE(Tab().RefreshCardEquipmentDeskTutorial(Lesson::Upgrade));
    Run("find Giant 2; find Huntress 3; wait 0.1");
    EXPECT_EQ(Tab().RefreshCardEquipmentDeskTutorial(Lesson::Upgrade), Tab().EquippmentSlots[1]);
    Run("find Axe 1; wait 0.1");
    EXPECT_EQ(Tab().PointAtCollectionCard(Lesson::Upgrade)->Card().SoldierClass, Axe);
    // Pointing at a card of the collection holds the scroll still, so the card can't slide out
    // from under the pointer.
    EXPECT_FALSE(Tab().EquippedScrollview->IsEnabled());
}

// Mostly without waiting for what moves, and now and then with a second finger in between.
TEST_F(CardTab, TwoThousandRandomActionsLoseAndDoubleNoCard) {
    Open("collect 24");
    Run("tap Deck2; wait 1");
    // A fixed seed gives the same choices on each run, so the action number in a failure can be
    // reached again.
    Random random(19);
    // Int leaves out its upper bound: 0 to 7 for the eight slots, and 0 to 5 for the six BUTTONS
    // below.
    const auto anySlot = [&] { return Tab().EquippmentSlots[size_t(random.Int(0, 8))]->transform().Position().xy(); };
    const auto inCollection = [&] { return Vec2{random.Real(300, 1860), random.Real(30, 540)}; };
    const auto anyCard = [&] { return random.Int(0, 2) == 0 ? anySlot() : inCollection(); };
    const auto anyButton = [&] {
        constexpr const char* BUTTONS[] = {"Sort", "Sort", "Sort", "Deck1", "Deck2", "Deck3"};
        return game.Place(BUTTONS[random.Int(0, 6)]);
    };
    const auto isInfo = [&](Vec2 point) {  // the dialog is not what is tried here
        // Walks from the topmost object under the point up through its parents, since the hit may
        // be something inside the button.
        for (Ref<Object> hit = Pointer::TopAt(point); hit; hit = hit->Parent())
            if (hit->Name() == "Info" || hit->Name() == "Upgrade" || hit->Get<EquippmentHideSlotGUI>()) return true;
        return false;
    };
    const auto tap = [&](Vec2 point) {
        if (!isInfo(point)) game.TapAt(point);
    };
    const auto drag = [&](Vec2 from, Vec2 to) {
        if (isInfo(from)) return;
        game.Press(from);
        game.MoveTo(to, 0.22f);
        // The second point is drawn before it is decided whether it is used. In about one drag of
        // four another finger taps it while the first is still down.
        if (const Vec2 second = random.Int(0, 2) == 0 ? anyButton() : anyCard();
            random.Int(0, 4) == 0 && !isInfo(second)) {
            Input::FingerDown(1, second);
            game.Step();
            Input::FingerUp(1, second);
            game.Step();
        }
        game.Release();
    };

    std::set<Classes> decks;
    for (int action = 1; action <= 2000; ++action) {
        const Ref<EquippmentSlotGUI> waiting = Tab().CardWaitingForSlot();
        // Of ten choices, eight go on with what is begun: Use while a bar is open, or a slot tap
        // or a drag while a card waits. With neither, 0 to 5 tap, 6 to 8 drag and 9 presses a
        // button.
        const int choice = random.Int(0, 10);
        if (choice < 8 && CollectionPanel::Instance->EquipmentSlot_)
            tap(game.Place("Use"));
        else if (choice < 8 && waiting)
            choice < 4 ? tap(anySlot()) : drag(waiting->ContentPosition(), anyCard());
        else if (choice < 6)
            tap(choice < 5 ? inCollection() : anySlot());
        else if (choice < 9)
            drag(anyCard(), anyCard());
        else
            tap(anyButton());
        game.Step(random.Int(0, 6));
        decks.insert(InDeck());
        // ExpectAgreement waits for rest, so it is run only twenty times, and the hundred actions
        // in between can run into each other.
        if (action % 100 != 0) continue;
        // An ASSERT inside a helper ends only the helper; this wrapper ends the test as well, at
        // the first disagreement.
        ASSERT_NO_FATAL_FAILURE(ExpectAgreement()) << "after action " << action;
    }
    // Without this the test would also pass if the taps hit nothing and the deck stayed the same.
    EXPECT_GT(decks.size(), 100u);
}
