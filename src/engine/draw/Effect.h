// Something that plays for a while: particles, or a clip of key frames. Those who play it need not know which.
#pragma once

#include "engine/draw/Renderer.h"

enum class Below { Included, LeftOut };  // whether the effects of the objects below follow

class Effect : public Renderer {
public:
    bool playsAtOnce = true;  // whenever its object turns active

    void Describe(Fields& f) override;
    void Enabled() override;

    void Play(Below below = Below::Included);           // goes on with what is there
    void Stop(Below below = Below::Included);           // makes nothing new; what is there ends by itself
    void Clear(Below below = Below::Included);          // takes away what is there
    void Restart(Below below = Below::Included);        // from time 0
    bool IsAlive(Below below = Below::Included) const;  // plays, or still shows something
    virtual bool IsPlaying() const = 0;
    virtual float Length() const = 0;  // seconds of one run

protected:
    virtual void PlaySelf() = 0;
    virtual void StopSelf() = 0;
    virtual void ClearSelf() = 0;
    virtual bool IsSelfAlive() const = 0;
};
