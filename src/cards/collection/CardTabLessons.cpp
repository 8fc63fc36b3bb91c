// Which card a lesson points at: one of the collection before one of the deck.
#include "cards/collection/CardTabGUIControllerNew.h"
#include "cards/collection/EquippmentSlotGUI.h"
#include "cards/collection/ScrollRectCardDesk.h"
#include "profile/PlayerData.h"

using Slot = CardTabGUIControllerNew::Slot;
using Lesson = CardTabGUIControllerNew::Lesson;

// To upgrade: the first of those with the most pieces. For the golden skin: the last that has one.
static Slot Choose(const std::vector<Slot>& views, Lesson lesson) {
    Slot best;
    for (const Slot& view : views) {
        const CharacterSoldierKind& card = view->Card();
        if (view->IsEquippment || IsEmpty(card)) continue;
        if (lesson == Lesson::GoldenSkin ? PlayerData::Instance->IsUnlockGoldenSkin(card.SoldierRace, card.SoldierClass)
                                         : !best || card.CurrentOwnedCardPieces > best->Card().CurrentOwnedCardPieces)
            best = view;
    }
    return best;
}

void CardTabGUIControllerNew::RefreshEquippmentNewLabel() {
    EquippedScrollview->SetEnabled(true);
    NewLabelsRefreshed();
    OnEnableScroll();
}

Slot CardTabGUIControllerNew::PointAtCollectionCard(Lesson lesson) {
    const Slot card = Choose(ScrollViewSlots, lesson);
    if (!card) return nullptr;
    RefreshLayout(false);
    EquippedScrollview->Reveal(*card->Get<UiRect>(), 0);
    EquippedScrollview->SetEnabled(false);
    return card;
}

Slot CardTabGUIControllerNew::RefreshCardEquipmentDeskTutorial(Lesson lesson) const {
    constexpr int FIRST_UPGRADE_PIECES = 2;
    const Slot card = Choose(EquippmentSlots, lesson);
    const bool isTooEarly =
        lesson == Lesson::Upgrade && card && card->Card().CurrentOwnedCardPieces < FIRST_UPGRADE_PIECES;
    return isTooEarly ? nullptr : card;
}
