#include "menu/rankings/RankingProgressController.h"

#include "design/Ranks.h"
#include "design/ResourceManager.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "foundation/FBUtils.h"
#include "foundation/VellUtil.h"
#include "profile/Player.h"

REGISTER_COMPONENT(RankingProgressItemController);
REGISTER_COMPONENT(RankingProgressController);

constexpr int LEVELS_OF_A_RANK = 3;
constexpr float LOCKED_ALPHA = 0.6f;

static int Trophies() {
    return Player().trophyexp();
}

void RankingProgressItemController::Describe(Fields& f) {
    f("BarFillImg", BarFillImg, Needed);
    f("NodeActiveImg", NodeActiveImg, Needed);
    f("IconNormalImg", IconNormalImg, Needed);
    f("IconDisableImg", IconDisableImg, Needed);
    f("CheckedImg", CheckedImg, Needed);
    f("IconGlowImg", IconGlowImg, Needed);
    f("IconGlowAnim", IconGlowAnim, Needed);
    f("IconTrophyImg", IconTrophyImg, Needed);
    f("RequireTrophyTxt", RequireTrophyTxt, Needed);
}

void RankingProgressItemController::Initialized(int rankId, int rankLvl, int minTrophy, int maxTroyphy) {
    MinRequireTrophyExp = minTrophy;
    NextLevelRequireTrophyExp = maxTroyphy;
    RequireTrophyTxt->SetText(VellUtil::ConvertMoney(minTrophy));
    IconNormalImg->SetSprite(ResourceManager::GetRankMedalFromAtlas(rankId, rankLvl));
    IconDisableImg->SetSprite(ResourceManager::GetRankMedalDisableFromAtlas(rankId, rankLvl));
    IconGlowImg->SetSprite(ResourceManager::GetRankMedalGlowFromAtlas(rankId));
    Refresh();
}

void RankingProgressItemController::EndTrack() {
    BarFillImg->object().Parent()->SetActive(false);
}

void RankingProgressItemController::Refresh() {
    const int trophies = Trophies();
    const bool isLocked = trophies < MinRequireTrophyExp, isCurrent = IsInprogress(trophies);
    const bool isPassed = !isLocked && !isCurrent;
    const int span = NextLevelRequireTrophyExp - MinRequireTrophyExp;
    BarFillImg->SetAmount(isCurrent ? float(trophies - MinRequireTrophyExp) / float(span) : isPassed ? 1 : 0);
    NodeActiveImg->object().SetActive(!isLocked && trophies > 0);
    IconGlowAnim->SetActive(isCurrent);
    IconNormalImg->object().SetActive(!isPassed);
    IconDisableImg->object().SetActive(isPassed);
    CheckedImg->object().SetActive(isPassed);
    const float alpha = isLocked ? LOCKED_ALPHA : 1;
    IconNormalImg->SetAlpha(alpha);
    IconTrophyImg->SetAlpha(alpha);
    RequireTrophyTxt->SetAlpha(alpha);
}

void RankingProgressController::Describe(Fields& f) {
    f("RankingProgressItem", RankingProgressItem, Needed);
    f("ContentParent", ContentParent, Needed);
    f("view", view_, Needed);
}

// A rank ends where the next begins. The last one never does, and has one level only.
void RankingProgressController::InitRankProgressItems() {
    FBUtils::destroyChildren(*ContentParent);
    RankingProgressItems.clear();
    const int ranks = DesignHelper::GetDesignTotalRank();
    for (int rankId = 0; rankId < ranks; ++rankId) {
        const DesignHelper::RankData rank = DesignHelper::GetDesignRankData(rankId);
        const bool isLast = rankId + 1 == ranks;
        const int end = isLast ? INT32_MAX : DesignHelper::GetDesignRankData(rankId + 1).min_trophy1;
        const int bounds[] = {rank.min_trophy1, isLast ? end : rank.min_trophy2, rank.min_trophy3, end};
        for (int level = 0; level < (isLast ? 1 : LEVELS_OF_A_RANK); ++level) {
            const auto node = Instantiate(RankingProgressItem, ContentParent)->Get<RankingProgressItemController>();
            node->Initialized(rankId, level, bounds[level], bounds[level + 1]);
            RankingProgressItems.push_back(node);
        }
    }
    if (!RankingProgressItems.empty()) RankingProgressItems.back()->EndTrack();
}

void RankingProgressController::Refresh() {
    for (const auto& node : RankingProgressItems) node->Refresh();
}

void RankingProgressController::ScrollToPlayer() {
    Layout::Rebuild(*ContentParent);
    const auto reached = std::ranges::count_if(
        RankingProgressItems, [](const auto& node) { return node->MinRequireTrophyExp <= Trophies(); });
    const float length = view_->content->Size().x, window = view_->rect().Size().x;
    const float place = length * (float(reached) - 0.5f) / float(RankingProgressItems.size());
    if (length > window) view_->SetHorizontal(Clamp01((place - window / 2) / (length - window)));
}
