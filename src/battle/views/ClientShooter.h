// Base of views whose unit throws or shoots something at each blow.
#pragma once

#include "battle/units/FlightTime.h"
#include "battle/views/ClientSoldier.h"

class Projectile;

class ClientShooter : public ClientSoldier {
protected:
    struct Weapon {
        std::string_view attack;  // the animation
        std::string_view projectile;
        FlightTime flight;                 // in the match; beyond its "near" the shot goes in an arc
        float z;                           // at units on the ground
        bool isForEachSide = false;        // there is a blue and a red one
        bool isTooQuickWhenClose = false;  // to be seen
        float volleyUnseenUpTo = -1;       // the same for the arrows of a volley
        std::string_view ring = {};        // that shows who is hit besides a target on the ground
    };
    explicit ClientShooter(const Weapon& weapon) : weapon_(weapon) {}

    void Attack() override { SetPlayAnimation(weapon_.attack, false); }
    void ShotArrow() override;
    void ShotArrowToTargetPositions(Vec3 target) override;
    Ref<Projectile> ShootAt(Vec2 impact, float distance, float seconds);

    const Weapon weapon_;
};
