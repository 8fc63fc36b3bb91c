/*
 * Turns hits, kills, skills and the end of a battle into reports for the achievements and the
 * daily quests. Both Hit functions ask EnemyIfItOwns first, which yields a kingdom only for a
 * victim of the other side, so blows against the player's own side end there. Skill asks the
 * reverse, that the unit is the player's. End hands over the deck, then reports to the quests,
 * then to the achievements, and asks for the save last.
 */
#include "battle/client/BattleReports.h"

#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientWall.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/hud/StatisticsController.h"
#include "battle/views/ClientSoldier.h"
#include "profile/PlayerData.h"
#include "quests/rules/AchievementManagerController.h"
#include "quests/rules/DailyQuestController.h"
#include "save/StoredCard.h"

// A replay does nothing that counts; the gallery and the previews have views, but no battle.
static bool IsCounting() {
    const Ref<GameManagerController> game = GameManagerController::Instance;
    return AchievementManagerController::Instance && game && game->Client_GC && !game->Setup.IsReplay();
}

// Null has several causes: a battle that does not count, a victim of the home side, or an enemy
// kingdom that is not there. The callers treat them alike and report nothing.
static Ref<ClientKingdom> EnemyIfItOwns(std::string_view clientID) {
    return IsCounting() && !Game().GetIsHome(clientID) ? Game().Client_GC->EnemyKingdom() : nullptr;
}

void BattleReports::Hit(const ClientSoldier& victim, const CharacterSoldierKind& attacker, int power) {
    const Ref<ClientKingdom> enemy = EnemyIfItOwns(victim.ClientID);
    if (!enemy) return;
    AchievementManagerController& achievements = *AchievementManagerController::Instance;
    const CharacterSoldierKind kind{victim.Race, victim.JobClass};
    achievements.ReportUnitAttackSuccessful(attacker, kind, false, false, power, enemy->Level);
    // A fatal blow gives two reports, the attack above and the kill below.
    if (victim.GetCurrentHp() != 0) return;
    achievements.ReportUnitKillEnemy(attacker, kind, false, false);
    // The elf druid shares in a kill that others make on a stunned unit. If a Druid struck the
    // blow, the report above has credited him already, and a second would count it twice.
    if (attacker.SoldierClass != SOLDIER_CLASS::Druid && victim.IsHaveBuff(BUFF_EFFECT_TYPE::DEBUFF_STUNNING))
        achievements.ReportUnitKillEnemy({SOLDIER_RACE::Elf, SOLDIER_CLASS::Druid}, kind, false,
                                         false);  // held by roots
}

void BattleReports::Hit(const ClientPillar& structure, const CharacterSoldierKind& attacker, int power) {
    const Ref<ClientKingdom> enemy = EnemyIfItOwns(structure.ClientID);
    if (!enemy) return;
    AchievementManagerController& achievements = *AchievementManagerController::Instance;
    const bool isCastle = structure.IsMainPillar;
    // A building has no kind, so that stays empty; the two flags say what was hit, first any
    // pillar but the main one, then the castle.
    achievements.ReportUnitAttackSuccessful(attacker, {}, !isCastle, isCastle, power, enemy->Level);
    if (structure.GetPillarProperties().currentHp < 1)
        achievements.ReportUnitKillEnemy(attacker, {}, !isCastle, isCastle);
}

void BattleReports::Skill(const ClientSoldier& unit) {
    if (IsCounting() && GameManagerController::GetIsHome(unit.ClientID))
        AchievementManagerController::Instance->ReportUnitShowSkill({unit.Race, unit.JobClass});
}

static AchievementManagerController::Feats OwnFeats() {
    if (!StatisticsController::Instance->IsReady()) return {};  // it has not begun: these are the last battle's
    const auto* best = StatisticsController::Instance->GetPlayerBestUnitStatistic();
    const auto* grove = StatisticsController::Instance->FindPlayerUnitStatistic(SOLDIER_CLASS::Grove);
    // Without a best unit the class is NoneClass, and without a Grove the damage to buildings is
    // 0.
    return {best ? ReadCard(best->kind()).SoldierClass : SOLDIER_CLASS::NoneClass,
            grove ? int(grove->dmgbuilding()) : 0};
}

void BattleReports::End(const ClientKingdom& own, const ClientKingdom& enemy, bool isWin) {
    const BattleSetup& battle = Game().Setup;
    if (battle.IsReplay()) return;
    DailyQuestController& quests = *DailyQuestController::Instance;
    // Handed over ahead of the reports; CurrentEquippedChars is read from the same object further
    // down.
    quests.GetCurrentPlayerDeck(battle.deck);
    // A battle without reward skips the quests, but its end still goes to the achievements.
    // Deploying counts in defeat too.
    if (!battle.isWithoutReward) {
        if (isWin) quests.ReportDailyQuestWinOnlineBattle(1);
        quests.ReportDailyQuestDeploy();
    }
    AchievementManagerController::Instance->ReportCompleteBattle(own.KingdomPlayerLevel, enemy.KingdomPlayerLevel,
                                                                 isWin, !own.GetWall()->IBattleObjectIsDead(),
                                                                 quests.CurrentEquippedChars, OwnFeats());
    PlayerData::Instance->SaveAtEndOfFrame();
}
