// Base of most things in a scene: knows the usual parts of its object.
#pragma once

#include <string>

#include "engine/core/Log.h"
#include "engine/draw/Animator.h"
#include "engine/draw/Effect.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Shapes.h"
#include "engine/ui/UiRect.h"

class VellGameObject : public Component {
public:
    Ref<Transform> C_Transform;
    // None where the object has no such part.
    Ref<UiRect> C_RectTransform;
    Ref<SpriteRenderer> C_SpriteRenderer;
    Ref<Renderer> C_Render;
    Ref<Shape> C_Collider2D;
    Ref<Effect> C_ParticleSystem;
    Ref<Animator> C_Animator;

    // A subclass calls this first.
    void Created() override {
        C_Transform = &transform();
        C_RectTransform = Get<UiRect>();
        C_SpriteRenderer = Get<SpriteRenderer>();
        C_Render = Get<Renderer>();
        C_Collider2D = Get<Shape>();
        C_ParticleSystem = Get<Effect>();
        C_Animator = Get<Animator>();
    }

    // Subclasses let go of what they hold, then call this.
    virtual void DestroyVellGameObject(float delay = 0) { object().Destroy(delay); }

protected:
    // For a scene's one and only: its owner clears the slot when it is destroyed. The first one stays.
    template <class T>
    void CreateSingleton(Ref<T>& slot, bool isDontDestroyOnUnload, bool isDeleteDuplicate) {
        if (slot.WasSet()) {
            Log::Warning("<>==### Duplicate Singleton ###==<>: " + object().Name() +
                         " isDeleteDuplicate: " + (isDeleteDuplicate ? "True" : "False"));
            if (isDeleteDuplicate) DestroyVellGameObject();
            return;
        }
        slot = static_cast<T*>(this);
        if (isDontDestroyOnUnload) object().SurviveSceneLoads();
    }
    // The other way round: the newest one ends the one before.
    template <class T>
    void ReplaceSingleton(Ref<T>& slot) {
        if (slot) slot->object().Destroy();
        slot = static_cast<T*>(this);
    }
};
