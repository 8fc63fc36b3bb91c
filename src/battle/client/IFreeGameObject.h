// A projectile or effect of the battle that belongs to no kingdom. The battle's root moves it.
#pragma once

class IFreeGameObject {
public:
    virtual ~IFreeGameObject() = default;
    virtual void IUpdate(float updateTime) = 0;
    virtual void IDestroy(float delayTime) = 0;  // taken off the list: gives itself back to its pool
    virtual bool CanDestroy() const = 0;
};
