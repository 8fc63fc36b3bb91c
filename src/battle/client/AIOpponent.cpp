/*
 * Creates and drives the AIManager that plays in place of a person. Offline battles get theirs in
 * Start, while TakeOver makes one for a given client, and Update then advances whichever exists
 * unless the game is paused. The manager receives this component as its AIViews and can ask it for
 * a kingdom's meters through MetersOf.
 */
#include "battle/client/AIOpponent.h"

#include "ai/ZavudireAI_Tut.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/net/NetworkServerController.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "foundation/PlayerSceneData.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(AIOpponent);

static PlayerRecord RecordOfPlayer() {
    const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
    PlayerRecord record{player.continuouswincount(),
                        player.currenttutorialstep(),
                        PlayerData::Instance->GetCurrentMap(),
                        player.level(),
                        player.trophyexp(),
                        {}};
    for (const BattleSetup::Slot& slot : Game().Setup.deck)
        record.deck.push_back({slot.race, slot.soldierClass, slot.skin});
    // Brings the deck to exactly SLOTS entries: a shorter one is filled up with default entries.
    record.deck.resize(ArmyBattleGameUtil::SLOTS);
    return record;
}

void AIOpponent::Created() {
    // The one in the player's place stays out of Instance, which so keeps meaning the opponent.
    if (!playsHome) Instance = this;
}

void AIOpponent::Destroyed() {
    if (Instance == this) Instance = nullptr;
}

void AIOpponent::Start() {
    const GameManagerController& game = *GameManagerController::Instance;
    // Online the manager stays null here, until a TakeOver makes one.
    if (playsHome || game.IsOnline() || GameManagerController::IsIntoReplayMode()) return;
    MakeManager();
    if (!Game().Setup.IsLesson()) return manager_->StartOffline();
    constexpr Vec2 FIRST_PLACE{1.5f, 0.4f};
    auto ai = std::make_unique<ZavudireAI_Tut>(FIRST_PLACE);
    // The plain pointer is taken before the move below, after which the manager owns the AI.
    tutorialAI_ = ai.get();
    if (manager_->Player().CurrentTutorialStep > TUTORIAL_MAIN_STEP::BATTLE_3) ai->GoOnByItself();
    manager_->StartOffline(std::move(ai));
}

void AIOpponent::MakeManager() {
    const uint64_t seed = Game().Setup.seed;
    // A seed of 0 means none was given, so the clock supplies one; any other seed repeats the same
    // draws.
    Random chance(seed != 0 ? seed : uint64_t(World::Now()));
    // Drawn before chance.State() is read, so the manager carries on after these draws. Lessons
    // skip them.
    if (!Game().Setup.IsLesson()) AIManager::DrawComboLengths(chance);
    manager_ = std::make_unique<AIManager>(
        *GameManagerController::Instance->NetworkServer_GC, *this, RecordOfPlayer(), chance.State(),
        AIManager::Orders{PLAYER_SCENE_DATA::AI_LEVEL_FROM_CHEAT, GivenCards, GivenMap});
    if (AIManager::IS_TRACED) manager_->Thought.Add([](const std::string& thought) { Log::Info("AI " + thought); });
}

bool AIOpponent::TakeOver(const std::string& clientID) {
    MakeManager();
    return manager_->InitFakeAI(clientID);
}

std::string AIOpponent::StatusLine() const {
    return manager_ != nullptr && manager_->AI() != nullptr ? manager_->AI()->StatusLine() : "";
}

void AIOpponent::Update(float dt) {
    // Asked again each frame until the own kingdom exists and its stamina runs. TakeOver then sets
    // manager_, which ends the asking.
    if (playsHome && manager_ == nullptr && PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF &&
        !GameManagerController::IsIntoReplayMode()) {
        const std::string& own = GameManagerController::Instance->Client_GC->GetClientID();
        if (const std::optional<Meters> meters = MetersOf(own); meters && meters->stamina.Running) TakeOver(own);
    }
    if (manager_ != nullptr && !GameManagerController::Instance->IsPausedEntireGame()) manager_->Update(dt);
}

// Gives nothing while the client or the kingdom is missing, so callers must test the result.
std::optional<AIViews::Meters> AIOpponent::MetersOf(std::string_view clientID) {
    const Ref<KingdomManagerClient>& client = GameManagerController::Instance->Client_GC;
    const Ref<ClientKingdom> kingdom = client ? client->GetKingdom(clientID) : nullptr;
    if (!kingdom) return std::nullopt;
    return Meters{kingdom->StaminaManager, kingdom->UpgradeManager};
}
