// Shows what the store asks and answers, and what it has delivered. The goods are the player's by then: what comes
// outside the menu is shown when he is there again.
#pragma once

#include "foundation/Enums.h"
#include "foundation/GameService.h"
#include "shop/rules/StorePurchaseService.h"

class StoreSheet;
struct BoughtPack;

class StoreScreens : public SingleService<StoreScreens> {
public:
    void Initialize() override;  // before the till's, which may deliver at once

private:
    void ShowSheet(const StoreOrder& order);
    void ShowAnswer(const StoreOrder& order, StoreAnswer answer);
    void ShowGems(int gems);
    void ShowStickers(STICKER_SET set);
    void ShowPack(const BoughtPack& pack);

    Ref<StoreSheet> sheet_;
};
