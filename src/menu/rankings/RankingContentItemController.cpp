#include "menu/rankings/RankingContentItemController.h"

#include "design/Ranks.h"
#include "design/ResourceManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/VellUtil.h"
#include "online/DatabaseNodes.h"

REGISTER_COMPONENT(RankingContentItemController);

void RankingContentItemController::Describe(Fields& f) {
    f("RankIndexTxt", RankIndexTxt, Needed);
    f("PlayerNameTxt", PlayerNameTxt, Needed);
    f("PlayerTrophyTxt", PlayerTrophyTxt, Needed);
    f("PlayerRankIconImg", PlayerRankIconImg, Needed);
    f("plate", plate_, Needed);
    f("ownPlate", ownPlate_, Needed);
    f("badge", badge_, Needed);
    f("podiumBadges", podiumBadges_);
}

void RankingContentItemController::Initialized(int index, const LeaderboardDatabaseNode& entry, bool isMine) {
    RankIndexTxt->SetText(index < 0 ? "N/A." : std::to_string(index + 1) + ".");
    PlayerNameTxt->SetText(entry.PlayerName);
    PlayerTrophyTxt->SetText(VellUtil::ConvertMoney(entry.Score));
    const DesignHelper::RankInfo rank = DesignHelper::GetDesignRankInfoFromTrophyExp(entry.Score);
    PlayerRankIconImg->SetSprite(ResourceManager::GetRankMedalFromAtlas(rank.rankId, rank.rankLevel));
    if (isMine) plate_->SetSprite(ownPlate_);
    if (index >= 0 && size_t(index) < podiumBadges_.size()) badge_->SetSprite(podiumBadges_[size_t(index)]);
}
