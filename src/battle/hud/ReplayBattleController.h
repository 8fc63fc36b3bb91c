// Plays a recorded battle: gives this device the role and the view of the one that recorded it, then hands the recorded
// commands to the same executor as in a battle, one key frame a frame.
#pragma once

#include <memory>
#include <vector>

#include "design/BorrowedTables.h"
#include "engine/core/Object.h"
#include "foundation/Enums.h"

// On the replay's control bar.
class ReplayGUIController : public Component {
public:
    void DisplayReplayGUI(bool isDisplay) { object().SetActive(isDisplay); }
};

class ReplayBattleController : public Component {
public:
    static inline Ref<ReplayBattleController> Instance;

    int KeyFrameIndex = 0;  // played next

    static void Prepare(int battle);  // reads both arenas' drawings on another thread
    void ExitScene();                 // back to the battle log
    // What that side has played, each card once. The record does not tell what lay in its hand: in this order it can
    // have.
    std::vector<SOLDIER_CLASS> FirstPlays(std::string_view clientID) const;

    void Created() override;
    void Update(float dt) override;
    void Destroyed() override;

private:
    bool Open();
    void PlayKeyFrame();

    enum class Phase { Loading, Playing, Over };
    Phase phase_ = Phase::Loading;
    int nextBatch_ = 0;
    std::unique_ptr<design::BorrowedTables> tables_;  // those of the battle, if today's are others
    bool areTablesLost_ = false;                      // it would show what never was
};
