// Lies unseen under a pop-up: a tap closes that and still reaches what is underneath, a stroke only closes it.
//
//     InvisibleMask: {onClick: ChestDayCounter.OnExitPopup}
#include "engine/core/Object.h"
#include "engine/ui/Pointer.h"

class InvisibleMask : public Component, public PointerHandler {
public:
    void Describe(Fields& f) override { f("onClick", onClick_); }
    bool Handles(PointerKind kind) const override { return kind == PointerKind::Click; }

    void OnPointer(PointerEvent& event) override {
        if (Distance(event.position, event.pressPosition) < float(Pointer::DragThreshold())) PassOn(event);
        CallAll(onClick_);
    }

private:
    void PassOn(PointerEvent& event) const {
        for (const Ref<Object>& hit : Pointer::At(event.position)) {
            if (hit == &object()) continue;
            if (Pointer::Send(*hit, event) || (hit->Parent() && Pointer::Send(*hit->Parent(), event))) return;
        }
    }

    std::vector<Binding> onClick_;
};
REGISTER_COMPONENT(InvisibleMask);
