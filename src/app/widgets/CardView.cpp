/*
 * Fills a menu card from a soldier's record. Show and ShowLocked both go through Fill, which keeps
 * the card and its cost for later questions and sets each part anew, so one view can be used for
 * card after card.
 */
#include "app/widgets/CardView.h"

#include "app/widgets/CardName.h"
#include "app/widgets/PieceBar.h"
#include "design/Cards.h"
#include "design/DesignTexts.h"
#include "design/ResourceManager.h"
#include "design/SoldierData.h"
#include "design/UnitNames.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

REGISTER_COMPONENT(CardView);

void CardView::Describe(Fields& f) {
    f("portrait", portrait_, Needed);
    f("frame", frame_, Needed);
    f("costBadge", costBadge_, Needed);
    f("cost", costText_, Needed);
    f("name", name_, Needed);
    f("padlock", padlock_, Needed);
    f("pieces", pieces_);
}

void CardView::SetPadlock(bool isShown) {
    padlock_->SetActive(isShown);
}

void CardView::Fill(const CharacterSoldierKind& card, bool isLocked) {
    card_ = card;
    cost_ = DesignHelper::GetDesignSoldierData(card).Cost;
    // A negative rarity is raised to 0 before it is turned into a name.
    const int rarity = std::max(0, DesignHelper::GetDesignSoldierRarityType(card.SoldierRace, card.SoldierClass));
    // The word ends the names of both frame and badge sprites, so each look needs a pair of them.
    const std::string look = isLocked ? "locked" : std::string(DesignHelper::GetSoldierRarityNameFromId(rarity));

    portrait_->SetSprite(ResourceManager::GetSpriteName(card.SoldierClass, false, isLocked, card.SoldierSkinType));
    frame_->SetSprite("gui_menu_card_frame_" + look);
    costBadge_->SetSprite("gui_menu_card_enegy_" + look);
    costText_->SetText(std::to_string(cost_));
    ShowCardName(*name_, card.SoldierClass);
    name_->color = costText_->color = isLocked ? Color{0.78f, 0.8f, 0.9f, 1} : Color{1, 1, 1, 1};
    SetPadlock(isLocked);
    // The bar is the one part a template may lack, so whatever concerns all cards belongs above
    // this line.
    if (!pieces_) return;
    pieces_->object().SetActive(!isLocked);
    pieces_->Show(card);
}
