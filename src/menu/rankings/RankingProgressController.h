// The track of all ranks and their levels, filled as far as the player's trophies have come.
#pragma once

#include "foundation/VellGameObject.h"

class Image;
class Label;
class ScrollView;

// One level of a rank, and the bar that leads on from it.
class RankingProgressItemController : public VellGameObject {
public:
    void Describe(Fields& f) override;

    void Initialized(int rankId, int rankLvl, int minTrophy, int maxTroyphy);
    void EndTrack();  // no bar leads on
    void Refresh();
    bool IsInprogress(int currentTrophyExp) const {
        return MinRequireTrophyExp <= currentTrophyExp && currentTrophyExp < NextLevelRequireTrophyExp;
    }

    int MinRequireTrophyExp = 0, NextLevelRequireTrophyExp = 0;

private:
    Ref<Image> BarFillImg, NodeActiveImg, IconNormalImg, IconDisableImg, CheckedImg, IconGlowImg, IconTrophyImg;
    Ref<Object> IconGlowAnim;
    Ref<Label> RequireTrophyTxt;
};

class RankingProgressController : public Component {
public:
    void Describe(Fields& f) override;

    void InitRankProgressItems();
    void Refresh();
    void ScrollToPlayer();

private:
    const Template* RankingProgressItem = nullptr;
    Ref<Object> ContentParent;
    Ref<ScrollView> view_;
    std::vector<Ref<RankingProgressItemController>> RankingProgressItems;
};
