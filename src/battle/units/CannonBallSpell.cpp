/*
 * Takes a cannon ball from its fall through the hit to the roll. Resume sets it going, and ball_
 * holds the phase: DROP until OnBallDropped has struck, then ROLL, in which checks at intervals
 * light fires where the ball meets enemies. The fires lie in BuffedList and burn during the roll,
 * by UpdateFire's own rules instead of those of UpdateGroundBurning. lifeTimer_ ends the unit
 * after the fall and the roll.
 */
#include "battle/units/CannonBallSpell.h"

#include <algorithm>
#include <cmath>

#include "battle/sim/UnitFactory.h"
#include "battle/units/BurningGround.h"
#include "engine/core/World.h"

static const UnitKind<CannonBallSpell> kindCannonBallSpell{SOLDIER_RACE::Spell, SOLDIER_CLASS::CannonBall};

constexpr float HITS_AT = 0.3f;  // share of the fall after which the ball hits
constexpr float ROLL_CHECK_INTERVAL = 0.2f;
// The roll's clock only runs in the ticks of its checks; this makes up for it.
constexpr float ROLL_SPEED = 10 / (CannonBallSpell::DURATION_ROLL / 2);

void BallRoll::Skip(float seconds) {
    // The clock gains one tick per check, so real seconds have to be converted: 1 second means 5
    // checks and thus 5 * FRAME_SECONDS.
    time_ = seconds / ROLL_CHECK_INTERVAL * FRAME_SECONDS;
}

bool BallRoll::Update(float updateTime) {
    // The tick that uses up the interval still answers false; the check comes with the next one.
    if (secondsToStep_ > 0) {
        secondsToStep_ -= updateTime;
        return false;
    }
    secondsToStep_ = ROLL_CHECK_INTERVAL;
    time_ += updateTime;
    return true;
}

float BallRoll::Way() const {
    // The cap leaves the ball lying at RANGE_ROLL once its clock has run through.
    return CannonBallSpell::RANGE_ROLL * std::min(1.0f, time_ * ROLL_SPEED);
}

void CannonBallSpell::Resume(const SquadProgress& progress) {
    // A ball already under way is not started again, which would strike a second time.
    if (ball_ != Ball::AWAITED) return;
    timeToDropped_ = getTimeToEnemy(GetPosition());
    lifeTimer_ = progress.secondsSinceArrival;
    // With a fall of 1 second and 0.1 seconds gone, the hit is 0.2 seconds off. With 0.5 gone it
    // lies 0.2 seconds back: the roll starts that far along, and the damage of the hit is not
    // dealt again.
    const float secondsToHit = timeToDropped_ * HITS_AT - lifeTimer_;
    if (secondsToHit > 0) {
        ball_ = Ball::DROP;
        Later(secondsToHit, [this] { OnBallDropped(); });
    } else {
        ball_ = Ball::ROLL;
        roll_.Skip(-secondsToHit);
    }
}

static float SecondsToFall(float toCannon) {
    // Only the sideways distance to the cannon counts, on either side, and it picks one of two
    // fixed durations.
    const bool isFar = std::abs(toCannon) > ServerCannon::DISTANCE_TO_SHOT_CANNON_BALL;
    return isFar ? ServerCannon::SPELL_CANNON_BALL_FLY_DURATION : ServerCannon::SPELL_CANNON_BALL_FLY_INSTANT_DURATION;
}

float CannonBallSpell::getTimeToEnemy(Vec3 targetPos) const {
    return SecondsToFall(FindMykingdom().Cannon->Position.x - targetPos.x);
}

float CannonBallSpell::SecondsToHit(float toCannon) {
    return SecondsToFall(toCannon) * HITS_AT;
}

void CannonBallSpell::UpdateSoldier(float updateTime) {
    if (ball_ != Ball::AWAITED) {
        SetCurrentState(SOLDIER_STATE::ATTACK);
        lifeTimer_ += updateTime;
        // The whole fall is counted although the hit comes at 0.3 of it. After a fall of 1 second,
        // the roll phase therefore lasts 0.7 seconds longer than DURATION_ROLL.
        if (lifeTimer_ >= DURATION_ROLL + timeToDropped_) {
            SetDeath();
            return;
        }
    }
    ServerSoldier::UpdateSoldier(updateTime);
    if (ball_ != Ball::ROLL) return;
    // The home side's ball rolls towards greater x, the other side's towards smaller x.
    if (roll_.Update(updateTime))
        CheckBallRollColideEnemy(GetPosition() + Vec3{IsHome() ? roll_.Way() : -roll_.Way(), 0});
    UpdateFire(updateTime);
}

void CannonBallSpell::OnBallDropped() {
    const Vec3 own = GetPosition();
    // The first thing hit catches fire.
    const auto catchFire = [&](IServerBattleObject& hit) {
        // EnemyTarget_ serves as the note that something was hit. Units come before pillars, and a
        // flying unit hit first takes the place without lighting a fire.
        if (EnemyTarget_ != nullptr) return;
        EnemyTarget_ = &hit;
        AddGroundBurningEffect(hit, own);
    };
    ForEachEnemy([&](ServerSoldier& enemy) {
        if (!CheckTargetIntoAreaRange(own, enemy)) return;
        catchFire(enemy);
        enemy.Injure(Damage, AsAttacker());
        MarkAsBurnt(*this, enemy, Design_Data.Burning_Damage_Duration_Unit);
    });
    ForEachEnemyPillar([&](ServerPillar& pillar) {
        if (!CheckIntoAreaRangeCustom(own, Range, pillar)) return;
        catchFire(pillar);
        // SpecialDamge is a percentage: 50 turns a Damage of 80 into 40.
        pillar.Injure(Damage * Design_Data.SpecialDamge / 100, AsAttacker());
    });
    ball_ = Ball::ROLL;
}

// The rolling ball deals no damage itself. It lights fires, and the mark it leaves keeps them from
// hurting the unit until the mark ends.
void CannonBallSpell::CheckBallRollColideEnemy(Vec3 ball) {
    ForEachEnemy([&](ServerSoldier& enemy) {
        if (!CheckTargetIntoAreaRange(ball, enemy)) return;
        if (enemy.IsHaveBuff(BUFF_EFFECT_TYPE::BOMBSHIP_GROUND_BURNING)) return;  // who lights fires itself
        AddGroundBurningEffect(enemy, ball);
        MarkAsBurnt(*this, enemy, Design_Data.Burning_Damage_Duration_Unit);
    });
    ForEachEnemyPillar([&](ServerPillar& pillar) {
        if (!CheckIntoAreaRangeCustom(ball, Range, pillar)) return;
        EnemyTarget_ = &pillar;
        // UpdateFire burns only the oldest fire, so the older ones must go for the one at the
        // building to count. With two buildings under the ball, the last one visited keeps its
        // fire.
        BuffedList.clear();
        AddGroundBurningEffect(pillar, ball);
    });
}

void CannonBallSpell::AddGroundBurningEffect(const IServerBattleObject& hit, Vec3 centre) {
    if (hit.GetSoldierType() == SOLDIER_TYPE::AIR) return;
    BuffEffect fire = MakeGroundBurning(*this, centre);
    fire.GroundBurningDamage += Design_Data.CardUpgradeData.AddDamagePerSecond;
    BuffedList.push_back(fire);
}

// Only the oldest fire burns. It reaches flying units too.
void CannonBallSpell::UpdateFire(float updateTime) {
    // This points into BuffedList, so nothing called below may add or remove buffs of this unit
    // before its last use.
    const auto fire = std::find_if(BuffedList.begin(), BuffedList.end(), [](const BuffEffect& buff) {
        return buff.Buff_Type == BUFF_EFFECT_TYPE::BOMBSHIP_GROUND_BURNING;
    });
    if (fire == BuffedList.end()) return;

    ForEachEnemy([&](ServerSoldier& enemy) {
        if (CheckIntoAreaRangeCustom(fire->GroundBurningPos, fire->GroundBurningRange, enemy))
            Burn(*this, enemy, fire->GroundBurningDamage, fire->GroundBurningDurationUnit);
    });
    if (fire->GroundPillarCurrentCooldown > 0) {
        fire->GroundPillarCurrentCooldown -= updateTime;
        return;
    }
    fire->GroundPillarCurrentCooldown = fire->GroundBurningDurationUnit;
    // Dividing by 200 halves what the percentage alone would give: a fire of 30 with a
    // SpecialDamge of 100 hurts for 15. The minimum of 1 lets weak fires count as well.
    const int damage = std::max(1, static_cast<int>(fire->GroundBurningDamage * Design_Data.SpecialDamge / 200));
    ForEachEnemyPillar([&](ServerPillar& pillar) {
        if (CheckIntoAreaRangeCustom(fire->GroundBurningPos, fire->GroundBurningRange + pillar.BoundRange, pillar))
            pillar.Injure(damage, AsAttacker());
    });
}
