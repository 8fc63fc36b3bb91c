/*
 * Runs one side of a battle on the player's screen: its stamina and level, its squads, castle,
 * wall and cannon. Initialize has to come first, because the castle and the wall are later read
 * from Pillars by index, and the deck lists must be filled before squads are made, because talents
 * and skins are looked up there. After a short wait UpdateKingdom drives each frame: stamina and
 * upgrades, then squads, buildings and cannon. Squads enter Army through AddNewTeam and leave it
 * once their State is DEATH. A new level reaches the field through RaiseAll, which reads Level.
 */
#include "battle/client/ClientKingdom.h"

#include <algorithm>

#include "battle/client/ClientCannon.h"
#include "battle/client/ClientCastle.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/ClientWall.h"
#include "battle/client/FieldController.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/SpawnController.h"
#include "battle/hud/GUIController.h"
#include "battle/net/KingdomJoin.h"
#include "battle/net/StateSnapshot.h"
#include "battle/sim/ArmyBattleGameUtil.h"
#include "battle/views/ClientSoldier.h"
#include "design/DesignHelper.h"
#include "engine/scene/Template.h"
#include "foundation/AssetNames.h"
#include "foundation/Guarded.h"
#include "foundation/PlayerSceneData.h"

REGISTER_COMPONENT(ClientKingdom);

// The sides stand still while the battle is being set up.
constexpr float SECONDS_BEFORE_FIRST_UPDATE = 3;

void ClientKingdom::Initialize(const KingdomJoin& join, int kingdomID) {
    Begin(join.clientID, join.playerLevel, Game().Setup.IsLesson());
    // Must be set before the loop below, because IsHome compares it with 0 to choose the colours.
    KingdomID = kingdomID;
    KingdomName = join.name;
    KingdomTrophyScore = join.trophy;
    KingdomAnnounce = join.announce;
    MiniMap = join.miniMap;
    constexpr std::string_view TEMPLATES[][2] = {{"PillarMain_BLUE", "PillarMain_RED"},
                                                 {"PillarWall_BLUE", "PillarWall_RED"}};
    for (const Ser_Pillar& record : BuildingsOf(join, kingdomID, join.isHost)) {
        // PillarID picks the row and must be 0 or 1; the side picks the column. The wall (1) of
        // the opposing side gives "PillarWall_RED".
        const std::string_view look = TEMPLATES[record.PillarID][IsHome() ? 0 : 1];
        // The order of the records becomes the order of Pillars. GetMainCastle reads entry 0 and
        // GetWall entry 1, so the castle has to come before the wall.
        Pillars.push_back(Instantiate(Template::Find(look), &object())->Get<ClientPillar>());
        Pillars.back()->Initialize(record);
    }
}

// Fills five parallel lists in which one index means one card, so an entry must be added to each
// of them together. The lists are appended to and not cleared: a second call would put another
// deck behind the first. The wall's archer goes last, at level 1 and without talents; after eight
// cards it sits at index 8.
void ClientKingdom::AssignEquipmentSoldiers(std::span<const CharacterSoldierKind> cards) {
    for (const CharacterSoldierKind& card : cards) {
        SoldierRaces.push_back(card.SoldierRace);
        SoldierClasses.push_back(card.SoldierClass);
        SoldierSkinTypes.push_back(card.SoldierSkinType);
        SoldierCardUpgradeLevels.push_back(card.CardUpgradeLevel);
        talents_.push_back(card.TalentBranchSelectedIndices);
    }
    SoldierRaces.push_back(SOLDIER_RACE::Human);
    SoldierClasses.push_back(SOLDIER_CLASS::BowMan);
    SoldierSkinTypes.push_back(SOLDIER_SKIN_TYPE::Normal);
    SoldierCardUpgradeLevels.push_back(1);
    talents_.push_back({});
}

std::vector<CharacterSoldierKind> ClientKingdom::Cards() const {
    std::vector<CharacterSoldierKind> cards;
    for (size_t i = 0; i < SoldierClasses.size(); ++i)
        cards.push_back(
            {SoldierRaces[i], SoldierClasses[i], SoldierSkinTypes[i], talents_[i], 0, SoldierCardUpgradeLevels[i]});
    return cards;
}

// Buildings and squads look up their kingdom by this id, so the ones that exist already must
// change along with the side or their lookups would still ask for the old id.
void ClientKingdom::SetClientID(const std::string& clientID) {
    ClientID = clientID;
    for (const Ref<ClientTeamSoldier>& team : Army) {
        team->ClientID = clientID;
        for (const Ref<ClientSoldier>& soldier : team->Soldiers) soldier->ClientID = clientID;
    }
    for (const Ref<ClientPillar>& pillar : Pillars) pillar->ClientID = clientID;
}

// The cannon has no record of its own: power, speed, range and timing come from the castle's.
// RaiseAll reads the castle's record again when the level rises.
void ClientKingdom::CreateCannon(Vec3 position) {
    const Ser_Pillar castle = CastleRecord();
    Cannon = Instantiate(Template::Find("BaseCannon"))->Get<ClientCannon>();
    Cannon->Initialize(ClientID, position, castle.AttackSpeed);
    Cannon->AssignData(PowerOf(castle), castle.AttackSpeed, castle.Range, castle.AOE, castle.AttackTime,
                       castle.AttackDealDamageTime);
}

// ---- cards ----

static size_t SlotOf(const std::vector<SOLDIER_CLASS>& deck, SOLDIER_CLASS soldierClass) {
    // The class is first turned into the card it belongs to. If the deck lacks that card, the
    // result is the deck's size, so a caller must compare it with the length of its list before
    // indexing.
    return size_t(std::ranges::find(deck, DesignHelper::GetCardOfUnit(soldierClass)) - deck.begin());
}

Ser_Soldier ClientKingdom::GetUnitRecord(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level,
                                         int cardUpgradeLevel) const {
    // Default talents stay in place for a unit whose card is not in the deck, and for FrozenField
    // even if a slot is found.
    TalentBranchIndices talents{};
    const size_t slot = SlotOf(SoldierClasses, soldierClass);
    if (slot < talents_.size() && soldierClass != SOLDIER_CLASS::FrozenField) talents = talents_[slot];
    return ArmyBattleGameUtil::RecordInBattle({race, soldierClass, {}, talents, 0, cardUpgradeLevel}, level,
                                              KingdomPlayerLevel);
}

SOLDIER_SKIN_TYPE ClientKingdom::GetSkin(SOLDIER_CLASS soldierClass) const {
    const size_t slot = SlotOf(SoldierClasses, soldierClass);
    return slot < SoldierSkinTypes.size() ? SoldierSkinTypes[slot] : SOLDIER_SKIN_TYPE::Normal;
}

// ---- squads ----

int ClientKingdom::AddNewTeam(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level, int cardUpgradeLevel,
                              Vec3 position) {
    const Ser_Soldier record = GetUnitRecord(race, soldierClass, level, cardUpgradeLevel);
    if (record.Size < 1) {
        Log::Warning("battle: a card without units was deployed: " + std::string(NameOf(soldierClass)));
        return 0;
    }
    // The sign of the x scale tells which way this side faces; the places of the squad are laid
    // out to match.
    const bool isMirrored = transform().Scale().x < 0;  // also after a guest has taken the match over
    const std::vector<Vec3> places =
        ArmyBattleGameUtil::PlacesInSquad(soldierClass, record.Size, !isMirrored, IsHome());

    const Ref<ClientTeamSoldier> team =
        Instantiate(Template::Find(GAME_PATH::TEAM_PREFAB_PATH), &object())->Get<ClientTeamSoldier>();
    team->Initialize(*this, record, places, position.xy(), cardUpgradeLevel);
    // The number is given last, because SetTeamID hands it on to the soldiers, and Initialize has
    // just created those.
    AddNewTeam(team);
    return record.Cost;
}

// The counter does not go down when a squad leaves, so a number is not given out again here. After
// squads 0, 1 and 2, removing 1 still makes the next one 3.
void ClientKingdom::AddNewTeam(Ref<ClientTeamSoldier> team) {
    team->SetTeamID(TeamCount++);
    Army.push_back(team);
}

Ref<ClientTeamSoldier> ClientKingdom::PullTeamSoldier(int teamID) {
    const Ref<ClientTeamSoldier> team = GetTeamSoldierFromKingdom(teamID);
    // The local reference keeps the squad alive after it has left the list. An unknown number
    // gives null and changes nothing.
    if (team) std::erase(Army, team);
    return team;
}

void ClientKingdom::RemoveTeamFromKingdom(int teamID) {
    if (const Ref<ClientTeamSoldier> team = PullTeamSoldier(teamID)) team->DestroyTeamImediate();
}

// Copies the reward and the world position, so both can still be read once the soldier's view is
// gone. Noting the same soldier again overwrites its entry.
void ClientKingdom::NoteFallen(const ClientSoldier& soldier) {
    FallenSoldiers[{soldier.TeamID, soldier.SoldierID}] = {soldier.Design_Data.UpgradePointReward,
                                                           soldier.transform().Position()};
}

// Searches by number and not by index, because Army closes up when squads leave it and the two
// soon differ.
Ref<ClientTeamSoldier> ClientKingdom::GetTeamSoldierFromKingdom(int teamID) const {
    for (const Ref<ClientTeamSoldier>& team : Army)
        if (team->TeamID == teamID) return team;
    return nullptr;
}

Ref<ClientSoldier> ClientKingdom::GetSoldierFromKingdom(int teamID, int soldierID) const {
    const Ref<ClientTeamSoldier> team = GetTeamSoldierFromKingdom(teamID);
    return team ? team->GetSoldierFromTeam(soldierID) : nullptr;
}

// Needs Initialize to have filled Pillars, as the index is not checked. The cast gives null if the
// first building is of another type.
Ref<ClientCastle> ClientKingdom::GetMainCastle() const {
    return dynamic_cast<ClientCastle*>(Pillars[0].get());
}
Ref<ClientWall> ClientKingdom::GetWall() const {
    return dynamic_cast<ClientWall*>(Pillars[1].get());
}

// ---- every frame ----

void ClientKingdom::UpdateKingdom(float updateTime) {
    // The frame that crosses the limit is still skipped: at 2.99 seconds a step of 0.02 gives 3.01
    // and returns, and the next frame is the first to update.
    if (secondsSinceSetUp_ < SECONDS_BEFORE_FIRST_UPDATE) {
        secondsSinceSetUp_ += updateTime;
        return;
    }
    StaminaManager.UpdateStamina(updateTime);
    GUIController::Side& hud = GUIController::Instance->SideOf(*this);
    hud.UpdateGUIStamina(StaminaManager.GetCurrentStamina(), StaminaManager.GetMaxStamina(), updateTime);
    // IsHome is tested first, so UpdateSyncStamina is not even called for the other side, and this
    // device reports just its own stamina.
    if (IsHome() && StaminaManager.UpdateSyncStamina(updateTime))
        GameManagerController::Instance->SendCommand(COMMAND_ID::UPDATE_STAMINA_PROCESS,
                                                     {ClientID, StaminaManager.GetCurrentStamina(), 0.0f});
    UpgradeManager.UpdateUpgradeObject(updateTime);
    hud.UpdateUpgradeGUI({Level, ServerUpgradeAvaible && UpgradeManager.ReadyToUpgradeOnlyCooldown(),
                          UpgradeManager.ReadyToUpgradeOnlyPoint(), UpgradeManager.CooldownUpgrade,
                          UpgradeManager.PointUpgrade});

    // The index moves on only when the squad stays. After an erase the next squad has slid into
    // place i and would otherwise miss this frame. The local reference keeps the dead squad alive
    // until DestroyTeam has run, and its race and class are noted before that.
    for (size_t i = 0; i < Army.size();) {
        const Ref<ClientTeamSoldier> team = Army[i];
        if (team->State == TEAM_STATE::DEATH) {
            FallenTeams[team->TeamID] = {team->TeamRace, team->TeamBestJob};
            Army.erase(Army.begin() + ptrdiff_t(i));
            team->DestroyTeam();
        } else {
            Guarded(NameOf(team->TeamBestJob), [&] { team->UpdateTeamController(updateTime); });
            ++i;
        }
    }
    for (const Ref<ClientPillar>& pillar : Pillars) pillar->UpdatePillar(updateTime);
    const ClientPillar& wall = *Pillars[1];
    // The cannon holds its fire until the wall has been hit once or has fallen.
    if (Cannon && (wall.IBattleObjectIsDead() || wall.isInjured())) Cannon->UpdateCannon(updateTime);
}

void ClientKingdom::StartBattle() {
    // A later start of the same side must not drop squads anew that arrive or fight already.
    for (size_t i = 0; i < Army.size(); ++i)
        if (Army[i]->State == TEAM_STATE::STAND && Army[i]->standsOnWall) Army[i]->SetMarchingState();
    if (Cannon) Cannon->SetFindingState();
}

// ---- level and end ----

void ClientKingdom::RaiseAll() {
    // A copy, so that waiting squads can be added for the loop below without entering Army.
    std::vector<Ref<ClientTeamSoldier>> teams = Army;
    // Squads that wait for the host are not in Army yet. AddNewTeam does not raise them when they
    // join, so they must get the new level here.
    if (IsHome()) std::ranges::copy(Game().Spawner_GC->WaitingTeams(), std::back_inserter(teams));
    for (const Ref<ClientTeamSoldier>& team : teams)
        if (team->State != TEAM_STATE::DEATH)
            team->Upgrade(GetUnitRecord(team->TeamRace, team->TeamBestJob, Level, team->CardUpgradeLevel));
    for (const Ref<ClientPillar>& pillar : Pillars)
        if (!pillar->IBattleObjectIsDead()) pillar->Upgrade(Level, KingdomPlayerLevel);
    if (Cannon) {
        const Ser_Pillar castle = CastleRecord();
        Cannon->Upgrade(PowerOf(castle), castle.AttackSpeed, castle.Range, castle.AOE);
        Cannon->LevelUpCannon(Level);
    }
    GUIController::Instance->SideOf(*this).UpgradeSlots(Level);
    if (!Pillars[1]->IBattleObjectIsDead())
        GameManagerController::Instance->Field_GC->LevelUpFenceAnim(Level, IsHome());
}

// If RiseInLesson refuses, nothing changes. At the highest level the upgrade manager and its
// display are stopped, as no further rise can follow.
void ClientKingdom::UpgradeForTut() {
    if (!RiseInLesson()) return;
    RaiseAll();
    GUIController::Side& hud = GUIController::Instance->SideOf(*this);
    hud.ShowLevelUpEffect();
    if (Level < GAME_SETTING::MAX_LEVEL) return;
    UpgradeManager.StopRunning();
    hud.SetRunningUpgradeGUI(false);
}

void ClientKingdom::Upgrade() {
    // If Rise returns false, RaiseAll is skipped, yet the display and the titan steps below still
    // run with the current Level.
    if (Rise()) RaiseAll();
    GUIController::Side& hud = GUIController::Instance->SideOf(*this);
    hud.ShowKingdomRisen(Level);
    if (PLAYER_SCENE_DATA::IS_PLAY_TITAN_TYPE_B)
        hud.UpgradeRewardTitan(*this, Level);
    else
        GameManagerController::Instance->SpawnTitanAfterUpgrade(*this, Level - 1);
}

void ClientKingdom::Victory() {
    // Squads still deploying have not entered the fight, so they are moved out of sight instead of
    // cheering. Lose treats them alike.
    for (const Ref<ClientTeamSoldier>& team : Army)
        if (team->State == TEAM_STATE::DEPLOY)
            team->HideTeamInTheEnd();
        else
            team->Victory();
    GetMainCastle()->Queen->PlayWinAnimation(true);
}

void ClientKingdom::Lose() {
    for (const Ref<ClientTeamSoldier>& team : Army)
        if (team->State == TEAM_STATE::DEPLOY)
            team->HideTeamInTheEnd();
        else
            team->Lose();
    // A side can lose while its castle still stands; the queen is told to weep here just in that
    // case.
    if (const Ref<ClientCastle> castle = GetMainCastle(); !castle->IBattleObjectIsDead())
        castle->Queen->PlayDeathAnimation();
}

void ClientKingdom::PlayUpgradePointEffect(int numPoint, Vec2 beginPos) {
    GUIController::Instance->SetPlayUpgradePointItemEffect(numPoint, beginPos);
}

// Updates what this side already has. A squad number it does not know or a building index out of
// range is passed over, and no squad is created from the data.
void ClientKingdom::ImportNetworkData(const KingdomJSONData& data) {
    for (const std::optional<TeamJSONData>& team : data.TeamSoldiers)
        if (team)
            if (const Ref<ClientTeamSoldier> own = GetTeamSoldierFromKingdom(team->TeamID))
                own->ImportNetworkData(*team);
    for (const PillarJSONData& pillar : data.Pillars)
        if (pillar.PillarID < Pillars.size()) Pillars[pillar.PillarID]->ImportNetworkData(pillar);
}
