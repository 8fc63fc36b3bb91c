// What a soldier's view wears while it is buffed, its skins, and the light of a level-up. The host says when a buff
// begins and when it ends.
#include <cmath>

#include "app/audio/AudioController.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/units/Regeneration.h"
#include "battle/views/Aiming.h"
#include "battle/views/ClientSoldier.h"
#include "battle/views/DruidMagicRope.h"
#include "battle/views/HealthDisplay.h"
#include "battle/views/TwoPointBeam.h"
#include "design/DesignHelper.h"
#include "design/ResourceManager.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/draw/Effect.h"
#include "engine/scene/Pool.h"
#include "foundation/ExtensionHelper.h"

using Worn = BUFF_EFFECT_PREFAB_NAME;

// The seconds are for each way: with 0.22 up and 0.22 down, a jump takes 0.44 in all.
constexpr float JUMP_HEIGHT = 0.38f, JUMP_SECONDS = 0.22f;
constexpr float ICON_ABOVE_BAR = 0.25f, UPRIGHT_SECONDS = 0.1f;
constexpr float BEFORE_BODY = -0.01f, BEHIND_BODY = 0.001f;

// ---- what it wears ----

Ref<Object> ClientSoldier::Wear(std::string_view effect, Vec3 place, float size) {
    // The same effect is worn only once, found by its name among the children. Null therefore
    // means either that it is worn already, and then place and size stay as they were, or that the
    // pool had none to give.
    if (object().Find(effect)) return nullptr;
    const Ref<Object> worn = Pool::Take(effect, &object());
    if (!worn) return nullptr;
    worn->transform.SetLocalPosition(place);
    worn->transform.SetLocalScale({size, size, 1});
    return worn;
}

float ClientSoldier::Bulk() const {
    // How much larger than a man it is, by the ring of its drawing. A ring of 46 gives 0.46 / 0.23
    // = 2. One of 69 would give 3 and is held at 2.2, and anything smaller than a man counts as 1.
    constexpr float RING_OF_A_MAN = 0.23f, MOST = 2.2f;
    const SkeletonData* const drawing = skeleton_->skeleton.Data();
    return drawing != nullptr ? std::clamp(drawing->ring / 100 / RING_OF_A_MAN, 1.0f, MOST) : 1;
}

// Does no harm when the effect isn't worn. It is given back before the signs are arranged, so that
// those left close up around the middle.
void ClientSoldier::TakeOff(std::string_view effect) {
    if (const Ref<Object> worn = object().Find(effect)) Pool::GiveBack(worn);
    ArrangeSigns();
}

void ClientSoldier::WearSign(std::string_view sign) {
    // The place given here doesn't matter, as ArrangeSigns sets that of every sign right after.
    Wear(sign, {});
    ArrangeSigns();
}

// Side by side over its bar, in the order in which they came, whichever way it looks.
void ClientSoldier::ArrangeSigns() {
    constexpr std::string_view SIGNS[] = {Worn::ATTACK_DOWN_DEBUFF_NAME, Worn::TITAN_STUN_EFFECT,
                                          Worn::BUFF_SPEED_ICON};
    constexpr float WIDTH = 0.42f;
    const auto isSign = [&](const Object* worn) { return std::ranges::count(SIGNS, worn->Name()) > 0; };
    // A mirrored unit mirrors its children as well. Turning the step round cancels that, and the
    // order on the screen stays the same.
    const float step = transform().Scale().x < 0 ? -WIDTH : WIDTH;
    // Half of the row lies on each side of the middle. Three signs start at -0.42 and stand at
    // -0.42, 0 and 0.42; a single one stands at 0.
    float x = -step * float(std::ranges::count_if(object().Children(), isSign) - 1) / 2;
    for (Object* const worn : object().Children()) {
        if (!isSign(worn)) continue;
        worn->transform.SetLocalPosition(GetAttackDownIconLocalPosition() + Vec3{x, 0, 0});
        x += step;
    }
}

// The middle of the whole row of signs, whatever sign is worn.
Vec3 ClientSoldier::GetAttackDownIconLocalPosition() const {
    return {0, HealethDisplayControllerPosition.y + ICON_ABOVE_BAR};
}

// The hip if the skeleton has one, else the bone "body", else the origin of the skeleton. The
// result is in this object's own space, ready for Wear.
Vec3 ClientSoldier::BodyPoint() const {
    std::optional<Vec2> body = skeleton_->BonePosition(SPINE_BONE_NAME::SOLDIER_HIP_BONE_NAME);
    if (!body) body = skeleton_->BonePosition("body");
    const Vec2 place = body.value_or(Vec2{});
    // A skeleton on an object of its own has its own space, so its point goes through the world
    // into that of this object.
    const bool isOwn = &skeleton_->object() == &object();
    return {isOwn ? place : transform().ToLocal(skeleton_->transform().ToWorld(place)), BEFORE_BODY};
}

// ---- buffs ----

bool ClientSoldier::IsHaveBuff(BUFF_EFFECT_TYPE type) const {
    return std::ranges::find(BuffedList_, type, &BuffEffect::Buff_Type) != BuffedList_.end();
}

// The record of the unit that gave the buff, from its kingdom if the match knows it, else from the
// design data for the same level.
static Ser_Soldier RecordOf(const ClientSoldier::BuffSource& giver) {
    if (const Ref<ClientKingdom> kingdom = GameManagerController::Instance->Client_GC->GetKingdom(giver.clientID))
        return kingdom->GetUnitRecord(giver.race, giver.soldierClass, giver.level, giver.cardUpgradeLevel);
    return DesignHelper::GetDesignSoldierData(giver.race, giver.soldierClass, giver.level, giver.cardUpgradeLevel, 0, 0,
                                              0, true, -1);
}

void ClientSoldier::StartBuffEffect(BUFF_EFFECT_TYPE type, const BuffSource& source) {
    using enum BUFF_EFFECT_TYPE;
    // Healing is a single step and never enters BuffedList_, so there is nothing to end later. The
    // step is worked out from the unit's own record and stops at full health.
    if (type == BUFF_HP) {
        const Healing& healing = JobClass == SOLDIER_CLASS::Prism ? HEALING_OF_PRISM : HEALING_OF_CORE;
        currentHp_ = std::min(MaxHp(), currentHp_ + healing.Step(Design_Data, currentHp_, MaxHp()));
        // The health bar of a dead unit isn't moved any more.
        if (State != SOLDIER_STATE::DEATH) UpdateHealthCoreByTween(currentHp_, MaxHp(), true, false);
        return;
    }
    BuffEffect buff;
    buff.Buff_Type = type;
    switch (type) {
        case DEBUFF_STUNNING:
            AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_ROOT_DRUID, 1);
            break;
        case DEBUFF_BEAST_STUNNING:
        case DEBUFF_TITAN_STUNNING: SplashUp(JUMP_HEIGHT, JUMP_SECONDS); break;
        case DEBUFF_SLOW:
        case DEBUFF_FROZEN_SLOW:
        case BUFF_SPEED: {
            // How strong it is depends on the giver's record, not on that of the unit which wears
            // it. A slow acts on walking and attacking, BUFF_SPEED on walking alone.
            const Ser_Soldier giver = RecordOf(source);
            buff.SpeedBonusPercent = giver.Speed_Buff;
            if (type != BUFF_SPEED) buff.AttackSpeedBonusPercent = giver.Attack_Speed_Buff;
            break;
        }
        case DRAGON_ELECTRIC_LIGHT: ElectricLightEffect(source); break;
        case DEBUFF_ATTACK_DOWN:
        case DEBUFF_PUSH_BACK:
        case PRISM_HOOK_EFFECT: break;
        // These types aren't put on the list, so IsHaveBuff says no for them.
        default: return UpdatePace();  // nothing else of it is seen on a unit
    }
    // Keeps one entry for each type, so UpdatePace doesn't add the same slow twice. For a fletcher
    // the older entry already carries the sum of those before it: three slows of -20 make -60.
    if (const auto older = std::ranges::find(BuffedList_, type, &BuffEffect::Buff_Type); older != BuffedList_.end()) {
        // The same slow once more takes the place of the first; only a fletcher's bow feels both.
        if (JobClass == SOLDIER_CLASS::Fletcher) buff.AttackSpeedBonusPercent += older->AttackSpeedBonusPercent;
        BuffedList_.erase(older);
    }
    // On the list before it is refreshed, because UpdatePace adds up what it finds there.
    BuffedList_.push_back(buff);
    RefreshBuffEffect(buff);
}

void ClientSoldier::StunHold() {
    isStunning_ = true;
    SetPlayAnimation(SOLDIER_ANIMATION_NAME::STAND, true);
    // A blow that was due comes right after the stun.
    if (timeToAttack_ < attackSpeed_) return;
    // Cut back to exactly the time of a blow, so that what has gathered beyond it doesn't count. A
    // blow that isn't due yet keeps its time.
    timeToAttack_ = attackSpeed_;
    isAttackOnce_ = false;
}

// The colour is that of the side whose druid holds it.
void ClientSoldier::CreateStunRope() {
    const bool isHome = GameManagerController::GetIsHome(ClientID);
    const Ref<Object> taken = Pool::Take(isHome ? "DruidMagicRope_RED" : "DruidMagicRope_BLUE", &object());
    // The unit is held all the same, as StunHold has run before this. With rope_ still empty, the
    // next stun tries again.
    if (!taken) return;
    rope_ = taken->Get<DruidMagicRope>();
    rope_->Initialize(GetRopeLocalPosition(), JobClass, this);
    taken->transform.SetLocalScale(DruidRopeScale);
    rope_->ShowTieAnim();
}

// The lightning comes from the carrier before, not from the dragon, and sparks where it arrives.
void ClientSoldier::ElectricLightEffect(const BuffSource& source) {
    // A negative id means that there is no carrier before this one, and so no lightning to draw.
    if (source.parentClientId < 0 || source.parentTeamId < 0 || source.parentSoldierId < 0) return;
    const Ref<ClientKingdom> kingdom =
        GameManagerController::Instance->Client_GC->GetKingdom(std::to_string(source.parentClientId));
    const Ref<ClientSoldier> before =
        kingdom ? kingdom->GetSoldierFromKingdom(source.parentTeamId, source.parentSoldierId) : nullptr;
    if (!before) return;
    // From the dragon itself it starts at the muzzle, from any other carrier at a point on its
    // body.
    const Vec2 from = before->JobClass == SOLDIER_CLASS::Dragon ? before->Muzzle() : PointOnBody(before),
               to = PointOnBody(this);
    // Only one lightning is held for each unit, so the older one is stopped before its reference
    // is replaced.
    if (electricLight_) electricLight_->Stop();
    electricLight_ = TwoPointElectricLight::Strike(from, to);

    const auto end = [](const ClientSoldier& soldier, Vec2 point) {
        return std::string(NameOf(soldier.JobClass)) + " - id = " + std::to_string(soldier.SoldierID) + " pos: (" +
               Text::Of(point.x) + ", " + Text::Of(point.y) + ")";
    };
    Log::Info("Begin lighting effect from " + end(*before, from) + " to " + end(*this, to));
}

void ClientSoldier::UpdateDragonLightEffect() {
    // May be called again and again: once the sparks are worn, Wear does nothing more.
    if (electricLight_ && electricLight_->IsReachTarget()) Wear(Worn::DRAGON_ELECTRIC_EXPLOSION, BodyPoint());
}

// Of walking, of attacking and of what it does at the moment.
void ClientSoldier::UpdatePace() {
    constexpr float SLOWEST_ATTACK = 0.05f;  // however many slows add up, it neither stands nor runs backwards
    float speed = 0, attackSpeed = 0;
    for (const BuffEffect& buff : BuffedList_) {
        speed += buff.SpeedBonusPercent;
        attackSpeed += buff.AttackSpeedBonusPercent;
    }
    speedScale_ = 1 + speed / 100;
    speed_ = Design_Data.Speed * speedScale_;
    attackTimeScale_ = std::max(SLOWEST_ATTACK, 1 + attackSpeed / 100);
    // The animation that is running now takes on the new pace too, instead of only the next one.
    if (TrackEntry* const entry = skeleton_->skeleton.Current()) entry->timeScale = PaceOf(entry->Name());
}

void ClientSoldier::RefreshBuffEffect(const BuffEffect& buff) {
    using enum BUFF_EFFECT_TYPE;
    switch (buff.Buff_Type) {
        // A unit that is tied already keeps its rope, which just shows another animation, so no
        // second rope is taken from the pool.
        case DEBUFF_STUNNING: StunHold(); return rope_ ? rope_->ShowCheckTieAnim() : CreateStunRope();
        case DEBUFF_BEAST_STUNNING: return StunHold();
        case DEBUFF_TITAN_STUNNING:
        case DEBUFF_PUSH_BACK: StunHold(); return WearSign(Worn::TITAN_STUN_EFFECT);
        case DEBUFF_ATTACK_DOWN: return WearSign(Worn::ATTACK_DOWN_DEBUFF_NAME);
        case DEBUFF_SLOW:
        case DEBUFF_FROZEN_SLOW:
            // Only the look is limited to one: the pace is worked out anew even if Wear finds the
            // effect on the unit already.
            UpdatePace();
            Wear(buff.Buff_Type == DEBUFF_SLOW ? Worn::SLOW_DOWN_DEBUFF_NAME : Worn::FROZEN_SLOW_EFECT, BodyPoint(),
                 Bulk());
            return;
        case BUFF_SPEED:
            UpdatePace();
            Wear(Worn::BUFF_SPEED_EFFECT, {});
            // With the icon there already, WearSign would change nothing to be seen. Its effect is
            // started again instead, so that a renewed buff shows.
            if (const Ref<Object> icon = object().Find(Worn::BUFF_SPEED_ICON))
                icon->GetInChildren<Effect>()->Restart();
            else
                WearSign(Worn::BUFF_SPEED_ICON);
            return;
        case DRAGON_ELECTRIC_LIGHT:
            // Without a lightning to wait for, it sparks at once. Otherwise
            // UpdateDragonLightEffect adds the sparks when the lightning arrives.
            if (!electricLight_) Wear(Worn::DRAGON_ELECTRIC_EXPLOSION, BodyPoint());
            return;
        default: return;
    }
}

static bool IsStun(const BuffEffect& buff) {
    using enum BUFF_EFFECT_TYPE;
    // The four that hold a unit in place, the same for which RefreshBuffEffect calls StunHold.
    return buff.Buff_Type == DEBUFF_STUNNING || buff.Buff_Type == DEBUFF_BEAST_STUNNING ||
           buff.Buff_Type == DEBUFF_TITAN_STUNNING || buff.Buff_Type == DEBUFF_PUSH_BACK;
}

void ClientSoldier::RemoveBuffEffect(BUFF_EFFECT_TYPE type) {
    using enum BUFF_EFFECT_TYPE;
    // The pace changes only if something was on the list, but what is worn is taken off below in
    // either case.
    if (std::erase_if(BuffedList_, [type](const BuffEffect& buff) { return buff.Buff_Type == type; }) > 0) UpdatePace();
    isStunning_ = std::ranges::any_of(BuffedList_, IsStun);  // who is tied stays where he is when a blow's daze is over
    switch (type) {
        case DEBUFF_STUNNING:
            if (rope_) rope_->DieTieAnim();
            return;
        case DEBUFF_TITAN_STUNNING:
        case DEBUFF_PUSH_BACK:
            // Only a push back tilts the unit: its body turns upright within 0.1 seconds, its
            // health bar at once.
            if (type == DEBUFF_PUSH_BACK) {
                isPushBack_ = false;
                Tween::Rotate(&object(), 0, UPRIGHT_SECONDS);
                if (healthDisplay_) healthDisplay_->transform().SetLocalAngle(0);
            }
            return TakeOff(Worn::TITAN_STUN_EFFECT);
        case DEBUFF_ATTACK_DOWN: return TakeOff(Worn::ATTACK_DOWN_DEBUFF_NAME);
        case DEBUFF_SLOW: return TakeOff(Worn::SLOW_DOWN_DEBUFF_NAME);
        case DEBUFF_FROZEN_SLOW: return TakeOff(Worn::FROZEN_SLOW_EFECT);
        case BUFF_SPEED: TakeOff(Worn::BUFF_SPEED_EFFECT); return TakeOff(Worn::BUFF_SPEED_ICON);
        case DRAGON_ELECTRIC_LIGHT:
            if (electricLight_) electricLight_->Stop();
            return TakeOff(Worn::DRAGON_ELECTRIC_EXPLOSION);
        default: return;
    }
}

// Up and down again; the shadow stays on the ground.
void ClientSoldier::SplashUp(float height, float duration) {
    // An unfinished jump is brought to its end before the ground is read. Read in mid-air, the
    // ground would be too high and the unit would stay up there.
    splashUp_.Complete();
    const float ground = transform().LocalPosition().y;
    splashUp_ = Sequence()
                    .Append(Tween::LocalMoveY(&object(), ground + height, duration).Ease(Ease::InQuad))
                    .Append(Tween::LocalMoveY(&object(), ground, duration).Ease(Ease::OutQuad))
                    .Start()
                    .OnStep([this, ground] { skeleton_->height = transform().LocalPosition().y - ground; })
                    .Then([this, ground] {
                        // Ends exactly on the ground, whatever the last step of the tween left
                        // over.
                        ExtensionHelper::SetLocalPositionY(transform(), ground);
                        skeleton_->height = 0;
                    });
}

// ---- skins and level-ups ----

void ClientSoldier::ChangeSkin(SOLDIER_SKIN_TYPE skinType) {
    skinType_ = skinType;
    const std::string look = skeleton_->Look();
    // Whatever follows the '+' belongs to the old skin and is cut off, so affixes don't pile up:
    // "a+b" becomes "a" before the new one is added. A look without a '+' is kept whole.
    const std::string wanted =
        look.substr(0, look.find('+')).append(ResourceManager::GetSoldierSkinTypeFileAffix(skinType));
    // Setting a look is left out when it is the one worn already.
    if (look != wanted) skeleton_->SetLook(wanted);
}

void ClientSoldier::Upgrade(const Ser_Soldier& upgradeData) {
    ShowUpgradeEffect();
    // Read before Design_Data is replaced, as the share of health at the end is measured against
    // the old maximum.
    const int oldMaxHp = MaxHp();
    // Who and where it is stays.
    Ser_Soldier record = upgradeData;
    // The new record brings the values of the level, while these fields tie the view to its unit
    // in the match, so they are written back before the record is taken over.
    record.ClientID = ClientID;
    record.KingdomID = KingdomID;
    record.TeamID = TeamID;
    record.SoldierID = SoldierID;
    record.Race = Race;
    record.JobClass = JobClass;
    Design_Data = record;
    attackSpeed_ = record.Attack_Speed - record.CardUpgradeData.ReduceAtkSpeed;
    speed_ = record.Speed + float(record.CardUpgradeData.AddMoveSpeed);
    if (!BuffedList_.empty()) UpdatePace();
    // Keeps the share of health, not the points: 50 of 100 becomes 60 of 120, rounded to a whole
    // number. Without an old maximum there is no share, and the points stay.
    if (oldMaxHp > 0) currentHp_ = int(std::nearbyint(float(currentHp_) / float(oldMaxHp) * float(MaxHp())));
}

void ClientSoldier::ShowUpgradeEffect() {
    CreateLevelUpEffect(LIGHT_OF_A_MAN, {});
}

void ClientSoldier::CreateLevelUpEffect(Vec3 scale, Vec3 position) {
    const Ref<Object> light = Pool::Take("LevelUpEffect", &object());
    // Without the light the upgrade still goes on, as Upgrade doesn't depend on it.
    if (!light) return;
    light->transform.SetLocalScale(scale);
    // Only x and y of the position count, as the depth is always the one behind the body.
    light->transform.SetLocalPosition({position.xy(), BEHIND_BODY});  // the fight in it stays to be seen
}
