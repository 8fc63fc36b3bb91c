#include "HandPlayer.h"

#include "battle/sim/HeadlessBattle.h"
#include "battle/units/TitanSpawnController.h"
#include "design/DesignHelper.h"
#include "foundation/BattleSetup.h"

constexpr size_t HAND = size_t(DeckLimits::GAME_PLAY_DECK_CARD_NUM);

KingdomJoin HandPlayer::Anybody(Random& random) {
    KingdomJoin player;
    player.name = "Anybody";
    player.cards = RandomDeck(random);
    player.playerLevel = random.Int(1, GAME_SETTING::MAX_PLAYER_LEVEL + 1);
    player.miniMap = MINI_MAP(random.Int(0, int(EnumNames<MINI_MAP>::All().size())));
    for (CharacterSoldierKind& card : std::span(player.cards).first(size_t(DeckLimits::DECK_MAX_CARD))) {
        card.CardUpgradeLevel = random.Int(1, GAME_SETTING::CARD_UPGRADE_MAX_LEVEL + 1);
        card.SoldierSkinType = SOLDIER_SKIN_TYPE(random.Int(0, int(EnumNames<SOLDIER_SKIN_TYPE>::All().size())));
        for (size_t talent = 1; talent < 3; ++talent) card.TalentBranchSelectedIndices[talent] = random.Int(0, 3);
    }
    return player;
}

HandPlayer::HandPlayer(HeadlessPeer& peer, uint64_t seed) : peer_(peer), random_(seed) {
    for (const CharacterSoldierKind& card : peer.Player().cards)
        if (card.SoldierClass != SOLDIER_CLASS::NoneClass) cards_.push_back(card);
}

void HandPlayer::Step() {
    if (!peer_.HasStarted() || peer_.End()) return;
    if (peer_.CanUpgrade()) {
        peer_.Upgrade();
        const SOLDIER_CLASS titan = TitanSpawnController::GetTitanSoldierClass(peer_.Player().miniMap, peer_.Level());
        const auto next = cards_.begin() + ptrdiff_t(std::min(HAND, cards_.size()));
        cards_.insert(next, {.SoldierRace = SOLDIER_RACE::Titan, .SoldierClass = titan});
        return;
    }
    const size_t slot = size_t(random_.Int(0, int(std::min(HAND, cards_.size()))));
    const CharacterSoldierKind card = cards_[slot];
    if (!Play(card) || cards_.size() <= HAND) return;
    cards_[slot] = cards_[HAND];
    cards_.erase(cards_.begin() + ptrdiff_t(HAND));
    if (card.SoldierRace != SOLDIER_RACE::Titan) cards_.push_back(card);
}

bool HandPlayer::Play(const CharacterSoldierKind& card) {
    const BattlefieldLayout& layout = BattlefieldLayout::Get();
    const auto ofHost = [&](Vec2 place) { return peer_.Player().isHost ? place : Vec2{-place.x, place.y}; };
    if (card.SoldierClass == SOLDIER_CLASS::TheDeath) {
        const std::optional<HeadlessPeer::Prey> prey = peer_.AnyPrey();
        return prey && peer_.Deploy(card, prey->place, prey->teamID, prey->soldierID);
    }
    const Rect field = layout.field;
    Vec2 place{random_.Real(field.x, field.xMax()), random_.Real(field.y, field.yMax())};
    if (!DesignHelper::GetDesignSoldierData(card).SpawnMaxField)
        place = layout.NearestDeployPlace(place, peer_.OtherWallStands());
    return peer_.Deploy(card, ofHost(place));
}
