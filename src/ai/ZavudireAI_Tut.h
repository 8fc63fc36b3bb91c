// The opponent of the tutorial's battles: sends what the lessons ask for, where they ask for it. After the last lesson
// it plays by itself, slowly. It never levels up.
#pragma once

#include "ai/ZavudireAI.h"

// A squad that a lesson sends.
struct EnmeyDeployer {
    SOLDIER_RACE race{};
    SOLDIER_CLASS soldierClass{};
    Vec2 startPos;
    float delay = 0;  // seconds until the next
};

class ZavudireAI_Tut : public ZavudireAI {
public:
    explicit ZavudireAI_Tut(Vec2 position) : TUTORIAL_POSITION(position) {}

    void Initialize() override;
    void UpdateAI(float updateTime) override;

    // At once, if the stamina suffices. A card that is not in its deck is not sent, nor any before both sides have
    // joined.
    void SpawnTutorialUnit();  // a swordman where the last one came
    void SpawnTutorialUnit(SOLDIER_RACE race, SOLDIER_CLASS unitClass);
    void SpawnTutorialUnit(SOLDIER_RACE race, SOLDIER_CLASS unitClass, Vec2 startPos);
    void SpawnTutorialUnitDelay(SOLDIER_RACE race, SOLDIER_CLASS unitClass, Vec2 startPos, float delay);
    // One after the other, whatever they cost. Ignored while the last such attack still runs.
    void SetEnemyPlay_Tut3(const std::vector<EnmeyDeployer>& attack);
    void GoOnByItself() { isOnItsOwn_ = true; }  // no lesson is left

    void AssignData(Vec2 startPos) { TUTORIAL_POSITION = startPos; }
    Vec2 GetSoldierPosition() const { return TUTORIAL_POSITION; }  // of its next squad
    Vec2 GetRandomTutPos(Vec2 pos) const;                          // within one unit each way
    static Vec2 GetGUIDeployPosition(Vec2 pos);                    // on the screen

private:
    struct Planned {
        EnmeyDeployer squad;
        float secondsLeft;
        bool isPaid;  // from a full meter
    };
    bool Select(const CharacterSoldierKind& card);
    void SpawnPlanned(float updateTime);
    void SpawnUnitWhenDoneTut(float updateTime);
    void HandleSpawnSoldier(float updateTime);

    Vec2 TUTORIAL_POSITION;
    std::vector<Planned> planned_;
    float attackSecondsLeft_ = 0;
    bool isOnItsOwn_ = false;
    int SelectedIndex_ = -1;
    float DELAY_SPAWN_MIN_TIME_ = 4, DELAY_SPAWN_MAX_TIME_ = 10, DelaySpawnTime_ = 0;
};
