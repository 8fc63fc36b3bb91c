/*
 * Drives a whole match from one process. The left side acts through its HeadlessPeer, which pays
 * from its own meter and sends commands; the right side's inputs are checked here against the
 * match's kingdom and then executed on the same network controller. The constructor can join the
 * right side, StartFight steps until the left kingdom's meter runs, and squads are then deployed
 * between steps. The deck functions fill the settings, and CarelessPlayer feeds either side with
 * random moves.
 */
#include "battle/sim/HeadlessBattle.h"

#include <cassert>
#include <stdexcept>

#include "battle/sim/UnitFactory.h"
#include "design/DesignHelper.h"
#include "engine/core/Text.h"

// Takes the first race, in the order of the enum, that has a unit kind of this class, so a class
// listed under two races gets the earlier one.
SOLDIER_RACE RaceOf(SOLDIER_CLASS soldierClass) {
    for (const EnumName& race : EnumNames<SOLDIER_RACE>::All())
        if (HasUnitKind(SOLDIER_RACE(race.value), soldierClass)) return SOLDIER_RACE(race.value);
    return SOLDIER_RACE::NoneRace;
}

// Splits at spaces and commas. "Swordman, Axe:5" with cardLevel 1 gives slot 0 Swordman at level
// 1; the space after the comma makes an empty entry that is skipped; slot 1 becomes Axe at level
// 5. Slots without a name keep their defaults.
Deck DeckOf(std::string_view names, int cardLevel) {
    Deck deck;
    for (size_t slot = 0, start = 0; start < names.size();) {
        const size_t end = std::min(names.find_first_of(" ,", start), names.size());
        const std::string_view entry = names.substr(start, end - start);
        start = end + 1;
        if (entry.empty()) continue;
        const size_t colon = std::min(entry.find(':'), entry.size());
        const std::optional<SOLDIER_CLASS> soldierClass = FromName<SOLDIER_CLASS>(entry.substr(0, colon));
        if (!soldierClass) throw std::invalid_argument("no unit is called " + std::string(entry));
        if (RaceOf(*soldierClass) == SOLDIER_RACE::NoneRace)
            throw std::invalid_argument("no file of battle/units has a UnitKind line for " + std::string(entry));
        // Tested before the write, so one name too many throws instead of writing past the array.
        if (slot == deck.size()) throw std::invalid_argument("a deck has at most " + std::to_string(slot) + " cards");
        deck[slot].SoldierRace = RaceOf(*soldierClass);
        deck[slot].SoldierClass = *soldierClass;
        deck[slot].CardUpgradeLevel =
            colon == entry.size() ? cardLevel : ::Text::ToInt(entry.substr(colon + 1)).value_or(cardLevel);
        ++slot;
    }
    return deck;
}

// Each pick is erased from the candidates, which keeps the eight cards different; there must be at
// least eight candidates to begin with.
Deck RandomDeck(Random& random) {
    std::vector<SOLDIER_CLASS> cards;
    for (const EnumName& card : EnumNames<SOLDIER_CLASS>::All()) {
        const SOLDIER_RACE race = RaceOf(SOLDIER_CLASS(card.value));
        const bool isSummoned = card.name.ends_with("Minion");
        if (race != SOLDIER_RACE::NoneRace && race != SOLDIER_RACE::Titan && !isSummoned)
            cards.push_back(SOLDIER_CLASS(card.value));
    }
    Deck deck;
    for (size_t i = 0; i < 8; ++i) {
        const auto picked = cards.begin() + random.Int(0, int(cards.size()));
        deck[i].SoldierClass = *picked;
        deck[i].SoldierRace = RaceOf(*picked);
        cards.erase(picked);
    }
    return deck;
}

static KingdomJoin JoinOf(const HeadlessBattle::Settings& settings, Side side) {
    KingdomJoin join;
    join.clientID = HeadlessBattle::CLIENT_IDS[int(side)];
    join.name = side == Side::Left ? "Left" : "Right";
    join.announce = "The field is ours";
    join.playerLevel = settings.playerLevels[size_t(side)];
    join.cards = settings.decks[size_t(side)];
    return join;
}

HeadlessBattle::HeadlessBattle(const Settings& settings)
    : settings_(settings), peer(JoinOf(settings, Side::Left), {.mode = settings.mode, .seed = settings.seed}) {
    const std::string ai(CLIENT_IDS[1]);
    peer.network.OnReceiveMessageFromServer("0 " + ai + " 100000");
    if (!settings.hasRightSide) return;
    // The join goes first, so that READY finds a kingdom to give its name to.
    const std::vector<std::string> join = JoinOf(settings, Side::Right).Write(false);
    peer.network.ExecuteInput(COMMAND_ID::NEW_KINGDOM_JOIN, std::vector<Parameter>(join.begin(), join.end()));
    peer.network.ExecuteInput(COMMAND_ID::READY, {ai, "Right"});
}

HeadlessBattle::~HeadlessBattle() = default;

void HeadlessBattle::Step(float updateTime) {
    // Taken before the peer steps: the right side's READY_TO_FIGHT then goes out once, in the very
    // step in which the peer starts.
    const bool hadStarted = peer.HasStarted();
    peer.Step(updateTime);
    seconds_ += updateTime;
    if (settings_.hasRightSide && peer.HasStarted() && !hadStarted)
        peer.network.ExecuteInput(COMMAND_ID::READY_TO_FIGHT, {CLIENT_IDS[1]});
}

// The peer's own start is not enough: its READY_TO_FIGHT still has to reach the match, which shows
// when the left kingdom's stamina runs.
void HeadlessBattle::StartFight() {
    while (!peer.HasStarted() || !Kingdom(Side::Left).StaminaManager.Running) {
        assert(seconds_ < 30);
        Step();
    }
}

void HeadlessBattle::RunFor(float seconds) {
    // Half a frame of slack absorbs rounding. One second from 0 ends at about 0.992, so step 60 is
    // the last; without the slack, a sum just under 1 would add a step 61.
    for (const double end = seconds_ + seconds - BATTLE_FRAME / 2; seconds_ < end;) Step();
}

// The limit is compared with the clock since construction, not with the time from this call: after
// 20 seconds, RunToEnd(60) runs at most about 40 more.
bool HeadlessBattle::RunToEnd(float seconds) {
    while (!IsOver() && seconds_ < seconds) Step();
    return IsOver();
}

bool HeadlessBattle::Deploy(Side side, const CharacterSoldierKind& card, Vec2 position, int targetTeamId,
                            int targetSoldierId) {
    if (side == Side::Left) return peer.Deploy(card, position, targetTeamId, targetSoldierId);
    const ServerKingdom& kingdom = Kingdom(side);
    const auto [first, second, third] = card.TalentBranchSelectedIndices;
    const Ser_Soldier record = DesignHelper::GetDesignSoldierData(
        card.SoldierRace, card.SoldierClass, kingdom.Level, card.CardUpgradeLevel, first, second, third, true, -1);
    // The match's spawn handler does not refuse a squad for its cost, so the right side has to be
    // checked here. The left side is checked by its peer.
    if (kingdom.StaminaManager.GetCurrentStamina() < float(record.Cost)) return false;
    peer.network.ExecuteInput(COMMAND_ID::SPAWN_ARMY,
                              {kingdom.ClientID, 0, card.SoldierRace, card.SoldierClass, kingdom.Level,
                               card.CardUpgradeLevel, position.x, position.y, 0.0f, targetTeamId, targetSoldierId});
    return true;
}

// Makes the two calls that the match makes on DEPLOY_COMPLETE, so the squad marches without
// waiting for a view. The peer is not told of an arrival and looks up the worth of such units when
// they die.
ServerTeamSoldier& HeadlessBattle::Place(Side side, SOLDIER_CLASS soldierClass, Vec2 position, int level,
                                         int cardLevel) {
    ServerTeamSoldier* const team =
        Kingdom(side).AddNewArmy(RaceOf(soldierClass), soldierClass, level, cardLevel, Vec3(position));
    if (team == nullptr)
        throw std::invalid_argument(std::string(NameOf(soldierClass)) + " has no line in UnitBuilders.cpp");
    team->SetMarchingState();
    team->OnDeployCompleted();
    return *team;
}

// Both sides must have joined, because Kingdom() dereferences the match's lookup.
void HeadlessBattle::DismissArchers() {
    for (const Side side : {Side::Left, Side::Right})
        for (const ServerTeamSoldier* team : Kingdom(side).TeamSoldiers)
            for (ServerSoldier* soldier : team->Soldiers)
                if (soldier->StandsOnWall()) soldier->SetDeath();
}

bool HeadlessBattle::CanUpgrade(Side side) const {
    if (side == Side::Left) return peer.Level() < GAME_SETTING::MAX_LEVEL && peer.CanUpgrade();
    const ServerKingdom& kingdom = Kingdom(side);
    return kingdom.Level < GAME_SETTING::MAX_LEVEL && kingdom.UpgradeManager.ReadyToUpgradeOnlyPoint();
}

void HeadlessBattle::Upgrade(Side side) {
    if (side == Side::Left)
        peer.Upgrade();
    else
        peer.network.ExecuteInput(COMMAND_ID::KINGDOM_UPGRADE, {CLIENT_IDS[1]});
}

// The left side is read from the meter that its Deploy spends, not from the match's copy, which
// can differ a little.
float HeadlessBattle::Stamina(Side side) const {
    return side == Side::Left ? peer.Stamina().GetCurrentStamina() : Kingdom(side).StaminaManager.GetCurrentStamina();
}

void CarelessPlayer::Step(HeadlessBattle& battle) {
    // The counter starts at 0, so the first call acts at once; later moves are about half a second
    // to two seconds apart at 60 steps a second.
    if (--framesToWait_ > 0 || battle.IsOver()) return;
    framesToWait_ = random_.Int(30, 120);
    if (battle.CanUpgrade(side_)) return battle.Upgrade(side_);

    const CharacterSoldierKind& card = battle.Card(side_, size_t(random_.Int(0, 8)));
    if (card.SoldierClass == SOLDIER_CLASS::NoneClass) return;
    const Rect field = BattlefieldLayout::Get().field;
    Vec2 position{random_.Real(-3.5f, -0.3f), random_.Real(field.y + 0.4f, field.yMax() - 0.4f)};
    int targetTeam = -1, targetSoldier = -1;
    if (card.SoldierRace == SOLDIER_RACE::Spell) {
        // Spells go where the enemy stands.
        const std::vector<ServerKingdom::Target>& targets =
            battle.Kingdom(side_ == Side::Left ? Side::Right : Side::Left).Targets();
        if (targets.empty()) return;
        const ServerKingdom::Target& target = targets[size_t(random_.Int(0, int(targets.size())))];
        // Positions are prepared as the left side sees them and mirrored below for the right. A
        // target at x = -1.5 becomes 1.5 here and -1.5 again there, so the spell lands on the
        // target itself.
        position = side_ == Side::Left ? target.position : Vec2{-target.position.x, target.position.y};
        targetTeam = target.soldier->TeamID;
        targetSoldier = target.soldier->SoldierID;
    }
    if (side_ == Side::Right) position.x = -position.x;
    battle.Deploy(side_, card, position, targetTeam, targetSoldier);
}
