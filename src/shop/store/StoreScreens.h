// Shows what the store asks and answers, and what it has delivered. The goods are the player's by then: what comes
// outside the menu is shown when he is there again.
#pragma once

#include <deque>
#include <functional>

#include "engine/core/Routine.h"
#include "foundation/Enums.h"
#include "foundation/GameService.h"
#include "shop/rules/StorePurchaseService.h"

class StoreSheet;
struct BoughtPack;

class StoreScreens : public SingleService<StoreScreens> {
public:
    void Initialize() override;  // before the till's, which may deliver at once
    void Update(float dt) override;

    // At once, if it is there and ready. Never, if another profile has taken the place of this one by then.
    void WhenInMenu(std::function<void()> show);

private:
    void ShowSheet(const StoreOrder& order);
    void ShowAnswer(const StoreOrder& order, StoreAnswer answer);
    void ShowGems(int gems);
    void ShowStickers(STICKER_SET set);
    void ShowPack(const BoughtPack& pack);
    Routine RevealChest(BoughtPack pack, const void* profile);

    struct Arrival {
        const void* profile;  // that got the goods
        std::function<void()> show;
    };

    Ref<StoreSheet> sheet_;
    std::deque<Arrival> unshown_;
};
