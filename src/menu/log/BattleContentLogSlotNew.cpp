/*
 * Turns one saved battle into a row of two halves, the player's own and the opponent's, each given
 * its name, stars and medal before its cards. The row keeps the save's id for the replay and the
 * time of the battle, from which Update writes the age text anew. A touch on the watch button
 * stores the scroll position and then starts the replay.
 */
#include "menu/log/BattleContentLogSlotNew.h"

#include "app/audio/AudioController.h"
#include "app/widgets/CardIcon.h"
#include "design/Cards.h"
#include "design/Ranks.h"
#include "design/ResourceManager.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "foundation/OthersWords.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/TimeService.h"
#include "menu/MenuController.h"
#include "menu/rules/BattleAge.h"
#include "save/userdata.pb.h"

REGISTER_COMPONENT(BattleLogSide);
REGISTER_COMPONENT(BattleContentLogSlotNew);

// Each side is judged by its own stars alone: 3 against 1 marks one winner, 1 against 1 marks
// none.
constexpr int STARS_TO_WIN = 2;

static bool IsCollectible(const CharacterSoldierKind& card) {
    return std::ranges::any_of(ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS,
                               [&](const CharacterSoldierKind& known) { return known.IsSameCard(card); });
}

void BattleLogSide::Describe(Fields& f) {
    f("name", name_, Needed);
    f("medal", medal_, Needed);
    f("stars", stars_, Needed);
    f("cards", cards_, Needed);
    f("winMark", winMark_, Needed);
    f("sparkles", sparkles_, Needed);
    f("mask", mask_, Needed);
    f("SoldierRef", SoldierRef, Needed);
    f("isEnemy", isEnemy_);
}

void BattleLogSide::ShowPlayer(std::string_view name, int stars, int trophies) {
    const bool hasWon = stars >= STARS_TO_WIN;
    name_->SetText(name);
    winMark_->SetActive(hasWon);
    sparkles_->SetActive(hasWon);
    mask_->SetActive(!hasWon);
    // Stars beyond the available children are dropped, so 5 stars on 3 children light 3. Stars are
    // lit here but not put out, which relies on a freshly made row.
    for (int i = 0; i < std::min(stars, int(stars_->ChildCount())); ++i)
        stars_->Child(size_t(i))->Get<Image>()->SetSprite("StarAvailable");
    const DesignHelper::RankInfo rank = DesignHelper::GetDesignRankInfoFromTrophyExp(trophies);
    medal_->SetSprite(ResourceManager::GetRankMedalFromAtlas(rank.rankId, rank.rankLevel));
}

// The lists come from a file, and in part from the other player. Their last entry is no card of the deck.
void BattleLogSide::ShowCards(Numbers races, Numbers classes, Numbers skins) {
    const size_t entries = std::min({races.size(), classes.size(), skins.size()});
    // Lists of 9, 9 and 7 numbers give 7 entries, of which 0 to 5 are read. Adding 1 to i, rather
    // than taking 1 from the unsigned entries, keeps an empty list from wrapping round. The deck
    // limit counts icons made, so a skipped card takes no place.
    for (size_t i = 0; i + 1 < entries && cards_->ChildCount() < PLAYER_SCENE_DATA::DECK_MAX_CARD; ++i) {
        const CharacterSoldierKind card{SOLDIER_RACE(races[i]), SOLDIER_CLASS(classes[i]), SOLDIER_SKIN_TYPE(skins[i])};
        // The casts above accept any number; this check keeps an entry that matches no known card
        // from becoming an icon.
        if (!IsCollectible(card)) continue;
        ShowCardIcon(*Instantiate(SoldierRef, cards_), card, isEnemy_ ? CardIconLook::Enemy : CardIconLook::Own);
    }
}

void BattleContentLogSlotNew::Describe(Fields& f) {
    f("mine", mine_, Needed);
    f("enemy", enemy_, Needed);
    f("DateTimeTxt", DateTimeTxt, Needed);
    f.Operation("OnWatchBtnTouch", [this] { OnWatchBtnTouch(); });
}

void BattleContentLogSlotNew::Initialize(const userdata::SavedBattleResultData& data) {
    // The spans only view the numbers inside data, so they must not outlive it.
    const auto all = [](const auto& list) { return BattleLogSide::Numbers(list.data(), size_t(list.size())); };
    SlotID = data.savegameid();
    mine_->ShowPlayer(data.homename(), data.homeclientscores(), data.hometrophy());
    mine_->ShowCards(all(data.homeclientraces()), all(data.homeclientclasses()), all(data.homeskintypes()));
    enemy_->ShowPlayer(OthersWords::NameInBattle(data.clientname()), data.clientscores(), data.clienttrophy());
    enemy_->ShowCards(all(data.clientraces()), all(data.clientclasses()), all(data.clientskintypes()));
    foughtAt_ = data.creationtime();
    // Writes the age at once, so the row does not wait for its first frame.
    Update(0);
}

void BattleContentLogSlotNew::Update(float) {
    DateTimeTxt->SetText(GetDatetimeString(foughtAt_, TimeService::GetCurrentTimeStamp()));
}

void BattleContentLogSlotNew::OnWatchBtnTouch() {
    AudioController::Instance->PlayButtonSound();
    PLAYER_SCENE_DATA::BATTLE_LOG_SCROLLVIEW_OFFSET = Clamp01(object().GetInParents<ScrollView>()->Position().y);
    MenuController::Instance->PlayPreviousVideo(SlotID);
}
