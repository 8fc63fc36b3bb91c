/*
 * Keeps each recorded battle in a numbered folder under root_, and the numbers in the folder names
 * are the only index. Save takes the next number, fills a folder with a provisional name and
 * renames it as its last step. The Load methods go straight to a number or walk through Numbers,
 * and answer with nothing where a file is missing or damaged. Tables lie in root_ under their
 * mark, and each battle's folder holds just that mark. The cleaning therefore deletes old battles
 * first and then the tables that no remaining mark names.
 */
#include "save/BattleFolders.h"

#include <algorithm>
#include <set>
#include <stdexcept>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "save/Record.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* COMMANDS = "datacommands";
constexpr const char* RESULT = "battleresult";
constexpr const char* STATISTICS = "statisticresultdata";
// Inside a battle's folder this file holds the mark alone. With the mark "3fa" the text itself is
// in "tables-3fa" in root_.
constexpr const char* MARK_OF_TABLES = "tables";
constexpr std::string_view TABLES = "tables-";  // and their mark

// Throws instead of returning false, so that each failed record ends in the one handler in Save
// that removes the unfinished folder.
void Write(const fs::path& file, const google::protobuf::Message& record) {
    if (!Files::Write(file, EncodeRecord(record)))
        throw std::runtime_error(file.filename().string() + " cannot be written");
}

// A missing file and a damaged one both give nothing, but only the damaged one is logged: a battle
// without statistics is no error.
template <class Record>
std::optional<Record> Read(const fs::path& file) {
    const std::optional<std::string> bytes = Files::Read(file);
    if (!bytes) return std::nullopt;
    Record record;
    if (DecodeRecord(*bytes, record)) return record;
    Log::Warning("recorded battle: " + file.parent_path().filename().string() + "/" + file.filename().string() +
                 " is damaged");
    return std::nullopt;
}

}  // namespace

std::vector<int> BattleFolders::Numbers() const {
    std::vector<int> numbers;
    std::error_code error;
    // With the error code, a root_ that cannot be opened gives an empty list instead of an
    // exception.
    for (const fs::directory_entry& entry : fs::directory_iterator(root_, error)) {
        const int number = Text::ToInt(entry.path().filename().string(), 0);
        // The upper bound leaves room for the + 1 in Save.
        if (number > 0 && number < INT32_MAX) numbers.push_back(number);
    }
    return numbers;
}

std::optional<int> BattleFolders::Save(userdata::SavedBattleData& commands, userdata::SavedBattleResultData& result,
                                       userdata::StatisticsInformation* statistics, const Tables& tables) const {
    const std::vector<int> numbers = Numbers();
    // One above the highest, so gaps are not filled: after 3, 7 and 9 comes 10. The cleaning
    // relies on this when it takes a higher number for a newer battle.
    const int number = numbers.empty() ? 1 : *std::max_element(numbers.begin(), numbers.end()) + 1;
    const fs::path unfinished = root_ / ("battle" + std::to_string(number) + ".new");
    try {
        // Remains of an interrupted save may lie under this name. Without this, its old statistics
        // would end up in a battle that has none.
        fs::remove_all(unfinished);
        fs::create_directories(unfinished);
        // The caller's own records are changed, and they keep the number even if the save fails
        // later.
        commands.set_savegameid(number);
        Write(unfinished / COMMANDS, commands);
        result.set_savegameid(number);
        Write(unfinished / RESULT, result);
        if (statistics != nullptr) {
            statistics->set_savegameid(number);
            Write(unfinished / STATISTICS, *statistics);
        }
        if (!tables.mark.empty()) {
            const fs::path shared = root_ / (std::string(TABLES) + tables.mark);
            // Existing tables are not written again, as equal marks mean equal text. They are
            // written before the mark, so a mark is not stored when its tables failed. After a
            // failed save they may stay behind until the next cleaning.
            if ((!fs::exists(shared) && !Files::Write(shared, tables.text)) ||
                !Files::Write(unfinished / MARK_OF_TABLES, tables.mark))
                throw std::runtime_error("its tables cannot be written");
        }
        // Only now does the folder get a name that counts as a battle, with all its files inside.
        fs::rename(unfinished, root_ / std::to_string(number));
        return number;
    } catch (const std::exception& error) {
        Log::Error(std::string("recorded battle: not saved: ") + error.what());
        std::error_code ignored;
        fs::remove_all(unfinished, ignored);
        return std::nullopt;
    }
}

void BattleFolders::CleanRedundantBattleDataDirectories() const {
    std::vector<int> numbers = Numbers();
    std::sort(numbers.begin(), numbers.end(), std::greater<>());
    // Sorted from the newest down, so the first REMAIN_SAVES are skipped: of 1 to 9, the battles 9
    // to 3 stay and 2 and 1 go.
    for (size_t i = REMAIN_SAVES; i < numbers.size(); ++i) {
        std::error_code error;
        fs::remove_all(root_ / std::to_string(numbers[i]), error);
        if (error) Log::Warning("recorded battle " + std::to_string(numbers[i]) + ": not deleted: " + error.message());
    }
    std::set<fs::path> needed;
    // The numbers are read again, because a folder that could not be deleted may still need its
    // tables. The empty path of a battle without tables matches no file.
    for (const int number : Numbers()) needed.insert(TablesOf(number));
    std::error_code error;
    // The paths are collected first, so that nothing is deleted while the directory is being
    // walked.
    std::vector<fs::path> files;
    for (const fs::directory_entry& entry : fs::directory_iterator(root_, error)) files.push_back(entry.path());
    for (const fs::path& file : files)
        if (file.filename().string().starts_with(TABLES) && !needed.contains(file)) fs::remove(file, error);
}

fs::path BattleFolders::TablesOf(int id) const {
    const std::optional<std::string> mark = Files::Read(root_ / std::to_string(id) / MARK_OF_TABLES);
    // Only lowercase hex digits pass, so a mark read from disk cannot bring a path separator into
    // the file name.
    const bool isMark = mark && !mark->empty() && mark->find_first_not_of("0123456789abcdef") == mark->npos;
    return isMark ? root_ / (std::string(TABLES) + *mark) : fs::path();
}

std::optional<std::string> BattleFolders::LoadTablesById(int id) const {
    const fs::path file = TablesOf(id);
    // Three answers: nothing if the battle has no valid mark, an empty text if its tables cannot
    // be read, otherwise the text.
    return file.empty() ? std::nullopt : std::optional(Files::Read(file).value_or(""));
}

std::vector<userdata::SavedBattleResultData> BattleFolders::LoadDataBattleResults() const {
    std::vector<userdata::SavedBattleResultData> results;
    for (const int number : Numbers()) {
        auto result = Read<userdata::SavedBattleResultData>(root_ / std::to_string(number) / RESULT);
        // An empty or cut file decodes too, but has lost its number.
        if (result && result->savegameid() == number) results.push_back(std::move(*result));
    }
    return results;
}

std::optional<userdata::SavedBattleData> BattleFolders::LoadDataCommandById(int id) const {
    return Read<userdata::SavedBattleData>(root_ / std::to_string(id) / COMMANDS);
}

std::optional<userdata::StatisticsInformation> BattleFolders::LoadDataStatisticById(int id) const {
    return Read<userdata::StatisticsInformation>(root_ / std::to_string(id) / STATISTICS);
}
