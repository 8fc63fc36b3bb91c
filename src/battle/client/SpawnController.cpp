/*
 * Turns a finger on the field into a squad that follows it, is kept to permitted places and, once
 * let go, is asked of the host. BeginSpawn adds the squad to the kingdom's army at hidden size,
 * UpdateSpawnController moves it frame by frame and renews canDeploy_, and EndSpawn deploys it or
 * takes it back by that flag. A deployed squad leaves the army for pendingTeams_, where it stays
 * until PullPendingClientTeam fetches it by ID or its time runs out. kingdom_ and newTeamID_ name
 * the squad in hand; EndSpawn and ClearSpawnningSoldier deal with the squad before ForgetTeam
 * clears them.
 */
#include "battle/client/SpawnController.h"

#include <algorithm>
#include <utility>

#include "battle/client/AlertObjectManager.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/ClientWall.h"
#include "battle/client/FieldController.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/hud/BattleLesson.h"
#include "battle/hud/FieldGUI.h"
#include "battle/hud/GUIController.h"
#include "battle/net/CommandValues.h"
#include "battle/sim/BattlefieldLayout.h"
#include "battle/views/ClientSoldier.h"
#include "engine/core/Input.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Pointer.h"
#include "foundation/ExtensionHelper.h"
#include "foundation/PreDefinePosition.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(SpawnController);

constexpr float DRAG_Z = -8.1f;  // before all that stands on the field
// A squad that appears grows from 0.001 to 1.5 times its natural size in 0.25 s and settles at 1
// in another 0.15 s.
constexpr float HIDDEN_SCALE = 0.001f, POP_SCALE = 1.5f;
constexpr float POP_SECONDS = 0.25f, SETTLE_SECONDS = 0.15f;
constexpr float BOUNCE = 0.2f, BOUNCE_SECONDS = 0.3f;
constexpr float REFUSED_ALPHA = 0.5f, WAITING_ALPHA = 0.65f;
// A squad pushed off a fence within 0.3 of a gate's height is set 0.2 below that height.
constexpr float GATE_LINE = 0.3f, BELOW_GATE_LINE = 0.2f;

static FieldController& Field() {
    return *Game().Field_GC;
}

// ---- the squad's soldiers ----

// A mirrored one stays mirrored.
static Vec3 ScaleOf(const ClientSoldier& soldier, float times) {
    // The size comes from the original scale and the sign of x from the present one. A natural x
    // of 2 at 1.5 times gives 3, or -3 if the soldier is mirrored now.
    const Vec3 natural = soldier.GetOriginLocalScale() * times;
    return {std::copysign(natural.x, soldier.transform().LocalScale().x), natural.y, natural.z};
}

static void SetScale(ClientSoldier& soldier, float times) {
    // A tween still running would overwrite the scale set on the next line.
    Tween::DropAll(soldier.transform());
    soldier.transform().SetLocalScale(ScaleOf(soldier, times));
}

static void PopIn(const ClientTeamSoldier& team) {
    for (const Ref<ClientSoldier>& soldier : team.Soldiers) {
        soldier->GetSpineSkeleton().color.a = 1;
        SetScale(*soldier, HIDDEN_SCALE);
        // The target scale of the second step is worked out when the first ends, so it takes the
        // mirroring of that moment. The callback holds its own Ref, as it runs long after this
        // loop is over.
        Tween::Scale(&soldier->object(), ScaleOf(*soldier, POP_SCALE), POP_SECONDS)
            .Ease(Ease::OutCubic)
            .Then([soldier] {
                Tween::Scale(&soldier->object(), ScaleOf(*soldier, 1), SETTLE_SECONDS).Ease(Ease::Linear);
            });
    }
}

static void ShrinkAway(const ClientTeamSoldier& team) {
    for (const Ref<ClientSoldier>& soldier : team.Soldiers) {
        // Starts from whatever size the soldier has now, so a squad that leaves the field in the
        // middle of its pop-in shrinks without a jump.
        Tween::DropAll(soldier->transform());
        Tween::Scale(&soldier->object(), ScaleOf(*soldier, HIDDEN_SCALE), POP_SECONDS).Ease(Ease::InBack);
    }
}

// It has been put down.
static void Bounce(const ClientTeamSoldier& team) {
    for (const Ref<ClientSoldier>& soldier : team.Soldiers) {
        // The squad may be let go while it still pops in; the punch has to start from the natural
        // size, not from one in between.
        SetScale(*soldier, 1);
        Tween::PunchScale(&soldier->object(), ScaleOf(*soldier, BOUNCE), BOUNCE_SECONDS, 2, 0.5f);
    }
}

static void FaceTheEnemy(const ClientTeamSoldier& team) {
    for (const Ref<ClientSoldier>& soldier : team.Soldiers) soldier->Face(1);
}

static void SetAlpha(const ClientTeamSoldier& team, float alpha) {
    for (const Ref<ClientSoldier>& soldier : team.Soldiers) soldier->GetSpineSkeleton().color.a = alpha;
}

// ---- life ----

void SpawnController::Describe(Fields& f) {
    f("alerts", alerts_, Needed);
    f("maxSpeed", MAX_SPEED);
    f("minSpeed", MIN_SPEED);
}

void SpawnController::Created() {
    // The finger ID is static and outlives the controller, so it is reset here as well as in
    // Destroyed.
    VellGameObject::Created();
    CurrentActiveFingerID = -1;
}

void SpawnController::Initialize() {
    // Only drops the reference to a squad in hand and doesn't take it out of its kingdom. Needs
    // the field GUI and the alerts to exist already.
    ForgetTeam();
    isWaitingForTouch_ = false;
    pendingTeams_.clear();
    // IDs of pending squads start at 0 again, which goes together with the emptied list: within
    // the list an ID must be unique.
    pendingCount_ = 0;
    PlayerData& profile = *PlayerData::Instance;
    profile.deployLowTimes = profile.deployHighTimes = profile.deployGiantTimes = profile.deployCavarlyTimes = 0;
}

void SpawnController::UpdateSpawnController(float updateTime) {
    // In a replay no touch is read, but squads that wait for the host still run out of time.
    if (!GameManagerController::IsIntoReplayMode()) TouchUpdate(updateTime);
    UpdatePendingTeams(updateTime);
}

static bool IsDown(const Touch& touch) {
    return touch.phase != Touch::Ended && touch.phase != Touch::Cancelled;
}

void SpawnController::NoteRestingFingers() {
    const std::span<const Touch> touches = Input::Touches();
    // While no card is being placed, the list is rebuilt each frame from the fingers that are
    // down. Once a placement begins it stops growing that way: finger 0 that rested on the screen
    // when finger 1 took a card stays listed and can't grab the squad.
    if (!isInputDown_) {
        restingFingers_.clear();
        for (const Touch& touch : touches)
            if (IsDown(touch)) restingFingers_.push_back(touch.finger);
        return;
    }
    // A resting finger is free again when it is gone, lifted or newly put down, since a new touch
    // may carry the same ID.
    std::erase_if(restingFingers_, [&](int finger) {
        const auto touch = std::ranges::find(touches, finger, &Touch::finger);
        return touch == touches.end() || !IsDown(*touch) || touch->phase == Touch::Began;
    });
    // Has to follow the erasing, which drops fingers in phase Began and would remove these at
    // once. In later frames they are past Began and stay listed until they are lifted.
    for (const Touch& touch : touches)  // meant for what lay over the field a moment ago
        if (touch.phase == Touch::Began && Pointer::Ignores(touch.position)) restingFingers_.push_back(touch.finger);
}

void SpawnController::TouchUpdate(float updateTime) {
    NoteRestingFingers();
    const Touch* active = nullptr;
    for (const Touch& touch : Input::Touches()) {
        // A touch on a button is not meant for the field behind it.
        const bool takesOver = isWaitingForTouch_ && IsDown(touch) && touch.finger != CurrentActiveFingerID &&
                               std::ranges::find(restingFingers_, touch.finger) == restingFingers_.end() &&
                               !Pointer::TopAt(touch.position);
        // Clearing the flag lets only the first suitable touch take over. The ID changes before
        // the comparison below, so the new finger moves the squad in this same frame.
        if (takesOver) {
            isWaitingForTouch_ = false;
            CurrentActiveFingerID = touch.finger;
        }
        if (touch.finger == CurrentActiveFingerID) active = &touch;
    }
    // Without a touch of the active finger nothing changes: the squad stays where it is and the
    // placement remains open.
    if (active == nullptr) return;
    // Runs in the frame of lifting too, so canDeploy_ is judged at the finger's last position.
    if (const Ref<ClientTeamSoldier> team = GetDraggingSelectedTeam(); team && isInputDown_)
        UpdateSolderTeamSpawn(*team, updateTime, active->position);
    // Lifting only stops the following. The squad, its ID and canDeploy_ are kept for EndSpawn,
    // which decides on them.
    if (!IsDown(*active)) isInputDown_ = false;
}

Ref<ClientTeamSoldier> SpawnController::GetDraggingSelectedTeam() const {
    // Looked up by ID at each call, so a squad that has left the kingdom is not held on to here.
    // Callers must expect null.
    return kingdom_ && newTeamID_ >= 0 ? kingdom_->GetTeamSoldierFromKingdom(newTeamID_) : nullptr;
}

// ---- a drag begins ----

void SpawnController::BeginSpawn(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int cost, int level,
                                 int cardUpgradeLevel, Ref<ClientKingdom> kingdom, bool isHasInput) {
    // Stands before the check below, which returns at once for a placement already under way: that
    // placement goes on, but no longer waits for another touch.
    if (isHasInput) isWaitingForTouch_ = false;  // a selected card that is pressed again
    // Stamina equal to the cost is enough.
    if (isInputDown_ || Game().IsCompleteBattle() || kingdom->StaminaManager.GetCurrentStamina() < float(cost)) return;
    Vec2 start;
    for (const Touch& touch : Input::Touches())
        if (isHasInput && touch.finger == CurrentActiveFingerID) start = Camera::Main()->ToWorld(touch.position).xy();
    // The lower edge of the field counts as outside in UpdateRightDeployPosition, which agrees
    // with isOutside_ being true at the start: the squad pops in when the finger first comes over
    // the field.
    start.y = Field().BoxField.y;

    const size_t squads = kingdom->Army.size();
    kingdom->AddNewTeam(race, soldierClass, level, cardUpgradeLevel, start);
    // An unchanged count means that no squad was added, and then no state of a placement may be
    // set. Otherwise the new squad is the last of the army.
    if (kingdom->Army.size() == squads) return;
    const Ref<ClientTeamSoldier> team = kingdom->Army.back();
    kingdom_ = kingdom;
    newTeamID_ = team->TeamID;
    for (const Ref<ClientSoldier>& soldier : team->Soldiers) SetScale(*soldier, HIDDEN_SCALE);
    FaceTheEnemy(*team);
    isInputDown_ = true;
    isWaitingForTouch_ = !isHasInput;
    // Stays false until the first update has judged a place, so a card let go before that is taken
    // back.
    canDeploy_ = false;
    Game().FieldGUI_GC->DisplayRedArea();
    alerts_->Initialize(team);
}

// ---- it follows the finger ----

void SpawnController::UpdateSolderTeamSpawn(ClientTeamSoldier& team, float updateTime, Vec2 touchPosition) {
    // The transform serves as a scratch pad: the squad is put at the finger, corrected to a
    // permitted place, and then set on the way there from where it stood. The rules therefore
    // judge the finger's place, not the one that the squad has reached.
    FaceTheEnemy(team);
    const Vec2 from = team.transform().Position().xy();
    team.transform().SetPosition({Camera::Main()->ToWorld(touchPosition).xy(), DRAG_Z});
    canDeploy_ = UpdateRightDeployPosition(team);
    const Vec2 to = team.transform().Position().xy();
    // With speed 10 and a frame of 0.02 s the squad covers 10 * 0.02 = 0.2 of the remaining way;
    // with speed 100 a frame of 0.01 s already gives the full way.
    team.transform().SetPosition({Lerp(from, to, speed_ * updateTime), DRAG_Z});

    alerts_->UpdateAlertManager();
    // Comes after canDeploy_ has been set from the place, as it can only withdraw the permission,
    // and before the alpha that shows the result.
    RefuseForOtherReasons(team);
    // Outside the field the alpha is left alone, so the squad shrinks away as it last looked.
    if (!isOutside_) SetAlpha(team, canDeploy_ ? 1 : REFUSED_ALPHA);
    // Goes by the finger itself, not by the squad, which may already have been moved to another
    // place.
    Game().FieldGUI_GC->SetRefusing(!isOutside_ && Camera::Main()->ToWorld(touchPosition).x > Field().LimitPos.x);
    GUIController::Instance->SideOf(*kingdom_).DisplayConsumedAreaGUIStamina(team.Soldiers.front()->Design_Data.Cost);
}

void SpawnController::RefuseForOtherReasons(const ClientTeamSoldier& team) {
    // TheDeath is placed on a victim, so it can't be deployed while the alerts have no target,
    // however good the ground is.
    const bool lacksTarget = team.TeamBestJob == SOLDIER_CLASS::TheDeath && !alerts_->IsHasTarget();
    if (lacksTarget || (BattleLesson::Current && !BattleLesson::Current->AllowsDeploy(team))) canDeploy_ = false;
}

// The squad stands at the finger; moves it to where it may be put. False: nowhere near.
bool SpawnController::UpdateRightDeployPosition(ClientTeamSoldier& team) {
    // Set anew each frame, so the slow glide lasts only as long as a structure pushes.
    speed_ = MAX_SPEED;
    const Rect& field = Field().BoxField;
    const Vec2 finger = team.transform().Position().xy();
    // The lower edge is excluded while the other three belong to the field.
    const bool isInside = finger.y > field.y && finger.y <= field.yMax() && finger.x >= field.x &&
                          finger.x <= field.xMax() && !Field().checkDeployOnMenuArea(team);
    if (!isInside) {
        // Only the step from inside to outside starts the shrinking; repeating it each frame would
        // restart the tween.
        if (!isOutside_) ShrinkAway(team);
        isOutside_ = true;
        return false;
    }
    // Yields the old value, so it is true just in the first frame over the field.
    const bool appears = std::exchange(isOutside_, false);
    if (appears) PopIn(team);
    // Each step starts from the place that the one before has left in the transform: first the
    // field's rules, then the structures, then other ballista towers. A squad that was moved
    // counts as deployable, since it now has a permitted place to go to.
    team.transform().SetPosition(Field().CheckDeployInField(team));
    PushOffStructures(team);
    if (team.TeamBestJob == SOLDIER_CLASS::BallistaTower)
        team.transform().SetPosition(GetRightDeployBallistaPosition(team));
    if (appears) speed_ = MAX_SPEED;  // where it may stand at once: a tap is too short for gliding there
    return true;
}

// ---- castles, fences and towers push it off ----

// Cards that go anywhere are not pushed off, but for the cannon ball on its own half.
static bool IgnoreSpawnOnCastle(const ClientTeamSoldier& team) {
    // True means that the push applies, whatever the name suggests. A squad without SpawnMaxField
    // is pushed on both halves; one with it only if it is a CannonBall at x below 0.
    if (!team.Soldiers.front()->Design_Data.SpawnMaxField) return true;
    return team.TeamBestJob == SOLDIER_CLASS::CannonBall && team.transform().Position().x < 0;
}

// At this distance from the centre, in the direction in which the place lies; straight at the centre, towards the own
// side.
static Vec2 PushOut(Vec2 center, Vec2 place, float distance) {
    // With the centre at (0, 0), a place at (3, 4) and distance 10, the length is 5 and the result
    // (6, 8). A place almost on the centre has no direction to scale, and dividing by its length
    // would blow up.
    const float length = Distance(center, place);
    return length < 0.0001f ? center - Vec2{distance, 0} : center + (place - center) * (distance / length);
}

static Vec2 GetRightDeployCastlePosition(const ClientTeamSoldier& team, const FieldController::Circle& castle) {
    // Half the squad's width is added to the radius, so that its edge and not its centre clears
    // the castle.
    Vec2 place = PushOut(castle.center, team.transform().Position().xy(), team.GetSizeBound().x / 2 + castle.radius);
    const float left = Field().BoxField.x;
    if (place.x >= left) return place;
    // Behind the castle there may be no room. With centre (-8, 0), radius 2, a squad 2 wide and
    // the field starting at -9, a place at (-8.5, 0) is pushed to (-11, 0) and ends at (-9, -2):
    // on the field's edge, and below the castle because it was not above the centre.
    return {left, castle.center.y + (castle.center.y < place.y ? castle.radius : -castle.radius)};
}

static Vec2 GetRightDeployFencePosition(const ClientTeamSoldier& team, const Rect& fence) {
    Vec2 place = team.transform().Position().xy();
    const float half = team.GetSizeBound().x / 2, center = fence.Center().x;
    const float left = center - fence.width / 2 - half, right = center + fence.width / 2 + half;
    // The right side is taken only from the right half and if the whole squad fits before
    // LimitPos.x. For a fence 1 wide at x 4 and a squad 2 wide the sides are 2.5 and 5.5, and the
    // right one needs a limit of at least 6.5.
    place.x = place.x >= center && right + half <= Field().LimitPos.x ? right : left;
    // Chosen by the x after the push. With a gate at y 1, both 1.25 and 0.75 become 0.8, while 1.4
    // stays.
    const float gate = place.x < 0 ? PRE_DEFINE_POSITION::BLUE_WALL_POS_Y : PRE_DEFINE_POSITION::RED_WALL_POS_Y;
    if (std::abs(place.y - gate) <= GATE_LINE) place.y = gate - BELOW_GATE_LINE;
    return place;
}

void SpawnController::PushOffStructures(ClientTeamSoldier& team) {
    const auto moveTo = [&](Vec2 place) {
        team.transform().SetPosition({place, team.transform().Position().z});
        speed_ = MIN_SPEED;
    };
    // The fence is checked where the castle's push has left the squad, so the fence has the last
    // word.
    if (const auto castle = Field().CheckDeployOnCastle(team); castle && IgnoreSpawnOnCastle(team))
        moveTo(GetRightDeployCastlePosition(team, *castle));
    if (const auto fence = Field().CheckDeployOnWall(team); fence && IgnoreSpawnOnCastle(team))
        moveTo(GetRightDeployFencePosition(team, *fence));
}

Vec3 SpawnController::GetRightDeployBallistaPosition(const ClientTeamSoldier& team) const {
    // The dragged squad hangs at DRAG_Z. All boxes are laid flat at z 0, or the difference in
    // height would keep them from touching.
    const Vec3 start{team.transform().Position().xy(), 0};
    const auto box = [](Vec3 center, Vec2 size) { return Bounds{center, {size.x / 2, size.y / 2, 0}}; };
    const Bounds own = box(start, team.GetSizeBound());
    Vec2 place = start.xy();
    for (const Ref<ClientTeamSoldier>& tower : kingdom_->Army) {
        // The dragged squad is itself part of the army and must not push itself away.
        const bool counts = tower->TeamBestJob == SOLDIER_CLASS::BallistaTower && tower->TeamID != team.TeamID &&
                            !tower->Soldiers.empty() && !tower->Soldiers.front()->IBattleObjectIsDead();
        if (!counts) continue;
        const Vec2 size = tower->GetSizeBound(), center = tower->transform().Position().xy();
        if (!own.Touches(box({center, 0}, size))) break;
        // Keeps the centres apart by half the diagonal of a square as wide as the tower plus half
        // the own width: for two towers 2 wide, 1.41 + 1 = 2.41.
        place = PushOut(center, place, size.x / std::sqrt(2.0f) + team.GetSizeBound().x / 2);
    }
    return {place, 0};
}

// ---- it is let go ----

bool SpawnController::EndSpawn(bool isDrag) {
    isWaitingForTouch_ = false;
    const Ref<ClientTeamSoldier> team = GetDraggingSelectedTeam();
    if (!team) return false;
    if (!isDrag && BattleLesson::Current && !BattleLesson::Current->AllowsTap()) canDeploy_ = false;

    // The answer to the hand may begin the next placement: this one must be over by then.
    const Ref<ClientKingdom> kingdom = kingdom_;
    // Copied, like the kingdom above, because ForgetTeam clears both members before the GUI is
    // told.
    const bool isDeployed = canDeploy_;
    if (isDeployed)
        Deploy(*team);
    else
        kingdom->RemoveTeamFromKingdom(newTeamID_);
    // Must follow Deploy and the removal, which still need kingdom_ and newTeamID_.
    ForgetTeam();
    GUIController::Side& side = GUIController::Instance->SideOf(*kingdom);
    side.HideConsumedAreaGUIStamina();
    side.setDeploySuccess(isDeployed);
    return isDeployed;
}

void SpawnController::ForgetTeam() {
    // Does not touch the squad itself: one that hasn't been pulled or removed before stays in the
    // army.
    kingdom_ = nullptr;
    newTeamID_ = -1;
    isInputDown_ = canDeploy_ = false;
    isOutside_ = true;
    Game().FieldGUI_GC->HideRedArea();
    alerts_->Clean();
}

void SpawnController::ClearSpawnningSoldier() {
    // Also guards the lines below, since a squad is found only if kingdom_ is set. Unlike
    // EndSpawn, this reports no success or failure to the GUI.
    if (!GetDraggingSelectedTeam()) return;
    kingdom_->RemoveTeamFromKingdom(newTeamID_);
    GUIController::Instance->SideOf(*kingdom_).HideConsumedAreaGUIStamina();
    ForgetTeam();
}

// For the daily quests.
static void CountDeploy(const ClientTeamSoldier& team, int cost) {
    constexpr int MIDDLE_COST = 4;
    PlayerData& profile = *PlayerData::Instance;
    // A comparison adds 1 or 0. Cost 3 counts as low, 5 as high and 4 as neither; the counters by
    // job are independent, so Cavalry at cost 5 raises two of them.
    profile.deployLowTimes += cost < MIDDLE_COST;
    profile.deployHighTimes += cost > MIDDLE_COST;
    profile.deployCavarlyTimes += team.TeamBestJob == SOLDIER_CLASS::Cavalry;
    profile.deployGiantTimes += team.TeamBestJob == SOLDIER_CLASS::Giant;
    profile.IncreaseNumDeployOfSoldier(team.TeamRace, team.TeamBestJob);
}

void SpawnController::Deploy(ClientTeamSoldier& team) {
    SetAlpha(team, WAITING_ALPHA);
    Bounce(team);
    // Refers into the squad's first soldier and is read again after the squad has left the
    // kingdom; the caller's Ref and the pending entry keep it alive.
    const Ser_Soldier& record = team.Soldiers.front()->Design_Data;

    Ref<ClientSoldier> target;
    if (team.TeamBestJob == SOLDIER_CLASS::TheDeath) target = alerts_->GetCurrentTarget();
    if (target) {
        const Vec3 place{target->Place(), target->transform().Position().z};
        const float side = Game().Client_GC->WorldScale.x;
        // The squad stands one unit beside its victim as the host sees it. With a victim at x 3
        // and WorldScale.x -1 it goes to 4, which is sent as -4 beside the victim's -3.
        team.transform().SetPosition({place.x - side, place.y + target->GetRopeLocalPosition().y, place.z});
    }
    team.victim = target ? Victim{target->TeamID, target->SoldierID} : Victim{};
    // It glides after the finger, and may be let go before it has reached the ground that the host allows.
    if (!record.SpawnMaxField) {
        const Vec3 glided = team.transform().Position();
        const bool wallStands = !Game().Client_GC->EnemyKingdom()->GetWall()->IBattleObjectIsDead();
        team.transform().SetPosition({BattlefieldLayout::Get().NearestDeployPlace(glided.xy(), wallStands), glided.z});
    }
    // Place and victim must be final by now, as the request on the next line reads them from the
    // squad. Pulling it out of the army ends its part in the kingdom until the host answers.
    pendingTeams_.push_back({kingdom_->PullTeamSoldier(newTeamID_), pendingCount_++});
    AskForDeploy(pendingTeams_.back());
    // Paid with the request and not with the answer, so the next card already sees the reduced
    // stamina.
    kingdom_->StaminaManager.SpendStamina(record.Cost);
    CountDeploy(team, record.Cost);
    if (BattleLesson::Current) BattleLesson::Current->Deployed();
}

// ---- until the host answers ----

void SpawnController::AskForDeploy(const PendingClientTeam& pending) {
    const ClientTeamSoldier& team = *pending.PendingTeam;
    // The host's coordinates are the local ones times WorldScale: with x scale -1, a squad at -5
    // is asked for at 5.
    const Vec3 place = team.transform().Position(), flip = Game().Client_GC->WorldScale;
    auto spawn = Values::SpawnArmy::Of(team.ClientID, pending.ID, team.Soldiers.front()->Design_Data,
                                       {place.x * flip.x, place.y * flip.y, place.z * flip.z});
    spawn.targetTeamId = team.victim.teamID;
    spawn.targetSoldierId = team.victim.soldierID;
    Game().SendCommand(COMMAND_ID::SPAWN_ARMY, spawn.Write());
}

void SpawnController::AskForPendingTeams() const {
    // Sends each request with its old ID, so an answer still finds its entry. Time left and
    // stamina are not touched.
    for (const PendingClientTeam& pending : pendingTeams_)
        if (pending.PendingTeam) AskForDeploy(pending);
}

std::vector<Ref<ClientTeamSoldier>> SpawnController::WaitingTeams() const {
    std::vector<Ref<ClientTeamSoldier>> teams;
    for (const PendingClientTeam& pending : pendingTeams_)
        if (pending.PendingTeam) teams.push_back(pending.PendingTeam);
    return teams;
}

void SpawnController::UpdatePendingTeams(float updateTime) {
    std::erase_if(pendingTeams_, [&](PendingClientTeam& pending) {
        // The predicate also counts the time down, which works because erase_if calls it once for
        // each entry. A squad that nobody has pulled within its 15 seconds is destroyed.
        pending.secondsToEnd -= updateTime;
        if (pending.secondsToEnd > 0) return false;
        if (pending.PendingTeam) pending.PendingTeam->DestroyTeamImediate();
        return true;
    });
}

Ref<ClientTeamSoldier> SpawnController::PullPendingClientTeam(int pendingID) {
    const auto found = std::ranges::find(pendingTeams_, pendingID, &PendingClientTeam::ID);
    if (found == pendingTeams_.end()) return nullptr;
    // Copied before the erasing, which makes the iterator invalid. From here on the caller is
    // responsible for the squad, as it no longer runs out of time; null means that the ID is
    // unknown or has expired.
    const Ref<ClientTeamSoldier> team = found->PendingTeam;
    pendingTeams_.erase(found);
    Log::Info("Remove from pending list: " + std::to_string(pendingID));
    return team;
}
