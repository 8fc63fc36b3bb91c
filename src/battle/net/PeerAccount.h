// What a player has, as the other player's machine knows it: cards and the order of his hand, titans, level, stamina,
// and the strength of his squads. It is kept at the door, because the match executes a move some frames after it has
// come, and a peer may send any number meanwhile.
#pragma once

#include <map>
#include <vector>

#include "battle/net/Fault.h"
#include "battle/net/KingdomJoin.h"
#include "battle/sim/StaminaObject.h"
#include "design/Ser_Soldier.h"

namespace Values {
struct Blow;
struct SpawnArmy;
}  // namespace Values

class PeerAccount {
public:
    static constexpr float START_SCREEN = 5;  // seconds; it takes a little longer
    static constexpr float STAMINA_MARGIN = 1;
    static constexpr int POINT_MARGIN = 2;

    explicit PeerAccount(KingdomJoin join);
    const std::string& ClientID() const { return join_.clientID; }

    bool IsHost() const { return join_.isHost; }

    // From the moment in which both were ready, as time goes for him.
    void Update(float dt);
    void Hear() { silence_ = 0; }  // he has said something
    void UpdateSquads(float dt);   // by the host's frames: a deploy and its blows may come at once
    float SecondsToFight() const { return START_SCREEN - clock_; }

    // Each books what he does, or says what is wrong with it. `points` are those of all level-ups that are not
    // executed.
    Fault Deploy(const Values::SpawnArmy& spawn, bool otherWallStands);
    void PutDown(const Values::SpawnArmy& spawn);  // one that has been paid for
    static bool CallsOthers(const Ser_Soldier& record) { return record.Cooldown > 0; }
    Fault Call();                                                        // one of his units begins to
    void Bury(SOLDIER_CLASS fallen);                                     // which may leave others behind
    Fault Summon(const Values::SpawnArmy& spawn, bool otherWallStands);  // and they come
    Fault LevelUp(int points);
    bool CanRise(int levels, int points) const;
    void LevelUpExecuted() { ++levelUpsExecuted_; }
    Fault Strike(const Values::Blow& blow);  // at a building

    int HitPoints(bool isCastle) const;  // of his castle or wall, at his level

    Ser_Soldier RecordOf(const Values::SpawnArmy& squad) const;  // with the talents of its card

private:
    struct Squad {
        SOLDIER_CLASS kind;
        float secondsToReach, blows, round;  // of all its soldiers, in hit points, and how often
    };
    // What all squads of one kind can strike, in hit points. Who strikes nothing saves little.
    struct Strength {
        float left = 0, perSecond = 0, most = 0;
    };
    // What squads do once in a while, and a little more.
    struct Deeds {
        float left = 0, perSecond = 0;
        void Add(int doers, float pause) { left += float(doers), perSecond += float(doers) * 1.25f / pause; }
        void Update(float dt) { left += perSecond * dt; }
        bool Take() {
            const bool isLeft = left >= 1;
            if (isLeft) --left;
            return isLeft;
        }
    };
    int Level() const;
    void SetMeter();
    bool IsInHand(size_t slot) const;
    Vec2 OwnView(Vec3 hostsPlace) const;

    KingdomJoin join_;
    std::vector<size_t> played_;                // slots of the deck, and of titans beyond them
    std::vector<CharacterSoldierKind> titans_;  // each can be played once
    StaminaObject stamina_;
    std::vector<Squad> squads_;                   // that are on their way
    std::map<SOLDIER_CLASS, Strength> strength_;  // also of the fallen: what they have lit may burn on
    Deeds calls_, summons_, bombs_;
    Deeds flocks_;  // of bats, one from each fallen ship
    float clock_ = 0;
    float silence_ = 0;   // since he has said something
    float lateness_ = 0;  // of what comes, at most: after a silence it comes all at once
    int levelUps_ = 0, levelUpsExecuted_ = 0;
};
