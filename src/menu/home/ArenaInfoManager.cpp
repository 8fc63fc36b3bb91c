// The dialog that leafs through all arenas. It is shown with the arena to turn to, and why.
#include "app/audio/AudioController.h"
#include "dialogs/DialogContents.h"
#include "engine/core/Routine.h"
#include "foundation/PageDots.h"
#include "menu/home/ArenaInfoController.h"

class ArenaInfoManager : public DialogOf<ShownArena> {
public:
    void Describe(Fields& f) override;
    void Initialize() override;
    void Assign(const ShownArena& news) override;
    void ShowDialog(const Callback& callback, bool isAnim) override;
    void HideDialog(const Callback& callback, bool isAnim) override;

private:
    Routine LoadArenaInfo(int current, ShownArena::Reason reason);
    void ObButtonClick();

    std::vector<std::string> listMapImg, listMapImgDis;
    Ref<Pager> ScrollSnap_GC;
    Ref<ScrollViewSnapPagingController> Page_GC;
    Ref<Object> contentView;
    const Template* ArenaInfo = nullptr;
    std::vector<Ref<ArenaInfoController>> listArena;
};
REGISTER_COMPONENT(ArenaInfoManager);

constexpr float POP_DELAY = 0.05f;

void ArenaInfoManager::Describe(Fields& f) {
    IDialogGUIPanel::Describe(f);
    f("listMapImg", listMapImg, Needed);
    f("listMapImgDis", listMapImgDis, Needed);
    f("ScrollSnap_GC", ScrollSnap_GC, Needed);
    f("Page_GC", Page_GC, Needed);
    f("contentView", contentView, Needed);
    f("ArenaInfo", ArenaInfo, Needed);
    f.Operation("ObButtonClick", [this] { ObButtonClick(); });
}

void ArenaInfoManager::Initialize() {
    while (listArena.size() < listMapImg.size())
        listArena.push_back(Instantiate(ArenaInfo, contentView)->Get<ArenaInfoController>());
    for (size_t i = 0; i < listArena.size(); ++i) {
        ArenaInfoController& page = *listArena[i];
        page.LoadArenaInfo(int(i), false);
        page.SetArenaSprite(page.isLock ? listMapImgDis.at(i) : listMapImg[i], page.isLock);
    }
    Page_GC->RefreshPage(int(listArena.size()));
}

void ArenaInfoManager::Assign(const ShownArena& news) {
    StartRoutine(*this, LoadArenaInfo(news.arena, news.reason));
    if (news.reason == ShownArena::Reached) AudioController::Instance->PlayUnlockSound();
}

Routine ArenaInfoManager::LoadArenaInfo(int current, ShownArena::Reason reason) {
    if (current < 0 || current >= int(listArena.size())) co_return;
    ScrollSnap_GC->GoTo(0, true);
    co_await NextFrame{};
    listArena[size_t(current)]->UpdateTittleArena(current, reason == ShownArena::Reached);
    if (reason == ShownArena::Moved) listArena[size_t(current)]->ShowAsMoved();
    listArena[size_t(current)]->SetArenaSprite(listMapImg[size_t(current)], true);
    for (const Ref<ArenaInfoController>& page : listArena) page->RefreshInfo();
    ScrollSnap_GC->GoTo(current);
}

void ArenaInfoManager::ShowDialog(const Callback& callback, bool) {
    IDialogGUIPanel::ShowDialog(callback, false);
    Tween::DropAll(transform());
    Tween::Scale(&object(), 1, 0.15f).From(0).Delay(POP_DELAY).Ease(Ease::OutBack);
}

void ArenaInfoManager::HideDialog(const Callback& callback, bool) {
    Tween::DropAll(transform());
    Tween::Scale(&object(), 0, 0.1f).Delay(POP_DELAY).Ease(Ease::InQuart).Then(callback);
}

void ArenaInfoManager::ObButtonClick() {
    if (!DialogController::Instance->CheckIDialogActive(DialogID)) return;
    AudioController::Instance->PlayButtonSound();
    DialogController::Instance->HideDialog({}, true);
}
