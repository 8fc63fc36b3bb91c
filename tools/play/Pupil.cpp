#include "Pupil.h"

#include "battle/hud/GUISlotManager.h"
#include "battle/sim/StaminaObject.h"
#include "cards/rules/Decks.h"
#include "dialogs/DialogController.h"
#include "engine/core/Input.h"
#include "engine/core/Settings.h"
#include "engine/draw/Group.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/StoredSettings.h"
#include "foundation/TutorialSteps.h"
#include "menu/MenuGUIController.h"
#include "menu/rules/MenuEntry.h"
#include "tutorial/battle/TutorialBattle.h"
#include "tutorial/menu/TutorialMenuController.h"
#include "tutorial/rules/TutorialProgress.h"

constexpr float PATIENCE = 120;  // seconds in which something has to be asked of him

static Vec2 MiddleOf(const UiRect& element) {
    return element.transform().ToWorld(element.Local().Center());
}

static bool IsReachedAt(const UiRect& element, Vec2 place) {
    for (Ref<Object> top = Pointer::TopAt(place); top; top = top->Parent())
        if (top == &element.object()) return true;
    return false;
}

static bool IsReached(const UiRect& element) {
    return IsReachedAt(element, MiddleOf(element));
}

static const Object& MenuHand() {
    return *MenuGUI().TutHand->object().Find("Hand");
}

// What the menu's hand points at, if a finger on its tip reaches it.
static Ref<UiRect> PointedAt() {
    if (!TutorialMenuController::Instance) return nullptr;
    const Ref<UiRect> target = TutorialMenuController::Instance->Get<StepHighlight>()->Target();
    return target && MenuHand().Get<Group>()->alpha == 1 && IsReachedAt(*target, MenuHand().transform.Position().xy())
               ? target
               : nullptr;
}

// What the game shows in between: a chest, an upgrade, a new level or rank.
static bool IsDialogInTheWay() {
    return DialogController::Instance && DialogController::Instance->IsDialogActive() &&
           !TutorialMenuController::Instance->object().Find("LessonDim")->IsActive();
}

// By its last button, or by a tap anywhere.
static void AnswerDialog(Driver& game) {
    Vec2 place = Input::ScreenSize() / 2;
    for (const Ref<Button>& button : DialogController::Instance->object().GetAllInChildren<Button>())
        if (button->Get<UiRect>() && IsReached(*button->Get<UiRect>())) place = MiddleOf(*button->Get<UiRect>());
    game.TapAt(place);
}

void Pupil::StartAt(Driver& game, int mainStep, const std::function<void()>& prepare) {
    game.StartIn("");
    Settings::Set(PLAYER_PREF::IsPassedGDPR, 1);
    TutorialProgress::Reach(mainStep);
    if (prepare) prepare();
    PLAYER_SCENE_DATA::setup.mode = GAME_MODE::TUTORIAL;
    Decks::HandOverToBattle();
    Scenes::Load(MenuEntry::IsMenuLesson() ? SCENE_NAME::MENU : SCENE_NAME::TUT_GAMEPLAY);
    game.Step(2);
}

std::string Pupil::Task(const Driver& game) {
    if (const Ref<UiRect> target = PointedAt()) return target->object().Name();
    if (IsDialogInTheWay()) return "dialog";
    if (const Ref<Object> hint = game.Find("StartBattleHint"); hint && hint->Get<Image>()->Alpha() == 1)
        return hint->Name();
    if (game.Find("TapToContinue")) return "TapToContinue";
    for (const char* button : {"ConsentButton", "LessonBegin", "LessonOk", "Continue", "HideStatistics"})
        if (game.Find(button) && game.CanTap(button)) return button;  // not one that has all but faded
    if (!BattleLesson::Current || !game.Find("Wanted")) return "";
    const Ref<GUISlot> card = TutorialBattle::Hand().GetTutCard();
    return TutorialBattle::Stamina().GetCurrentStamina() >= float(card->Info().Cost) ? "drag" : "";
}

std::string Pupil::WaitForTask(Driver& game) {
    constexpr float GLANCE = 0.25f;
    for (float waited = 0; waited < PATIENCE; waited += GLANCE, game.Wait(GLANCE))
        if (const std::string task = Task(game); !task.empty()) return task;
    throw Driver::Failure("the tutorial asks for nothing at step " + std::to_string(TutorialProgress::MainStep()));
}

void Pupil::Do(Driver& game, const std::string& task, float restSeconds) {
    if (task == "drag")
        game.DragAt(MiddleOf(*TutorialBattle::WantedCard()), BattleLesson::Current->GetGUIDeployMarkPostion());
    else if (task == "dialog")
        AnswerDialog(game);
    else
        game.TapAt(PointedAt() ? MenuHand().transform.Position().xy() : game.Place(task));
    if (task == "ConsentButton") game.WaitGone("SplashScreen");
    game.Wait(restSeconds);
}

void Pupil::FollowUntil(Driver& game, int mainStep) {
    constexpr int MOST_TASKS = 200;
    for (int tasks = 0; tasks < MOST_TASKS; ++tasks) {
        const std::string task = WaitForTask(game);
        if (task != "ConsentButton" && TutorialProgress::MainStep() >= mainStep) return;
        Do(game, task);
        if (TutorialProgress::MainStep() >= mainStep) return;
    }
    throw Driver::Failure("the tutorial goes round in circles at step " + std::to_string(TutorialProgress::MainStep()));
}
