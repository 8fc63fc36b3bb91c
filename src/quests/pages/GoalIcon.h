// What a quest or an achievement is about: a drawing or a unit's portrait, and a small sign for the deed.
#pragma once

#include "engine/core/Object.h"

class Image;

class GoalIcon : public Component {
public:
    void Describe(Fields& f) override;
    void ShowQuest(int dailyQuestType);
    void ShowAchievement(int achievementID);

private:
    void Show(const struct GoalLook& look);

    Ref<Image> drawing_, portrait_, deed_;
    Ref<Object> card_;
};
