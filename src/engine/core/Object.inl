// The templates of Object.h.
#pragma once

inline Transform& Component::transform() const {
    return object_->transform;
}
template <class T>
Ref<T> Component::Get() const {
    return object_->Get<T>();
}
template <class T>
Ref<T> Component::GetInChildren(Inactive inactive) const {
    return object_->GetInChildren<T>(inactive);
}

template <class T, class... Args>
std::unique_ptr<T> NewComponent(Args&&... args) {
    auto component = std::make_unique<T>(std::forward<Args>(args)...);
    using Inherited = void (Component::*)(float);
    component->hasUpdate_ = !requires {
        requires std::is_same_v<decltype(&T::Update), Inherited>;
    };
    component->hasLateUpdate_ = !requires {
        requires std::is_same_v<decltype(&T::LateUpdate), Inherited>;
    };
    return component;
}

template <class T>
Ref<T> Object::Get() const {
    for (const auto& component : components_)
        if (T* found = dynamic_cast<T*>(component.get())) return found;
    return nullptr;
}

template <class T>
Ref<T> Object::GetInChildren(Inactive inactive) const {
    if (inactive == Inactive::LeftOut && !IsActive()) return nullptr;
    if (Ref<T> own = Get<T>()) return own;
    for (const Object* child : children_)
        if (Ref<T> found = child->GetInChildren<T>(inactive)) return found;
    return nullptr;
}

template <class T>
Ref<T> Object::GetInParents() const {
    for (const Object* object = this; object != nullptr; object = object->parent_)
        if (Ref<T> found = object->Get<T>()) return found;
    return nullptr;
}

template <class T>
std::vector<Ref<T>> Object::GetAll() const {
    std::vector<Ref<T>> all;
    for (const auto& component : components_)
        if (T* found = dynamic_cast<T*>(component.get())) all.push_back(found);
    return all;
}

template <class T, class Action>
void Object::ForEachInChildren(Action&& action, Inactive inactive) const {
    if (inactive == Inactive::LeftOut && !IsActive()) return;
    for (const auto& component : components_)
        if (T* found = dynamic_cast<T*>(component.get())) action(*found);
    for (const Object* child : children_) child->ForEachInChildren<T>(action, inactive);
}

template <class T>
std::vector<Ref<T>> Object::GetAllInChildren(Inactive inactive) const {
    std::vector<Ref<T>> all;
    ForEachInChildren<T>([&all](T& found) { all.push_back(&found); }, inactive);
    return all;
}

template <class T, class... Args>
Ref<T> Object::Add(Args&&... args) {
    auto component = NewComponent<T>(std::forward<Args>(args)...);
    Ref<T> ref = component.get();
    Attach(std::move(component));
    return ref;
}

template <class T>
Ref<T> Object::GetOrAdd() {
    if (Ref<T> own = Get<T>()) return own;
    return Add<T>();
}
