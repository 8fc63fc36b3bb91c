/*
 * Loads, saves and stages the three records of the profile so that an interruption leaves one
 * consistent state. A save is encoded on the caller's thread, handed to one writer thread, written
 * into a folder of its own and made valid by a single rename; TakeOver then moves its files into
 * place and keeps the former ones as second copies. Loading first waits for the writer and
 * finishes an interrupted take-over, then weighs both copies by decoding, closing fields and
 * checksum. Staged files go through the same weighing before the profile adopts them.
 */
#include "profile/GameDataHelper.h"

#include <zlib.h>

#include <array>
#include <map>
#include <mutex>
#include <sstream>
#include <string>
#include <thread>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "profile/PlayerData.h"
#include "profile/SaveHistory.h"
#include "save/Record.h"
#include "save/userdata.pb.h"

namespace fs = std::filesystem;
using GameDataHelper::Found;
using google::protobuf::Arena;

namespace {

// A save is written into this folder. Renaming that to COMPLETE_SAVE is the moment from which the save counts.
constexpr const char* UNFINISHED = "save.new";

using FileBytes = std::map<std::string, std::string>;  // by file name

fs::path PreviousCopy(const fs::path& file) {
    return file.string() + ".previous";
}

// Puts the files of a complete save in their places; goes on where an earlier call was interrupted.
void TakeOver(const fs::path& folder) {
    const fs::path complete = folder / GameDataHelper::COMPLETE_SAVE;
    // Without the completed folder there is nothing to move, so calling this at any time costs
    // nothing.
    if (!fs::exists(complete)) return;
    for (const fs::directory_entry& entry : fs::directory_iterator(complete)) {
        const fs::path file = folder / entry.path().filename();
        // If the game stops between the two renames, the new file still lies in the folder and the
        // old one is already the second copy. The next call finds no file in place, skips this
        // rename and so does not lose that copy.
        if (fs::exists(file)) fs::rename(file, PreviousCopy(file));
        fs::rename(entry.path(), file);
    }
    // The moves must be on disk before the folder goes, as its presence is what makes the next
    // call go on. The plain remove takes an empty folder only.
    Files::SyncFolder(folder);
    fs::remove(complete);
}

// Of the last two states of each file. The last line is the sum of all before it.
class Checksums {
public:
    explicit Checksums(const fs::path& folder) {
        const std::string text = Files::Read(folder / GameDataHelper::CHECKSUMS).value_or("");
        const size_t end = text.rfind('\n');
        // For "playerdata 11 22\n33" the line break is at 16, so "33" is compared with the sum of
        // the first 17 characters. A list that is missing or cut leaves sums_ empty, and Know then
        // objects to nothing.
        if (end == text.npos || text.substr(end + 1) != SumOf(text.substr(0, end + 1))) return;
        std::istringstream lines(text.substr(0, end));
        for (std::string name, newest, older; lines >> name >> newest >> older;) sums_[name] = {newest, older};
    }

    void Add(const std::string& name, std::string_view bytes) {
        // A new name starts with "-" twice, which no decimal sum can equal. From {A, B}, adding C
        // gives {C, A}: the same shift that TakeOver makes with the files.
        auto& [newest, older] = sums_.try_emplace(name, Pair{"-", "-"}).first->second;
        older = std::exchange(newest, SumOf(bytes));
    }
    // Files of an earlier version have no sums.
    bool Know(const std::string& name, std::string_view bytes) const {
        const auto sums = sums_.find(name);
        // Either sum will do, because after an interrupted take-over a file may still be one state
        // behind the list.
        return sums == sums_.end() || std::ranges::count(sums->second, SumOf(bytes)) > 0;
    }
    std::string Text() const {
        std::string text;
        for (const auto& [name, sums] : sums_) text += name + " " + sums[0] + " " + sums[1] + "\n";
        return text + SumOf(text);
    }

private:
    using Pair = std::array<std::string, 2>;
    static std::string SumOf(std::string_view bytes) {
        return std::to_string(crc32(0, reinterpret_cast<const Bytef*>(bytes.data()), uInt(bytes.size())));
    }
    std::map<std::string, Pair> sums_;
};

bool WriteTogether(const fs::path& folder, const FileBytes& files) {
    const fs::path unfinished = folder / UNFINISHED;
    try {
        // A completed save that still waits is put in place first. Otherwise its folder would be
        // in the way of the rename below, and the sums read next would be those of the state
        // before it.
        TakeOver(folder);
        fs::remove_all(unfinished);
        Checksums sums(folder);
        bool isWritten = true;
        for (const auto& [name, bytes] : files) {
            // After the first failure no further file is written; the sums gathered from there on
            // are thrown away with the folder.
            isWritten = isWritten && Files::Write(unfinished / name, bytes);
            sums.Add(name, bytes);
        }
        if (!isWritten || !Files::Write(unfinished / GameDataHelper::CHECKSUMS, sums.Text())) {
            // Up to here only the unfinished folder was touched, so a full disk costs this save
            // and not the one before.
            fs::remove_all(unfinished);
            return false;
        }
        // Contents have to reach the disk before the name that declares them complete, and that
        // name before the files are moved.
        Files::SyncFolder(unfinished);
        fs::rename(unfinished, folder / GameDataHelper::COMPLETE_SAVE);
        Files::SyncFolder(folder);
        TakeOver(folder);
        return true;
    } catch (const std::exception& error) {
        Log::Error(std::string("profile not saved: ") + error.what());
        return false;
    }
}

// Saves that arrive while one is being written are written as one. What the disk refused goes along with the next save.
class Writer {
public:
    // Destroying a thread that can still be joined would end the program, so the last save is
    // awaited here.
    ~Writer() { Finish(); }

    void Write(const fs::path& folder, FileBytes files) {
        const std::lock_guard guard(lock_);
        // Files merge by name: a newer state of the same file replaces the waiting one, and files
        // that only the earlier call brought stay.
        for (auto& [name, bytes] : files) waiting_[folder][name] = std::move(bytes);
        if (isRunning_) return;
        // A thread that has cleared isRunning_ needs the lock no more, so joining it while holding
        // the lock cannot block for long. It must be joined before thread_ is given a new one.
        if (thread_.joinable()) thread_.join();
        isRunning_ = true;
        thread_ = std::thread([this] { Run(); });
    }
    bool IsRunning() {
        const std::lock_guard guard(lock_);
        return isRunning_;
    }
    // The order matters: unsaved_ belongs to the thread and is read only after it is known to have
    // stopped.
    bool IsRefused() { return !IsRunning() && !unsaved_.empty(); }
    bool Finish() {
        // Joined without the lock, which Run still needs to come to its end.
        if (thread_.joinable()) thread_.join();
        return unsaved_.empty();
    }
    void Forget(const fs::path& file) {
        // The thread has to end before unsaved_ is touched. Bytes left in there would bring the
        // deleted file back with the next save.
        Finish();
        if (const auto save = unsaved_.find(file.parent_path()); save != unsaved_.end())
            save->second.erase(file.filename());
    }

private:
    void Run() {
        for (;;) {
            {
                const std::lock_guard guard(lock_);
                // The look at waiting_ and the clearing of isRunning_ share one lock. So a Write
                // either comes before and is seen here, or comes after and starts a new thread;
                // none is left lying.
                if (waiting_.empty()) {
                    isRunning_ = false;
                    return;
                }
                // Newer bytes replace those that the disk refused, so a retry writes the latest
                // state of each file.
                for (auto& [folder, files] : waiting_)
                    for (auto& [name, bytes] : files) unsaved_[folder][name] = std::move(bytes);
                waiting_.clear();
            }
            // Writing happens outside the lock, so Write does not wait for the disk. What
            // succeeded is erased; the rest is tried again once further bytes arrive.
            std::erase_if(unsaved_, [](const auto& save) { return WriteTogether(save.first, save.second); });
        }
    }

    // Guards waiting_ and isRunning_.
    std::mutex lock_;
    std::map<fs::path, FileBytes> waiting_;
    std::map<fs::path, FileBytes> unsaved_;  // the thread's own; others look once it has ended
    bool isRunning_ = false;
    std::thread thread_;
};

Writer& TheWriter() {
    static Writer writer;
    return writer;
}

// A file that was cut between two fields still decodes. Every record that we write ends with fields that are never
// zero: without them it is only taken when there is nothing better.
enum class Worth { None, Readable, Whole };

// Without an id or a level there is no player to go on with, even if the bytes decode.
Worth WorthOf(const userdata::SavedPlayerData& player) {
    if (player.playerid().empty() || player.level() == 0) return Worth::None;
    return player.winnerannouncerindex() > 0 ? Worth::Whole : Worth::Readable;
}
// Never None: once it decodes, this record is worth keeping, whatever it holds.
Worth WorthOf(const userdata::SavedPlayerStuffData& stuff) {
    return stuff.lastsyncfirebasestoragetime() > 0 ? Worth::Whole : Worth::Readable;
}
Worth WorthOf(const userdata::PlayerDecks& decks) {
    return decks.decks_size() == 3 ? Worth::Whole : decks.decks_size() > 0 ? Worth::Readable : Worth::None;
}

template <class Record>
struct Copy {
    Copy(Arena& arena, fs::path path) : file(std::move(path)), record(Arena::CreateMessage<Record>(&arena)) {
        const std::optional<std::string> bytes = Files::Read(file);
        // A file that cannot be read and is not known to be absent counts as there but out of
        // reach. That keeps it apart from no file at all, which would allow a new profile.
        isThere = bytes || !Files::IsAbsent(file);
        isOutOfReach = isThere && !bytes;
        if (!bytes || !DecodeRecord(*bytes, *record)) return;
        // The stem drops ".previous", so both copies are looked up under one name.
        const bool isAsSaved = Checksums(file.parent_path()).Know(file.stem().string(), *bytes);
        // Takes the lower of the two, which relies on the order in Worth: a record with all its
        // closing fields but an unknown sum comes out as Readable.
        worth = std::min(WorthOf(*record), isAsSaved ? Worth::Whole : Worth::Readable);
    }
    void SetAside() const {
        if (isThere) Files::SetAside(file);
    }

    fs::path file;
    Record* record;
    Worth worth = Worth::None;
    bool isThere = false, isOutOfReach = false;
};

template <class Record>
std::pair<Record*, Found> BestCopy(Arena& arena, const fs::path& file) {
    const Copy<Record> newest(arena, file);
    if (newest.worth == Worth::Whole) return {newest.record, Found::Newest};
    // An unreadable newest copy might be sound, so the older one is not even looked at and no file
    // is moved.
    if (newest.isOutOfReach) return {nullptr, Found::OutOfReach};
    const Copy<Record> older(arena, PreviousCopy(file));
    // Only a better copy displaces the newest: two that are merely Readable leave the newest in
    // use.
    if (older.worth > newest.worth) {
        newest.SetAside();
        return {older.record, Found::OlderCopy};
    }
    if (newest.worth != Worth::None) return {newest.record, Found::Newest};
    // Here neither copy has any worth. If the older one just cannot be read, both files stay where
    // they are.
    if (older.isOutOfReach) return {nullptr, Found::OutOfReach};
    newest.SetAside();
    older.SetAside();
    return {nullptr, newest.isThere || older.isThere ? Found::OnlyDamage : Found::Nothing};
}

template <class Record>
Record* Load(Arena& arena, const char* name, Found* found) {
    // Waiting first means that pending bytes are read back too, and that the thread does not
    // rename files during the reading.
    GameDataHelper::Finish();
    try {
        TakeOver(Files::DataFolder());
    } catch (const std::exception& error) {
        Log::Error(std::string("an interrupted save waits for the next start: ") + error.what());
    }
    const auto [record, outcome] = BestCopy<Record>(arena, Files::DataFolder() / name);
    if (found != nullptr) *found = outcome;
    return record;
}

template <class Record>
void Add(FileBytes& files, const char* name, const Record* record) {
    // Encoding takes place in the caller's thread. The writer gets bytes only, so the records may
    // change or go away while it works.
    if (record != nullptr) files[name] = EncodeRecord(*record);
}

}  // namespace

userdata::SavedPlayerData* GameDataHelper::LoadPlayerData(Arena& arena, Found* found) {
    return Load<userdata::SavedPlayerData>(arena, DATA_PLAYER_SAVE_GAME, found);
}
userdata::SavedPlayerStuffData* GameDataHelper::LoadPlayerStuffData(Arena& arena, Found* found) {
    return Load<userdata::SavedPlayerStuffData>(arena, DATA_PLAYER_STUFF_SAVE_GAME, found);
}
userdata::PlayerDecks* GameDataHelper::LoadPlayerEquipmentDeckCard(Arena& arena, Found* found) {
    return Load<userdata::PlayerDecks>(arena, DATA_PLAYER_DECKS_SAVE_GAME, found);
}

void GameDataHelper::Save(const userdata::SavedPlayerData* player, const userdata::SavedPlayerStuffData* stuff,
                          const userdata::PlayerDecks* decks) {
    FileBytes files;
    Add(files, DATA_PLAYER_SAVE_GAME, player);
    Add(files, DATA_PLAYER_STUFF_SAVE_GAME, stuff);
    Add(files, DATA_PLAYER_DECKS_SAVE_GAME, decks);
    // The history is written with the player record and in the same save, so the two stay in step.
    if (player != nullptr) files[SaveHistory::FILE] = SaveHistory::OfProfile().ToFile();
    if (!files.empty()) TheWriter().Write(Files::DataFolder(), std::move(files));
}
bool GameDataHelper::IsSaving() {
    return TheWriter().IsRunning();
}
bool GameDataHelper::IsRefused() {
    return TheWriter().IsRefused();
}
bool GameDataHelper::Finish() {
    return TheWriter().Finish();
}

void GameDataHelper::DeletePlayerData() {
    SaveGameHelper::DeleteSaveGame(Files::DataFolder() / DATA_PLAYER_SAVE_GAME);
}

bool SaveGameHelper::DeleteSaveGame(const fs::path& fullName) {
    TheWriter().Forget(fullName);
    try {
        // A completed save that still waits would otherwise put the file back at the next
        // take-over.
        TakeOver(fullName.parent_path());
        // The second copy goes first. Stopped after this line, the newest state is still there;
        // the other way round an older one would turn up as the player's.
        fs::remove(PreviousCopy(fullName));
        fs::remove(fullName);
        return true;
    } catch (const std::exception& error) {
        Log::Error(std::string("save file not deleted: ") + error.what());
        return false;
    }
}

fs::path GameDataHelper::GetGameTempDirectorySavePath() {
    return Files::DataFolder() / "tempdataremote";
}

bool GameDataHelper::CopyDataToTemp() {
    // What is copied is the state on disk, so pending saves have to arrive first. A false result
    // can leave some of the three files already copied.
    Finish();
    for (const char* name : {DATA_PLAYER_SAVE_GAME, DATA_PLAYER_STUFF_SAVE_GAME, DATA_PLAYER_DECKS_SAVE_GAME}) {
        const std::optional<std::string> bytes = Files::Read(Files::DataFolder() / name);
        if (bytes && Files::Write(GetGameTempDirectorySavePath() / name, *bytes)) continue;
        Log::Error(std::string("staging copy: ") + name + " was not copied");
        return false;
    }
    return true;
}

bool GameDataHelper::UpdateTempDataToRealData() {
    // The records live only as long as this function; Adopt makes its own copies of them.
    Arena arena;
    const fs::path staging = GetGameTempDirectorySavePath();
    const Copy<userdata::SavedPlayerData> player(arena, staging / DATA_PLAYER_SAVE_GAME);
    const Copy<userdata::SavedPlayerStuffData> stuff(arena, staging / DATA_PLAYER_STUFF_SAVE_GAME);
    const Copy<userdata::PlayerDecks> decks(arena, staging / DATA_PLAYER_DECKS_SAVE_GAME);
    // Readable is enough at a start, where there may be nothing better, but not here, where a
    // sound profile would be replaced. The staging folder gets no list of sums from
    // CopyDataToTemp, so without one the closing fields decide.
    if (player.worth != Worth::Whole || stuff.worth != Worth::Whole || decks.worth != Worth::Whole) {
        Log::Error("staging copy: a file is missing or damaged, the profile stays as it is");
        return false;
    }
    PlayerData::Instance->Adopt(*player.record, *stuff.record, *decks.record);
    return true;
}
