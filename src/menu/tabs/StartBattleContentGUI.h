// A side panel that slides over the start-battle page: rankings, battle log.
#pragma once

#include "foundation/NamedEnum.h"
#include "menu/tabs/SlidingPage.h"

NAMED_ENUM(StartBattleContentID, DAILY_QUEST = 0, RANKING = 1, ACTIVITY = 2);

class StartBattleContentGUI : public SlidingPage {
public:
    StartBattleContentID ContentID = StartBattleContentID::DAILY_QUEST;

    void Describe(Fields& f) override {
        SlidingPage::Describe(f);
        f("ContentID", ContentID);
    }
};
