// One line of the leaderboard.
#pragma once

#include <string>
#include <vector>

#include "engine/core/Object.h"

class Image;
class Label;
struct LeaderboardDatabaseNode;

class RankingContentItemController : public Component {
public:
    void Describe(Fields& f) override;

    // `index` counts from 0; below that the position is unknown.
    void Initialized(int index, const LeaderboardDatabaseNode& entry, bool isMine);

private:
    Ref<Label> RankIndexTxt, PlayerNameTxt, PlayerTrophyTxt;
    Ref<Image> PlayerRankIconImg, plate_, badge_;
    std::string ownPlate_;
    std::vector<std::string> podiumBadges_;
};
