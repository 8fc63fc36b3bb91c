// In a scene that has no other use for the back key.
#include "engine/core/Input.h"
#include "foundation/EventSystemService.h"

class QuitOnEscapeOrBack : public Component {
public:
    void Update(float) override {
        if (Input::BackPressed()) EventSystemService::AppQuit();
    }
};
REGISTER_COMPONENT(QuitOnEscapeOrBack);
