// The dialog that leafs through all arenas. It is shown with the arena to turn to, and why.
#include "app/audio/AudioController.h"
#include "dialogs/DialogController.h"
#include "engine/core/Routine.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/PageDots.h"
#include "menu/home/ArenaInfoController.h"
#include "menu/home/MapContentSlot.h"

// Makes one page for each island sprite and keeps the pages for later showings. Assign starts the
// routine that turns to the wanted arena, and for an arena just reached it also puts the greeting
// up. ShowDialog looks at that greeting to decide whether to pop in, so Assign has to come before
// it.
class ArenaInfoManager : public DialogOf<ShownArena> {
public:
    void Describe(Fields& f) override;
    void Initialize() override;
    void Assign(const ShownArena& news) override;
    void ShowDialog(const Callback& callback, bool isAnim) override;
    void HideDialog(const Callback& callback, bool isAnim) override;

private:
    Routine LoadArenaInfo(int current, ShownArena::Reason reason);
    void Greet(int arena);
    void EndGreeting();
    void ObButtonClick();

    // Both lists are indexed by arena: the first holds the open islands and sets the number of
    // pages, the second holds the locked ones.
    std::vector<std::string> listMapImg, listMapImgDis;
    Ref<Pager> ScrollSnap_GC;
    Ref<ScrollViewSnapPagingController> Page_GC;
    Ref<Object> contentView;
    Ref<Group> greeting_;  // of an arena that was just reached; the pages come after it
    Ref<Image> newIsland_;
    Ref<Label> newName_;
    uint32_t greetingEnds_ = 0;
    const Template* ArenaInfo = nullptr;
    std::vector<Ref<ArenaInfoController>> listArena;
};
REGISTER_COMPONENT(ArenaInfoManager);

constexpr float POP_DELAY = 0.05f, GREETING_SECONDS = 2.6f, FADE_SECONDS = 0.25f;

void ArenaInfoManager::Describe(Fields& f) {
    IDialogGUIPanel::Describe(f);
    f("listMapImg", listMapImg, Needed);
    f("listMapImgDis", listMapImgDis, Needed);
    f("ScrollSnap_GC", ScrollSnap_GC, Needed);
    f("Page_GC", Page_GC, Needed);
    f("contentView", contentView, Needed);
    f("ArenaInfo", ArenaInfo, Needed);
    f("greeting", greeting_, Needed);
    f("newIsland", newIsland_, Needed);
    f("newName", newName_, Needed);
    f.Operation("EndGreeting", [this] { EndGreeting(); });
    f.Operation("ObButtonClick", [this] { ObButtonClick(); });
}

void ArenaInfoManager::Initialize() {
    // Counting up to the number of sprites means a second call adds no pages twice.
    while (listArena.size() < listMapImg.size())
        listArena.push_back(Instantiate(ArenaInfo, contentView)->Get<ArenaInfoController>());
    for (size_t i = 0; i < listArena.size(); ++i) {
        ArenaInfoController& page = *listArena[i];
        page.LoadArenaInfo(int(i), false);
        // Has to follow LoadArenaInfo, which works out the lock that chooses the sprite here.
        page.SetArenaSprite(page.isLock ? listMapImgDis.at(i) : listMapImg[i], page.isLock);
    }
    Page_GC->RefreshPage(int(listArena.size()));
}

void ArenaInfoManager::Assign(const ShownArena& news) {
    StartRoutine(*this, LoadArenaInfo(news.arena, news.reason));
    greeting_->object().SetActive(false);
    slides = news.reason != ShownArena::Reached;
    if (!slides) Greet(news.arena);
}

void ArenaInfoManager::Greet(int arena) {
    AudioController::Instance->PlayUnlockSound();
    newIsland_->SetSprite(listMapImg.at(size_t(arena)));
    newName_->SetText(::ArenaName(arena));
    // A fade left from an earlier greeting would go on to hide this one.
    Tween::DropAll(*greeting_);
    greeting_->alpha = 1;
    greeting_->object().SetActive(true);
    // Likewise an earlier timer, which would end this greeting before its 2.6 seconds are over.
    object().CancelAfter(greetingEnds_);
    greetingEnds_ = object().After(GREETING_SECONDS, [this] { EndGreeting(); });
}

void ArenaInfoManager::EndGreeting() {
    // This is reached from the timer or from the layout's operation. Cancelling keeps the timer
    // from fading a second time after an early end.
    object().CancelAfter(greetingEnds_);
    greeting_->FadeTo(0, FADE_SECONDS).Then([this] { greeting_->object().SetActive(false); });
}

Routine ArenaInfoManager::LoadArenaInfo(int current, ShownArena::Reason reason) {
    if (current < 0 || current >= int(listArena.size())) co_return;
    // The pager goes to the first page and gets a frame there before it turns to the wanted one.
    ScrollSnap_GC->GoTo(0, true);
    co_await NextFrame{};
    listArena[size_t(current)]->UpdateTittleArena(current, reason == ShownArena::Reached);
    if (reason == ShownArena::Moved) listArena[size_t(current)]->ShowAsMoved();
    // The true does not last: RefreshInfo in the next step sets the lock from the player's
    // progress. The open island's sprite stays.
    listArena[size_t(current)]->SetArenaSprite(listMapImg[size_t(current)], true);
    for (const Ref<ArenaInfoController>& page : listArena) page->RefreshInfo();
    ScrollSnap_GC->GoTo(current);
}

void ArenaInfoManager::ShowDialog(const Callback& callback, bool) {
    // The base is told not to animate, since the pop is done here.
    IDialogGUIPanel::ShowDialog(callback, false);
    // A closing tween may still be shrinking the dialog, so it is dropped and full size restored.
    Tween::DropAll(transform());
    transform().SetLocalScale({1, 1, 1});
    // With the greeting up, the dialog stands at full size at once.
    if (greeting_->object().IsActiveSelf()) return;
    Tween::Scale(&object(), 1, 0.15f).From(0).Delay(POP_DELAY).Ease(Ease::OutBack);
}

void ArenaInfoManager::HideDialog(const Callback& callback, bool) {
    Tween::DropAll(transform());
    // The callback waits for the end of the shrinking, 0.05 + 0.1 = 0.15 seconds after the call.
    Tween::Scale(&object(), 0, 0.1f).Delay(POP_DELAY).Ease(Ease::InQuart).Then(callback);
}

void ArenaInfoManager::ObButtonClick() {
    // A press that comes when this dialog is not the active one must not close another.
    if (!DialogController::Instance->CheckIDialogActive(DialogID)) return;
    AudioController::Instance->PlayButtonSound();
    DialogController::Instance->HideDialog({}, true);
}
