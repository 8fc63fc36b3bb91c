/*
 * Holds what the opponents share: their cards, their link to the manager and a mirrored view of
 * the field. AwakeInitialize has to come before Initialize, which asks the manager for the kingdom
 * and sets the side that PlaceOf and DeployArmy use. UpdateAI is the plainest way to play, with
 * one card drawn by chance and held until it is deployed.
 */
#include "ai/ZavudireAI.h"

#include "ai/AIManager.h"
#include "ai/AITeams.h"
#include "battle/sim/HostServerGameManager.h"
#include "design/UnitNames.h"

AICharacterKind::AICharacterKind(const CharacterSoldierKind& kind)
    : Kind(kind),
      BattleAttackType(ServerSoldier::IsRangerType(kind.SoldierRace, kind.SoldierClass)
                           ? AI_SOLDIER_BATTLE_ATTACK_TYPE::RANGER
                           : AI_SOLDIER_BATTLE_ATTACK_TYPE::MELEE) {
    if (!IsEmpty()) design_data = AIManager::GetSoldierDesign(kind, 1);
}

ZavudireAI::ZavudireAI()
    : EquippedSlots{
          {SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman},   {SOLDIER_RACE::Undead, SOLDIER_CLASS::Skeleton},
          {SOLDIER_RACE::Orc, SOLDIER_CLASS::Axe},          {SOLDIER_RACE::Human, SOLDIER_CLASS::Cavalry},
          {SOLDIER_RACE::Spell, SOLDIER_CLASS::CannonBall}, {SOLDIER_RACE::Spell, SOLDIER_CLASS::DefendingWave}} {
    for (CharacterSoldierKind& card : EquippedSlots) card.TalentBranchSelectedIndices = AI_TALENTS;
    // Grown only after the talents are set, so the empty places stay without them.
    EquippedSlots.resize(ArmyBattleGameUtil::SLOTS);
}

void ZavudireAI::AwakeInitialize(AIManager& manager, int aiLevel) {
    AIManagerController = &manager;
    AI_LEVEL = aiLevel;
}

void ZavudireAI::Initialize() {
    kingdom_ = Manager().Match().GetKingdom(Manager().ClientID());
    // The home kingdom has its castle at negative x, so its x is turned round.
    side_ = Kingdom().IsHome() ? -1.0f : 1.0f;
}

// The player joins after the AI.
ServerKingdom* ZavudireAI::FindEnemyKingdom() const {
    // Only a kingdom that was found is kept; after a null the next call asks again.
    if (EnemyKingdom_ == nullptr) EnemyKingdom_ = Manager().Match().GetOtherKingdom(Manager().ClientID());
    return EnemyKingdom_;
}

Cards ZavudireAI::GetDebugAITeam() {
    Cards team;
    for (int round = 0; round < 3; ++round)
        for (const char* name : {"swordman", "gunner", "cannon", "defending wave"})
            team.push_back(DesignHelper::ConvertDesignNameToClassName(name));
    return team;
}

float ZavudireAI::Stamina() const {
    return Kingdom().StaminaManager.GetCurrentStamina();
}

bool ZavudireAI::DeployArmy(const CharacterSoldierKind& card, int cost, Vec2 place, int targetTeamId,
                            int targetSoldierId) {
    // The side is 1 or -1, so multiplying once more undoes PlaceOf: for the home kingdom a place
    // at x 3 becomes -3 on the field.
    return Manager().DeployArmy(Kingdom(), card, cost, {place.x * side_, place.y}, targetTeamId, targetSoldierId);
}

bool ZavudireAI::UpgradeKingdom() {
    return Manager().Upgrade(Kingdom());
}

void ZavudireAI::UpdateAI(float) {
    constexpr Vec2 PLACES[] = {{0, 0}, {0, 1.5f}, {0, 2.5f}};
    Random& chance = Manager().Chance();
    if (SelectIndex == -1) SelectIndex = chance.Int(0, int(EquippedSlots.size()));
    const CharacterSoldierKind& card = EquippedSlots[size_t(SelectIndex)];
    const bool isCard = card.SoldierClass != SOLDIER_CLASS::NoneClass;
    // An empty place is given up at once. A card that could not be deployed stays selected and is
    // tried again in the next call, at a newly drawn place.
    if (!isCard || DeployArmy(card, AIManager::GetSoldierDesign(card, Kingdom().Level).Cost, PLACES[chance.Int(0, 3)]))
        SelectIndex = -1;
}
