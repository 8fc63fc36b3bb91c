// What a scene needs many of is made when the scene starts; the pool makes more when that runs out:
//
//     PoolingSystem: {items: [{prefab: Arrow, amount: 30}, {prefab: Bomb}]}
#include "engine/scene/Pool.h"

struct PoolingItem {
    const Template* prefab = nullptr;
    int amount = 10;

    void Describe(Fields& f) {
        f("prefab", prefab, Needed);
        f("amount", amount);
    }
};

class PoolingSystem : public Component {
public:
    void Describe(Fields& f) override { f("items", items_); }
    void Created() override {
        for (const PoolingItem& item : items_) Pool::Preload(item.prefab->Name(), item.amount);
    }

private:
    std::vector<PoolingItem> items_;
};
REGISTER_COMPONENT(PoolingSystem);
