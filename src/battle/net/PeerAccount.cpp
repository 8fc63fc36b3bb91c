#include "battle/net/PeerAccount.h"

#include <algorithm>
#include <span>

#include "battle/net/CommandValues.h"
#include "battle/sim/BattlefieldLayout.h"
#include "battle/sim/KingdomGrowth.h"
#include "battle/units/TitanSpawnController.h"
#include "design/DesignHelper.h"
#include "foundation/BattleSetup.h"
#include "foundation/PreDefinePosition.h"

// What he has played while his line was silent comes all at once.
constexpr float LONGEST_SILENCE = 12;

PeerAccount::PeerAccount(KingdomJoin join) : join_(std::move(join)), stamina_(join_.clientID, 1, 0, 0, 1) {
    SetMeter();
}

int PeerAccount::Level() const {
    return std::min(1 + levelUps_, GAME_SETTING::MAX_LEVEL);
}

void PeerAccount::SetMeter() {
    const Ser_OverallParameters overall = DesignHelper::GetDesignOverall(Level());
    const float unheard = LONGEST_SILENCE / overall.StaminaRegenerate * overall.StaminaOneRound;
    stamina_.Upgrade(Level(), float(overall.MaxStamina) + unheard, overall.StaminaOneRound, overall.StaminaRegenerate);
}

void PeerAccount::Update(float dt) {
    clock_ += dt;
    if (clock_ < START_SCREEN) return;
    stamina_.StartRunning();
    stamina_.UpdateStamina(dt);
}

void PeerAccount::UpdateSquads(float dt) {
    for (Deeds* deeds : {&calls_, &summons_, &bombs_}) deeds->Update(dt);
    for (Squad& squad : squads_)
        if ((squad.secondsToReach -= dt) <= 0) strength_ += squad.strengthPerSecond * dt;
}

// ---- cards ----

static std::string Names(std::span<const CharacterSoldierKind> cards) {
    std::string names;
    for (const CharacterSoldierKind& card : cards)
        names += std::string(names.empty() ? "" : " ") += NameOf(card.SoldierClass);
    return names;
}

// A played card goes behind those that wait.
bool PeerAccount::IsInHand(size_t slot) const {
    constexpr size_t DECK = size_t(DeckLimits::DECK_MAX_CARD);
    const auto cards =
        std::count_if(join_.cards.begin(), join_.cards.begin() + DECK,
                      [](const CharacterSoldierKind& card) { return card.SoldierClass != SOLDIER_CLASS::NoneClass; });
    const auto since = std::find(played_.rbegin(), played_.rend(), slot) - played_.rbegin();
    return since == std::ssize(played_) || since >= cards - DeckLimits::GAME_PLAY_DECK_CARD_NUM;
}

Fault PeerAccount::Deploy(const Values::SpawnArmy& spawn, bool otherWallStands) {
    if (clock_ < START_SCREEN) return "before the fight";
    const auto isMeant = [&](const CharacterSoldierKind& card) {
        return card.SoldierRace == spawn.race && card.SoldierClass == spawn.soldierClass;
    };
    const bool isTitan = spawn.race == SOLDIER_RACE::Titan;
    const auto titan = std::ranges::find_if(titans_, isMeant);
    const std::span deck = std::span(join_.cards).first(size_t(DeckLimits::DECK_MAX_CARD));
    const auto ofDeck = std::ranges::find_if(deck, isMeant);
    if (isTitan ? titan == titans_.end() : ofDeck == deck.end())
        return FaultOf("not his card", {NameOf(spawn.soldierClass), "of", Names(isTitan ? std::span(titans_) : deck)});
    const size_t slot = isTitan ? join_.cards.size() : size_t(ofDeck - deck.begin());
    if (!isTitan && !IsInHand(slot)) return FaultOf("not in his hand", {NameOf(spawn.soldierClass)});
    const int cardLevel = std::max(isTitan ? join_.playerLevel : ofDeck->CardUpgradeLevel, 1);
    if (spawn.level > Level() || spawn.cardUpgradeLevel > cardLevel)
        return FaultOf("not his level",
                       {spawn.level, "with card level", spawn.cardUpgradeLevel, "of", Level(), "with", cardLevel});

    const Ser_Soldier record = RecordOf(spawn);
    constexpr float ROUNDING = 0.001f;
    const Vec2 place{join_.isHost ? spawn.position.x : -spawn.position.x, spawn.position.y};  // as he sees it
    const Vec2 nearest =
        record.SpawnMaxField ? place : BattlefieldLayout::Get().NearestDeployPlace(place, otherWallStands);
    if (Distance(nearest, place) > ROUNDING)
        return FaultOf("not his ground", {place.x, place.y, "instead of", nearest.x, nearest.y});
    const float left = stamina_.GetCurrentStamina() - float(record.Cost);
    if (left < -STAMINA_MARGIN)
        return FaultOf("he cannot pay",
                       {NameOf(spawn.soldierClass), "for", record.Cost, "of", stamina_.GetCurrentStamina()});

    stamina_.SetCurrentStamina(left);
    played_.push_back(slot);
    if (isTitan) titans_.erase(titan);
    AddSquad(record, place);
    if (CallsOthers(record))
        for (Deeds* deeds : {&calls_, &summons_}) deeds->Add(record.Cooldown);
    return {};
}

Fault PeerAccount::Call() {
    return calls_.Take() ? "" : "nobody can call so often";
}

void PeerAccount::Bury(SOLDIER_CLASS fallen) {
    if (fallen == SOLDIER_CLASS::BombShip) ++flocks_.left;
}

Fault PeerAccount::Summon(const Values::SpawnArmy& spawn) {
    const SOLDIER_CLASS summoner = DesignHelper::GetCardOfUnit(spawn.soldierClass);
    const auto card = std::ranges::find(join_.cards, summoner, &CharacterSoldierKind::SoldierClass);
    Deeds& calls = summoner == SOLDIER_CLASS::BombShip ? flocks_ : summons_;
    if (summoner == spawn.soldierClass || card == join_.cards.end() || !calls.Take()) return "nobody has called them";
    AddSquad(RecordOf(spawn), {join_.isHost ? spawn.position.x : -spawn.position.x, spawn.position.y});
    return {};
}

Ser_Soldier PeerAccount::RecordOf(const Values::SpawnArmy& squad) const {
    CharacterSoldierKind unit{.SoldierRace = squad.race, .SoldierClass = squad.soldierClass};
    const SOLDIER_CLASS card = DesignHelper::GetCardOfUnit(squad.soldierClass);
    const auto ofDeck = std::ranges::find(join_.cards, card, &CharacterSoldierKind::SoldierClass);
    if (ofDeck != join_.cards.end()) unit.TalentBranchSelectedIndices = ofDeck->TalentBranchSelectedIndices;
    unit.CardUpgradeLevel = squad.cardUpgradeLevel;
    return ArmyBattleGameUtil::RecordInBattle(unit, squad.level, join_.playerLevel);
}

// ---- level-ups ----

// At the last level each further one costs as much as the one that led there.
static int PointsOfLevelUp(int levelUpsBefore) {
    return DesignHelper::GetDesignOverall(std::min(1 + levelUpsBefore, GAME_SETTING::MAX_LEVEL - 1)).PointToNextUpgrade;
}

bool PeerAccount::CanRise(int levels, int points) const {
    for (int before = levelUpsExecuted_; before < levelUps_ + levels; ++before) points -= PointsOfLevelUp(before);
    return points >= 0;
}

Fault PeerAccount::LevelUp(int points) {
    if (!CanRise(1, points + POINT_MARGIN)) return FaultOf("too few points", {points, "for level", Level() + 1});

    const float before = stamina_.GetStaminaPerSecond();
    ++levelUps_;
    SetMeter();
    // He has risen before we hear of it, and has had more since.
    stamina_.SetCurrentStamina(stamina_.GetCurrentStamina() +
                               LONGEST_SILENCE * (stamina_.GetStaminaPerSecond() - before));
    if (DeckLimits::IS_PLAY_TITAN_TYPE_B)
        titans_.push_back({.SoldierRace = SOLDIER_RACE::Titan,
                           .SoldierClass = TitanSpawnController::GetTitanSoldierClass(join_.miniMap, Level())});
    return {};
}

// ---- blows at buildings ----

bool PeerAccount::CanHaveHitPoints(int all, bool isCastle) const {
    for (int level = 1; level <= GAME_SETTING::MAX_LEVEL; ++level) {
        const Ser_Pillar record = isCastle ? DesignHelper::GetDesignPillarMain(level, join_.playerLevel)
                                           : DesignHelper::GetDesignPillarWall(level, join_.playerLevel);
        if (all == HitPointsOf(record)) return true;
    }
    return false;
}

// Not what a squad will do, but more than any can: buffs, talents, several buildings at once.
void PeerAccount::AddSquad(const Ser_Soldier& record, Vec2 place) {
    constexpr float GENEROSITY = 3, SHORTEST_ROUND = 0.25f, FASTEST = 2;
    constexpr int WEAKEST = 40;
    const CharacterCardUpgradeData& card = record.CardUpgradeData;
    const int blow = std::max({record.MaxDamage + card.AddDamage, record.Area_Damage + card.AddAreaDamage, WEAKEST});
    const float strength = GENEROSITY * float(blow * std::max(record.Size, 1));
    const float round = std::max(record.Attack_Speed - card.ReduceAtkSpeed + record.AttackFrames, SHORTEST_ROUND);
    const float way = PRE_DEFINE_POSITION::RED_WALL_POS_X - 1 - place.x - record.Range;
    strength_ += strength;
    if (record.JobClass == SOLDIER_CLASS::Balloon) bombs_.Add(round);
    squads_.push_back({record.Speed > 0 ? std::max(way, 0.0f) / record.Speed / FASTEST : 0, strength / round});
}

Fault PeerAccount::Strike(const Values::Blow& blow) {
    if (float(blow.power) > strength_)
        return FaultOf("no squad strikes so hard", {NameOf(blow.soldierClass), "with", blow.power, "of", strength_});
    // Achievements count each bomb.
    if (blow.soldierClass == SOLDIER_CLASS::Balloon && !bombs_.Take()) return "nobody can bomb so often";
    strength_ -= float(blow.power);
    return {};
}
