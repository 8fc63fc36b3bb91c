#include "battle/client/SparringPartner.h"

#include "battle/client/ClientKingdom.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/net/NetworkServerController.h"
#include "battle/sim/BattlefieldLayout.h"
#include "battle/sim/HeadlessBattle.h"
#include "engine/core/World.h"
#include "foundation/PlayerSceneData.h"

REGISTER_COMPONENT(SparringPartner);

constexpr std::string_view OWN_ID = "2";
constexpr float SHORTEST_PAUSE = 0.6f, LONGEST_PAUSE = 2.4f;

static GameManagerController& Game() { return *GameManagerController::Instance; }

void SparringPartner::Describe(Fields& f) { f("playsHome", playsHome); }

void SparringPartner::Start() {
    const uint64_t seed = PLAYER_SCENE_DATA::BATTLE_SEED;
    random_ = Random((seed != 0 ? seed : uint64_t(World::Now())) + (playsHome ? 1 : 2));
    const bool isWanted = playsHome ? PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF : !Game().IsOnline() && !GameManagerController::IsIntoReplayMode();
    if (!isWanted) return SetEnabled(false);
    if (!playsHome) Join();
}

void SparringPartner::Join() {
    NetworkServerController& network = *Game().NetworkServer_GC;
    network.OnReceiveMessageFromServer("0 " + std::string(OWN_ID) + " 100000");
    join_.clientID = OWN_ID;
    join_.name = "Grimtusk";
    join_.announce = "The field is ours";
    join_.miniMap = PLAYER_SCENE_DATA::OPPONENT_MINI_MAP;
    join_.cards = DeckOf(Deck);
    const std::vector<std::string> values = join_.Write(false);
    network.ExecuteInput(COMMAND_ID::NEW_KINGDOM_JOIN, std::vector<Parameter>(values.begin(), values.end()));
    network.ExecuteInput(COMMAND_ID::READY, {join_.clientID, join_.name});
}

void SparringPartner::Update(float dt) {
    const Ref<ClientKingdom> kingdom = playsHome ? Game().Client_GC->HomeKingdom() : Game().Client_GC->EnemyKingdom();
    if (!kingdom || !Game().HasStartBattle || Game().IsCompleteBattle) return;
    if (!kingdom->StaminaManager.Running) return;
    if (!playsHome && !isReady_) {
        isReady_ = true;
        Game().NetworkServer_GC->ExecuteInput(COMMAND_ID::READY_TO_FIGHT, {join_.clientID});
    }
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
    if (race == SOLDIER_RACE::NoneRace || race == SOLDIER_RACE::Spell) return;
    const int cost = kingdom.GetUnitRecord(race, soldierClass, kingdom.Level, cardLevel).Cost;
    if (kingdom.StaminaManager.GetCurrentStamina() < float(cost)) return;
    const Rect field = BattlefieldLayout::Get().field;
    const float x = random_.Real(-3.5f, -0.5f), y = random_.Real(field.y + 0.4f, field.yMax() - 0.4f);
    const auto ask = [&](float side, auto send) {
        send({kingdom.ClientID, 0, race, soldierClass, kingdom.Level, cardLevel, x * side, y, 0.0f, -1, -1});
    };
    NetworkServerController& network = *Game().NetworkServer_GC;
    using Values = std::initializer_list<Parameter>;
    if (!playsHome) return ask(-1, [&](Values values) { network.ExecuteInput(COMMAND_ID::SPAWN_ARMY, values); });
    kingdom.StaminaManager.SpendStamina(cost);
    ask(GameManagerController::GetFlipFromWorld().x, [&](Values values) { Game().SendCommand(COMMAND_ID::SPAWN_ARMY, values); });
}
