// Handles to things that may go away: scene objects and components.
#pragma once

#include <cstdint>
#include <stdexcept>
#include <type_traits>
#include <vector>

class Object;

// What a Ref can point to. Each has a place in one table that outlives it; the table says whether it still lives
// and under which lease. A lease ends when a pooled object goes back to its pool.
class Referable {
public:
    Referable();
    Referable(const Referable&) = delete;
    Referable& operator=(const Referable&) = delete;

    struct Place {
        uint32_t birth = 0;              // changes when the thing is destroyed
        uint32_t lease = 1;              // changes when it goes back to its pool
        const Object* object = nullptr;  // the scene object that it is or belongs to
    };
    static const Place& PlaceAt(uint32_t index) { return places[index]; }
    uint32_t PlaceIndex() const { return place_; }

protected:
    ~Referable();
    void BelongTo(const Object& object) { places[place_].object = &object; }

    void EndLease();   // every Ref reads as none from now on, but for those that the thing's own parts hold for good
    void EndLife();    // every Ref reads as none
    void LiveAgain();  // until EndLife: those own parts read each other once more, in their last hooks

private:
    friend struct WorldState;
    template <class T>
    friend class Ref;
    friend struct Life;
    // Refs made while an object runs its created and start hooks, or is being loaded, stay good for all its lives in
    // the pool when they point to its own parts.
    static bool TakenForAllLives(const Referable& target) { return settingUp != nullptr && IsOwnPart(target); }
    static bool IsOwnPart(const Referable& target);
    static const Object* settingUp;
    static std::vector<Place> places;
    uint32_t place_;
};

// The present life of a thing: over when it is destroyed or goes back to its pool, whoever asks.
struct Life {
    Life() = default;
    explicit Life(const Referable& thing) : Life(thing.PlaceIndex()) {}
    bool IsOver() const {
        const Referable::Place& place = Referable::PlaceAt(index);
        return place.birth != birth || place.lease != lease;
    }
    bool IsOf(const Referable& thing) const { return thing.PlaceIndex() == index && !IsOver(); }

    uint32_t index = 0, birth = 0, lease = 0;

private:
    explicit Life(uint32_t index)
        : index(index), birth(Referable::PlaceAt(index).birth), lease(Referable::PlaceAt(index).lease) {}
};

struct EmptyRef : std::logic_error {
    using std::logic_error::logic_error;
};

template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : target_(target) {
        if (target == nullptr) return;
        const Referable& thing = *target;
        index_ = thing.place_;
        birth_ = Referable::places[index_].birth;
        lease_ = Referable::TakenForAllLives(thing) ? 0 : Referable::places[index_].lease;
    }
    // What an object noted for all its lives is good for the present life only when others copy it.
    Ref(const Ref& other)
        : target_(other.target_), index_(other.index_), birth_(other.birth_), lease_(other.CopiedLease()) {}
    template <class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>) Ref(const Ref<U>& other)
        : target_(other.target_), index_(other.index_), birth_(other.birth_), lease_(other.CopiedLease()) {}
    Ref(Ref&&) noexcept = default;
    Ref& operator=(const Ref& other) { return *this = Ref(other); }
    Ref& operator=(Ref&&) noexcept = default;

    // The thing, or null when it is gone, or was never set.
    T* get() const {
        if (target_ == nullptr) return nullptr;
        const Referable::Place& place = Referable::places[index_];
        return place.birth == birth_ && (lease_ == 0 || place.lease == lease_) ? target_ : nullptr;
    }
    explicit operator bool() const { return get() != nullptr; }
    T* operator->() const {
        T* thing = get();
        if (thing == nullptr)
            throw EmptyRef(target_ ? "read through a Ref whose target is gone" : "read through an empty Ref");
        return thing;
    }
    T& operator*() const { return *operator->(); }

    // Something was stored here, whether it still lives or not.
    bool WasSet() const { return target_ != nullptr; }
    bool IsGone() const { return WasSet() && get() == nullptr; }

    bool operator==(const Ref& other) const { return get() == other.get(); }
    bool operator==(const T* other) const { return get() == other; }
    bool operator==(std::nullptr_t) const { return get() == nullptr; }

private:
    template <class U>
    friend class Ref;
    uint32_t CopiedLease() const {
        return lease_ != 0 || target_ == nullptr || Referable::settingUp != nullptr ? lease_
                                                                                    : Referable::places[index_].lease;
    }
    T* target_ = nullptr;
    uint32_t index_ = 0, birth_ = 0, lease_ = 0;
};
