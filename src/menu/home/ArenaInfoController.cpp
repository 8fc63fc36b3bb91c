/*
 * Fills one arena page and can redraw it later without loading it again. LoadArenaInfo keeps the
 * map and its card list, and RefreshInfo uses them to show the name, the trophies, the padlock and
 * the cards as the player's progress now stands. The title is set apart from that, so a refresh
 * leaves it as it was.
 */
#include "menu/home/ArenaInfoController.h"

#include "app/widgets/CardIcon.h"
#include "app/widgets/CardName.h"
#include "design/Cards.h"
#include "design/Progression.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "foundation/VellUtil.h"
#include "menu/home/MapContentSlot.h"
#include "menu/rules/MenuEntry.h"
#include "profile/Player.h"

REGISTER_COMPONENT(ArenaInfoController);

void ArenaInfoController::Describe(Fields& f) {
    f("ArenaTitle", ArenaTitle, Needed);
    f("ArenaName", ArenaName, Needed);
    f("PoinText", PoinText, Needed);
    f("arenaImg", arenaImg, Needed);
    f("Soldier", Soldier, Needed);
    f("ListSoldierView", ListSoldierView, Needed);
    f("padlock", padlock_, Needed);
    f("noCards", noCards_, Needed);
    f("celebration", celebration_, Needed);
}

void ArenaInfoController::LoadArenaInfo(int arenaId, bool isNew) {
    mapId = MINI_MAP(arenaId);
    UpdateTittleArena(arenaId, isNew);
    // The list comes first, then a view for each card, because RefreshInfo finds the views by the
    // index of the card.
    listSolInLand = ALL_AVAILABLE_CHARACTER_CARDS::GetAllCharacterAtLand(arenaId);
    while (ListSoldierView->ChildCount() < listSolInLand.size()) Instantiate(Soldier, ListSoldierView);
    FitCards();
    noCards_->SetActive(listSolInLand.empty());
    RefreshInfo();
}

// Two lines of four have room to be larger.
void ArenaInfoController::FitCards() {
    const float scale = listSolInLand.size() > 8 ? 1 : 1.25f;
    UiRect& area = *ListSoldierView->Get<UiRect>();
    // Keeps the visible area the same when the scale changes: a width of 1000 at scale 1 becomes
    // 800 at 1.25. A second call multiplies by the old scale first and arrives at 800 again.
    area.SetSize(area.Size() * area.transform().LocalScale().x / scale);
    area.transform().SetLocalScale({scale, scale, 1});
}

void ArenaInfoController::RefreshInfo() {
    ArenaName->SetText(::ArenaName(int(mapId)));
    trophyUnlock = DesignHelper::GetTroyphyExpUnlockToMap(int(mapId));
    PoinText->SetText(trophyUnlock < 0 ? "?" : VellUtil::ConvertMoney(trophyUnlock) + "+");
    // With 3 as the highest unlocked map, map 3 is open and map 4 is locked.
    isLock = Player().highestunlockedmap() < int(mapId);
    padlock_->SetActive(isLock);
    for (size_t i = 0; i < listSolInLand.size(); ++i) {
        const Object& icon = *ListSoldierView->Child(i);
        ShowCardIcon(icon, listSolInLand[i], isLock ? CardIconLook::Locked : CardIconLook::Own);
        ShowCardName(*icon.Find("Name")->Get<Label>(), listSolInLand[i].SoldierClass);
    }
}

void ArenaInfoController::UpdateTittleArena(int arenaId, bool isNew) {
    const LocalizeService& texts = *LocalizeService::Instance;
    celebration_->SetActive(isNew);
    // Arenas count from 0 but are shown from 1. This return also keeps an ordinary title from
    // being noted as an arena reached.
    if (!isNew)
        return ArenaTitle->SetText(texts.Join({texts.GetText("info_text_arena"), " ", std::to_string(arenaId + 1)}));
    ArenaTitle->SetText(texts.GetText("YOUR_NEW_ARENA"));
    MenuEntry::NoteArenaReached(arenaId);
}

// Writes the same label as UpdateTittleArena, so it has to be called after it.
void ArenaInfoController::ShowAsMoved() {
    ArenaTitle->SetText(LocalizeService::Instance->GetText("home_arena_moved"));
}

void ArenaInfoController::SetArenaSprite(std::string_view sprite, bool isMapLock) {
    arenaImg->SetSprite(sprite);
    // The padlock is not touched here, and the next RefreshInfo works out the lock anew.
    isLock = isMapLock;
}
