/*
 * Plays by the highest class among the enemy's living squads. Unless an upgrade is due, each
 * update counts those squads and either sends an attacker of its own or answers that class from
 * the deck. Both ways keep their choice in SelectedIndex_ until the stamina suffices, then deploy
 * and set it back to -1.
 */
#include "ai/ZavudireAI_P1.h"

#include <algorithm>

#include "ai/AIManager.h"
#include "ai/Squads.h"

using enum SOLDIER_RACE;
using Squads::IsLiving;

void ZavudireAI_P1::UpdateAI(float updateTime) {
    if (CheckDelayForUpgrade()) return HandleUpgrade(updateTime);
    const SOLDIER_CLASS best = GetEnemyBestClass();
    const bool isHarmless = best == SOLDIER_CLASS::NoneClass || best == SOLDIER_CLASS::Swordman ||
                            best == SOLDIER_CLASS::Gunner || best == SOLDIER_CLASS::Huntress;
    // One Gunner squad alone still lets it attack; a second squad, or a single one of a class not
    // listed above, makes it answer instead.
    if (GetNumberEnemy() < 2 && isHarmless)
        SpawnUnitAttack();
    else
        SpawnUnitAgainstEnemy(best);
}

int ZavudireAI_P1::GetNumberEnemy() const {
    return int(std::ranges::count_if(EnemyKingdom().TeamSoldiers,
                                     [](const ServerTeamSoldier* team) { return IsLiving(*team); }));
}

SOLDIER_CLASS ZavudireAI_P1::GetEnemyBestClass() const {
    // Classes are compared by the order of their enumerators, so changing that order changes what
    // counts as best. An empty field gives NoneClass.
    SOLDIER_CLASS best = SOLDIER_CLASS::NoneClass;
    for (const ServerTeamSoldier* team : EnemyKingdom().TeamSoldiers)
        if (IsLiving(*team)) best = std::max(best, team->TeamBestJob);
    return best;
}

void ZavudireAI_P1::SpawnUnitAttack() {
    static const CharacterSoldierKind ATTACKERS[] = {{Human, SOLDIER_CLASS::Lancer}, {Human, SOLDIER_CLASS::Giant}};
    // SpawnUnitAgainstEnemy keeps a place of the deck in the same field, so a leftover above 1 is
    // drawn anew rather than read past the two attackers.
    if (SelectedIndex_ < 0 || SelectedIndex_ > 1) SelectedIndex_ = Manager().Chance().Int(0, 2);
    const CharacterSoldierKind& card = ATTACKERS[SelectedIndex_];
    const int cost = CostOf(card);
    if (Stamina() < float(cost)) return;
    // Starts at the middle, so squads on its own half do not move it. With a soldier at -2 the
    // card lands at -1.5, just behind him; with nobody past the middle, at 0.5.
    float front = 0;
    for (const ServerTeamSoldier* team : Kingdom().TeamSoldiers)
        if (IsLiving(*team))
            for (const ServerSoldier* soldier : team->Soldiers)
                front = std::min(front, PlaceOf(soldier->GetPosition()).x);
    DeployArmy(card, cost, {front + 0.5f, 0.6f});
    SelectedIndex_ = -1;
}

std::span<const CharacterSoldierKind> ZavudireAI_P1::GetAvaibleUnits(SOLDIER_CLASS classID) {
    // The lists are static because the caller gets only a span over them.
    static const CharacterSoldierKind ANSWERS[] = {{Elf, SOLDIER_CLASS::Huntress},
                                                   {Human, SOLDIER_CLASS::Cavalry},
                                                   {Human, SOLDIER_CLASS::Lancer},
                                                   {Human, SOLDIER_CLASS::Gunner},
                                                   {Human, SOLDIER_CLASS::Swordman}};
    static const CharacterSoldierKind TO_GUNNERS[] = {{Elf, SOLDIER_CLASS::Huntress},
                                                      {Human, SOLDIER_CLASS::Cavalry},
                                                      {Human, SOLDIER_CLASS::Lancer},
                                                      {Human, SOLDIER_CLASS::Swordman}};
    switch (classID) {
        case SOLDIER_CLASS::Swordman:
        case SOLDIER_CLASS::Giant:
        case SOLDIER_CLASS::Cavalry:
        case SOLDIER_CLASS::Lancer:
        case SOLDIER_CLASS::Huntress: return ANSWERS;
        case SOLDIER_CLASS::Gunner: return TO_GUNNERS;
        default: return std::span(ANSWERS).last(1);
    }
}

void ZavudireAI_P1::SpawnUnitAgainstEnemy(SOLDIER_CLASS enemyBestJobClass) {
    if (SelectedIndex_ < 0) {
        // One of the answers that the deck has.
        std::vector<int> fitting;
        for (const CharacterSoldierKind& answer : GetAvaibleUnits(enemyBestJobClass)) {
            // Only the class is compared, not the race, and the first place with that class is
            // taken.
            const auto card =
                std::ranges::find(EquippedSlots, answer.SoldierClass, &CharacterSoldierKind::SoldierClass);
            if (card != EquippedSlots.end()) fitting.push_back(int(card - EquippedSlots.begin()));
        }
        if (fitting.empty()) return;
        SelectedIndex_ = fitting[size_t(Manager().Chance().Int(0, int(fitting.size())))];
    }
    // A copy, so that the level set below does not reach the deck. The cost is still taken at the
    // card's own level.
    CharacterSoldierKind card = EquippedSlots[size_t(SelectedIndex_)];
    const int cost = CostOf(card);
    if (Stamina() < float(cost)) return;
    card.CardUpgradeLevel = 1;
    DeployArmy(card, cost, GetAvaiableDeployPosition(enemyBestJobClass));
    SelectedIndex_ = -1;
}

Vec2 ZavudireAI_P1::GetAvaiableDeployPosition(SOLDIER_CLASS enemyClass) const {
    // Only the first squad of that class is looked at. An enemy at -1 is met at the middle, one at
    // 1.5 is met at x 1 in a random row, and one at 2.5 at 3.15. Without a living soldier the
    // value stays 0, which also leads to 3.15.
    float enemyX = 0;
    for (const ServerTeamSoldier* team : EnemyKingdom().TeamSoldiers) {
        if (team->TeamBestJob != enemyClass) continue;
        const auto soldier =
            std::ranges::find_if(team->Soldiers, [](const ServerSoldier* s) { return !s->IBattleObjectIsDead(); });
        if (soldier != team->Soldiers.end()) enemyX = PlaceOf((*soldier)->GetPosition()).x;
        break;
    }
    if (enemyX < 0) return {0, 0.6f};
    if (enemyX > 0 && enemyX < 2.2f) return {1, Manager().Chance().Real(-0.52f, 1.54f)};
    return {3.15f, 0.6f};
}
