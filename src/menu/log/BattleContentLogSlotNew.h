// One recorded battle: both sides with name, stars, medal and cards, and the button that plays it again.
#pragma once

#include <span>

#include "foundation/VellGameObject.h"

namespace userdata {
class SavedBattleResultData;
}
class Image;
class Label;

// One half of the row.
class BattleLogSide : public Component {
public:
    using Numbers = std::span<const int>;

    void Describe(Fields& f) override;
    void ShowPlayer(std::string_view name, int stars, int trophies);
    void ShowCards(Numbers races, Numbers classes, Numbers skins);

private:
    Ref<Label> name_;
    Ref<Image> medal_;
    Ref<Object> stars_, cards_, winMark_, sparkles_, mask_;
    const Template* SoldierRef = nullptr;
    bool isEnemy_ = false;
};

class BattleContentLogSlotNew : public VellGameObject {
public:
    int SlotID = 0;  // the number of the battle's folder

    void Describe(Fields& f) override;
    void Initialize(const userdata::SavedBattleResultData& data);
    void Update(float dt) override;

private:
    void OnWatchBtnTouch();

    Ref<BattleLogSide> mine_, enemy_;
    Ref<Label> DateTimeTxt;
    int foughtAt_ = 0;
};
