// The gate for all that comes onto the screen by itself, in whatever scene. Nobody else works out whether the screen is
// free:
//
//     gate.Add(DIALOG_MENU_GUI::RANK_UP, [] { DialogController::Instance->ShowRankUpDialog(true); });
//
// It also has the back key, except in battles, and in the menu what is heard of the connection and the server.
#pragma once

#include <functional>
#include <vector>

#include "dialogs/IDialogGUIPanel.h"
#include "foundation/GameService.h"

class DialogController;
namespace userdata {
class News;
}

class DialogQueueManagerController : public SingleService<DialogQueueManagerController> {
public:
    // Battle: also a replay, and any other scene that minds itself. Search: until its battle loads.
    enum class Moment { Loading, Battle, Search, Menu };
    static Moment Now();

    // In the menu, and no dialog, offer or notice is open: a touch may open one.
    static bool IsFree();

    // News: in turn, when the player is in the menu and has closed what he had opened. What must outlive the game is
    // added to the profile instead (PlayerData::AddNews), and forgotten once its dialog has told it all. The rest
    // outlives battles, but not the profile. What shows nothing is dropped.
    void Add(DIALOG_MENU_GUI dialogID, std::function<void()> showMethod);
    void HoldNews(float seconds);  // something is shown that is no dialog
    // What covers nothing, as coins that fly: at once, or when the player is back in the menu.
    void WhenInMenu(std::function<void()> show);
    // For a notice that locks the game. Ends a search that can still be ended. False: ask again.
    static bool MayInterrupt();
    // Something is open, or waits that comes before the payout of a battle.
    bool HoldsPayout() const;

    static void AskToQuit();
    void Update(float dt) override;

private:
    struct News {
        DIALOG_MENU_GUI dialogID;
        const void* profile;  // whose news it is
        std::function<void()> show;
    };
    static bool IsMenuInSight();  // and nothing lies over it but its dialogs
    void ShowEffects();
    // NewsTurns.cpp
    void ShowNext();
    static bool IsQuietFor(const userdata::News* news);
    void Tell(const userdata::News& news, bool isAnim);
    void ForgetWhatWasRead();
    void WatchMenu(float dt);  // connection, server and back key: MenuWatch.cpp
    bool CheckConnection(float dt);

    std::vector<News> waiting_;  // in their order
    std::vector<News> effects_;
    double heldUntil_ = 0;

    const userdata::News* told_ = nullptr;  // whose dialog is open
    Ref<DialogController> toldIn_;          // the menu may end under it: then it is told again

    float secondsCutOff_ = 0;  // from the server, in the menu
};
