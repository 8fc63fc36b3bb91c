// The cards that the player owns: pieces, levels, skins, talents, and how often they were used.
#include <algorithm>

#include "design/Cards.h"
#include "profile/ChangeProfile.h"
#include "save/StoredCard.h"

using userdata::CharacterSolderTrackingInfo;
using StoredCards = google::protobuf::RepeatedPtrField<userdata::CharacterSoldierKind>;

namespace {

// Records that name a card in the same two fields.
template <class Records>
int Find(const Records& records, SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
    for (int i = 0; i < records.size(); ++i)
        if (int(records[i].soldierrace()) == int(race) && int(records[i].soldierclass()) == int(soldierClass)) return i;
    return -1;
}

bool TakeOut(StoredCards& cards, SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
    const int place = Find(cards, race, soldierClass);
    if (place >= 0) cards.DeleteSubrange(place, 1);
    return place >= 0;
}

PlayerData::TrackingInfos Sorted(const userdata::SavedPlayerData& player,
                                 int (CharacterSolderTrackingInfo::*count)() const) {
    PlayerData::TrackingInfos infos(player.soldiertrackinginfos().begin(), player.soldiertrackinginfos().end());
    // By swaps, which decide the order of equal counts, and with it the golden cards that the shop offers.
    for (auto place = infos.begin(); place != infos.end(); ++place)
        std::iter_swap(place, std::ranges::max_element(place, infos.end(), {}, count));
    return infos;
}

}  // namespace

const PlayerData::StoredCard* PlayerData::FindCard(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const {
    const int place = Find(PlayerDataFile->equippedskintypes(), race, soldierClass);
    return place < 0 ? nullptr : &PlayerDataFile->equippedskintypes(place);
}

CharacterSoldierKind PlayerData::GetCard(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const {
    const StoredCard* const card = FindCard(race, soldierClass);
    return card != nullptr ? ReadCard(*card) : Card{race, soldierClass};
}

CharacterSoldierKind PlayerData::GetDataSoldierWithSkinAndTalents(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const {
    return {race, soldierClass, GetSoldierSkinType(race, soldierClass),
            GetDataSoldierTalentBranchIndices(race, soldierClass)};
}

void PlayerData::GetDataSoldierUpgradeCardInfo(Card& currentKind) const {
    const Card owned = GetCard(currentKind.SoldierRace, currentKind.SoldierClass);
    currentKind.CardUpgradeLevel = owned.CardUpgradeLevel;
    currentKind.CurrentOwnedCardPieces = owned.CurrentOwnedCardPieces;
}

int PlayerData::GetCurrentNumBoughtPieceOfSolder(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const {
    return GetCard(race, soldierClass).CurrentOwnedCardPieces;
}

bool PlayerData::IsMaxLevelCard(const Card& kind) const {
    const Card card = GetCard(kind.SoldierRace, kind.SoldierClass);
    return IsUnlockCard(kind) && card.CardUpgradeLevel >= DesignHelper::GetDesignSoldierMaxLevelCardUpgrade(card);
}

bool PlayerData::IsOwnedAllCardPieces(const Card& kind) const {
    const Card card = GetCard(kind.SoldierRace, kind.SoldierClass);
    return IsUnlockCard(kind) && card.CardUpgradeLevel > DesignHelper::GetDesignSoldierMaxLevelCardUpgrade(card);
}

static bool CanBeUpgraded(const CharacterSoldierKind& card) {
    return card.CardUpgradeLevel < DesignHelper::GetDesignSoldierMaxLevelCardUpgrade(card) &&
           card.CurrentOwnedCardPieces >= DesignHelper::GetDesignSoldierMaxCardPieces(card);
}

int PlayerData::CountAllUpgradableCard() const {
    return int(std::ranges::count_if(PlayerDataFile->equippedskintypes(),
                                     [](const StoredCard& card) { return CanBeUpgraded(ReadCard(card)); }));
}

bool PlayerData::UnlockCharacterCardPiece(const Card& kind, int numPiece) {
    if (numPiece <= 0) return false;
    const StoredCard* const owned = FindCard(kind.SoldierRace, kind.SoldierClass);
    if (owned != nullptr) {
        ChangePart(*owned).set_currentownedcardpieces(
            int(std::min<int64_t>(int64_t{owned->currentownedcardpieces()} + numPiece, INT32_MAX)));
    } else {
        Card card{kind.SoldierRace, kind.SoldierClass};
        card.CurrentOwnedCardPieces = numPiece - 1;
        if (IsDefaultUnlockGoldenAvatar(kind)) card.SoldierSkinType = SOLDIER_SKIN_TYPE::Golden;
        WriteCard(card, *Change().add_equippedskintypes());
        AddToNotifyUnitList(card, false);
        CardReceived(kind);
    }
    SaveAtEndOfFrame();
    return owned == nullptr;
}

void PlayerData::UnlockCharacterCard(const Card& kind) {
    const StoredCard* const owned = FindCard(kind.SoldierRace, kind.SoldierClass);
    if (owned == nullptr || IsMaxLevelCard(kind)) return;
    const Card card = ReadCard(*owned);
    ChangePart(*owned).set_currentownedcardpieces(
        std::max(0, card.CurrentOwnedCardPieces - DesignHelper::GetDesignSoldierMaxCardPieces(card)));
    ChangePart(*owned).set_cardupgradelevel(card.CardUpgradeLevel + 1);
    if (card.CardUpgradeLevel <= 1) CardReceived(card);
}

void PlayerData::AddToNotifyUnitList(const Card& kind, bool newPiece) {
    const userdata::SavedPlayerData& player = *PlayerDataFile;
    if (Find(player.newunits(), kind.SoldierRace, kind.SoldierClass) >= 0) return;
    if (newPiece) {
        if (!IsUnlockCard(kind) || !CanBeUpgraded(GetCard(kind.SoldierRace, kind.SoldierClass)) ||
            Find(player.newupgradableunits(), kind.SoldierRace, kind.SoldierClass) >= 0)
            return;
        WriteCard(kind, *Change().add_newupgradableunits());
    } else {
        WriteCard(kind, *Change().add_newunits());
    }
    CardMarked();
}

void PlayerData::RefreshNewUnitList() {
    Change().mutable_newunits()->DeleteSubrange(0, PlayerDataFile->newunits_size());
}
void PlayerData::RemoveNewUnit(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
    if (TakeOut(*Unmarked(PlayerDataFile).mutable_newunits(), race, soldierClass)) SavePlayerData();
}
void PlayerData::RemoveNewUpgradableUnit(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
    if (TakeOut(*Unmarked(PlayerDataFile).mutable_newupgradableunits(), race, soldierClass)) SavePlayerData();
}
CharacterSoldierKind PlayerData::GetNewUnit() const {
    const StoredCards& cards = PlayerDataFile->newunits();
    return cards.empty() ? Card{} : ReadCard(cards[cards.size() - 1]);
}

bool PlayerData::IsDefaultUnlockGoldenAvatar(const Card& kind) {
    return std::ranges::any_of(ALL_AVAILABLE_CHARACTER_CARDS::DEFAULT_UNLOCK_GOLDEN_CHARACTERS,
                               [&](const Card& card) { return card.IsSameCard(kind); });
}
bool PlayerData::IsHaveSoldierWithGoldenEquipped() const {
    return std::ranges::any_of(PlayerDataFile->equippedskintypes(), [](const StoredCard& card) {
        return card.soldierrace() != userdata::NONE_RACE && card.soldierclass() != userdata::NONE_CLASS &&
               card.soldierskintype() == userdata::GOLDEN;
    });
}
bool PlayerData::IsUnlockGoldenSkin(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const {
    return Find(PlayerDataFile->unlockgoldenskintypes(), race, soldierClass) >= 0;
}
SOLDIER_SKIN_TYPE PlayerData::GetSoldierSkinType(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const {
    return GetCard(race, soldierClass).SoldierSkinType;
}
void PlayerData::ChangeDataSoldierSkin(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, SOLDIER_SKIN_TYPE skinType) {
    const StoredCard* const card = FindCard(race, soldierClass);
    if (card == nullptr || int(card->soldierskintype()) == int(skinType)) return;
    ChangePart(*card).set_soldierskintype(static_cast<userdata::SOLDIER_SKIN_TYPE>(skinType));
}

TalentBranchIndices PlayerData::GetDataSoldierTalentBranchIndices(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const {
    const StoredCard* const card = FindCard(race, soldierClass);
    return card != nullptr ? getTalentBranchIndices(*card) : TalentBranchIndices{};
}
void PlayerData::UnlockTalentTreeForSoldier(SOLDIER_RACE race, SOLDIER_CLASS soldierClass,
                                            const TalentBranchIndices& branches) {
    const StoredCard* const card = FindCard(race, soldierClass);
    if (card != nullptr) SetTalentBranchIndices(ChangePart(*card), branches);
}

CharacterSolderTrackingInfo& PlayerData::TrackingInfo(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
    userdata::SavedPlayerData& player = Change();
    if (player.soldiertrackinginfos_size() > int(ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS.size()))
        player.mutable_soldiertrackinginfos()->DeleteSubrange(0, player.soldiertrackinginfos_size());
    const int place = Find(player.soldiertrackinginfos(), race, soldierClass);
    if (place >= 0) return *player.mutable_soldiertrackinginfos(place);
    CharacterSolderTrackingInfo& info = *player.add_soldiertrackinginfos();
    info.set_soldierrace(static_cast<userdata::SOLDIER_RACE>(race));
    info.set_soldierclass(static_cast<userdata::SOLDIER_CLASS>(soldierClass));
    return info;
}
void PlayerData::IncreaseNumPickOfSoldier(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
    CharacterSolderTrackingInfo& info = TrackingInfo(race, soldierClass);
    info.set_totalpicktobattle(info.totalpicktobattle() + 1);
}
void PlayerData::IncreaseNumDeployOfSoldier(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
    CharacterSolderTrackingInfo& info = TrackingInfo(race, soldierClass);
    info.set_totaldeploy(info.totaldeploy() + 1);
}
void PlayerData::IncreaseUsingUnit(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int count) {
    if (soldierClass == SOLDIER_CLASS::NoneClass) return;
    const int place = Find(PlayerDataFile->usageunits(), race, soldierClass);
    userdata::PlayerUsageUnit& usage = place < 0 ? *Change().add_usageunits() : *Change().mutable_usageunits(place);
    usage.set_soldierrace(int(race));
    usage.set_soldierclass(int(soldierClass));
    usage.set_numberusage(place < 0 ? 1 : usage.numberusage() + count);
}
PlayerData::TrackingInfos PlayerData::GetMostPickSoldiers() const {
    return Sorted(*PlayerDataFile, &CharacterSolderTrackingInfo::totalpicktobattle);
}
PlayerData::TrackingInfos PlayerData::GetMostDeploySoldiers(int numSoldier) const {
    TrackingInfos infos = Sorted(*PlayerDataFile, &CharacterSolderTrackingInfo::totaldeploy);
    infos.resize(std::min(infos.size(), size_t(std::max(0, numSoldier))));
    return infos;
}

bool PlayerData::CompareWithNewRotationHeroes(const std::vector<Card>& rotationHeroes) const {
    const StoredCards& known = PlayerDataFile->rotationheroes();
    return std::ranges::any_of(rotationHeroes, [&](const Card& hero) {
        return std::ranges::none_of(
            known, [&](const StoredCard& card) { return int(card.soldierclass()) == int(hero.SoldierClass); });
    });
}
void PlayerData::UpdateNewRotationHeroes(const std::vector<Card>& rotationHeroes) {
    for (int i = 0; i < PlayerDataFile->rotationheroes_size(); ++i)
        WriteCard(size_t(i) < rotationHeroes.size() ? rotationHeroes[size_t(i)] : Card{},
                  *Change().mutable_rotationheroes(i));
}

static std::vector<CharacterSoldierKind> Team(std::vector<CharacterSoldierKind> cards) {
    constexpr size_t WITH_TITANS = 12;
    cards.resize(WITH_TITANS);
    return cards;
}
using enum SOLDIER_RACE;
using enum SOLDIER_CLASS;
std::vector<CharacterSoldierKind> PlayerData::GetTutorialDesignOriginalTeam() {
    return Team({{Human, Swordman}, {Human, Giant}, {Human, Gunner}, {Elf, Huntress}, {Human, Cavalry}});
}
std::vector<CharacterSoldierKind> PlayerData::GetTutorialDesigBattle3Team() {
    return Team({{Human, Swordman}, {Human, Giant}, {Human, Cavalry}, {Elf, Huntress}, {Human, Gunner}});
}
std::vector<CharacterSoldierKind> PlayerData::GetDebugTeam() {
    return Team({{Spell, FrozenField}, {Human, Giant}, {Human, Cavalry}, {Elf, Huntress}, {Human, Gunner}});
}
