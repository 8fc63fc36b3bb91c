// What units, projectiles and cannons of the views can aim at: the view of a soldier or of a structure.
#pragma once

#include "engine/core/Object.h"

class IClientBattleObject {
public:
    virtual ~IClientBattleObject() = default;

    virtual void IBattleObjectInjure(int power) = 0;  // shows that it was hit
    virtual bool IBattleObjectIsDead() const = 0;
    virtual Ref<Object> GetTransform() const = 0;  // none once it is destroyed
    virtual Vec2 Place() const = 0;                // where the match has it; it may be drawn beside that
    virtual Vec3 GetModelCenterPos() const = 0;
    virtual Vec3 GetBoundOffset() const = 0;  // from its position to the centre of its hit area
    virtual float GetBoundRange() const = 0;  // size of the hit area
};

// Of the other side, by the host's ids.
struct Victim {
    int teamID = -1, soldierID = -1;
};

// A target may be destroyed, or go back to its pool and return as another unit: it then reads as none.
class BattleTarget {
public:
    BattleTarget() = default;
    template <class View>  // ClientSoldier, ClientPillar
    BattleTarget(View* view) : view_(view), component_(view) {}
    template <class View>
    BattleTarget(const Ref<View>& view) : BattleTarget(view.get()) {}

    IClientBattleObject* get() const { return component_ ? view_ : nullptr; }
    explicit operator bool() const { return get() != nullptr; }
    IClientBattleObject* operator->() const {
        static_cast<void>(*component_);  // throws when it is gone
        return view_;
    }
    template <class View>
    Ref<View> As() const {
        return dynamic_cast<View*>(component_.get());
    }  // none when it is of another kind
    bool operator==(const BattleTarget& other) const { return get() == other.get(); }

private:
    IClientBattleObject* view_ = nullptr;
    Ref<Component> component_;
};
