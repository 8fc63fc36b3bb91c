/*
 * Makes one slot per template, switches on those whose arena is unlocked, and scrolls to the
 * current one. Pages count only the slots that are switched on, so GotoMiniMap() and ArenaInView()
 * translate between page and slot in opposite directions. Every frame passes on to the slots,
 * fades the arrows and reports the arena in view.
 */
#include "menu/home/MapContentManager.h"

#include "engine/draw/Group.h"
#include "foundation/PageDots.h"
#include "menu/home/MapContentSlot.h"
#include "menu/rules/MenuEntry.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(MapContentManager);

void MapContentManager::Describe(Fields& f) {
    f("templates", templates_, Needed);
    f("ScrollViewContent", ScrollViewContent, Needed);
    f("MaskAlphaRectTransform", MaskAlphaRectTransform, Needed);
    f("ScrollSnap_GC", ScrollSnap_GC, Needed);
    f("dots", dots_, Needed);
    f("FadeImgs", FadeImgs);
    f("FadeDuration", FadeDuration);
}

void MapContentManager::Created() {
    VellGameObject::Created();
    CanvasGroupComponent = object().GetOrAdd<Group>();
}

void MapContentManager::Initialize() {
    // Slots are made once; a later call sets up the same ones again.
    if (MapSlots.empty())
        for (const Template* kind : templates_)
            MapSlots.push_back(Instantiate(kind, ScrollViewContent)->Get<MapContentSlot>());
    for (const Ref<MapContentSlot>& slot : MapSlots) slot->Initialize(MaskAlphaRectTransform, false);
    Refresh();
    CanvasGroupComponent->FadeTo(1, 0.5f).From(0).Ease(Ease::OutQuart);
}

void MapContentManager::Refresh() {
    // Comes first, because GotoMiniMap() below counts by these switches.
    for (const Ref<MapContentSlot>& slot : MapSlots)
        slot->object().SetActive(PlayerData::Instance->IsMapUnlocked(slot->MapId));
    const int pages = ScrollSnap_GC->PageCount();
    dots_->RefreshPage(pages);
    for (const Ref<Image>& arrow : FadeImgs) arrow->object().Parent()->SetActive(pages > 1);
    GotoMiniMap();
}

void MapContentManager::GotoMiniMap() {
    // With three slots of which the second is locked, the third is page 1.
    int page = 0;
    for (const Ref<MapContentSlot>& slot : MapSlots) {
        if (!slot->object().IsActiveSelf()) continue;
        if (slot->MapId == PlayerData::Instance->GetCurrentMap()) break;
        ++page;
    }
    ScrollSnap_GC->GoTo(page);
}

void MapContentManager::Update(float) {
    if (MapSlots.empty()) return;
    for (const Ref<MapContentSlot>& slot : MapSlots)
        if (slot->object().IsActiveSelf()) slot->UpdateMapContent();
    FadeObjects(ScrollSnap_GC->IsDragged());
    MenuEntry::NoteArenaInView(int(ArenaInView()));
}

MINI_MAP MapContentManager::ArenaInView() const {
    int page = ScrollSnap_GC->Page();
    // The page is counted down only at slots that are switched on, as the left test fails first
    // for the others. Page 1 thus picks the second visible slot.
    for (const Ref<MapContentSlot>& slot : MapSlots)
        if (slot->object().IsActiveSelf() && page-- == 0) return slot->MapId;
    return PlayerData::Instance->GetCurrentMap();
}

void MapContentManager::FadeObjects(bool isOut) {
    // Called every frame, so only a change of state may start a fade; otherwise it would restart
    // without end.
    if (std::exchange(IsInFadeOut, isOut) == isOut) return;
    const auto show = [this](float part) {
        for (const Ref<Image>& image : FadeImgs) image->color = {part, part, part, part};
    };
    fade_.Drop();
    fade_ = Tween::Value(isOut ? 1 : 0, isOut ? 0 : 1, FadeDuration, show).Of(*this);
    fade_.Ease(isOut ? Ease::InCubic : Ease::OutCubic);
}

void MapContentManager::SetPlayEffects(bool isPlay) {
    for (const Ref<MapContentSlot>& slot : MapSlots)
        if (slot->object().IsActiveSelf()) slot->SetPlayEffects(isPlay);
}
