// What one card has achieved in a battle: a row of the statistics. Template "StatisticRow".
#pragma once

#include "foundation/VellGameObject.h"

namespace userdata {
class UnitStatisticsInformation;
}
class CardView;
class Label;

class StatisticSlotController : public VellGameObject {
public:
    void Describe(Fields& f) override;
    void Show(const userdata::UnitStatisticsInformation& unit);

private:
    Ref<CardView> card_;
    Ref<Label> CardNameTxts, LevelAvatarTxt, CardDeployedTxt, CardKillTxt, CardDmgBuildingTxt, CardTotalEneryTxt;
};
