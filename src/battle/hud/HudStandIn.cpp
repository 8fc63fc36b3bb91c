// Small bodies until the interface is there.
#include "battle/client/DeployClockController.h"
#include "battle/client/FieldController.h"
#include "battle/client/SpawnController.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/ClientKingdom.h"
#include "battle/hud/FieldGUI.h"
#include "battle/hud/GUIController.h"
#include "battle/sim/BattlefieldLayout.h"

// A program may hold just one body for each of the methods below, so a fuller one has to replace
// its line here and cannot stand beside it.
REGISTER_COMPONENT(FieldGUI);
REGISTER_COMPONENT(GUIController);
REGISTER_COMPONENT(SpawnController);
REGISTER_COMPONENT(FieldController);
REGISTER_COMPONENT(DeployClockController);

void FieldGUI::Initialize() {}
void FieldGUI::UpdateFieldGUI(float) {}

void DeployClockController::Initialize(bool) {}
// Calls back at once, before it returns, so whoever waits for the clock to appear goes on without
// delay. The caller's own state must be in order before the call. Hide does the same.
void DeployClockController::Display(std::function<void()> whenShown, bool) { if (whenShown) whenShown(); }
void DeployClockController::Hide(std::function<void()> whenHidden, bool) { if (whenHidden) whenHidden(); }
// The clock holds nothing back: whoever asks may go on at the first try.
bool DeployClockController::IsReadyToRun() const { return true; }
void DeployClockController::SetDeployClockProcess(float) {}

void SpawnController::Initialize() {}
void SpawnController::UpdateSpawnController(float) {}
// Starts nothing, and so leaves no pending team behind for EndSpawn or PullPendingClientTeam.
void SpawnController::BeginSpawn(SOLDIER_RACE, SOLDIER_CLASS, int, int, int, Ref<ClientKingdom>, bool) {}
void SpawnController::EndSpawn(bool) {}
// Agrees with the empty BeginSpawn: nobody is told that a team may be set down.
bool SpawnController::CanDeploy() const { return false; }
void SpawnController::ClearSpawnningSoldier() {}
// There is no team to drag, so callers must be ready for null, here and from
// PullPendingClientTeam.
Ref<ClientTeamSoldier> SpawnController::GetDraggingSelectedTeam() const { return nullptr; }
Ref<ClientTeamSoldier> SpawnController::PullPendingClientTeam(int) { return nullptr; }

void FieldController::Initialize() {}
void FieldController::UpdateFieldController(float) {}
// The same default position for every team, whatever place it is dragged to; it says nothing about
// the field.
Vec3 FieldController::CheckDeployInField(const ClientTeamSoldier&) const { return {}; }
bool FieldController::checkDeployOnMenuArea(const ClientTeamSoldier&) const { return false; }
// An empty optional means no castle in the way, and likewise no wall below. Callers have to test
// it before they read a shape.
std::optional<FieldController::Circle> FieldController::CheckDeployOnCastle(const ClientTeamSoldier&) const { return std::nullopt; }
std::optional<Rect> FieldController::CheckDeployOnWall(const ClientTeamSoldier&) const { return std::nullopt; }
// This check and the next one do give real answers, taken from the battlefield's layout. That
// layout must therefore be available even while the rest of the field control is idle.
bool FieldController::CheckLineIntersectWithFence(Vec2 from, Vec2 to) const { return BattlefieldLayout::Get().IsWayFenced(from, to, true, true); }
bool FieldController::CheckSoldierIntersectWithFence(Vec2 position, float side) const { return BattlefieldLayout::Get().TouchesFence(position, side); }


// The setters and updates from here on take their values and keep none, so their order among each
// other does not matter.
void GUIController::InitializeGUIStamina(std::string_view , int) {}
void GUIController::InitializeSlots(std::string_view , int) {}
void GUIController::InitializeUpgradeGUI(std::string_view) {}
void GUIController::createSlots(std::string_view , const SlotCard&) {}
void GUIController::setRandomSlots(std::string_view) {}
void GUIController::SetPlayerNameTxt(const std::string&) {}
void GUIController::SetEnemyNameTxt(const std::string&) {}
void GUIController::SetPlayerLevelTxt(int) {}
void GUIController::SetEnemyLevelTxt(int) {}
void GUIController::SetPlayerRankImg(int) {}
void GUIController::SetEnemyRankImg(int) {}
void GUIController::InitializeStartBattleAnim() {}
void GUIController::InitializeGUIStars() {}
void GUIController::SetStartBattleHomeName(const std::string&) {}
void GUIController::SetStartBattleHomeSlogan(const std::string&) {}
void GUIController::SetStartBattleVisitorName(const std::string&) {}
void GUIController::SetStartBattleVisitorSlogan(const std::string&) {}
void GUIController::ToggleNextCardPnl() {}
void GUIController::StopWaitingDots() {}
void GUIController::UpdateSlots(float , std::string_view , float) {}
void GUIController::UpdateGUIStamina(std::string_view , float , float , float) {}
void GUIController::UpdateUpgradeGUI(std::string_view , const UpgradeState&) {}
void GUIController::UpdateBattleTime(const std::string&) {}
void GUIController::setDeploySuccess(std::string_view , bool) {}
void GUIController::DisplayConsumedAreaGUIStamina(std::string_view , int) {}
void GUIController::HideConsumedAreaGUIStamina(std::string_view) {}
// Value-initialized answers that do not depend on the slot, the race or the class asked for; the
// talents below are the same.
SOLDIER_SKIN_TYPE GUIController::GetSkinFromGUISlot(std::string_view , SOLDIER_RACE , SOLDIER_CLASS) const { return {}; }
GUIController::Talents GUIController::GetTalentBranchIndicesFromGUISlot(std::string_view , SOLDIER_RACE , SOLDIER_CLASS) const { return {}; }
void GUIController::ResetSlots(std::string_view) {}
void GUIController::SetUpgradeManagerOjbect(UpgradeObject*) {}
void GUIController::SetPlayUpgradePointItemEffect(int , Vec2) {}
void GUIController::UpgradeSlots(std::string_view , int) {}
void GUIController::UpgradeRewardTitan(std::string_view , int) {}
void GUIController::ShowLevelUpEffect(std::string_view , int) {}
// GUIUpgrade and GUIUpgradeNew end up here when a level is due. The request stops at this point
// and raises nothing.
void GUIController::OnUpgradeBtnPress() {}
void GUIController::PlayGettingStarEffect(bool , bool , Vec2) {}
void GUIController::ShowEndOfBattle(bool , int , int) {}
void GUIController::PauseBtnClick() {}
void GUIController::ResumeBtnClick() {}
void GUIController::ExitGameBtnClick() {}
// Unlike the clock's Display, this calls back a second later and not within the call, so the
// caller returns first. The tutorial's form below keeps the same delay.
void GUIController::PlayStartBattleAnim(std::function<void()> whenOver) { object().After(1, whenOver); }
void GUIController::PlayStartBattleForTutorialAnim(std::function<void()> whenOver) { object().After(1, whenOver); }
void GUIController::Describe(Fields&) {}
// Other parts of the interface reach the controller through Instance without testing it, so it has
// to be created before they are used.
void GUIController::Created() { Instance = this; }
void GUIController::Start() {}
void GUIController::Update(float) {}
// If a newer controller has already taken the place, the older one must not clear it when it goes.
void GUIController::Destroyed() { if (Instance == this) Instance = nullptr; }
