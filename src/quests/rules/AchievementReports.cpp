// Which event moves which achievement.
#include <algorithm>

#include "battle/sim/ServerSoldier.h"
#include "design/SoldierData.h"
#include "engine/core/Random.h"
#include "engine/core/World.h"
#include "foundation/TimeService.h"
#include "profile/ChangeProfile.h"
#include "profile/Player.h"
#include "quests/rules/AchievementManagerController.h"
#include "quests/rules/DailyQuestController.h"
#include "save/StoredCard.h"

namespace {

using A = ACHIEVEMENT;
using Kind = CharacterSoldierKind;
using enum SOLDIER_CLASS;

// AchievementOf reads these rows in order and takes the first that fits. A row that names a victim
// counts kills of that class alone; the tables for damage and for the top killer leave it out.
struct OfUnit {
    SOLDIER_CLASS unit;
    int achievement;
    SOLDIER_CLASS victim = NoneClass;  // none: any
};
// Looked up by the class of the killer. Skeleton has two rows for one achievement because a row
// holds a single victim: a Beast or a Giant counts, a Lancer does not.
constexpr OfUnit KILLERS[] = {
    {Huntress, A::BULLSEYES},
    {Druid, A::AM_I_ROOT},
    {Cavalry, A::WINGED_HUSSAR, Lancer},
    {Lancer, A::SHARP_LANCE},
    {Gunner, A::BONANZA},
    {BombBat, A::CHERRY_BLOSSOM},
    {Skeleton, A::SURROUND_ENEMY, Beast},
    {Skeleton, A::SURROUND_ENEMY, Giant},
    {Horde, A::LITTLE_CREATURES},
    {WingsRider, A::I_BELIEVE_I_CAN_FLY},
    {Fletcher, A::RAIN_OF_ARROW},
    {Dragon, A::AIR_SUPPORT},
    {BombShip, A::BOOM_SHIP},
};
// Looked up by the class of the unit that was killed, whoever killed it.
constexpr OfUnit VICTIMS[] = {{Giant, A::GIANT_SLAYER}, {Dragon, A::DRAGON_HUNTER}};
constexpr OfUnit BESIEGERS[] = {
    {Swordman, A::THE_PUSHER}, {Giant, A::HUG_THE_TOWER}, {Rider, A::GHOST_RIDER}, {Beast, A::BUILDING_AND_THE_BEAST}};
constexpr OfUnit TOP_KILLERS[] = {{Axe, A::BATTLE_HUNGER}, {Priest, A::SALEM_WITCH}, {Spearman, A::FERVOR}};

// One achievement for the cards owned of a race and two for wins with exactly two or five of them
// in the deck.
struct OfRace {
    SOLDIER_RACE race;
    int owned, winWithTwo, winWithFive;
};
constexpr OfRace RACES[] = {
    {SOLDIER_RACE::Orc, A::FOR_THE_HORDE, A::THE_RAID_I, A::THE_RAID_II},
    {SOLDIER_RACE::Human, A::CALL_OF_DUTY, A::THE_ALLIANCE_I, A::THE_ALLIANCE_II},
    {SOLDIER_RACE::Elf, A::UNDER_THE_MOON, A::NATURE_ARMY_I, A::NATURE_ARMY_II},
    {SOLDIER_RACE::Undead, A::SKELETAL_REIGN, A::UNDER_WORLD_I, A::UNDER_WORLD_II},
};

constexpr int NO_ACHIEVEMENT = -1;  // has no record, so a report of it changes nothing

// Returns one achievement at most. For a Skeleton that kills a Giant the Beast row is passed over
// and the Giant row answers; for a Skeleton that kills a Lancer no row fits, and NO_ACHIEVEMENT
// lets the caller report without a check of its own.
int AchievementOf(std::span<const OfUnit> table, SOLDIER_CLASS unit, SOLDIER_CLASS victim = NoneClass) {
    for (const OfUnit& row : table)
        if (row.unit == unit && (row.victim == NoneClass || row.victim == victim)) return row.achievement;
    return NO_ACHIEVEMENT;
}

constexpr auto IsCounting = &DailyQuestController::IsCounting;

}  // namespace

// ---- a battle as a whole ----

void AchievementManagerController::ReportEnterBattle() {
    if (IsCounting()) ReportAchievement(A::EXPERIENCED_WARLORD, 1);
}

void AchievementManagerController::ReportCompleteBattle(int playerLevel, int enemyLevel, bool isWin, bool isWallLife,
                                                        std::span<const Kind> equippedKinds, Feats feats) {
    if (!IsCounting()) return;
    // A loss or a draw sets the streak back to 0. It must replace, since adding 0 would leave the
    // old streak standing, and nothing below may count for a battle that was not won.
    if (!isWin) return ReportAchievementReplace(A::UNSTOPPABLE, 0);
    ReportAchievement(A::HEAD_HUNTER, 1);
    ReportAchievement(A::UNSTOPPABLE, 1);
    if (isWallLife) ReportAchievement(A::DECISIVE_VICTORY, 1);
    if (playerLevel < enemyLevel) ReportAchievement(A::SKILL_IS_NOT_LUCK, 1);
    ReportWinningDeck(equippedKinds);
    // A class outside the table gives NO_ACHIEVEMENT, so most top killers move nothing.
    ReportAchievement(AchievementOf(TOP_KILLERS, feats.topKiller), 1);
    if (feats.groveBuildingDamage >= 1) ReportAchievement(A::FREEDOM_OF_BUSH, feats.groveBuildingDamage);
    // Stays last: on the first win of a day it saves, and the reports above are then made before
    // that save.
    ReportFirstWinIntoDay();
}

// Every card that is not melee counts as ranged, so the two always add up to the deck. The tests
// overlap on purpose of their limits: five melee cards move both CHARGE and CLOSE_DISTANCE, while
// three melee and two ranged move KEEP_DISTANCE alone.
void AchievementManagerController::ReportWinningDeck(std::span<const Kind> deck) {
    const auto melee = std::ranges::count_if(
        deck, [](const Kind& card) { return ServerSoldier::IsMeleeType(card.SoldierRace, card.SoldierClass); });
    const auto ranged = std::ssize(deck) - melee;
    if (ranged == 0) ReportAchievement(A::CHARGE, 1);
    if (ranged >= 2) ReportAchievement(A::KEEP_DISTANCE, 1);
    if (melee == 0) ReportAchievement(A::SWORD_IS_WORD, 1);
    if (melee >= 4) ReportAchievement(A::CLOSE_DISTANCE, 1);
    for (const OfRace& row : RACES) {
        const auto cards = std::ranges::count(deck, row.race, &Kind::SoldierRace);
        // Exact counts, not minimums: three or four cards of a race move neither achievement. A
        // deck with two Orcs and two Elves moves one for each race.
        if (cards == 2) ReportAchievement(row.winWithTwo, 1);
        if (cards == 5) ReportAchievement(row.winWithFive, 1);
    }
    if (std::ranges::count(deck, Centaurus, &Kind::SoldierClass) > 0) ReportAchievement(A::WAR_RUNNER, 1);
}

// Days of the universal clock. The profile counts them in ticks of 100 ns since the year 1.
void AchievementManagerController::ReportFirstWinIntoDay() {
    constexpr int64_t TICKS_A_SECOND = 10'000'000, SECONDS_BEFORE_1970 = 62'135'596'800;
    constexpr int64_t DAY = TimeService::DAY_SECONDS;
    // Both are brought to whole seconds since the year 1, so that they can be subtracted and
    // divided into days. A profile that never had such a win holds 0, which lies far more than a
    // day back and therefore counts as a new day.
    const int64_t now = TimeService::UnixNow() + SECONDS_BEFORE_1970,
                  last = Player().lasttimefirstwininday() / TICKS_A_SECOND;
    // Neither half is enough alone. A win at 10:00 on day 100 and one at 09:00 on day 101 are less
    // than a day apart, but the remainders 2 and 3 differ, so the second counts. Days 100 and 107
    // share the remainder 2, but the gap of a day or more makes that win count.
    if (now - last < DAY && now / DAY % 7 == last / DAY % 7) return;
    ReportAchievement(A::GOOD_MORE_NICE, 1);
    // Back to ticks, the unit in which it is read above. The product is near 6.4e17 and fits in 64
    // bits.
    ChangeProfile().set_lasttimefirstwininday(now * TICKS_A_SECOND);
    SaveAchievements();
}

// ---- blows and skills ----

void AchievementManagerController::ReportUnitKillEnemy(const Kind& kind, const Kind& killedEnemyKind, bool isEnemyWall,
                                                       bool isEnemyCastle) {
    if (!IsCounting()) return;
    // A wall is settled here and never reaches the unit tables; the fall of a castle moves nothing
    // in this method.
    if (isEnemyWall) {
        ReportAchievement(A::BREAK_THROUGH_THE_WALL, 1);
        if (kind.SoldierClass == Angel) ReportAchievement(A::THE_LAST_GUARDIANS, 1);
    } else if (!isEnemyCastle) {
        // One kill can move two achievements: a Dragon that kills a Giant counts for AIR_SUPPORT
        // and for GIANT_SLAYER.
        ReportAchievement(AchievementOf(KILLERS, kind.SoldierClass, killedEnemyKind.SoldierClass), 1);
        ReportAchievement(AchievementOf(VICTIMS, killedEnemyKind.SoldierClass), 1);
    }
}

void AchievementManagerController::ReportUnitAttackSuccessful(const Kind& kind, const Kind&, bool isEnemyWall,
                                                              bool isEnemyCastle, int damage, int homeLevel) {
    if (!IsCounting()) return;
    if (isEnemyWall || isEnemyCastle) {
        // Counts blows against the wall, whereas the besiegers below add up the damage dealt to
        // wall or castle.
        if (isEnemyWall && kind.SoldierClass == Balloon) ReportAchievement(A::SECURE_THE_SKY, 1);
        ReportAchievement(AchievementOf(BESIEGERS, kind.SoldierClass), damage);
    } else if (kind.SoldierClass == Shaman && damage == 0) {
        // The fraction of the duration is cut off. The upper bound of Int is exclusive, as its use
        // for an index in the daily draw shows, so a duration of 5 adds 2 to 5.
        const int seconds = int(DesignHelper::GetDesignSoldierClassShaman(homeLevel).Duration);
        ReportAchievement(A::IMMUNE, Random::Shared().Int(seconds / 2, seconds + 1));
    }
}

void AchievementManagerController::ReportUnitShowSkill(const Kind& kind) {
    if (!IsCounting()) return;
    // Adds the Size from the design for the fixed argument 1, so the level of the unit makes no
    // difference.
    if (kind.SoldierClass == Necromancer)
        ReportAchievement(A::NECRONOMICON, DesignHelper::GetDesignSoldierClassNecromancerMinion(1).Size);
    if (kind.SoldierClass == Treant) ReportAchievement(A::NATURE_CALL, 1);
}

// ---- what the player owns ----

void AchievementManagerController::OnGemsChanged(int number, int balance) {
    // Gets changes of either sign, since ReportIncreaseGem ignores what is below 1. With -30 and a
    // balance of 70 only PRECIOUS_TREASURE moves, by 30.
    ReportIncreaseGem(number, balance);
    if (number < 0) ReportSpendGem(number);
}

void AchievementManagerController::ReportIncreaseGem(int bonusNumber, int playerGemNumber) {
    // Reports the balance and not the bonus: 20 gems gained for a balance of 120 report 120.
    if (IsCounting() && bonusNumber >= 1) ReportAchievementReplace(A::THE_WEALTHY, playerGemNumber);
}

void AchievementManagerController::ReportSpendGem(int spentGem) {
    // Takes the amount with or without its minus sign.
    if (IsCounting()) ReportAchievementKeepOldProcess(A::PRECIOUS_TREASURE, std::abs(spentGem));
}

// Ignores the kind and counts the whole collection again, so a repeated report does not count a
// card twice. The profile must already hold the new card when this is called.
void AchievementManagerController::ReportRecieveNewUnit(const Kind&) {
    int all = 0;
    for (const OfRace& row : RACES) {
        int owned = 0;
        for (const auto& card : Player().equippedskintypes()) owned += ReadCard(card).SoldierRace == row.race;
        ReportAchievementReplace(row.owned, owned);
        all += owned;
    }
    // The sum over the four races of the table; a card of another race would be in none of the
    // counts.
    ReportAchievementReplace(A::GREAT_LORD, all);
}
