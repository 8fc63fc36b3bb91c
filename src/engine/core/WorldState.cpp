/*
 * Carries objects and components through their lives. Place and Shelve change where an object
 * belongs and let Refresh work out which branches wake or fall asleep and call the hooks. A
 * component with an update hook holds a slot in a list, and SetDue decides whether that slot is
 * called. Destruction has two steps: Bury takes a branch out of the tree at once, and EndDying
 * later runs the last hooks, frees the memory and closes the gaps in the lists. Hooks may change
 * the tree at any moment, which is why loops go by index and freeing is put off.
 */
#include "engine/core/WorldState.h"

#include <utility>

#include "engine/core/Event.h"
#include "engine/core/Log.h"

WorldState& State() {
    static WorldState& state = *new WorldState;  // lives as long as the process: objects may end in static destructors
    return state;
}

void WorldState::LogHookFailure(const Component& component, const char* name) {
    LogFailure(component.object().Name() + ": " + TypeName(component) + "::" + name);
}

// Own parts: the pooled object to which the one being set up belongs, or else that one, with all below.
bool Referable::IsOwnPart(const Referable& target) {
    const Object* top = settingUp;
    for (const Object* above = settingUp; above != nullptr; above = above->parent_)
        if (above->pool_ != nullptr) {
            top = above;
            break;
        }
    // Climbs from the target until it meets top. If pooled A is being set up, a target in its
    // plain child B reaches A and counts; one in pooled C below A stops at C and does not.
    for (const Object* object = PlaceAt(target.place_).object; object != nullptr; object = object->parent_) {
        if (object == top) return true;
        if (object->pool_ != nullptr) return false;  // goes back on its own
    }
    return false;
}

// ---- waking up and falling asleep

void WorldState::Attach(Component& component) {
    ++treeVersion;
    // The slot is an index, as the list may move when it grows. It is not due until the component
    // has been enabled and started.
    if (component.hasUpdate_) {
        component.updateSlot_ = int(updates.size());
        updates.push_back({&component, false});
    }
    if (component.hasLateUpdate_) {
        component.lateUpdateSlot_ = int(lateUpdates.size());
        lateUpdates.push_back({&component, false});
    }
}

void WorldState::SetDue(Component& component) {
    // Worked out in advance so that the update loops test one flag; whoever changes running_ or
    // started_ must call this again.
    const bool due = component.running_ && component.started_ && !component.object_->dying_;
    if (component.updateSlot_ >= 0) updates[size_t(component.updateSlot_)].due = due;
    if (component.lateUpdateSlot_ >= 0) lateUpdates[size_t(component.lateUpdateSlot_)].due = due;
}

void WorldState::Mark(Object& object, bool active) {
    ++treeVersion;
    object.activeInHierarchy_ = active;
    if (!active) ++object.activations_;
    walk.push_back(&object);
    // A child switched off by its own flag stays asleep with all below it, and one already in the
    // wanted state is skipped.
    for (Object* child : object.children_)
        if (child->activeSelf_ && child->activeInHierarchy_ != active) Mark(*child, active);
}

void WorldState::Refresh(std::span<Object* const> tops) {
    // walk is shared by nested calls: a hook that leads to another Refresh appends behind this
    // range and cuts the list back to where it began, so first to last stays intact.
    const size_t first = walk.size();
    bool active = false;
    for (Object* top : tops) {
        const bool wanted =
            top->activeSelf_ && !top->building_ && !top->dying_ && (!top->parent_ || top->parent_->activeInHierarchy_);
        if (wanted == top->activeInHierarchy_) continue;
        // One direction for the whole call: the last top that changes decides which hooks run, so
        // all that change must change the same way.
        active = wanted;
        Mark(*top, wanted);
    }
    const size_t last = walk.size();
    // By index: a hook may add components, and change, move or destroy any object. Memory is freed between frames only.
    if (active) {
        // The whole branch gets Created before any of it gets Enabled, so an Enabled hook can
        // count on its neighbours being set up. The loop leaves an object that a hook has put to
        // sleep.
        for (size_t i = first; i < last; ++i) {
            Object& object = *walk[i];
            for (size_t c = 0; c < object.components_.size() && object.activeInHierarchy_; ++c)
                Create(*object.components_[c]);
        }
        for (size_t i = first; i < last; ++i) {
            Object& object = *walk[i];
            for (size_t c = 0; c < object.components_.size(); ++c) Enable(*object.components_[c]);
        }
    } else {
        for (size_t i = first; i < last; ++i) {
            Object& object = *walk[i];
            // Stops when a Disabled hook has woken the object again; the components not reached
            // are still running.
            for (size_t c = 0; c < object.components_.size() && !object.activeInHierarchy_; ++c)
                Disable(*object.components_[c]);
        }
    }
    walk.resize(first);
}

void WorldState::Create(Component& component) {
    if (component.created_) return;
    component.created_ = true;
    const SetUp scope(*component.object_);
    Call(component, "Created", [](Component& c) { c.Created(); });
}

void WorldState::Enable(Component& component) {
    if (!component.enabled_ || component.running_ || !component.created_ || !component.object_->activeInHierarchy_)
        return;
    component.running_ = true;
    // Switching off and on before the first Start queues the component twice; StartAll skips the
    // second entry because started_ is set by then.
    if (!component.started_) toStart.push_back(&component);
    SetDue(component);
    Call(component, "Enabled", [](Component& c) { c.Enabled(); });
}

void WorldState::Disable(Component& component) {
    if (!component.running_) return;
    component.running_ = false;
    SetDue(component);
    Call(component, "Disabled", [](Component& c) { c.Disabled(); });
}

// ---- put together, and put away

Object& WorldState::NewObject(std::string_view name, Object* parent, bool active) {
    Object* object = new Object;
    object->name_ = name;
    object->activeSelf_ = active;
    object->parent_ = parent;
    // An object without a parent is not in roots yet, and this flag keeps it asleep until Place
    // takes it in.
    object->building_ = parent == nullptr;
    if (parent != nullptr) parent->children_.push_back(object);
    return *object;
}

Component& WorldState::NewPart(Object& object, std::unique_ptr<Component> component) {
    object.Attach(std::move(component));
    return *object.components_.back();
}

void WorldState::Place(std::span<Object* const> tops, Object* parent) {
    for (Object* top : tops) {
        top->building_ = false;
        top->parent_ = parent;
        if (parent != nullptr) top->transform.Changed();
        std::vector<Object*>& list = parent ? parent->children_ : roots;
        // NewObject may have listed a child already, so it is not added twice. The search starts
        // at the back, where new entries are.
        if (std::find(list.rbegin(), list.rend(), top) == list.rend()) list.push_back(top);
    }
    Refresh(tops);
}

void WorldState::Shelve(Object& top) {
    top.building_ = true;  // inactive, whatever its own flag says
    // Still in the tree here, so the Disabled hooks can reach the parent.
    Refresh(top);
    std::erase(top.parent_ ? top.parent_->children_ : roots, &top);
    top.parent_ = nullptr;
    top.transform.Changed();
    ForEachPart(top, [](Referable& part) { part.EndLease(); });
    shelved.push_back(&top);
}

void WorldState::Unshelve(Object& top, Object* parent) {
    std::erase(shelved, &top);
    ForEachPart(top, [](Referable& part) { part.EndLease(); });  // of what was noted while it waited
    Object* const tops[] = {&top};
    // Set after the leases have ended and before Place wakes the object, so what its Enabled hooks
    // note belongs to the new use.
    top.activeSelf_ = true;
    Place(tops, parent);
}

// ---- frames

void WorldState::StartAll() {
    // Fixed before the loop: if three wait and the second one's Start enables a fourth, the fourth
    // stays in the list for the next frame.
    const size_t count = toStart.size();
    for (size_t i = 0; i < count; ++i) {
        Component& component = *toStart[i];
        if (!component.running_ || component.started_ || component.object_->dying_) continue;
        component.started_ = true;
        SetDue(component);
        const SetUp scope(*component.object_);
        Call(component, "Start", [](Component& c) { c.Start(); });
    }
    toStart.erase(toStart.begin(), toStart.begin() + std::ptrdiff_t(count));
}

// By index: an update may add components.
void WorldState::RunUpdates(float dt) {
    // A slot emptied by Forget is not due, so its null component is not touched. A component added
    // meanwhile is reached but not yet due.
    for (size_t i = 0; i < updates.size(); ++i)
        if (updates[i].due) Call(*updates[i].component, "Update", [dt](Component& c) { c.Update(dt); });
}

void WorldState::RunLateUpdates(float dt) {
    for (size_t i = 0; i < lateUpdates.size(); ++i)
        if (lateUpdates[i].due) Call(*lateUpdates[i].component, "LateUpdate", [dt](Component& c) { c.LateUpdate(dt); });
}

void WorldState::CollectActive(Object& object) {
    if (!object.activeInHierarchy_) return;
    walk.push_back(&object);
    for (Object* child : object.children_) CollectActive(*child);
}

// ---- the end

void WorldState::Forget(Component& component) {
    // Slots are emptied, not erased: an update loop may be running, and erasing would shift the
    // indices that other components hold.
    if (component.updateSlot_ >= 0) updates[size_t(component.updateSlot_)] = {nullptr, false};
    if (component.lateUpdateSlot_ >= 0) lateUpdates[size_t(component.lateUpdateSlot_)] = {nullptr, false};
    component.updateSlot_ = component.lateUpdateSlot_ = -1;
    hasHoles = true;
}

void WorldState::Remove(Component& component) {
    auto& components = component.object_->components_;
    const auto own =
        std::find_if(components.begin(), components.end(), [&](const auto& c) { return c.get() == &component; });
    if (own == components.end()) return;
    ++treeVersion;
    // Kept until EndDying, as the component may be removing itself from within its own hook.
    removed.push_back(std::move(*own));
    components.erase(own);
    Disable(component);
    if (component.created_) Call(component, "Destroyed", [](Component& c) { c.Destroyed(); });
    Forget(component);
    component.EndLife();
}

void WorldState::Doom(Object& object) {
    // No hooks here, and running_ stays as it is: DisableAll reads it later to see who is still
    // owed a Disabled.
    object.dying_ = true;
    object.activeInHierarchy_ = false;
    for (const auto& component : object.components_) Forget(*component);
    for (Object* child : object.children_) Doom(*child);
}

void WorldState::Bury(Object& object) {
    if (object.dying_) return;
    ++treeVersion;
    object.transform.ToWorld();  // stays readable for the last hooks
    std::erase(object.parent_ ? object.parent_->children_ : roots, &object);
    std::erase(shelved, &object);
    object.parent_ = nullptr;
    Doom(object);
    ForEachPart(object, [](Referable& part) {
        part.EndLease();
        part.EndLife();
    });
    dying.push_back(&object);
}

void WorldState::BuryScenes() {
    // A copy, because Bury erases from roots.
    const std::vector<Object*> all = roots;
    for (Object* root : all)
        if (!root->survives_) Bury(*root);
    while (!shelved.empty()) Bury(*shelved.back());
}

void WorldState::DisableAll(Object& object) {
    // A pass of its own before CallDestroyed, so the whole branch is disabled before the first
    // Destroyed.
    for (size_t c = 0; c < object.components_.size(); ++c) Disable(*object.components_[c]);
    for (size_t i = 0; i < object.children_.size(); ++i) DisableAll(*object.children_[i]);
}

void WorldState::CallDestroyed(Object& object) {
    for (size_t c = 0; c < object.components_.size(); ++c)
        if (Component& component = *object.components_[c]; component.created_)
            Call(component, "Destroyed", [](Component& c) { c.Destroyed(); });
    for (size_t i = 0; i < object.children_.size(); ++i) CallDestroyed(*object.children_[i]);
}

void WorldState::Free(Object& object) {
    for (Object* child : object.children_) Free(*child);
    delete &object;
}

void WorldState::EndDying() {
    // A last hook may destroy more objects: they end here too.
    for (size_t i = 0; i < dying.size(); ++i) {
        Object& object = *dying[i];
        ForEachPart(object, [](Referable& part) { part.LiveAgain(); });
        DisableAll(object);
        CallDestroyed(object);
        ForEachPart(object, [](Referable& part) { part.EndLife(); });
    }
    // Must come before the freeing, since it reads the components. A sleeping one that has not
    // started is dropped too; Enable queues it again.
    std::erase_if(toStart, [](const Component* component) { return !component->running_; });
    // Freed after the hooks of all dying objects, so these can still reach one another.
    for (Object* object : dying) Free(*object);
    dying.clear();
    removed.clear();
    if (!hasHoles) return;
    hasHoles = false;
    // Closes the gaps in order and renumbers: from A, gap, C, the slot of C goes from 2 to 1, and
    // updates keep their order of creation.
    const auto close = [](std::vector<Update>& list, int Component::*slot) {
        std::erase_if(list, [](const Update& update) { return update.component == nullptr; });
        for (size_t i = 0; i < list.size(); ++i) list[i].component->*slot = int(i);
    };
    close(updates, &Component::updateSlot_);
    close(lateUpdates, &Component::lateUpdateSlot_);
}
