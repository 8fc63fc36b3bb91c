// Lifelong goals with three stars each. Their progress lives in the profile; each star pays gems when it is claimed.
#pragma once

#include <map>
#include <span>
#include <vector>

#include "design/Quests.h"
#include "engine/core/Event.h"
#include "foundation/GameService.h"
#include "quests/rules/Achievements.h"

class AchievementManagerController : public SingleService<AchievementManagerController> {
public:
    using Kind = CharacterSoldierKind;
    using Records = google::protobuf::RepeatedPtrField<userdata::AchievementData>;
    struct Feats {  // of the player's units in one battle
        SOLDIER_CLASS topKiller{};
        int groveBuildingDamage = 0;
    };

    Event<> TargetPassed;  // by more than was needed
    Event<> Saved;         // by SaveAchievements
    Event<> Reached;       // a star can be claimed

    void Initialize() override;

    static const Records& PlayerAchievements();                              // the profile's own
    static std::vector<int> ListedAchievements();                            // those that a player can reach
    static userdata::AchievementData GetAchievementData(int achievementID);  // all zero for an unknown one
    Achievement GetAchievement(int achievementID, int levelAdd = 0);
    static bool IsKeepingProcessAchievement(int achievementID);  // a running total, which a claim leaves alone
    int GetTotalCanGetRewardAchievement() const;

    // Checks, pays, moves on to the next star and saves. False: there is nothing to take.
    bool Claim(int achievementID);
    void SaveAchievements();

    // None of the three saves.
    void ReportAchievement(int achievementID, int numbercount);         // adds, up to the target
    void ReportAchievementReplace(int achievementID, int numberCount);  // a reached star stays until it is claimed
    void ReportAchievementKeepOldProcess(int achievementID, int numberCount);  // adds without a limit

    // What the game tells; whoever tells it saves. A replay tells nothing. Until the third lesson in battle is over
    // only the cards owned count. `kind` is the player's own unit; a structure is the empty kind.
    void ReportEnterBattle();
    void ReportCompleteBattle(int playerLevel, int enemyLevel, bool isWin, bool isWallLife,
                              std::span<const Kind> equippedKinds, Feats feats);
    void ReportUnitKillEnemy(const Kind& kind, const Kind& killedEnemyKind, bool isEnemyWall, bool isEnemyCastle);
    void ReportUnitAttackSuccessful(const Kind& kind, const Kind& injuredEnemyKind, bool isEnemyWall,
                                    bool isEnemyCastle, int damage, int homeLevel);
    void ReportUnitShowSkill(const Kind& kind);
    // The profile tells these by its events.
    void ReportIncreaseGem(int bonusNumber, int playerGemNumber);
    void ReportSpendGem(int spentGem);
    void ReportRecieveNewUnit(const Kind& kind);

private:
    void UpdateAchievement(int achievementID);
    void SetProgress(const userdata::AchievementData& record, int count);
    void OnGemsChanged(int number, int balance);
    void ReportWinningDeck(std::span<const Kind> deck);
    void ReportFirstWinIntoDay();

    std::map<int, Achievement> dictAchievements;  // as first read: a complete one goes on showing that target
};
