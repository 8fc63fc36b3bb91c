// In a scene that has no other use for the back key.
#include "engine/core/Input.h"
#include "foundation/EventSystemService.h"

class QuitOnEscapeOrBack : public Component {
public:
    void Update(float dt) override {
        constexpr float SECONDS = 1;  // in which the key was meant for what had been there before
        if ((seenFor_ += dt) > SECONDS && Input::BackPressed()) EventSystemService::AppQuit();
    }

private:
    float seenFor_ = 0;
};
REGISTER_COMPONENT(QuitOnEscapeOrBack);
