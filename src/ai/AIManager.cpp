/*
 * Runs one AI opponent as a chain of steps that Update moves along, at most one step a call.
 * StartOffline only queues the join, and the join, the readiness and the wait for the player then
 * follow over several frames. InitFakeAI binds the AI to a kingdom already in the match and goes
 * straight to Play. There each frame first tells the AI what has happened and then lets it decide,
 * and its deployments return as inputs through the network controller. The AI's level comes from
 * the player's win count, which CountBattle moves after a battle.
 */
#include "ai/AIManager.h"

#include <algorithm>

#include "ai/AILevels.h"
#include "ai/AITeams.h"
#include "ai/OstvaneAILevel.h"
#include "battle/net/NetworkServerController.h"
#include "design/DesignHelper.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "foundation/BattleSetup.h"
#include "save/userdata.pb.h"

constexpr float WAIT_FOR_THE_SCENE = 0.1f, ONE_FRAME = 0.0165f;
constexpr float START_STAMINA = 5;
constexpr std::string_view ANNOUNCER_TEXT_2 = "You think you can beat me ?", ANNOUNCER_TEXT_3 = "Victory is mine";

AIManager::AIManager(NetworkServerController& network, AIViews& views, PlayerRecord player, uint64_t seed,
                     Orders orders)
    : network_(network), views_(views), player_(std::move(player)), chance_(seed), orders_(std::move(orders)) {}

AIManager::~AIManager() = default;

HostServerGameManager& AIManager::Match() const {
    return *network_.HostGameManager();
}

// Limits::Draw includes both ends, so a row is 2 or 3 battles long. Before the first call both
// lengths are 0, and CountBattle then takes every battle for the last of a row.
void AIManager::DrawComboLengths(Random& chance) {
    CURRENT_AI_WIN_CONTINOUS_COUNT = Limits{MIN_WIN_CONTINOUS_CHECK, MAX_WIN_CONTINOUS_CHECK}.Draw(chance);
    CURRENT_AI_LOSE_CONTINOUS_COUNT = Limits{MIN_LOSE_CONTINOUS_CHECK, MAX_LOSE_CONTINOUS_CHECK}.Draw(chance);
}

// The saved airankcontinuouswincount is signed: above zero it counts wins in a row, below zero
// losses, and 0 starts afresh. Example: count 28, row 1, row length 2. A win makes the row 2,
// which is its last, so the count becomes 33, the row returns to 0 and the drop limit becomes 30.
void AIManager::CountBattle(userdata::SavedPlayerData& player, bool isWin) {
    const int row = player.airankcontinuouswincount();
    int count = player.continuouswincount();
    if (isWin) {
        const int wins = std::max(row, 0) + 1;
        const bool isLastOfRow = wins >= CURRENT_AI_WIN_CONTINOUS_COUNT;
        count = std::min(count + (isLastOfRow ? BONUS_WIN_LOSE_COMBO_LEVEL : 1), MAX_AI_WINNING_COUNT);
        player.set_continuouslosecount(0);
        player.set_airankcontinuouswincount(isLastOfRow ? 0 : wins);
        // The limit follows from the new count alone. The loop goes upwards, so the higher limit
        // stays: a count of 72 passes 30 and 70 and keeps 70.
        player.set_currentaidroplimit(0);
        for (const int limit : {AI_WIN_CONTINUOUS_COUNT_DROP_LIMIT, AI_WIN_CONTINUOUS_COUNT_DROP_LIMIT_2})
            if (count >= limit) player.set_currentaidroplimit(limit);
    } else {
        // A row of wins is cut to 0 first, so the first loss after it gives -1, however long it
        // was.
        const int losses = std::min(row, 0) - 1;
        const bool isLastOfRow = losses <= -CURRENT_AI_LOSE_CONTINOUS_COUNT;
        const int limit = player.currentaidroplimit();
        // Both kinds of loss stop at the limit. With count 32 and limit 30, the last loss of a row
        // gives max(27, 30) = 30, and a further single loss leaves it at 30.
        if (isLastOfRow)
            count = std::max(count - BONUS_WIN_LOSE_COMBO_LEVEL, limit);
        else if (count > limit)
            --count;
        // The cap can change at run time, since Update reads it from the design, so a saved count
        // may lie above it.
        count = std::clamp(count, 0, MAX_AI_WINNING_COUNT);
        player.set_continuouslosecount(player.continuouslosecount() + 1);
        player.set_airankcontinuouswincount(isLastOfRow ? 0 : losses);
    }
    player.set_continuouswincount(count);
}

// The first battles come before the orders: even an ordered level gives 1 there. An ordered level
// of 0 means none. The draw uses the generator that the AI and Join share, so another draw added
// here shifts all later ones of the same seed.
int AIManager::DrawLevel() {
    if (player_.IsInFirstBattles()) return 1;
    if (orders_.level > 0) return std::min(orders_.level, DesignHelper::GetDesignMaxAILevel());
    return DesignHelper::GetDesignAILimitLevelsBaseOnWinCount(player_.ContinuousWinCount).Draw(chance_);
}

// ---- joining ----

static std::unique_ptr<ZavudireAI> UsualAI() {
    return std::make_unique<OstvaneAILevel_1>();
}

void AIManager::StartOffline() {
    StartOffline(UsualAI());
}

// Nothing reaches the match yet: Join runs from Update once the short wait is over. The offline
// mark also decides whether TellEvents reports the player's deployments.
void AIManager::StartOffline(std::unique_ptr<ZavudireAI> ai) {
    isOffline_ = true;
    level_ = DrawLevel();
    ai_ = std::move(ai);
    step_ = Step::Join;
    secondsToWait_ = WAIT_FOR_THE_SCENE;
}

static std::string NameFor(const PlayerRecord& player, int level, bool isTraining) {
    if (isTraining || player.IsInFirstBattles()) return "Trainer";
    return std::string(DesignHelper::GetDesignRandomBotName(level));
}

// The AI's kingdom is the match's first: the player's own join is still under way.
void AIManager::Join() {
    // The deck has to be settled before the join is written, because its cards are read from the
    // AI below. Ordered cards come second so that they replace the AI's own choice.
    ai_->AwakeInitialize(*this, level_);
    if (!orders_.cards.empty()) ai_->InitWithSlot(orders_.cards);
    network_.OnReceiveMessageFromServer("0 " + clientID_ + " 100000");

    KingdomJoin join;
    join.clientID = clientID_;
    join.name = NameFor(player_, level_, network_.Setup().isTraining);
    // One trophy more or less than the player, or the same. The lower bound matters for a player
    // with 0, who could otherwise meet an opponent with -1.
    join.trophy = std::max(0, Limits{player_.TrophyEXP - 1, player_.TrophyEXP + 1}.Draw(chance_));
    join.announce = chance_.Int(0, 2) == 0 ? ANNOUNCER_TEXT_2 : ANNOUNCER_TEXT_3;
    join.playerLevel = DesignHelper::GetDesignAILevelForBattleComponent(level_);
    // The draw is made even if a map is ordered, since value_or evaluates its argument first. An
    // order thus leaves the later draws of a seed unchanged. The drawn map goes no further than
    // the player's current one.
    join.miniMap = orders_.miniMap.value_or(MINI_MAP(Limits{0, int(player_.currentMap)}.Draw(chance_)));
    const Cards& cards = ai_->GetEquippedSlots();
    // This reads as many cards as the join has places, so the AI must hold at least that many
    // slots, empty ones included.
    std::copy_n(cards.begin(), join.cards.size(), join.cards.begin());
    for (CharacterSoldierKind& card : join.cards) card.TalentBranchSelectedIndices = AI_TALENTS;
    const std::vector<std::string> values = join.Write(false);
    network_.ExecuteInput(COMMAND_ID::NEW_KINGDOM_JOIN, std::vector<Parameter>(values.begin(), values.end()));
    network_.ExecuteInput(COMMAND_ID::READY, {clientID_, join.WrittenName()});
}

// The match and the views keep separate meters, so both are set. Stopping only clears Running;
// starting also gives the opening stamina and copies the player's upgrade cooldown, so that both
// sides wait equally long. The match must already have the AI's kingdom, while a kingdom the views
// don't show yet is passed over.
void AIManager::SetMeters(bool areRunning) {
    const auto set = [&](StaminaObject& stamina, UpgradeObject& upgrade) {
        stamina.Running = upgrade.Running = areRunning;
        if (!areRunning) return;
        stamina.SetCurrentStamina(START_STAMINA);
        if (const auto player = views_.MetersOf(network_.ClientID()))
            upgrade.SetCooldownUpgrade(player->upgrade.CooldownUpgrade);
    };
    ServerKingdom& kingdom = *Match().GetKingdom(clientID_);
    set(kingdom.StaminaManager, kingdom.UpgradeManager);
    if (const auto shown = views_.MetersOf(clientID_)) set(shown->stamina, shown->upgrade);
}

bool AIManager::InitFakeAI(const std::string& clientId) {
    return InitFakeAI(clientId, UsualAI());
}

bool AIManager::InitFakeAI(const std::string& clientId, std::unique_ptr<ZavudireAI> ai) {
    // All checks come before the first change, so a refusal leaves the manager as it was. The
    // other kingdom is needed too: TellEvents uses it without asking again.
    const ServerKingdom* const kingdom = network_.HostGameManager() != nullptr ? Match().GetKingdom(clientId) : nullptr;
    if (kingdom == nullptr || Match().GetOtherKingdom(clientId) == nullptr) {
        Log::Error("AI: no kingdom " + clientId + " to take over");
        return false;
    }
    clientID_ = clientId;
    level_ = DrawLevel();
    ai_ = std::move(ai);
    ai_->AwakeInitialize(*this, level_);
    ai_->InitWithSlot(kingdom->EquippedKinds);
    ai_->Initialize();
    SetMeters(true);
    Match().Tell(COMMAND_ID::CLIENT_SET_UPDATE_STAMINA_PROCESS, {clientID_, START_STAMINA, 0.0f});  // for a replay
    // The walls are taken as they stand now, so that one that fell before the takeover is not
    // reported as a new fall.
    hasOwnWall_ = kingdom->HasWall();
    hasEnemyWall_ = Match().GetOtherKingdom(clientId)->HasWall();
    step_ = Step::Play;
    return true;
}

// ---- every frame ----

void AIManager::Update(float updateTime) {
    // Once the wait is over the value simply stays below zero and each call goes through, until a
    // step sets a new wait.
    secondsToWait_ -= updateTime;
    if (secondsToWait_ > 0) return;
    switch (step_) {
        case Step::Idle: break;
        case Step::Join:
            Join();
            step_ = Step::ReadyToFight;
            secondsToWait_ = ONE_FRAME;
            break;
        case Step::ReadyToFight:
            network_.ExecuteInput(COMMAND_ID::READY_TO_FIGHT, {clientID_});
            // The join must have taken effect by now, as SetMeters uses the AI's kingdom. The
            // meters stand still until the player's own are running.
            SetMeters(false);
            step_ = Step::Bind;
            secondsToWait_ = ONE_FRAME;
            break;
        case Step::Bind:
            ai_->Initialize();
            step_ = Step::WaitForPlayer;
            break;
        case Step::WaitForPlayer: {
            // Both kingdoms are in the match and the player can act.
            const auto player = views_.MetersOf(network_.ClientID());
            if (!player || !player->upgrade.Running) break;
            SetMeters(true);
            // The present value goes in as the fallback.
            MAX_AI_WINNING_COUNT = DesignHelper::GetAIWinCountLimit(MAX_AI_WINNING_COUNT);
            step_ = Step::Play;
            break;
        }
        case Step::Play:
            if (Match().IsCompleteBattle) break;
            // Events go first, so that the AI decides in this same frame with the news of it.
            TellEvents();
            ai_->UpdateAI(updateTime);
            break;
    }
}

void AIManager::TellEvents() {
    const ServerKingdom &own = *Match().GetKingdom(clientID_), &player = *Match().GetOtherKingdom(clientID_);
    const auto tellFall = [&](const ServerKingdom& kingdom, bool& hadWall) {
        // The exchange stores the new state and returns the old one, and the second test then
        // reads the new one. A fall is therefore told once, in the frame where the wall goes from
        // standing to gone.
        if (std::exchange(hadWall, kingdom.HasWall()) && !hadWall) ai_->OnWallBreak(kingdom.IsHome());
    };
    tellFall(own, hasOwnWall_);
    tellFall(player, hasEnemyWall_);

    // Only what the player deploys himself, not what his units call up.
    for (; seenTeams_ < player.AllTeams().size(); ++seenTeams_) {
        // seenTeams_ is an index into AllTeams that carries over from frame to frame, so each team
        // is looked at once. This relies on the list keeping its order and losing nothing.
        const ServerTeamSoldier& team = *player.AllTeams()[seenTeams_];
        const CharacterSoldierKind card{team.TeamRace, team.TeamClass};
        // A titan counts as the player's own whether or not it is among his equipped kinds.
        const bool isFromDeck =
            team.TeamRace == SOLDIER_RACE::Titan ||
            std::ranges::any_of(player.EquippedKinds, [&](const auto& own) { return own.IsSameCard(card); });
        if (isOffline_ && isFromDeck) ai_->OnPlayerDeplayUnit(card);
    }
}

// ---- what the AI does ----

bool AIManager::DeployArmy(ServerKingdom& kingdom, const CharacterSoldierKind& card, int cost, Vec2 position,
                           int targetTeamId, int targetSoldierId) {
    // Stamina equal to the cost is enough. It is only checked here; SpendStamina is the method
    // that lowers it. On false nothing has been sent.
    if (!ALLOW_DEPLOY_ARMY || kingdom.StaminaManager.GetCurrentStamina() < float(cost)) return false;
    if (IsHeard())
        Thought("plays " + std::string(NameOf(card.SoldierClass)) + " at " + ::Text::Of(position.x) + " " +
                ::Text::Of(position.y));
    network_.ExecuteInput(COMMAND_ID::SPAWN_ARMY,
                          {clientID_, 0, card.SoldierRace, card.SoldierClass, kingdom.Level, card.CardUpgradeLevel,
                           position.x, position.y, 0.0f, targetTeamId, targetSoldierId});
    return true;
}

bool AIManager::Upgrade(ServerKingdom& kingdom) {
    if (!kingdom.UpgradeManager.ReadyToUpgradeOnlyPoint()) return false;
    if (IsHeard()) Thought("upgrades its castle");
    // Not an input of the record: its effect stands there.
    CommandList command;
    command.Add(COMMAND_ID::KINGDOM_UPGRADE, {clientID_});
    Match().ExcuteCommand(command[0]);
    return true;
}

void AIManager::SpendStamina(int stamina) {
    Match().GetKingdom(clientID_)->StaminaManager.SpendStamina(stamina);
    // DeployArmy reads the match's meter. The views' copy goes down beside it, or the two would
    // drift apart.
    if (const auto shown = views_.MetersOf(clientID_)) shown->stamina.SpendStamina(stamina);
}

Ser_Soldier AIManager::GetSoldierDesign(const CharacterSoldierKind& card, int level) {
    return DesignHelper::GetDesignSoldierData(card, level);
}
