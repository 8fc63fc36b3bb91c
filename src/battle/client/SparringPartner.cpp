/*
 * Plays cards for the home kingdom by itself. While the battle runs, Update waits a random pause
 * and then tries one random slot, and a card that can be paid for goes out as an ordinary spawn
 * command. It stays disabled unless the scene data asks for it.
 */
#include "battle/client/SparringPartner.h"

#include "battle/client/ClientKingdom.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/sim/BattlefieldLayout.h"
#include "engine/core/World.h"
#include "foundation/PlayerSceneData.h"

REGISTER_COMPONENT(SparringPartner);

constexpr float SHORTEST_PAUSE = 0.6f, LONGEST_PAUSE = 2.4f;

static GameManagerController& Game() { return *GameManagerController::Instance; }

void SparringPartner::Start() {
    const uint64_t seed = PLAYER_SCENE_DATA::BATTLE_SEED;
    // A given seed repeats the same choices; 0 means none was given, and the clock is taken
    // instead.
    random_ = Random((seed != 0 ? seed : uint64_t(World::Now())) + 1);
    SetEnabled(PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF);
}

void SparringPartner::Update(float dt) {
    const Ref<ClientKingdom> kingdom = Game().Client_GC->HomeKingdom();
    // The pause does not run down before stamina does, nor after the end of the battle.
    if (!kingdom || !Game().HasStartBattle || Game().IsCompleteBattle || !kingdom->StaminaManager.Running) return;
    secondsToWait_ -= dt;
    if (secondsToWait_ > 0) return;
    secondsToWait_ = random_.Real(SHORTEST_PAUSE, LONGEST_PAUSE);
    DeployCard(*kingdom);
}

void SparringPartner::DeployCard(ClientKingdom& kingdom) {
    const size_t slot = size_t(random_.Int(0, 8));
    const SOLDIER_RACE race = kingdom.SoldierRaces[slot];
    const SOLDIER_CLASS soldierClass = kingdom.SoldierClasses[slot];
    const int cardLevel = kingdom.SoldierCardUpgradeLevels[slot];
    // Empty slots and spells are passed over; the next try comes after another pause.
    if (race == SOLDIER_RACE::NoneRace || race == SOLDIER_RACE::Spell) return;
    const int cost = kingdom.GetUnitRecord(race, soldierClass, kingdom.Level, cardLevel).Cost;
    // Stamina is taken before the command is sent, and with too little nothing is sent.
    if (!kingdom.StaminaManager.SpendStamina(cost)) return;
    const Rect field = BattlefieldLayout::Get().field;
    // A place on the left half, at least 0.4 inside the upper and lower edges. The flip then turns
    // it for the match: with a flip of -1, x = -2 is sent as 2.
    const float x = random_.Real(-3.5f, -0.5f), y = random_.Real(field.y + 0.4f, field.yMax() - 0.4f);
    Game().SendCommand(COMMAND_ID::SPAWN_ARMY, {kingdom.ClientID, 0, race, soldierClass, kingdom.Level, cardLevel,
                                                x * GameManagerController::GetFlipFromWorld().x, y, 0.0f, -1, -1});
}
