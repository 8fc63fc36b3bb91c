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
    silence_ = std::min(silence_ + dt, LONGEST_SILENCE);
    lateness_ = std::max(lateness_ - dt, silence_);
    const float unheard = (LONGEST_SILENCE - lateness_) * stamina_.GetStaminaPerSecond();
    stamina_.SetCurrentStamina(std::min(stamina_.GetCurrentStamina(), stamina_.GetMaxStamina() - unheard));
}

// And is gone.
static bool StrikesOnce(SOLDIER_CLASS kind) {
    using enum SOLDIER_CLASS;
    return kind == BombBat || kind == BombShipMinion || kind == CannonBall;
}

void PeerAccount::UpdateSquads(float dt) {
    constexpr float SAVED_ROUNDS = 2;
    for (Deeds* deeds : {&calls_, &summons_, &bombs_}) deeds->Update(dt);
    for (auto& [kind, strength] : strength_)
        strength.left = std::min(strength.left + strength.perSecond * dt, strength.most);
    std::erase_if(squads_, [&](Squad& squad) {
        if ((squad.secondsToReach -= dt) > 0) return false;
        Strength& strength = strength_[squad.kind];
        strength.left += squad.blows;
        strength.most += squad.blows * SAVED_ROUNDS;
        if (!StrikesOnce(squad.kind)) strength.perSecond += squad.blows / squad.round;
        return true;
    });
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
    const Vec2 place = OwnView(spawn.position);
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
    PutDown(spawn);
    return {};
}

Fault PeerAccount::Call() {
    return calls_.Take() ? "" : "nobody can call so often";
}

void PeerAccount::Bury(SOLDIER_CLASS fallen) {
    if (fallen == SOLDIER_CLASS::BombShip) ++flocks_.left;
}

Fault PeerAccount::Summon(const Values::SpawnArmy& spawn, bool otherWallStands) {
    const SOLDIER_CLASS summoner = DesignHelper::GetCardOfUnit(spawn.soldierClass);
    const auto card = std::ranges::find(join_.cards, summoner, &CharacterSoldierKind::SoldierClass);
    Deeds& calls = summoner == SOLDIER_CLASS::BombShip ? flocks_ : summons_;
    if (summoner == spawn.soldierClass || card == join_.cards.end() || calls.left < 1) return "nobody has called them";
    const int cardLevel = std::max(card->CardUpgradeLevel, 1);
    if (spawn.level > Level() || spawn.cardUpgradeLevel > cardLevel)
        return FaultOf("not their level",
                       {spawn.level, "with card level", spawn.cardUpgradeLevel, "of", Level(), "with", cardLevel});
    if (otherWallStands && OwnView(spawn.position).x > PRE_DEFINE_POSITION::RED_WALL_POS_X) return "behind the wall";
    calls.Take();
    PutDown(spawn);
    return {};
}

Vec2 PeerAccount::OwnView(Vec3 hostsPlace) const {
    return {join_.isHost ? hostsPlace.x : -hostsPlace.x, hostsPlace.y};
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
    stamina_.SetCurrentStamina(stamina_.GetCurrentStamina() + lateness_ * (stamina_.GetStaminaPerSecond() - before));
    if (DeckLimits::IS_PLAY_TITAN_TYPE_B)
        titans_.push_back({.SoldierRace = SOLDIER_RACE::Titan,
                           .SoldierClass = TitanSpawnController::GetTitanSoldierClass(join_.miniMap, Level())});
    return {};
}

// ---- blows at buildings ----

int PeerAccount::HitPoints(bool isCastle) const {
    return HitPointsOf(isCastle ? DesignHelper::GetDesignPillarMain(Level(), join_.playerLevel)
                                : DesignHelper::GetDesignPillarWall(Level(), join_.playerLevel));
}

// Not what a squad will do, but more than any can: buffs, talents, several buildings at once.
static float GenerosityTo(SOLDIER_CLASS kind) {
    switch (kind) {
        // They strike several times in a round, or harder each time.
        case SOLDIER_CLASS::BombShip:
        case SOLDIER_CLASS::Core:
        case SOLDIER_CLASS::Fletcher:
        case SOLDIER_CLASS::Spearman:
        case SOLDIER_CLASS::Void: return 5;
        case SOLDIER_CLASS::Helicopter: return 15;
        default: return 2;
    }
}

void PeerAccount::PutDown(const Values::SpawnArmy& spawn) {
    constexpr float SHORTEST_ROUND = 0.25f, FASTEST = 6;  // riders, and a dragon's sparks
    const Ser_Soldier record = RecordOf(spawn);
    const int size = std::max(record.Size, 1);
    if (CallsOthers(record))
        for (Deeds* deeds : {&calls_, &summons_}) deeds->Add(size, record.Cooldown);
    const CharacterCardUpgradeData& card = record.CardUpgradeData;
    const float round = std::max(record.Attack_Speed - card.ReduceAtkSpeed + record.AttackFrames, SHORTEST_ROUND);
    if (record.JobClass == SOLDIER_CLASS::Balloon) bombs_.Add(size, round);
    if (!record.Target_Types.Contains(SOLDIER_TYPE::TOWER)) return;
    const int blow = std::max(record.MaxDamage + card.AddDamage, record.Area_Damage + card.AddAreaDamage);
    const float way = PRE_DEFINE_POSITION::RED_WALL_POS_X - 1 - OwnView(spawn.position).x - record.Range;
    squads_.push_back({record.JobClass, record.Speed > 0 ? std::max(way, 0.0f) / record.Speed / FASTEST : 0,
                       GenerosityTo(record.JobClass) * float(blow * size), round});
}

Fault PeerAccount::Strike(const Values::Blow& blow) {
    float& strength = strength_[blow.soldierClass].left;
    if (float(blow.power) > strength)
        return FaultOf("no squad strikes so hard", {NameOf(blow.soldierClass), "with", blow.power, "of", strength});
    // Achievements count each bomb.
    if (blow.soldierClass == SOLDIER_CLASS::Balloon && !bombs_.Take()) return "nobody can bomb so often";
    strength -= float(blow.power);
    return {};
}
