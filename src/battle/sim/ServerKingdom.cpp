/*
 * Keeps one side of the match: its squads, buildings, cannon and level. UpdateKingdom moves all of
 * it forward by one tick, meters first, then squads, then the cannon. New squads come in through
 * the AddNewArmy overloads, which all end in the one that takes a finished record. Enemies read
 * this side through Targets, a cached list that has to be marked stale when squads change. A rise
 * in level is settled in KingdomGrowth first and then passed on to units, buildings and cannon.
 */
#include "battle/sim/ServerKingdom.h"

#include "battle/sim/ArmyBattleGameUtil.h"
#include "battle/sim/HostServerGameManager.h"
#include "battle/sim/UnitFactory.h"
#include "design/DesignHelper.h"
#include "foundation/BattleSetup.h"

ServerKingdom::ServerKingdom(HostServerGameManager& host, const Ser_Kingdom& kingdomData)
    : KingdomID(kingdomData.KingdomID),
      KingdomName(kingdomData.KingdomName),
      KingdomTrophyScore(kingdomData.KingdomTrophyScore),
      KingdomAnnounce(kingdomData.KingdomAnnounce),
      host_(host),
      isHome_(host.IsHost(kingdomData.ClientID)) {
    // Sets ClientID, levels and meters before squads and buildings are added. The cannon is not
    // made here: CreateCannon needs the castle from the loop below, and has to run before the
    // first UpdateKingdom or StartBattle, which use the cannon unchecked.
    Begin(kingdomData.ClientID, kingdomData.KingdomLevel, host.Services().setup.IsLesson());
    for (const Ser_TeamController& team : kingdomData.Army) AddNewArmy(team);
    for (const Ser_Pillar& record : kingdomData.Pillars) {
        if (record.IsMainPillar)
            Pillars.push_back(std::make_unique<ServerCastle>(host));
        else
            Pillars.push_back(std::make_unique<ServerWall>(host));
        Pillars.back()->Initialize(record);
    }
}

ServerKingdom::~ServerKingdom() = default;

void ServerKingdom::UpdateKingdom(float updateTime) {
    StaminaManager.UpdateStamina(updateTime);
    UpgradeManager.UpdateUpgradeObject(updateTime);
    // Asked after the meters have moved, so a cooldown that ends in this tick is told in this
    // tick. The views hear only of changes, which is why the old value is compared before it is
    // replaced.
    const bool isReady = UpgradeManager.ReadyToUpgradeOnlyCooldown();
    if (isReady != AvaibleUpgrade) host_.Tell(COMMAND_ID::CLIENT_SET_AVAIBLE_UPGRADE, {ClientID, isReady});
    AvaibleUpgrade = isReady;

    // Squads that are called up meanwhile are reached as well.
    for (size_t i = 0; i < TeamSoldiers.size();) {
        // A squad that dies during its own update stays listed until the next tick. After an erase
        // the index stands still, because the next squad has moved into that place. Only the
        // pointer goes; the object lives on in allTeams_.
        if (TeamSoldiers[i]->State() == TEAM_STATE::DEATH) {
            TeamSoldiers.erase(TeamSoldiers.begin() + ptrdiff_t(i));
            TargetsChanged();
        } else {
            TeamSoldiers[i++]->UpdateTeamController(updateTime);
        }
    }
    // A kingdom without a wall has its cannon working from the start.
    if (!HasWall() || GetWallPillar().IsInjured()) Cannon->UpdateCannon(updateTime);
}

void ServerKingdom::StartBattle() {
    for (size_t i = 0; i < TeamSoldiers.size(); ++i)
        if (TeamSoldiers[i]->standsOnWall) TeamSoldiers[i]->SetMarchingState();
    Cannon->SetCannonFind();
}

void ServerKingdom::OnPillarDestroy() {
    // The loss of the wall ends here; only a dead castle silences the cannon and reports the
    // kingdom as crushed.
    if (GetMainPillar().State != PILLAR_STATE::DEATH) return;
    Cannon->SetDeathState();
    host_.OnKingdomCrush(ClientID);
}

// ---- squads ----

ServerTeamSoldier& ServerKingdom::AddNewArmy(const Ser_TeamController& teamData) {
    // allTeams_ owns the squads, TeamSoldiers merely lists those in play. As each squad is
    // allocated by itself, references to it survive the growth of both lists.
    allTeams_.push_back(std::make_unique<ServerTeamSoldier>(*this));
    ServerTeamSoldier& team = *allTeams_.back();
    team.Initialize(teamData);
    TeamSoldiers.push_back(&team);
    // Not lowered when a squad dies, so AddSquadOf does not hand out the same TeamID twice.
    ++TeamCount;
    TargetsChanged();
    return team;
}

ServerTeamSoldier* ServerKingdom::AddNewArmy(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level,
                                             int cardUpgradeLevel, Vec3 position, int targetTeamId,
                                             int targetSoldierId) {
    // An unknown pairing of race and class yields null, as does a record without units in
    // AddSquadOf, so callers have to check the result.
    if (!HasUnitKind(race, soldierClass)) return nullptr;
    const TalentBranchIndices talents = GetEquippedCharacterKindTalentBranchIndices(soldierClass);
    return AddSquadOf(ArmyBattleGameUtil::RecordInBattle({race, soldierClass, {}, talents, 0, cardUpgradeLevel}, level,
                                                         KingdomPlayerLevel),
                      position, targetTeamId, targetSoldierId);
}

ServerTeamSoldier* ServerKingdom::AddNewArmy(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level,
                                             int cardUpgradeLevel, Vec3 position, const TalentBranchIndices& talents) {
    // Here the caller supplies the talents instead of the equipped cards, and -1 is passed where
    // the other overload gives KingdomPlayerLevel.
    if (!HasUnitKind(race, soldierClass)) return nullptr;
    return AddSquadOf(
        ArmyBattleGameUtil::RecordInBattle({race, soldierClass, {}, talents, 0, cardUpgradeLevel}, level, -1), position,
        -1, -1);
}

ServerTeamSoldier* ServerKingdom::AddSquadOf(Ser_Soldier record, Vec3 position, int targetTeamId, int targetSoldierId) {
    if (record.Size < 1) return nullptr;
    const std::vector<Vec3> places = ArmyBattleGameUtil::PlacesInSquad(record.JobClass, record.Size, true, isHome_);

    Ser_TeamController team;
    // Squad and unit records both carry the owner and the numbers, so both are stamped from the
    // same values.
    team.ClientID = record.ClientID = ClientID;
    team.KingdomID = record.KingdomID = KingdomID;
    team.TeamID = record.TeamID = TeamCount;
    // A deploy time of 3 with a reduction of 0.5 leaves 2.5.
    team.DeployTime = record.Deploy_Time - record.CardUpgradeData.ReduceDeployTime;
    team.PositionX = position.x;
    team.PositionY = position.y;
    team.targetTeamId = targetTeamId;
    team.targetSoldierId = targetSoldierId;
    // One record serves as the template: it is changed for each place and then copied into the
    // squad. SoldierID is the count so far, so the units are numbered from 0 in the order of their
    // places.
    for (const Vec3 place : places) {
        record.SoldierID = int(team.Soldiers.size());
        record.PositionX = place.x;
        record.PositionY = place.y;
        record.PositionZ = 0;
        team.Soldiers.push_back(record);
    }
    return &AddNewArmy(team);
}

// Squads, units and buildings hold copies of the number, which must change together with it.
// Squads already taken off TeamSoldiers keep the old one.
void ServerKingdom::SetKingdomID(int kingdomID) {
    KingdomID = kingdomID;
    for (ServerTeamSoldier* team : TeamSoldiers) {
        team->KingdomID = kingdomID;
        for (ServerSoldier* soldier : team->Soldiers) soldier->KingdomID = kingdomID;
    }
    for (const std::unique_ptr<ServerPillar>& pillar : Pillars) pillar->KingdomID = kingdomID;
}

ServerTeamSoldier* ServerKingdom::GetTeamSoldierFromKingdom(int teamID) const {
    // A dead squad is still found until UpdateKingdom takes it off the list; after that the answer
    // is null.
    for (ServerTeamSoldier* team : TeamSoldiers)
        if (team->TeamID == teamID) return team;
    return nullptr;
}

ServerSoldier* ServerKingdom::GetSoldierFromKingdom(int teamID, int soldierID) const {
    const ServerTeamSoldier* const team = GetTeamSoldierFromKingdom(teamID);
    return team != nullptr ? team->GetSoldierFromTeam(soldierID) : nullptr;
}

const std::vector<ServerKingdom::Target>& ServerKingdom::Targets() {
    // Position, size and type are copies from the last rebuild and stay as they were until
    // TargetsChanged is called. The reference leads to the member itself, so a rebuild in the
    // middle of a caller's loop changes what that loop reads.
    if (!targetsAreStale_) return targets_;
    targets_.clear();
    for (const ServerTeamSoldier* team : TeamSoldiers) {
        if (!team->CanBeTarget()) continue;
        for (ServerSoldier* soldier : team->Soldiers) {
            if (soldier->State() == SOLDIER_STATE::DEATH) continue;
            // While a unit casts its skill it is listed as SPELL, so those who choose by type see
            // it differently for that time.
            const SOLDIER_TYPE type = soldier->IsInCastSkillState() ? SOLDIER_TYPE::SPELL : soldier->SoldierType;
            targets_.push_back({soldier->GetPosition().xy(), soldier->BoundRange, type, soldier});
        }
    }
    targetsAreStale_ = false;
    return targets_;
}

// ---- cards and level ----

TalentBranchIndices ServerKingdom::GetEquippedCharacterKindTalentBranchIndices(SOLDIER_CLASS soldierClass) const {
    TalentBranchIndices branches{};
    // Stays all zeros for the two classes below and for a unit whose card is not equipped.
    if (soldierClass == SOLDIER_CLASS::BowMan || soldierClass == SOLDIER_CLASS::FrozenField) return branches;
    for (const CharacterSoldierKind& kind : EquippedKinds)
        if (kind.SoldierClass == DesignHelper::GetCardOfUnit(soldierClass)) branches = kind.TalentBranchSelectedIndices;
    return branches;
}

int ServerKingdom::GetEquippedCharacterCardUpgradeLevel(SOLDIER_CLASS soldierClass) const {
    // Level 1 applies to BowMan and to a class that is not among the equipped ones. If a class
    // were listed twice, the last entry would count.
    int level = 1;
    if (soldierClass == SOLDIER_CLASS::BowMan) return level;
    for (const CharacterSoldierKind& kind : EquippedKinds)
        if (kind.SoldierClass == soldierClass) level = kind.CardUpgradeLevel;
    return level;
}

void ServerKingdom::CreateCannon(Vec3 position) {
    // The cannon has no design record of its own and takes its figures from the castle, which must
    // therefore stand in Pillars already.
    const Ser_Pillar& castle = GetMainPillar().Design_Data;
    Cannon = std::make_unique<ServerCannon>(host_, ClientID, position, castle.AttackSpeed);
    Cannon->Upgrade(PowerOf(castle), castle.AttackSpeed, castle.Range, castle.AOE);
    // The timings, impulses and MaxTargets are set only here; later rises in level leave them
    // alone.
    Cannon->MaxTimeAttack = castle.AttackTime;
    Cannon->TimeAttackDealDamage = castle.AttackDealDamageTime;
    Cannon->ExplosionImpulse = castle.ExplosionImpulse;
    Cannon->ExplosionImpulseOnAir = castle.ExplosionImpulseOnAir;
    Cannon->MaxTargets = castle.MaxTargets;
}

void ServerKingdom::Upgrade() {
    // Rise settles points and stamina in either case; units and buildings follow only if the level
    // really changed.
    if (Rise()) UpgradeUnitsAndBuildings(true);
}

void ServerKingdom::UpgradeForTut() {
    if (RiseInLesson()) UpgradeUnitsAndBuildings(false);
}

// Level must already be the new one, since every record below is looked up with it. In a lesson
// all cards count as level 1.
void ServerKingdom::UpgradeUnitsAndBuildings(bool withCardLevels) {
    for (ServerTeamSoldier* team : TeamSoldiers) {
        if (team->State() == TEAM_STATE::DEATH) continue;
        const auto [first, second, third] = GetEquippedCharacterKindTalentBranchIndices(team->TeamClass);
        const int cardLevel = withCardLevels ? GetEquippedCharacterCardUpgradeLevel(team->TeamClass) : 1;
        team->Upgrade(DesignHelper::GetDesignSoldierData(team->TeamRace, team->TeamClass, Level, cardLevel, first,
                                                         second, third, true, KingdomPlayerLevel));
    }
    for (const std::unique_ptr<ServerPillar>& pillar : Pillars) pillar->Upgrade(Level, KingdomPlayerLevel);
    // Read again from the design tables, because the cannon still has the figures of the old
    // level. Its timer runs on, so a rise does not restart the firing cycle.
    const Ser_Pillar castle = CastleRecord();
    Cannon->Upgrade(PowerOf(castle), castle.AttackSpeed, castle.Range, castle.AOE);
}
