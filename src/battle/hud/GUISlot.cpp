/*
 * Runs one card of the battle hand: its picture, price and readiness, and the way from a touch to
 * a placed squad. UpdateSlot compares the stamina with the card's cost, repaints the card when
 * that answer changes, then lets TouchUpdate follow the finger. There are two ways to deploy: drag
 * the card (isTouchDown_), or raise it with a tap (isRaised_) and touch the field afterwards. The
 * slots share one finger, SpawnController::CurrentActiveFingerID, negative when free; a press that
 * comes while it is taken is kept in waiting_ until TakeWaitingTouch replays it. Release, PutBack
 * and PlaceByTouch end a touch, and each frees that finger and clears the manager's equipment.
 */
#include "battle/hud/GUISlot.h"

#include <algorithm>
#include <utility>

#include "app/audio/AudioController.h"
#include "app/widgets/CardName.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/FieldController.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/client/SpawnController.h"
#include "battle/hud/BattleLesson.h"
#include "battle/hud/GUIController.h"
#include "battle/hud/GUISlotManager.h"
#include "battle/hud/GUIStamina.h"
#include "design/Cards.h"
#include "design/DesignHelper.h"
#include "design/DesignTexts.h"
#include "design/ResourceManager.h"
#include "design/UnitNames.h"
#include "engine/core/Input.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Canvas.h"

REGISTER_COMPONENT(GUISlot);

constexpr float DRAG_BEGINS = 80;  // canvas units above the press; from there on the card shrinks
constexpr float RAISED_BY = 20, RAISE_SECONDS = 0.1f;
constexpr float SETTLE_SECONDS = 0.15f;
constexpr float PRESSED_SCALE = 0.94f, RAISED_SCALE = 1.1f;
constexpr float GLOW_FROM = 0.5f, GLOW_SECONDS = 1;
constexpr float WOBBLE_DEGREES = 1, WOBBLE_SECONDS = 0.077f;
constexpr float SLIDE_SECONDS = 0.25f;

// The design record depends on the level, so a cost read from it holds for that level alone.
static Ser_Soldier RecordOf(const GUISlotInfo& card, int level) {
    return DesignHelper::GetDesignSoldierData({.SoldierRace = card.SoldierRace,
                                               .SoldierClass = card.SoldierClass,
                                               .TalentBranchSelectedIndices = card.SoldierTalentBranchIndices,
                                               .CardUpgradeLevel = card.CardUpgradeLevel},
                                              level);
}

// The parts without Needed may be absent from a layout, so the code tests them for null before
// use; the Needed ones are used untested.
void GUISlot::Describe(Fields& f) {
    f("face", face_, Needed);
    f("content", content_, Needed);
    f("cost", costText_, Needed);
    f("name", nameText_);
    f("paidPicture", paidPicture_, Needed);
    f("picture", picture_, Needed);
    f("frame", frameImage_);
    f("badge", energyInfoImage_);
    f("cover", cover_, Needed);
    f("glow", possibleDeployImage_, Needed);
    f("tutorialHighlight", tutorialHighlight_);
    f("triggerTouch", triggerTouch_);
    f("CostFontSizeBig", CostFontSizeBig);
    f("EnergyCostIconBigScale", EnergyCostIconBigScale);
}

// ---- what it shows ----

void GUISlot::Initialize(const GUISlotInfo& info, Ref<GUISlotManager> slotManager) {
    slotManager_ = slotManager;
    energyBar_ = slotManager->energyBar;
    // Read once, at level 1: Upgrade does not read it again.
    spawnsAnywhere_ = RecordOf(info, 1).SpawnMaxField;
    ShowFace(info);
    // Begins as ready, to match the coloured face that ShowFace has just set. If the stamina is
    // too low, the first ShowPrice then goes through the change to the locked picture, which it
    // skips for a card that is already not ready.
    isReady_ = true;
    isTouchDown_ = isRaised_ = false;
    waiting_ = Waiting::Nothing;
    isFaceUp_ = IsOwnSide() && !GUIController::Instance->IsWatchOnly();
    cover_->object().SetActive(!isFaceUp_);
    // ShowCard fades the cover to nothing, so a slot used again needs its colour back.
    cover_->color = {};
    possibleDeployImage_->object().SetActive(false);
    SetTutorialHighlight(false, false);
}

void GUISlot::EnlargePrice() {
    TextStyle style = costText_->Style();
    style.size = CostFontSizeBig;
    costText_->SetStyle(style);
    if (energyInfoImage_)
        energyInfoImage_->transform().SetLocalScale({EnergyCostIconBigScale, EnergyCostIconBigScale, 1});
}

// Turns the slot into a mere display of a card: UpdateSlot no longer follows touches, and the
// picture is that of the player's own side whatever the info says.
void GUISlot::ChangeInfo(const GUISlotInfo& info) {
    triggerTouch_ = false;
    GUISlotInfo shown = info;
    shown.IsEnemySlot = false;
    ShowFace(shown);
}

// An empty card gets its cost text and an unlocked price, then stops, so its former pictures stay.
// Otherwise both pictures must be chosen before SetActiveCard, which shows one of them.
void GUISlot::ShowFace(const GUISlotInfo& info) {
    info_ = info;
    ShowPaidPart(1);
    costText_->SetText(std::to_string(info.Cost));
    if (IsEmpty()) return;
    const auto picture = [&](bool isLocked) {
        return ResourceManager::GetSpriteName(info.SoldierClass, info.IsEnemySlot, isLocked, info.SoldierSkinType);
    };
    activeImage_ = picture(false);
    disableImage_ = picture(true);
    paidPicture_->SetSprite(activeImage_);
    SetActiveCard(true, true);
    if (nameText_) ShowCardName(*nameText_, info.SoldierClass);

    // A titan has no rarity to look up; its name goes straight into the sprite names. A golden
    // skin changes the frame alone, and the badge still tells the rarity.
    std::string rarity = "titan";
    if (info.SoldierRace != SOLDIER_RACE::Titan)
        rarity = DesignHelper::GetSoldierRarityNameFromId(
            DesignHelper::GetDesignSoldierRarityType(info.SoldierRace, info.SoldierClass));
    const bool isGolden = info.SoldierSkinType == SOLDIER_SKIN_TYPE::Golden;
    if (energyInfoImage_) energyInfoImage_->SetSprite("gui_gameplay_card_enegy_" + rarity);
    if (frameImage_) frameImage_->SetSprite("gui_gameplay_card_frame_" + (isGolden ? "gold" : rarity));
}

// With isNextSlot the glow is left as it is. ShowPrice and BecomeReady pass true for that reason,
// as they switch the glow on and off themselves.
void GUISlot::SetActiveCard(bool isShow, bool isNextSlot) {
    picture_->SetSprite(isShow ? activeImage_ : disableImage_);
    if (!isNextSlot) possibleDeployImage_->object().SetActive(isShow);
}

// Titans keep the cost they came with. For the others the next ShowPrice already compares with the
// new cost, so a ready card can become too dear, or the reverse.
void GUISlot::Upgrade(int level) {
    if (info_.SoldierRace == SOLDIER_RACE::Titan || IsEmpty()) return;
    info_.Level = level;
    info_.Cost = RecordOf(info_, level).Cost;
    costText_->SetText(std::to_string(info_.Cost));
}

// Works once: a card that is face up stays so. Animated, the cover slides for 0.75 s and starts to
// fade at 0.65 s, so it is gone after 0.9 s; its object stays active, merely transparent.
void GUISlot::ShowCard(bool isAnim) {
    if (isFaceUp_) return;
    isFaceUp_ = true;
    if (!isAnim) return cover_->object().SetActive(false);
    cover_->rect().MoveTo({0, -40}, 0.75f).Ease(Ease::InCirc);
    cover_->FadeTo(0, 0.25f).Ease(Ease::Linear).Delay(0.65f);
}

// Only the wanted card draws the eye.
void GUISlot::SetTutorialHighlight(bool isLesson, bool isWanted) {
    if (tutorialHighlight_) tutorialHighlight_->SetActive(isWanted);
    // Disables the image and not its object, because SetActiveCard goes on switching the object
    // during a lesson.
    possibleDeployImage_->SetEnabled(!isLesson);
}

// ---- every frame ----

void GUISlot::UpdateSlot(float, float currentStamina) {
    // While a lesson forbids touching, the frame ends here: price, touches and wobble stand still.
    // When it allows it, the lit picture and the glow are set anew each frame from the stamina.
    if (Game().Setup.IsLesson()) {
        const bool canTouch = GUIController::Instance->TutorialCanTouchCard;
        SetActiveCard(canTouch && currentStamina >= float(info_.Cost), false);
        slotManager_->ShowNextSlot(canTouch);
        if (!canTouch) return;
    }
    ShowPrice(currentStamina);
    if (triggerTouch_) TouchUpdate();
    if (energyBar_ && energyBar_->IsFull())
        ShowShakeCardEffect();
    else
        StopShakeCardEffect();
}

// Divides only when the stamina is below the cost, so a free card never divides by zero. With 3
// stamina for a cost of 4 the part is 0.75. The switch to locked runs once per change; after that
// only the part grows.
void GUISlot::ShowPrice(float currentStamina) {
    const float cost = float(info_.Cost);
    if (currentStamina < cost) {
        ShowPaidPart(currentStamina / cost);
        if (!isReady_) return;
        isReady_ = isGlowing_ = false;
        SetActiveCard(false, true);
        // The glow loops without end, so it has to be dropped here before the next one starts.
        Tween::DropAll(*possibleDeployImage_);
        possibleDeployImage_->object().SetActive(false);
        return;
    }
    if (!isReady_) BecomeReady();
    // isGlowing_ keeps the loop from starting again each frame. It is set for the other side too,
    // where no glow is shown.
    if (!isGlowing_ && IsOwnSide()) PlayPossibleDeployImgAnim();
    isGlowing_ = true;
}

// The card's colours come back from below, while the price is still red.
void GUISlot::ShowPaidPart(float part) {
    constexpr Color TOO_DEAR = Color::Hex(0xff8a78);
    // A paid card needs no overlay, since picture_ then shows the coloured sprite itself.
    paidPicture_->SetAmount(part < 1 ? part : 0);
    costText_->color = part < 1 ? TOO_DEAR : Color{};
}

void GUISlot::BecomeReady() {
    isReady_ = true;
    // A card may have been raised while too dear, and the manager was then told that it was not
    // ready. This corrects it, so the player need not tap again.
    if (isRaised_) slotManager_->SetSlotEquippment(*this, false, true);
    ShowPaidPart(1);
    SetActiveCard(true, true);
}

void GUISlot::PlayPossibleDeployImgAnim() {
    possibleDeployImage_->object().SetActive(true);
    possibleDeployImage_->SetAlpha(GLOW_FROM);
    possibleDeployImage_->FadeTo(1, GLOW_SECONDS).Ease(Ease::Linear).Loops(-1, Loop::BackAndForth);
}

void GUISlot::ShowShakeCardEffect() {
    // Called each frame while the bar is full, so a running wobble must be left alone.
    if (wobble_.IsRunning() || !object().IsActive()) return;
    const float side = Random::Shared().Int(0, 2) == 0 ? 1.0f : -1.0f;  // the cards don't rock in step
    content_->transform().SetLocalAngle(WOBBLE_DEGREES * side);
    wobble_ = Tween::Rotate(&content_->object(), -WOBBLE_DEGREES * side, WOBBLE_SECONDS)
                  .Ease(Ease::Linear)
                  .Loops(-1, Loop::BackAndForth);
}

void GUISlot::StopShakeCardEffect() {
    // Without a wobble the angle is already straight, and most frames end here.
    if (!wobble_.IsRunning()) return;
    wobble_.Drop();
    content_->transform().SetLocalAngle(0);
}

// ---- touches ----

void GUISlot::OnTouchSlot(int finger, Vec2 position) {
    if (!slotManager_ || IsEmpty()) return;
    if (Game().IsCompleteBattle() || !GameManagerController::GetIsHome(slotManager_->ClientID)) return;
    GUIController::Instance->HideStickers();  // they lie on the ground that the squad needs
    // Another finger is at work. This press is remembered with its place and only shown as
    // pressed; a later press on the same card replaces it.
    if (SpawnController::CurrentActiveFingerID >= 0) {
        waiting_ = Waiting::Finger;
        waitingFinger_ = finger;
        waitingPosition_ = position;
        if (!isRaised_ && !isTouchDown_) Take(Pose::Pressed);
        return;
    }
    // Asked before the finger is taken, so a refused card leaves it free.
    if (BattleLesson* const lesson = BattleLesson::Current) {
        if (!lesson->AllowsCard(info_.SoldierClass)) return Refuse();
        lesson->CardTouched(true);
    }
    Game().Field_GC->_canSpawnMaxField = spawnsAnywhere_;
    SpawnController::CurrentActiveFingerID = finger;
    beginTouchPosition_ = position;
    if (!isRaised_) Take(Pose::Pressed);

    // Asks for the stamina of this moment, as isReady_ is only as fresh as the last ShowPrice.
    if (Game().Client_GC->HomeKingdom()->StaminaManager.GetCurrentStamina() < float(info_.Cost)) {
        // It waits, raised, for the stamina.
        SpawnController::CurrentActiveFingerID = -1;
        // A second tap on a raised card that is still too dear lowers it again.
        if (isRaised_) return SetActiveDeploySlot(false, true);
        PointAtPrice();
        return SetActiveDeploySlot(true, true);
    }
    AudioController::Instance->PlayButtonSound();
    slotManager_->SetSlotEquippment(*this, true, true);
    slotManager_->UpdateActiveDeploySlot(*this);
    // From here TouchUpdate leads the drag, until the finger ends or is lost.
    isTouchDown_ = true;
    isLifted_ = false;
    Lift(true);
}

// The finger is looked up even while another one is busy, or its end would be missed. Say finger 1
// drags a card and finger 2 taps this one: it looks pressed, then raised, and when finger 1 is
// done TakeTap raises it in earnest.
void GUISlot::TakeWaitingTouch() {
    if (waiting_ == Waiting::Nothing) return;
    if (waiting_ == Waiting::Finger) {
        const std::span<const Touch> touches = Input::Touches();
        const auto touch = std::ranges::find(touches, waitingFinger_, &Touch::finger);
        if (touch == touches.end() || touch->phase == Touch::Cancelled) {
            waiting_ = Waiting::Nothing;
        } else if (touch->phase == Touch::Ended) {
            waiting_ = Waiting::Tap;
            if (!isRaised_ && !isTouchDown_) Take(Pose::Raised);
        }
    }
    if (Game().Setup.IsLesson() && !GUIController::Instance->TutorialCanTouchCard) waiting_ = Waiting::Nothing;
    // A touch that was dropped above does not wait here, so the card goes back to its normal pose
    // at once.
    if (waiting_ != Waiting::Nothing && SpawnController::CurrentActiveFingerID >= 0) return;
    if (!isRaised_ && !isTouchDown_) Take(Pose::Normal);
    // Emptied before the call, so the touch is taken once. OnTouchSlot gets the place of the first
    // press, and the drag is measured from there.
    switch (std::exchange(waiting_, Waiting::Nothing)) {
        case Waiting::Finger: return OnTouchSlot(waitingFinger_, waitingPosition_);
        case Waiting::Tap: return TakeTap();
        case Waiting::Nothing: return;
    }
}

// As if it had been pressed and let go only now.
void GUISlot::TakeTap() {
    if (BattleLesson::Current && !BattleLesson::Current->AllowsCard(info_.SoldierClass)) return;
    Game().Field_GC->_canSpawnMaxField = spawnsAnywhere_;
    if (isRaised_) return PutBack();
    // A card that is too dear is raised all the same, and then waits for the stamina.
    isReady_ ? AudioController::Instance->PlayButtonSound() : PointAtPrice();
    SetActiveDeploySlot(true, false);
}

// Why it does not come along.
void GUISlot::PointAtPrice() {
    constexpr float GROWS_BY = 0.45f, SECONDS = 0.45f;
    constexpr int BEATS = 3;
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFECT_TAP_ON_BUTTON_CANCEL, 1);
    if (!energyInfoImage_) return;
    // The former beat is brought to its end first, so quick taps don't start from a half-grown
    // badge.
    priceBeats_.Complete();
    priceBeats_ = Tween::PunchScale(&energyInfoImage_->object(), {GROWS_BY, GROWS_BY, 0}, SECONDS, BEATS, 0.5f);
}

void GUISlot::Refuse() {
    constexpr float SWAYS_BY = 16, SECONDS = 0.4f;
    constexpr int TIMES = 8;
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFECT_TAP_ON_BUTTON_CANCEL, 1);
    refusal_.Complete();
    // Sways the slot itself, not face_ or content_: Take and SettleContent drop the tweens of
    // those two, and the sway can run alongside them.
    refusal_ = Tween::PunchPosition(&object(), {SWAYS_BY, 0, 0}, SECONDS, TIMES);
    if (BattleLesson* const lesson = BattleLesson::Current) lesson->CardRefused();
}

// Serves both ways to deploy. During a drag isLifted_ is tested before isLost, because a finger
// that has ended may be gone from the list a frame later, and the card would be put back instead
// of placed. For a raised card the finger is the one on the field, and nothing happens until it
// ends.
void GUISlot::TouchUpdate() {
    const std::span<const Touch> touches = Input::Touches();
    const auto active = std::ranges::find(touches, SpawnController::CurrentActiveFingerID, &Touch::finger);
    const bool isLost = active == touches.end() || active->phase == Touch::Cancelled;
    if (isTouchDown_) {
        // A frame after its end the squad has come to its last place. The next touch may have the same number by then.
        if (isLifted_) return Release();
        if (isLost) return PutBack();
        isLifted_ = active->phase == Touch::Ended;
        return FollowFinger(active->position);
    }
    if (!isRaised_ || SpawnController::CurrentActiveFingerID < 0) return;
    if (isLost) return PutBack();
    if (active->phase == Touch::Ended) isReady_ ? PlaceByTouch() : PutBack();
}

// Full size at its own height, nothing at the field's border: there the squad takes over.
void GUISlot::FollowFinger(Vec2 position) {
    const Transform& face = face_->transform();
    // Both points go through the face's own space, so the offset fits its present scale and the
    // content keeps to the finger.
    content_->SetAnchoredPosition(face.ToLocal(position) - face.ToLocal(beginTouchPosition_));
    if (position.y - beginTouchPosition_.y <= DRAG_BEGINS) return;
    const Ref<Camera> camera = Camera::Main();
    const float fieldY = Game().Field_GC->BoxField.y;
    const float cardY = camera->ToWorld(transform().Position().xy()).y;
    // Held between card and border, whichever of them is higher. With the card at -6, the border
    // at -2 and the finger at -5 the scale is 3 / 4 = 0.75; at the border or beyond it is 0. If
    // card and border coincide the scale stays 1, which avoids a division by zero.
    const float touchY = std::clamp(camera->ToWorld(position).y, std::min(cardY, fieldY), std::max(cardY, fieldY));
    const float scale = cardY == fieldY ? 1 : std::abs(touchY - fieldY) / std::abs(cardY - fieldY);
    // Otherwise a settling tween would go on pulling the scale back to 1.
    Tween::DropAll(content_->transform());
    content_->transform().SetLocalScale({scale, scale, 1});
}

void GUISlot::Release() {
    SpawnController::CurrentActiveFingerID = -1;
    isTouchDown_ = false;
    Lift(false);
    if (BattleLesson* const lesson = BattleLesson::Current) lesson->CardTouched(false);
    slotManager_->SetSwapCard(this);
    // Both are forgotten by the end of the placement.
    const bool canDeploy = Game().Spawner_GC->CanDeploy(), isOverField = Game().Spawner_GC->IsOverField();
    Log::Info(canDeploy ? "TouchUpdate: canDeploy True" : "TouchUpdate: canDeploy False");
    Game().Spawner_GC->EndSpawn(true);
    slotManager_->ClearSlotEquipment();
    // A deployed card leaves with its content still moved and isRaised_ unchanged; OnSwapCardDone
    // resets both. Without a deploy, a card that was not raised becomes raised, which is how a
    // plain tap works. A raised one is lowered if let go off the field, and stays raised and sways
    // if let go over it.
    if (canDeploy) return;
    Log::Info(isRaised_ ? "TouchUpdate: !canDeploy - _IsActiveDeploy" : "TouchUpdate: !canDeploy - !_IsActiveDeploy");
    if (!isRaised_) return SetActiveDeploySlot(true, false);
    SettleContent();
    if (!isOverField) return SetActiveDeploySlot(false, true);
    // The equipment was cleared above, so a card that stays raised has to be set again.
    slotManager_->SetSlotEquippment(*this, false, isReady_);
    Take(Pose::Raised);
    Refuse();
}

// The touch was taken away, by a call or another window: the player has decided nothing.
void GUISlot::PutBack() {
    SpawnController::CurrentActiveFingerID = -1;
    isTouchDown_ = false;
    Lift(false);
    if (BattleLesson* const lesson = BattleLesson::Current) lesson->CardTouched(false);
    Game().Spawner_GC->ClearSpawnningSoldier();
    slotManager_->ClearSlotEquipment();
    // Used here for its reset alone: lowered, no waiting touch, content and face back in place.
    OnSwapCardDone();
}

void GUISlot::PlaceByTouch() {
    Log::Info("TouchUpdate: !_IsTouchDown - IsReady");
    slotManager_->SetSwapCard(this);
    // Read before EndSpawn, which forgets it.
    const bool isOverField = Game().Spawner_GC->IsOverField();
    const bool isPlaced = Game().Spawner_GC->EndSpawn(false);
    SpawnController::CurrentActiveFingerID = -1;
    slotManager_->ClearSlotEquipment();
    // Lowered whether or not the squad was placed; the sway below tells a refused spot from a
    // touch beside the field.
    SetActiveDeploySlot(false, true);
    if (isOverField && !isPlaced) Refuse();
}

// Raising a raised card only renews the manager's equipment, and lowering one that is not raised
// does nothing. The content is settled as well, since a failed drag ends here with the card shrunk
// and away from its place.
void GUISlot::SetActiveDeploySlot(bool isActive, bool isHaveInput) {
    if (isActive) {
        slotManager_->SetSlotEquippment(*this, isHaveInput, isReady_);
        if (isRaised_) return;
        isRaised_ = true;
        slotManager_->UpdateActiveDeploySlot(*this);
        SettleContent();
        Take(Pose::Raised);
    } else if (isRaised_) {
        isRaised_ = false;
        slotManager_->ClearSlotEquipment();
        Take(Pose::Normal);
    }
}

// Over its neighbours.
void GUISlot::Lift(bool isLifted) {
    // The old layer goes first, so repeated calls never stack two, and lowering a card that was
    // not lifted is harmless.
    if (const Ref<Canvas> layer = object().Get<Canvas>()) layer->Remove();
    if (isLifted) object().Add<Canvas>()->SetOrder(1);
}

void GUISlot::SettleContent() {
    Tween::DropAll(content_->transform());
    Tween::DropAll(*content_);
    content_->MoveTo({}, SETTLE_SECONDS);
    // With the handle emptied, ShowShakeCardEffect can begin a new wobble if the bar is still
    // full.
    wobble_ = {};
    content_->transform().SetLocalAngle(0);
    Tween::Scale(&content_->object(), 1, SETTLE_SECONDS).Ease(Ease::OutBack);
}

// Changes looks only and leaves isRaised_ alone, so a waiting touch can look raised before it
// counts. It works on face_, while drag and wobble work on content_, and neither disturbs the
// other.
void GUISlot::Take(Pose pose) {
    const float scale = pose == Pose::Pressed ? PRESSED_SCALE : pose == Pose::Raised ? RAISED_SCALE : 1;
    Tween::DropAll(face_->transform());
    Tween::DropAll(*face_);
    Tween::Scale(&face_->object(), scale, SETTLE_SECONDS).Ease(Ease::OutBack);
    face_->MoveTo({0, pose == Pose::Raised ? RAISED_BY : 0}, RAISE_SECONDS);
}

void GUISlot::OnSwapCardDone() {
    isRaised_ = false;
    waiting_ = Waiting::Nothing;
    SettleContent();
    Take(Pose::Normal);
}

// Lets the card slide in from another place. The start is that place as seen from this slot: 120
// units to the left gives about -120, and the face then runs to zero. An earlier move is dropped
// first, or it would fight the new one.
void GUISlot::ComeFrom(Vec2 worldPosition) {
    Tween::DropAll(*face_);
    const Vec2 from = face_->AnchoredPosition() + transform().ToLocal(worldPosition);
    face_->SetAnchoredPosition(from);
    face_->MoveTo({}, SLIDE_SECONDS).Ease(Ease::OutCubic);
}

void GUISlot::Reset() {
    isTouchDown_ = false;
    waiting_ = Waiting::Nothing;
    Lift(false);
    // Before SettleContent, which empties the wobble's handle and would leave nothing to stop.
    StopShakeCardEffect();
    SettleContent();
}
