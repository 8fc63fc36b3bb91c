/*
 * Plays a saved battle by feeding its recorded commands to the ordinary battle scene. Created
 * picks the battle, borrows the design tables saved with it and loads that scene on top; Update
 * waits until the game manager is there, then Open reads and checks the record. From then on
 * PlayKeyFrame hands out the batches that are due, until none is left. Mode, battle number and
 * time scale are global, so they outlast this object unless reset.
 */
#include "battle/hud/ReplayBattleController.h"

#include <algorithm>

#include "battle/client/BackgroundController.h"
#include "battle/client/GameManagerController.h"
#include "battle/net/CommandText.h"
#include "battle/net/CommandValues.h"
#include "battle/net/KingdomJoin.h"
#include "battle/net/NetworkServerController.h"
#include "design/TablesMark.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/scene/Scenes.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeDialog.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/StoredSettings.h"
#include "save/BattleFolders.h"

REGISTER_COMPONENT(ReplayGUIController);
REGISTER_COMPONENT(ReplayBattleController);

void ReplayBattleController::Prepare(int battle) {
    const auto record = BattleFolders(Files::DataFolder()).LoadDataCommandById(battle);
    PipeCommand batch;
    // Stops after the batch that brings the second join, as there are two halves to prepare.
    // Without a record, the loop does not run at all.
    for (int i = 0, joins = 0; record && joins < 2 && i < record->battledata_size(); ++i) {
        CommandText::GetDataFromNetwork(record->battledata(i), batch);
        for (const Command command : batch.CommandListInFrame) {
            if (command.CommandID != COMMAND_ID::NEW_KINGDOM_JOIN) continue;
            // Counted before it is read, so a join that cannot be read does not prolong the
            // search.
            ++joins;
            if (const auto join = KingdomJoin::Read(command))
                FieldHalf::Prepare(join->miniMap, join->clientID == record->homeclientid());
        }
    }
}

// The battle's own scene lies on top of this one.
void ReplayBattleController::Created() {
    Instance = this;
    PLAYER_SCENE_DATA::setup.mode = GAME_MODE::REPLAY;
    const BattleFolders folders(Files::DataFolder());
    // A reference, so the number chosen below is also the one that Open loads later.
    int& battle = PLAYER_SCENE_DATA::REPLAY_BATTLE_ID;
    // Zero asks for the latest battle: of the saved numbers 3, 7 and 5 it takes 7. With nothing
    // saved it stays zero.
    if (battle == 0)
        for (const userdata::SavedBattleResultData& result : folders.LoadDataBattleResults())
            battle = std::max(battle, result.savegameid());
    // Tables are borrowed only if some were saved and they differ from the present ones. If they
    // cannot be taken, Open refuses the battle, since other values would lead to another course.
    if (std::optional<std::string> tables = folders.LoadTablesById(battle); tables && *tables != design::TablesText()) {
        tables_ = design::BorrowedTables::Take(*std::move(tables));
        areTablesLost_ = tables_ == nullptr;
    }
    Scenes::Load(SCENE_NAME::GAMEPLAY, SceneMode::OnTop);
}

void ReplayBattleController::Destroyed() {
    if (Instance == this) Instance = nullptr;
    // The time scale belongs to the whole world, so a paused or doubled replay must not pass it
    // on.
    World::SetTimeScale(1);
    tables_.reset();
}

// False: there is no such battle, or it would not play to its end.
bool ReplayBattleController::Open() {
    GameManagerController& game = *GameManagerController::Instance;
    PipeCommandController& pipe = *game.PipeCommand_GC;
    const BattleFolders folders(Files::DataFolder());
    // Loading fills pipe.BattleData, which is checked below and read by PlayKeyFrame throughout
    // the replay.
    if (areTablesLost_ || !pipe.LoadPipeList(folders, PLAYER_SCENE_DATA::REPLAY_BATTLE_ID)) return false;
    const userdata::SavedBattleData& record = pipe.BattleData;
    if (const Fault fault = CheckRecord(record); !fault.empty()) {
        Log::Warning("replay: " + std::string(fault));
        return false;
    }
    // What the other peer once said settles the role again.
    constexpr const char *HOST = "-1", *GUEST = "100000";
    game.NetworkServer_GC->SetClientID(record.homeclientid());
    // The role takes the same way as in a live battle: a server message, put together from the
    // record, goes to the ordinary handler.
    game.NetworkServer_GC->OnReceiveMessageFromServer("0 " + record.clientid() + " " +
                                                      (record.ishost() ? HOST : GUEST));
    return true;
}

void ReplayBattleController::Update(float) {
    const GameManagerController* const game = GameManagerController::Instance.get();
    if (phase_ == Phase::Loading && game != nullptr && game->NetworkServer_GC) {
        if (!Open()) {
            Log::Warning("replay: battle " + std::to_string(PLAYER_SCENE_DATA::REPLAY_BATTLE_ID) + " cannot be read");
            // Set before leaving, so that another Update does not try to open the battle again.
            phase_ = Phase::Over;
            NativeDialog::Toast(LocalizeService::Instance->GetText("replay_unreadable"));
            return ExitScene();
        }
        phase_ = Phase::Playing;
    }
    // Twice as fast: two key frames a frame, of which each is twice as long. Paused: none.
    for (int i = 0; i < int(World::TimeScale()) && phase_ == Phase::Playing; ++i) PlayKeyFrame();
}

void ReplayBattleController::PlayKeyFrame() {
    GameManagerController& game = *GameManagerController::Instance;
    const userdata::SavedBattleData& record = game.PipeCommand_GC->BattleData;
    PipeCommand batch;
    // Several batches can fall due together. With indices 3, 3 and 5, key frame 3 plays two, key
    // frame 4 none and key frame 5 the last. This relies on the indices being in rising order.
    for (; nextBatch_ < record.battledata_size() && record.battledataindex(nextBatch_) <= float(KeyFrameIndex);
         ++nextBatch_) {
        // An unreadable batch is passed over; nextBatch_ still moves on, so the replay does not
        // hang on it.
        if (!CommandText::GetDataFromNetwork(record.battledata(nextBatch_), batch)) continue;
        for (const Command command : batch.CommandListInFrame) game.OnExecuteCommands(batch.FrameIndex, command);
    }
    ++KeyFrameIndex;
    // Over means that all commands are handed out, not that their effects have ended.
    if (nextBatch_ == record.battledata_size()) phase_ = Phase::Over;
}

// Reads the whole record, not just what has been played, and lists each class once in the order of
// its first deployment: A, B, A, C gives A, B, C. Summoned teams are left out, as they are not
// played from a card.
std::vector<SOLDIER_CLASS> ReplayBattleController::FirstPlays(std::string_view clientID) const {
    std::vector<SOLDIER_CLASS> cards;
    PipeCommand batch;
    for (const std::string& text : GameManagerController::Instance->PipeCommand_GC->BattleData.battledata()) {
        CommandText::GetDataFromNetwork(text, batch);
        for (const Command command : batch.CommandListInFrame) {
            if (command.CommandID != COMMAND_ID::CLIENT_SET_TEAM_START_DEPLOY) continue;
            const auto deploy = ReadValues<Values::TeamStartDeploy>(command);
            const bool isCard = deploy && deploy->clientID == clientID && deploy->pendingID != deploy->SUMMONED;
            if (isCard && std::ranges::find(cards, deploy->soldierClass) == cards.end())
                cards.push_back(deploy->soldierClass);
        }
    }
    return cards;
}

void ReplayBattleController::ExitScene() {
    World::SetTimeScale(1);
    // Noted before ResetGame, so that the menu can find it.
    PLAYER_SCENE_DATA::SHOW_BATTLE_LOG_IN_MENU = true;
    GameManagerController::Instance->Exit.ResetGame();
}
