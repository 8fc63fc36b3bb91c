// A player's profile as readable text, checked.
#include <cstdio>
#include <ctime>
#include <filesystem>

#include <google/protobuf/text_format.h>

#include "design/Cards.h"
#include "engine/core/CommandLine.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "foundation/TimeService.h"
#include "profile/GameDataHelper.h"
#include "profile/ProfileRepair.h"
#include "save/Record.h"
#include "save/StoredCard.h"

namespace {

// Prints each fault as it is found, so it stands below the file it belongs to. The count decides
// the last line and the exit code.
class Faults {
public:
    void Add(const std::string& fault) {
        std::printf("  wrong: %s\n", fault.c_str());
        ++count;
    }
    int count = 0;
};

// Looks only at the folder itself, not below it. It tells a folder where nobody has played yet
// from one that has lost a single file.
bool HasAnyProfileFile(const std::filesystem::path& folder) {
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        if (entry.path().filename().string().starts_with("player")) return true;
    return false;
}

// Reads and decodes one file of the profile, and returns true only when the record can be used.
// Each failure has been reported by then, so callers merely skip the record.
template <class Record>
bool Read(const std::filesystem::path& folder, const char* name, Record& record, Faults& faults) {
    // A save that was interrupted half-way is completed by the next start.
    const std::filesystem::path onItsWay = folder / GameDataHelper::COMPLETE_SAVE / name;
    // A copy waiting in the folder of the complete save wins over the one in place, since the next
    // start would put it there.
    const std::optional<std::string> bytes = Files::Read(Files::IsAbsent(onItsWay) ? folder / name : onItsWay);
    std::printf("%s: %s\n", name, bytes ? (std::to_string(bytes->size()) + " bytes").c_str() : "not there");
    // Three cases: a file that exists but gives no bytes is a fault, and so is one that is missing
    // while other player files are there. In a folder without any of them it is no fault, so an
    // empty folder ends with "nothing wrong".
    if (!bytes) {
        if (!Files::IsAbsent(folder / name))
            faults.Add("cannot be read");
        else if (HasAnyProfileFile(folder))
            faults.Add("is missing beside the others");
        return false;
    }
    if (DecodeRecord(*bytes, record)) return true;
    faults.Add("cannot be decoded");
    return false;
}

// Zero for either number marks an empty slot and gives "-". Numbers without a name are shown as
// they are, like "unknown 7/12". A known card is called by its class alone; its race is only
// checked.
std::string CardName(int race, int soldierClass) {
    const std::string_view raceName = NameOf(SOLDIER_RACE(race)), name = NameOf(SOLDIER_CLASS(soldierClass));
    if (race == 0 || soldierClass == 0) return "-";
    if (raceName.empty() || name.empty()) return "unknown " + std::to_string(race) + "/" + std::to_string(soldierClass);
    return std::string(name);
}

std::string Moment(int stamp) {
    const std::time_t seconds = stamp;
    char text[32];
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M", std::gmtime(&seconds));  // a stamp counts in local time already
    return text;
}

// Prints a summary and judges nothing; Check does that.
void Tell(const userdata::SavedPlayerData& p) {
    std::printf("  %s, level %d with %lld of %lld experience\n", p.playername().c_str(), p.level(),
                (long long)p.levelxp(), (long long)p.design_data().nextlevelexppoint());
    // The rank's tier is stored from 0 and shown from 1. Played time is in ticks, ten million a
    // second, and is cut to whole hours: 72,000,000,000 ticks are 7200 seconds, so 2 hours. The
    // first unlocked map is shown as the arena, which needs the test for an empty list.
    std::printf("  %d trophies (most %d), rank %d tier %d, arena %s, %d won, %d lost, %lld hours played\n",
                p.trophyexp(), p.trophyexphighest(), p.rankid(), p.ranklevel() + 1,
                p.unlockmap_size() > 0 ? std::string(NameOf(MINI_MAP(p.unlockmap(0)))).c_str() : "none", p.totalwin(),
                p.totallose(), (long long)(p.totalplayedtimeticks() / 10'000'000 / TimeService::HOUR_SECONDS));
    std::printf("  %d coins, %d gems, %d talent stones, stamina %d of %d, tutorial step %d\n", p.coin(), p.money(),
                p.talentstone(), p.remainstaminaforenterbattle(), p.maxremainstaminaforenterbattle(),
                p.currenttutorialstep());
    std::printf("  chests earned today: %d, next day begins %s\n", p.currentwinningchestrewardthisday(),
                Moment(p.currentdaybegincountwinningchestreward()).c_str());
    std::printf("  %d cards\n", p.equippedskintypes_size());
    for (const auto& card : p.equippedskintypes()) {
        const TalentBranchIndices talents = getTalentBranchIndices(card);
        std::printf("    %-16s level %-2d %5d pieces  talents %d %d  %s\n",
                    CardName(card.soldierrace(), card.soldierclass()).c_str(), card.cardupgradelevel(),
                    card.currentownedcardpieces(), talents[1], talents[2],
                    std::string(NameOf(SOLDIER_SKIN_TYPE(card.soldierskintype()))).c_str());
    }
}

// Compares plain numbers, because a profile may hold values that match no card in the table.
bool IsCard(int race, int soldierClass) {
    for (const CharacterSoldierKind& card : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS)
        if (int(card.SoldierRace) == race && int(card.SoldierClass) == soldierClass) return true;
    return false;
}

// Repair works on a copy and returns a line for each thing it mended, and each of these counts as
// a fault. The loop below looks at the record as it was read, not at the mended one.
void Check(const userdata::SavedPlayerData& player, Faults& faults) {
    userdata::SavedPlayerData repaired = player;
    for (const std::string& repair : Repair(repaired)) faults.Add(repair);
    for (int i = 0; i < player.equippedskintypes_size(); ++i) {
        const auto& card = player.equippedskintypes(i);
        const std::string name = CardName(card.soldierrace(), card.soldierclass());
        if (!IsCard(card.soldierrace(), card.soldierclass())) faults.Add(name + " is no card of this version");
        // Compares with the earlier cards only, so a pair is reported once. A card that is there
        // three times gives three faults: one at the second, two at the third.
        for (int earlier = 0; earlier < i; ++earlier)
            if (player.equippedskintypes(earlier).soldierrace() == card.soldierrace() &&
                player.equippedskintypes(earlier).soldierclass() == card.soldierclass())
                faults.Add(name + " is owned twice");
    }
}

bool Owns(const userdata::SavedPlayerData& player, int race, int soldierClass) {
    for (const auto& card : player.equippedskintypes())
        if (card.soldierrace() == race && card.soldierclass() == soldierClass) return true;
    return false;
}

// Decks are stored from 0 and shown from 1, so an active index of 2 marks deck 3.
void TellAndCheck(const userdata::PlayerDecks& decks, const userdata::SavedPlayerData& player, Faults& faults) {
    for (int d = 0; d < decks.decks_size(); ++d) {
        const userdata::SoldierEquippedSlotDeck& deck = decks.decks(d);
        std::printf("  deck %d%s:", d + 1, d == decks.deckactiveindex() ? " (active)" : "");
        // Races and classes are two parallel lists. If their lengths differ, only the slots that
        // both have are shown.
        for (int slot = 0; slot < std::min(deck.races_size(), deck.classes_size()); ++slot) {
            const int race = deck.races(slot), soldierClass = deck.classes(slot);
            std::printf(" %s", CardName(race, soldierClass).c_str());
            // Just a remark that does not raise the count of faults, which here come from Repair
            // alone. Empty slots get none.
            if (soldierClass != 0 && !Owns(player, race, soldierClass)) std::printf(" (not owned)");
        }
        std::printf("\n");
    }
    userdata::PlayerDecks repaired = decks;
    for (const std::string& repair : Repair(repaired)) faults.Add(repair);
}

void TellAll(const google::protobuf::Message& record) {
    google::protobuf::TextFormat::Printer printer;
    // Leaves names in other scripts readable instead of turning them into escaped bytes.
    printer.SetUseUtf8StringEscaping(true);
    printer.SetUseShortRepeatedPrimitives(true);
    // Sets the fields in by one level, below the line that names their file.
    printer.SetInitialIndentLevel(1);
    std::string text;
    printer.PrintToString(record, &text);
    std::printf("%s", text.c_str());
}

}  // namespace

// Ends with 0 when nothing is wrong, 1 when there are faults and 2 when the folder does not exist.
// The command line may end it earlier with a code of its own.
int main(int argc, char** argv) {
    std::string given = Files::DataFolder().string();
    bool isAll = false;
    CommandLine line("./tool profile",
                     "A profile and its faults. Changes nothing; ends with 1 when something is wrong.");
    line.Option("folder", given, "a data folder; left out: that of whoever plays here");
    line.Flag("--all", isAll, "every field");
    if (const auto exitCode = line.Parse(argc, argv)) return *exitCode;
    const std::filesystem::path folder = given;
    if (!std::filesystem::is_directory(folder)) {
        std::fprintf(stderr, "%s is no folder\n", folder.c_str());
        return 2;
    }
    Faults faults;
    userdata::SavedPlayerData player;
    userdata::SavedPlayerStuffData stuff;
    userdata::PlayerDecks decks;
    // The player comes before the decks, because their cards are compared with the ones he owns.
    // The checks run whether all fields are printed or only the summary.
    if (Read(folder, GameDataHelper::DATA_PLAYER_SAVE_GAME, player, faults)) {
        isAll ? TellAll(player) : Tell(player);
        Check(player, faults);
    }
    if (Read(folder, GameDataHelper::DATA_PLAYER_DECKS_SAVE_GAME, decks, faults)) {
        if (isAll) TellAll(decks);
        // If the player's file was missing, the player is still empty here, and each card in a
        // deck is marked as not owned.
        TellAndCheck(decks, player, faults);
    }
    if (Read(folder, GameDataHelper::DATA_PLAYER_STUFF_SAVE_GAME, stuff, faults)) {
        if (isAll) TellAll(stuff);
        std::printf("  version %d, progress %lld\n", stuff.gameversion(), (long long)stuff.syncxp());
    }
    std::printf("%s\n", faults.count == 0 ? "nothing wrong" : (std::to_string(faults.count) + " faults").c_str());
    return faults.count == 0 ? 0 : 1;
}
