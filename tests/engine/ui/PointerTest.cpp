/*
 * Plays touches and mouse moves on small trees of boxes and compares which object got which event.
 * The witnesses write the object's name and a letter for the event into one common text, so the
 * order between objects is tested, too. A handler is sought from the topmost element upwards
 * through its parents, for each kind of event separately; that is how a card can take the click
 * while the list around it takes the drag. Buttons and toggles are then tested through what they
 * tell their listeners.
 */
#include "engine/ui/Pointer.h"

#include "UiFixture.h"
#include "engine/core/Log.h"
#include "engine/draw/Group.h"
#include "engine/ui/Button.h"

namespace {
// Notes the letters of the events that it takes.
class Witness : public Component, public PointerHandler {
public:
    Witness(std::string& notes, std::string kinds) : notes_(notes), kinds_(kinds) {}
    // The kind is the index into LETTERS, so the letters must stand in the order of PointerKind.
    bool Handles(PointerKind kind) const override { return kinds_.find(LETTERS[size_t(kind)]) != std::string::npos; }
    void OnPointer(PointerEvent& event) override { notes_ += object().Name() + LETTERS[size_t(event.kind)] + ' '; }

private:
    //  enter, exit, Down, Up, Click, potential, Begin, Drag, End, drOp, Scroll, select, deselect, update, submit, Move,
    //  cancel
    static constexpr char LETTERS[] = "exDUCpBdEOSltusmc";
    // A reference, so that all witnesses of a test write into the same text.
    std::string& notes_;
    std::string kinds_;
};
}  // namespace

TEST_F(UiTest, EventsGoToTheNearestHandlerAboveTheTopmostElement) {
    std::string notes;
    const Ref<Object> list = Box("L", {0, 0, 600, 600}), card = Box("c", {100, 100, 100, 100}, list);
    Box("i", {20, 20, 50, 50}, card);
    const Ref<Object> slot = Box("s", {700, 0, 200, 200});
    list->Add<Witness>(notes, "BdE");
    card->Add<Witness>(notes, "DUC");
    slot->Add<Witness>(notes, "O");

    // The touch lands on i, which handles nothing, so all goes to the card above it.
    Tap({140, 140});
    EXPECT_EQ(notes, "cD cU cC ");
    notes.clear();
    Drag({140, 140}, {800, 100}, 2);  // the drag is the list's, so the card lets go without a click
    EXPECT_EQ(notes, "cD cU LB Ld Ld sO LE ");

    notes.clear();
    const Ref<Witness> cardDrag = card->Add<Witness>(notes, "BdE");
    Drag({140, 140}, {800, 100}, 1);
    // Here the card has both the press and the drag, so it keeps the press until the finger is
    // lifted; there is still no click. The drop goes to what lies under the finger and comes
    // before the end of the drag.
    EXPECT_EQ(notes, "cD cB cd cU sO cE ");
    notes.clear();
    // A disabled handler is passed over, and the drag is the list's again.
    cardDrag->SetEnabled(false);
    Drag({140, 140}, {800, 100}, 1);
    EXPECT_EQ(notes, "cD cU LB Ld sO LE ");
}

TEST_F(UiTest, ALostFingerNeitherClicksNorDrops) {
    std::string notes;
    Box("b", {0, 0, 100, 100})->Add<Witness>(notes, "DUCBdEO");
    Down({50, 50});
    Input::CancelTouches();
    World::Step();
    Down({50, 50});
    Move({80, 80});
    Input::CancelTouches();
    World::Step();
    // The first touch is let go without a click. The second had begun a drag, which also gets its
    // end, but no drop.
    EXPECT_EQ(notes, "bD bU bD bB bd bU bE ");
}

TEST_F(UiTest, NoTouchIsTakenWhereThingsHaveJustClosedOrStillMove) {
    std::string notes;
    const Ref<Object> panel = Box("p", {0, 0, 300, 300});
    Box("a", {0, 0, 100, 100}, panel)->Add<Witness>(notes, "C");
    Box("b", {500, 0, 100, 100})->Add<Witness>(notes, "C");
    constexpr Vec2 A{50, 50}, B{550, 50};
    const auto tap = [&](Vec2 place, float pause) {
        // Cleared first, so the result tells of this one tap only.
        notes.clear();
        Tap(place);
        Run(pause);
        return notes;
    };
    Pointer::TellClosed();
    EXPECT_EQ(tap(B, 0.2f), "") << "it is still to be seen";
    EXPECT_EQ(tap(B, 1), "bC ") << "a finger from elsewhere is free";

    // Whoever taps his way through something has not seen it close, with two thumbs, too; but soon he has.
    for (const float pause : {0.15f, 0.3f, 0.7f}) {
        // Sets the rhythm before anything closes: two places in turn, each touched again after one
        // pause.
        for (const Vec2 place : {A, B, A, B}) tap(place, pause / 2);
        Pointer::TellClosed();
        const double end = World::RealTime() + 1.2;
        // Stops while a pause and 0.1 second are left, so both taps of the last round still fall
        // before the end.
        while (World::RealTime() + pause < end - 0.1)
            for (const Vec2 place : {A, B}) EXPECT_EQ(tap(place, pause / 2), "") << pause;
        // After these 1.2 seconds a tap counts again, even if the tapping never stopped.
        Run(float(end - World::RealTime()));
        EXPECT_EQ(tap(A, 2), "aC ") << "every " << pause;
    }
    tap(A, 0);
    Pointer::TellClosed();
    // One tap is no rhythm, so 0.4 seconds are enough here instead of 1.2.
    Run(0.4f);
    EXPECT_EQ(tap(A, 2), "aC ") << "a single tap is soon over";

    Pointer::TellMoving(*panel, 0.2f);
    // Only what lies in the moving panel is refused; B is outside it and is taken at once.
    EXPECT_EQ(tap(A, 0), "");
    EXPECT_EQ(tap(B, 0.2f), "bC ");
    EXPECT_EQ(tap(A, 0.2f), "aC ");

    Pointer::TellMoving(*panel, 0.1f);
    Run(0.15f);
    // The movement ended at 0.1, but this tap at 0.15 and the next at 0.25 follow quickly on one
    // another and are refused; the one at 0.4 is taken.
    EXPECT_EQ(tap(A, 0.1f), "") << "the second half of a double click";
    EXPECT_EQ(tap(A, 0.15f), "") << "or more of them";
    EXPECT_EQ(tap(A, 0), "aC ") << "now he has seen what has opened";
}

TEST_F(UiTest, TheMouseEntersAndLeavesWithoutAButton) {
    std::string notes;
    const Ref<Object> panel = Box("p", {0, 0, 300, 300}), inner = Box("i", {100, 100, 100, 100}, panel);
    panel->Add<Witness>(notes, "ex");
    inner->Add<Witness>(notes, "exDU");
    const auto hover = [](std::optional<Vec2> at) { Input::HoverAt(at), World::Step(); };
    hover(Vec2{150, 150});
    Tap({150, 150});
    hover(Vec2{50, 50});
    hover({});
    // Entering goes from the inner element outwards. Moving to (50, 50) leaves only the inner one,
    // and the panel is left when the mouse is nowhere.
    EXPECT_EQ(notes, "ie pe iD iU ix px ");
}

TEST_F(UiTest, GroupsMasksAndLiftedElementsDecideWhatIsHit) {
    const Ref<Object> below = Box("below", {0, 0, 300, 300}), mask = Box("mask", {0, 0, 100, 100}),
                      inner = Box("inner", {50, 50, 100, 100}, mask);
    mask->Add<Mask>();
    EXPECT_EQ(Pointer::TopAt({75, 75}), inner);
    EXPECT_EQ(Pointer::TopAt({125, 125}), below);  // the mask hides it there

    const Ref<Canvas> lift = inner->Add<Canvas>();
    lift->SetOrder(3);
    // Lifted by its own canvas, it is no longer cut off by the mask.
    EXPECT_EQ(Pointer::TopAt({125, 125}), inner);
    const Ref<Object> front = Box("front", {0, 0, 300, 300});
    // The front box comes later in the tree, but order 3 still lies above it.
    EXPECT_EQ(Pointer::TopAt({125, 125}), inner);
    EXPECT_EQ(Pointer::TopAt({20, 20}), front);
    lift->Remove();
    EXPECT_EQ(Pointer::TopAt({125, 125}), front);

    front->Add<Group>()->blocksTouches = false;
    EXPECT_EQ(Pointer::TopAt({125, 125}), below);
    // From top to bottom; the front box is missing because its group lets touches through.
    EXPECT_EQ(Pointer::At({75, 75}), (std::vector{inner, mask, below}));
    below->SetActive(false);
    // The inner box is masked here again, so nothing is left to hit.
    EXPECT_EQ(Pointer::TopAt({125, 125}), nullptr);
}

TEST_F(UiTest, ButtonsClickOnlyWhenUsableAndRestWhereTheyWere) {
    const Ref<Object> box = Box("button", {100, 100, 200, 100});
    const Ref<Button> button = box->Add<Button>();
    int clicks = 0;
    button->clicked.Add([&] { ++clicks; });
    // An error in one listener must be caught and logged once, without harm to the click or to the
    // button's way back.
    button->clicked.Add([] { throw std::runtime_error("a listener fails"); });
    std::vector<std::string> errors;
    const Log::SinkGuard sink([&](LogLevel, std::string_view line) { errors.emplace_back(line); });

    const Vec3 place = box->transform.LocalPosition();
    Down({150, 150});
    Run(0.1f);
    EXPECT_LT(box->transform.LocalScale().x, 0.97f);
    Up({150, 150});
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(errors.size(), 1u);
    Run(0.3f);
    EXPECT_EQ(box->transform.LocalScale(), (Vec3{1, 1, 1}));
    // The press has shrunk the button, so it must come back to exactly its old scale and place.
    EXPECT_EQ(box->transform.LocalPosition(), place);

    button->SetInteractable(false);
    Tap({150, 150});
    button->SetInteractable(true);
    // The second way to lock a button: a group above it, while the button itself is usable.
    canvas->Add<Group>()->interactable = false;
    Tap({150, 150});
    EXPECT_EQ(clicks, 1);
}

TEST_F(UiTest, TogglesOfAGroupTellBothChanges) {
    const Ref<ToggleGroup> group = canvas->Add<ToggleGroup>();
    std::string notes;
    Ref<Toggle> toggles[2];
    for (int i = 0; i < 2; ++i) {
        toggles[i] = Box("toggle", {float(i) * 100, 0, 100, 100})->Add<Toggle>();
        toggles[i]->group = group;
        // The number is copied, since the loop changes it; the notes are shared.
        toggles[i]->changed.Add([&notes, i](bool on) { notes += std::to_string(i) + (on ? "+" : "-"); });
    }
    toggles[0]->Set(true);
    Tap({150, 50});
    // The toggle that goes off tells it before the new one tells that it is on.
    EXPECT_EQ(notes, "0+0-1+");
    Tap({150, 50});  // one of them stays on
    // Already on, so nothing changes and nothing is told.
    toggles[1]->Set(true);
    EXPECT_EQ(notes, "0+0-1+");
    EXPECT_EQ(group->Chosen(), toggles[1]);
}
