// A stall's striped roof, of any width: one drawn stripe, side by side in its colour and in cream.
#include <cmath>

#include "engine/ui/Image.h"

class Awning : public Image {
public:
    void Draw(DrawList& list, const Affine& place) override {
        const Sprite* drawn = GetSprite();
        if (drawn == nullptr) return;
        const Rect area = rect().Local();
        const int count = int(std::lround(area.width / STRIPE_WIDTH)) | 1;  // odd: both ends have the colour
        const float width = area.width / float(count);
        Sprite stripe = *drawn;
        stripe.pivot = {};
        stripe.size = {width + 2 * OVERLAP, area.height};
        for (const int first : {1, 0}) {
            for (int i = first; i < count; i += 2) {
                const Affine corner{1, 0, 0, 1, area.x + float(i) * width - OVERLAP, area.y};
                list.Add(stripe, place * corner, first == 0 ? color : CREAM);
            }
        }
    }

private:
    static constexpr float STRIPE_WIDTH = 88, OVERLAP = 5;  // neighbours share their outline
    static constexpr Color CREAM{1, 0.96f, 0.87f, 1};
};
REGISTER_COMPONENT(Awning);
