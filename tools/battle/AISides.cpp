/*
 * Turns the names of a battle's two sides into AIs: a name that begins with ai: gets a level, a
 * deck and a kind of AI, while other sides keep level 0 and are passed over. The constructor
 * settles levels and decks first, because the battle is built from them. Join needs a fight that
 * has begun and creates the opponents, which Step then updates once a call. The random draws keep
 * a fixed order, so a seed gives the same decks again.
 */
#include "AISides.h"

#include <algorithm>
#include <cstdio>
#include <stdexcept>
#include <utility>

#include "ai/AILevels.h"
#include "ai/AITeams.h"
#include "ai/OstvaneAILevel.h"
#include "ai/ZavudireAI_P1.h"
#include "ai/ZavudireAI_P3.h"
#include "engine/core/Text.h"

static std::string PolicyOf(std::string_view name) {
    // The search starts behind the first colon: "ai:12:P1" leaves "P1", while "ai:12" leaves an
    // empty policy, which MakeAI takes as Ostvane.
    const size_t colon = name.find(':', 3);
    return std::string(name.starts_with("ai:") && colon != name.npos ? name.substr(colon + 1) : "");
}

static int LevelOf(std::string_view name) {
    if (!name.starts_with("ai:")) return 0;
    const int level = Text::ToInt(name.substr(3, name.find(':', 3) - 3), 0);
    // Level 0 is kept for sides without an AI, so "ai:0" has to fail here rather than pass for one
    // of them.
    if (level < 1 || level > DesignHelper::GetDesignMaxAILevel())
        throw std::invalid_argument("no AI has the level " + std::string(name));
    return level;
}

// The win count at which players meet an AI of this level.
static PlayerRecord RecordFor(int level, MINI_MAP land) {
    PlayerRecord record;
    record.currentMap = land;
    while (DesignHelper::GetDesignAILimitLevelsBaseOnWinCount(record.ContinuousWinCount).max < level)
        ++record.ContinuousWinCount;
    return record;
}

static std::unique_ptr<ZavudireAI> MakeAI(const std::string& policy) {
    if (policy == "P4") return std::make_unique<ZavudireAI_P4>();
    if (policy.empty() || policy == "Ostvane") return std::make_unique<OstvaneAILevel_1>();
    if (policy == "P1") return std::make_unique<ZavudireAI_P1>();
    if (policy == "P2") return std::make_unique<ZavudireAI_P2>();
    if (policy == "P3") return std::make_unique<ZavudireAI_P3>();
    if (policy == "none") return std::make_unique<ZavudireAI>();
    throw std::invalid_argument("no AI is called " + policy);
}

AISides::AISides(std::string_view left, std::string_view right, int land, Random& chance)
    : policies_{PolicyOf(left), PolicyOf(right)}, levels_{LevelOf(left), LevelOf(right)} {
    if (!IsLeft() && !IsRight()) return;
    land_ = MINI_MAP(land >= 0 ? land : chance.Int(0, 4));
    PlayerRecord record = RecordFor(std::max(levels_[0], levels_[1]), land_);
    const Deck against = RandomDeck(chance);
    record.deck.assign(against.begin(), against.end());
    Cards team = DesignHelper::GetDesignAITeamFollowLand(record, 1, chance);
    // A few of the designers' groups have only three cards.
    for (size_t i = 0; i < 8; ++i)
        if (team[i].SoldierClass == SOLDIER_CLASS::NoneClass) {
            const Cards others = ALL_AVAILABLE_CHARACTER_CARDS::GetAllCharacterAtLandNotInArray(team, 0, true);
            team[i] = others[size_t(chance.Int(0, int(others.size())))];
        }
    // Both sides get the same cards. Their levels are drawn from one generator, left before right,
    // so another order of the loops would change what a seed gives.
    for (size_t side = 0; side < 2; ++side) {
        std::copy_n(team.begin(), decks_[side].size(), decks_[side].begin());
        for (size_t i = 0; i < 8; ++i)
            decks_[side][i].CardUpgradeLevel =
                DesignHelper::GetDesignAISoldierCardUpgradeLevelBaseOnAILevel(levels_[side], decks_[side][i], chance);
    }
}

std::array<int, 2> AISides::CastleLevels() const {
    const auto castle = [](int level) {
        return level > 0 ? DesignHelper::GetDesignAILevelForBattleComponent(level) : 1;
    };
    return {castle(levels_[0]), castle(levels_[1])};
}

void AISides::Join(HeadlessBattle& battle, uint64_t seed, bool tellThoughts) {
    // An odd seed lets the right side act first, an even one the left.
    first_ = seed % 2;
    for (const Side side : {Side::Left, Side::Right}) {
        const int level = levels_[size_t(side)];
        if (level == 0) continue;
        auto& opponent = opponents_[size_t(side)];
        // Seed 5 gives the left AI 10 and the right one 11, seed 6 gives 12 and 13, so neither
        // sides nor neighbouring battles share a number.
        opponent =
            std::make_unique<HeadlessOpponent>(battle, RecordFor(level, land_), 2 * seed + uint64_t(side), level);
        // The listener keeps a reference to battle, which must outlive its use, and a last thought
        // of its own for this side.
        if (tellThoughts)
            opponent->manager.Thought.Add([&battle, side, last = std::string()](const std::string& thought) mutable {
                if (std::exchange(last, thought) == thought) return;  // it looks for a place for the same card
                std::printf("%6.1f %-5s %s\n", battle.Seconds(), side == Side::Left ? "left" : "right",
                            thought.c_str());
            });
        opponent->TakeOver(side, MakeAI(policies_[size_t(side)]));
    }
}

void AISides::Step() {
    for (const size_t side : {first_, 1 - first_})
        if (opponents_[side] != nullptr) opponents_[side]->manager.Update(BATTLE_FRAME);
}
