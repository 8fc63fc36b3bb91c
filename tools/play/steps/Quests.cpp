// Steps for daily quests and achievements.
#include "design/Quests.h"

#include "Script.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "menu/MenuGUIController.h"
#include "profile/ChangeProfile.h"
#include "quests/rules/AchievementManagerController.h"
#include "quests/rules/DailyQuestController.h"
#include "shop/rules/TreasureBonusManager.h"

PLAY_STEP(quest, "PLACE ID PROGRESS: puts that row of the table of quests among today's, so far along") {
    using Quest = DailyQuestController::Quest;
    // A copy of the table's row, so progress and state change only here and the table stays as it
    // is. A row that does not exist throws.
    Quest quest = DesignHelper::GetDesignAllDailyQuestData().at(size_t(words.Int(1)));
    // Progress is capped at what the quest requests, and the state follows from it: 7 of 5 is
    // stored as 5 and counts as finished, 3 of 5 is still running.
    quest.set_currentvalue(std::min(words.Int(2), quest.requestvalue()));
    quest.set_state(quest.currentvalue() < quest.requestvalue() ? Quest::RUNNING : Quest::FINISH);
    ChangeProfile().mutable_currentdailyquestitemdata()->at(words.Int(0)) = quest;
    DailyQuestController::Instance->Drawn();
    DailyQuestController::Instance->Changed();
}

PLAY_STEP(achieve, "ID STARS PROGRESS: sets an achievement") {
    userdata::AchievementData& record = ChangeProfile().mutable_playerachievement()->at(words.Int(0));
    record.set_currentlevel(words.Int(1));
    // The reward counts as collected only when the stars given reach the highest level.
    record.set_gotreward(words.Int(1) >= ACHIEVEMENT::MAX_LEVEL);
    record.set_currentprocesscount(words.Int(2));
    AchievementManagerController::Instance->TargetPassed();
}

PLAY_STEP(treasure, ": grants an achievement's treasure, and shows what it held") {
    // The treasure is granted here, before anything is shown. The notice only tells of it, and its
    // button has no part in the granting.
    const TreasureBonusManager::Treasure treasure = TreasureBonusManager::Instance->UnlockTreasureAchievement(0);
    const Ref<Object> dim = Instantiate(Template::Find("Dim"), &MenuGUI().object());
    dim->Add<Canvas>()->SetOrder(30);
    const Ref<Object> notice = Instantiate(Template::Find("NoticeBox"), dim);
    notice->Find("Picture")->Get<Image>()->SetSprite(treasure.sprite);
    notice->Find("Title/Caption")->Get<Label>()->SetText(treasure.title);
    notice->Find("Text")->Get<Label>()->SetText(treasure.description);
    const Ref<Object> button = Instantiate(Template::Find("NoticeButton"), notice);
    button->Find("Caption")->Get<Label>()->SetText("OK");
    // Notice and button hang below dim, so destroying dim closes everything at once.
    button->Get<Button>()->clicked.Add([dim] { dim->Destroy(); });
}
