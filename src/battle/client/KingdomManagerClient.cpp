/*
 * Brings a battle up on the player's device and keeps both kingdoms' views running.
 * InitializeKingdom sends the player's own join to the server; each join that comes back builds a
 * kingdom, and once both sides exist PrepareForBattle fills the pools and reports READY. The
 * answer to that plays the opening, whose end calls StartFight, and from then on stamina and
 * upgrades run. ClientID decides throughout which side is the player's own, so it has to be set
 * before the first join arrives. UpdateClient then advances both kingdoms, their card slots and
 * the clock until the battle is complete.
 */
#include "battle/client/KingdomManagerClient.h"

#include "app/audio/AudioController.h"
#include "app/loading/LoadingController.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/CommandExecutor.h"
#include "battle/client/FieldController.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/SpawnController.h"
#include "battle/hud/BattleLesson.h"
#include "battle/hud/GUIController.h"
#include "battle/hud/StatisticsController.h"
#include "battle/net/CommandText.h"
#include "battle/net/KingdomJoin.h"
#include "battle/net/NetworkServerController.h"
#include "battle/units/TitanSpawnController.h"
#include "battle/views/ClientSoldier.h"
#include "battle/views/PoolingSystemHelper.h"
#include "design/DesignHelper.h"
#include "engine/scene/Template.h"
#include "foundation/AssetNames.h"
#include "foundation/ExtensionHelper.h"
#include "foundation/Guarded.h"
#include "foundation/NativeDialog.h"
#include "foundation/OthersWords.h"
#include "foundation/PreDefinePosition.h"
#include "foundation/TutorialSteps.h"
#include "menu/rules/BattleEntry.h"
#include "menu/rules/Identity.h"
#include "menu/rules/MenuEntry.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(KingdomManagerClient);

using Places = PRE_DEFINE_POSITION;

static GUIController& Hud() {
    return *GUIController::Instance;
}

KingdomManagerClient::KingdomManagerClient() : executor_(std::make_unique<CommandExecutor>(*this)) {}
// Defined here because the header only forward-declares CommandExecutor, and unique_ptr needs the
// complete type to delete it.
KingdomManagerClient::~KingdomManagerClient() = default;

void KingdomManagerClient::Initialize() {
    Log::Info("KingdomManagerClient Initialize");
    // EnemyKingdom() takes the front of this list and new kingdoms are numbered by its size, so an
    // entry left from an earlier battle would pass for the present opponent.
    RemoteKingdoms.clear();
    BattleTimeManager.Reset(false);
}

// Returns none for an unknown id. OnCommandNewKingdomJoin relies on that to tell a new kingdom
// from a repeated one.
Ref<ClientKingdom> KingdomManagerClient::GetKingdom(std::string_view clientID) const {
    if (Kingdom && Kingdom->ClientID == clientID) return Kingdom;
    for (const Ref<ClientKingdom>& kingdom : RemoteKingdoms)
        if (kingdom->ClientID == clientID) return kingdom;
    return nullptr;
}

void KingdomManagerClient::SetClientID(const std::string& id) {
    ClientID = id;
    // Before the own join has come back there is no Kingdom yet, and only the id is kept.
    if (Kingdom) Kingdom->SetClientID(id);
}

void KingdomManagerClient::BlindTutorSlot(std::span<const CharacterSoldierKind> defaultList) {
    // Stops at the shorter of the two lists: three defaults change the first three cards and leave
    // the rest. Only race and class are overwritten; the other values of a card stay as they were.
    for (size_t i = 0; i < std::min(defaultList.size(), Game().Setup.deck.size()); ++i) {
        Game().Setup.deck[i].race = defaultList[i].SoldierRace;
        Game().Setup.deck[i].soldierClass = defaultList[i].SoldierClass;
    }
}

void KingdomManagerClient::ExecuteCommand(const Command& command) {
    Guarded(NameOf(command.CommandID), [&] {
        // A false result means the command could not be read. It is logged, cut to 100 characters,
        // and otherwise ignored.
        if (!executor_->Execute(command))
            Log::Warning("battle: cannot read " + CommandText::Readable(command).substr(0, 100));
    });
}

// ---- the kingdoms join ----

void KingdomManagerClient::RefreshWorldScaleX(bool isHost) {
    // Mirrors the field for a guest, so that both players see their own side on the left: what
    // stands at x = 3 for the host appears at -3. This only stores the scale; InitializeKingdom
    // puts it on the transform.
    WorldScale = {isHost ? 1.0f : -1.0f, 1, 1};
}

void KingdomManagerClient::InitializeKingdom(const std::string& clientID, bool isHost) {
    Log::Info("InitializeKingdom ClientID: " + clientID + (isHost ? " isHost: True" : " isHost: False"));
    // Set before the join is sent, since OnCommandNewKingdomJoin compares against it to recognise
    // the player's own kingdom when it returns.
    ClientID = clientID;
    RefreshWorldScaleX(isHost);
    ExtensionHelper::SetLocalScaleX(transform(), WorldScale.x);
    // The field is whole from the first picture on, though the join takes a moment to come back.
    GameManagerController::Instance->Field_GC->GenerateMap(clientID, Game().Setup.arena);

    Log::Info("<>==###: SEND COMMAND NEW KINGDOM JOIN clientID: " + clientID);
    const std::vector<std::string> values = BattleEntry::JoinOfPlayer(Game().Setup, clientID, isHost).Write(true);
    GameManagerController::Instance->NetworkServer_GC->SendCommandToServerPipeCommand(
        COMMAND_ID::NEW_KINGDOM_JOIN, std::vector<Parameter>(values.begin(), values.end()));
}

void KingdomManagerClient::OnCommandNewKingdomJoin(const KingdomJoin& told) {
    // A join told twice must not build a second kingdom or fill the card slots again.
    if (GetKingdom(told.clientID)) return;
    KingdomJoin join = told;
    const bool isOwn = join.clientID == ClientID;
    // In today's language, as all else that is read.
    if (isOwn && GameManagerController::IsIntoReplayMode()) join.announce = Identity::TitleAt(join.trophy);
    // As he has typed it: what was sent lacks the blanks.
    if (isOwn) join.name = PlayerData::Instance->PlayerDataFile->playername();
    // From here on everything goes to one half of the screen: the own join to the player's side,
    // any other to the enemy's.
    GUIController::Side& side = isOwn ? Hud().player : Hud().enemy;
    side.InitializeGUIStamina(join.clientID);
    side.InitializeSlots(join.clientID);
    side.InitializeUpgradeGUI(join.clientID);
    if (isOwn) {
        Hud().SetStartBattleHomeSlogan(join.announce);
        Hud().SetPlayerNameTxt(join.name);
        Hud().SetPlayerRankImg(join.trophy);
        Hud().SetPlayerLevelTxt(join.kingdomLevel);
    } else {
        Hud().SetEnemyNameTxt(join.name);
        Hud().SetEnemyRankImg(join.trophy);
        Hud().SetEnemyLevelTxt(join.kingdomLevel);
        Hud().SetStartBattleVisitorSlogan(join.announce);
    }
    CreateEquippSlots(join, !isOwn);

    // The own kingdom is number 0 and remote ones count from 1: with an empty list the first
    // opponent gets 0 + 1 = 1. CreateInitKingdom reads the number to choose the side of the field.
    const Ref<ClientKingdom> kingdom = CreateInitKingdom(join, isOwn ? 0 : int(RemoteKingdoms.size()) + 1);
    Log::Info((isOwn ? "CreateInitKingdom Client " : "CreateInitKingdom _RemoteKingdoms ") + ClientID + " vs " +
              join.clientID);
    if (isOwn)
        Kingdom = kingdom;
    else
        RemoteKingdoms.push_back(kingdom);
    GameManagerController::Instance->Field_GC->GenerateMap(join.clientID, join.miniMap);
    for (const Ref<ClientPillar>& pillar : kingdom->Pillars) pillar->RefreshSpinePillar();
    // The two joins may arrive in either order. The first finds the other side missing and does
    // nothing more here; the second starts the preparation.
    if (Kingdom && EnemyKingdom()) PrepareForBattle();
}

void KingdomManagerClient::PrepareForBattle() {
    GameManagerController& game = *GameManagerController::Instance;
    game.Field_GC->GenerateWeather(*Kingdom, *EnemyKingdom());
    // Index 0 is the own side, 1 the enemy. Each list is a copy of the kingdom's classes, so
    // adding the titans of levels 2 and 3 for its map leaves the kingdom's own cards untouched.
    std::vector<SOLDIER_CLASS> classes[2];
    for (const int side : {0, 1}) {
        const ClientKingdom& kingdom = side == 0 ? *Kingdom : *EnemyKingdom();
        classes[side] = kingdom.SoldierClasses;
        for (const int level : {2, 3})
            classes[side].push_back(TitanSpawnController::GetTitanSoldierClass(kingdom.MiniMap, level));
    }
    PoolingSystemHelper::SetUpPoolingSystem(classes[0], classes[1]);
    Hud().DrawUnseen();
    Log::Info("<>==##: SEND COMMAND_ID.READY _Kingdom.ClientID: " + ClientID);
    // Sent last, when weather and pools are in place, because the answer to it opens the battle.
    // The name travels without blanks, so ShowStart takes the own name from Kingdom and not from
    // the command.
    game.SendCommand(COMMAND_ID::READY, {ClientID, OthersWords::WithoutBlanks(Kingdom->KingdomName)});
}

Ref<ClientKingdom> KingdomManagerClient::CreateInitKingdom(const KingdomJoin& join, int kingdomID) {
    const Ref<Object> made = Instantiate(Template::Find(GAME_PATH::KINGDOM_PREFAB_PATH), &object());
    made->SetName(join.name);
    const Ref<ClientKingdom> kingdom = made->Get<ClientKingdom>();
    // The kingdom has to know its join and number before cards, archers and cannon are added to
    // it.
    kingdom->Initialize(join, kingdomID);
    kingdom->AssignEquipmentSoldiers(join.cards);

    // The own side is always seen on the left, whoever is the host.
    const bool isOwn = kingdomID == 0;
    // Two archers, one at the upper and one at the lower place of the side. A guest's own kingdom
    // also has number 0 and so gets the blue places; the mirrored field does the rest.
    const Vec3 archers[] = {isOwn ? Vec3(Places::BLUE_BOW_MAN_UP_POS_X, Places::BLUE_BOW_MAN_UP_POS_Y)
                                  : Vec3(Places::RED_BOW_MAN_UP_POS_X, Places::RED_BOW_MAN_UP_POS_Y),
                            isOwn ? Vec3(Places::BLUE_BOW_MAN_DOWN_POS_X, Places::BLUE_BOW_MAN_DOWN_POS_Y)
                                  : Vec3(Places::RED_BOW_MAN_DOWN_POS_X, Places::RED_BOW_MAN_DOWN_POS_Y)};
    for (const Vec3 place : archers)
        kingdom->AddNewTeam(SOLDIER_RACE::NoneRace, SOLDIER_CLASS::BowMan, join.kingdomLevel, 1, place);
    kingdom->CreateCannon(isOwn ? Vec3(Places::BLUE_CANNON_POS_X, Places::BLUE_CANNON_POS_Y, Places::BLUE_CANNON_POS_Z)
                                : Vec3(Places::RED_CANNON_POS_X, Places::RED_CANNON_POS_Y, Places::RED_CANNON_POS_Z));
    return kingdom;
}

// The card brings its upgrade level, skin and talents, while level and cost come from the design
// record looked up for it. setRandomSlots comes after the loop, when all cards of the side are in.
void KingdomManagerClient::CreateEquippSlots(const KingdomJoin& join, bool isEnemy) {
    GUIController::Side& side = isEnemy ? Hud().enemy : Hud().player;
    for (const CharacterSoldierKind& card : join.cards) {
        const Ser_Soldier record = DesignHelper::GetDesignSoldierData(card);
        side.createSlots({card.SoldierRace, card.SoldierClass, card.CardUpgradeLevel, card.SoldierSkinType,
                          card.TalentBranchSelectedIndices, record.Level, record.Cost, isEnemy});
    }
    side.setRandomSlots();
}

// ---- the battle starts ----

void KingdomManagerClient::OnCommandReadyStartBattle(const std::string& hostName, const std::string& clientName) {
    // Both kingdoms must exist by now, as the statistics read the cards of each. ShowStart runs as
    // a routine beside this, so the method returns before the opening is over.
    GameManagerController::Instance->Enter(GameManagerController::Phase::Opening);
    if (PlayerData::Instance->PlayerDataFile->currenttutorialstep() > TUTORIAL_MAIN_STEP::BATTLE_1)
        LoadingController::Instance->ScenePrepareDone = true;
    StatisticsController::Instance->Initialize(Kingdom->Cards(), EnemyKingdom()->Cards());
    StatisticsController::Instance->SetReady(true);
    StartRoutine(*this, ShowStart(hostName, clientName));
    BattleTimeManager.StartRunning();
}

// A replay counts for nothing. A lesson counts towards the battles of the day but not towards the
// game's progress; the profile is saved in both cases.
static void CountStartedBattle() {
    if (GameManagerController::IsIntoReplayMode()) return;
    PlayerData& profile = *PlayerData::Instance;
    MenuEntry::CountBattleOfDay();
    if (!Game().Setup.IsLesson()) profile.IncreaseSyncGameProcessPerBattle(1);
    profile.SavePlayerData();
}

// The names are taken by value: the routine goes on after its caller has returned, when references
// to the caller's strings could be dangling.
Routine KingdomManagerClient::ShowStart(std::string hostName, std::string clientName) {
    const bool isTutorial = Game().Setup.IsLesson();
    if (isTutorial)
        co_await Seconds{3};
    else
        co_await NextFrame{};
    if (!isTutorial) Hud().ToggleNextCardPnl();
    Hud().SetStartBattleHomeName(Kingdom->KingdomName);
    // The visitor is the opponent on either device: the host shows the client's name, the guest
    // the host's.
    Hud().SetStartBattleVisitorName(GameManagerController::GetIsHost() ? clientName : hostName);
    // The animation calls this when it ends, by which time the manager may have been destroyed,
    // hence the test of self.
    const auto startFight = [self = Ref<KingdomManagerClient>(this)] {
        if (self) self->StartFight();
    };
    Log::Info("<>===### OnCommand Ready Battle ##-->");
    if (isTutorial)
        Hud().PlayStartBattleForTutorialAnim(startFight);
    else
        Hud().PlayStartBattleAnim(startFight);
    // Runs as soon as the animation has been started, not at its end. The guard keeps an error
    // while counting or saving from breaking the start of the battle.
    Guarded("Error Start Battle", CountStartedBattle);
}

void KingdomManagerClient::StartFight() {
    NativeDialog::Withdraw();  // whether to leave: a finger that means the field must not answer that
    GameManagerController::Instance->Enter(GameManagerController::Phase::Fighting);
    Hud().StopWaitingDots();
    BattleTimeManager.StartRunning();
    GameManagerController::Instance->SendCommand(COMMAND_ID::READY_TO_FIGHT, {ClientID});
    // Started here and not with the opening, so neither side gathers stamina while the start
    // animation plays.
    Kingdom->StaminaManager.StartRunning();
    Kingdom->UpgradeManager.StartRunning();
    // The HUD receives a plain address inside the own kingdom, which therefore has to outlive the
    // HUD's use of it.
    Hud().SetUpgradeManagerOjbect(&Kingdom->UpgradeManager);
    for (const Ref<ClientKingdom>& kingdom : RemoteKingdoms) {
        kingdom->StaminaManager.StartRunning();
        kingdom->UpgradeManager.StartRunning();
    }
    if (BattleLesson::Current) BattleLesson::Current->DisplayTutorial();
}

// The own id starts the own kingdom and all remote ones; a remote id starts that one alone. An
// unknown id is ignored.
void KingdomManagerClient::OnCommandKingdomStartBattle(std::string_view clientID) {
    const Ref<ClientKingdom> kingdom = GetKingdom(clientID);
    if (!kingdom) return;
    kingdom->StartBattle();
    if (kingdom != Kingdom) return;
    for (const Ref<ClientKingdom>& remote : RemoteKingdoms) remote->StartBattle();
}

// ---- every frame ----

void KingdomManagerClient::UpdateClient(float updateTime) {
    // Once the battle is complete, kingdoms, card slots and clock all stand still.
    if (GameManagerController::Instance->IsCompleteBattle()) return;
    const auto update = [&](ClientKingdom& kingdom) {
        // The kingdom comes first, so that the slots are compared with this frame's stamina and
        // not the last one's.
        kingdom.UpdateKingdom(updateTime);
        Hud().SideOf(kingdom).UpdateSlots(updateTime, kingdom.StaminaManager.GetCurrentStamina());
    };
    if (Kingdom) update(*Kingdom);
    for (const Ref<ClientKingdom>& kingdom : RemoteKingdoms) update(*kingdom);
    BattleTimeManager.UpdateTime(updateTime);
    Hud().UpdateBattleTime(BattleTimeManager.GetFullTime());
}

// The unnamed argument is the level the caller passes; the squad is built with Kingdom->Level. The
// own kingdom must have joined before this is called.
void KingdomManagerClient::CreateSelectTeamCharacter(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int cost, int,
                                                     int cardUpgradeLevel, bool isHasInput) {
    GameManagerController::Instance->Spawner_GC->BeginSpawn(race, soldierClass, cost, Kingdom->Level, cardUpgradeLevel,
                                                            Kingdom, isHasInput);
}

// clientID names the side that is looking, whose own soldiers are skipped. Returns none when no
// living soldier of a type it can attack is within rangeFind.
Ref<ClientSoldier> KingdomManagerClient::GetNearestEnemyTargetForHome(std::string_view clientID, Vec3 position,
                                                                      float boundRange, float rangeFind,
                                                                      std::span<const SOLDIER_TYPE> attackTypes) const {
    Ref<ClientSoldier> nearest;
    float shortest = 10000;
    for (const Ref<ClientKingdom>& kingdom : {HomeKingdom(), EnemyKingdom()}) {
        if (!kingdom || kingdom->ClientID == clientID) continue;
        for (const Ref<ClientTeamSoldier>& team : kingdom->Army) {
            if (!team->CheckCanAttack(attackTypes)) continue;
            for (const Ref<ClientSoldier>& soldier : team->Soldiers) {
                if (soldier->IBattleObjectIsDead()) continue;
                // Measured from the edge of the seeker's bound: 5 between the centres with a bound
                // of 1.5 gives 3.5, which a rangeFind of 4 still reaches. It uses the place in the
                // match, not where the soldier is drawn. At equal distance the one found first
                // stays.
                const float distance = Distance(soldier->Place(), position.xy()) - boundRange;
                if (distance >= shortest || distance > rangeFind) continue;
                shortest = distance;
                nearest = soldier;
            }
        }
    }
    return nearest;
}

// ---- the end ----
