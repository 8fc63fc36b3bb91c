/*
 * Pins down the bytes in which records are saved, so that a change of the encoder can't go
 * unnoticed. Records are filled in code, encoded and compared as hex text; the other way round,
 * hex text is decoded and encoded again to see what becomes of other spellings of the same data.
 * Bytes and Hex use one notation, two digits per byte with a blank between.
 */
#include "save/Record.h"

#include <cmath>
#include <limits>

#include <gtest/gtest.h>

#include "save/userdata.pb.h"

using namespace userdata;

namespace {

std::string Bytes(std::string_view hex) {
    std::string bytes;
    // Three characters make a step: two digits and the blank. The last byte has no blank after it,
    // which is fine, as the loop ends there.
    for (size_t i = 0; i < hex.size(); i += 3)
        bytes += static_cast<char>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return bytes;
}

std::string Hex(const std::string& bytes) {
    std::string hex;
    // The bytes must be unsigned: a negative char such as 0xFF would print as FFFFFFFF and be cut
    // by the small buffer.
    for (const unsigned char byte : bytes) {
        char text[4];
        snprintf(text, sizeof text, "%02X ", byte);
        hex += text;
    }
    if (!hex.empty()) hex.pop_back();
    return hex;
}

// Takes a plain function pointer, so the lambdas passed in may not capture anything, and the
// record type has to be named in the call.
template <class Record>
std::string HexOf(void (*fill)(Record&)) {
    Record record;
    fill(record);
    return Hex(EncodeRecord(record));
}

template <class Record>
Record Decoded(std::string_view hex) {
    Record record;
    // A function that returns a value can't use ASSERT, so after a failure the test goes on with
    // whatever was read.
    EXPECT_TRUE(DecodeRecord(Bytes(hex), record)) << hex;
    return record;
}

CharacterSoldierKind Card(SOLDIER_SKIN_TYPE skin, std::initializer_list<int> talents, int pieces, int level) {
    CharacterSoldierKind card;
    card.set_soldierrace(HUMAN);
    card.set_soldierclass(SWORDMAN);
    card.set_soldierskintype(skin);
    for (const int talent : talents) card.add_talentbranchselectedindices(talent);
    card.set_currentownedcardpieces(pieces);
    card.set_cardupgradelevel(level);
    return card;
}

PlayerDecks NewPlayersDecks() {
    PlayerDecks decks;
    // Three equal decks of five cards and three empty slots. Races and classes belong together by
    // place, so the second card is race 2 with class 10. The active index is left at 0.
    for (int deck = 0; deck < 3; ++deck) {
        SoldierEquippedSlotDeck& slots = *decks.add_decks();
        for (const int race : {1, 2, 1, 1, 1, 0, 0, 0}) slots.add_races(race);
        for (const int kind : {2, 10, 5, 4, 3, 0, 0, 0}) slots.add_classes(kind);
        for (int slot = 0; slot < 8; ++slot) slots.add_skins(NORMAL);
    }
    return decks;
}

}  // namespace

TEST(Record, EncodesToTheAgreedBytes) {
    EXPECT_EQ(HexOf<SavedPlayerData>([](auto&) {}), "");
    // A negative number is widened to 64 bits and takes ten bytes after its two-byte key.
    EXPECT_EQ(HexOf<SavedPlayerData>([](auto& r) { r.set_currenttutorialstep(-1); }),
              "B0 02 FF FF FF FF FF FF FF FF FF 01");
    EXPECT_EQ(HexOf<SoldierEquippedSlotDeck>([](auto& r) { r.add_races(1), r.add_races(2); }), "0A 02 01 02");
    EXPECT_EQ(HexOf<SavedPlayerData>([](auto& r) { r.mutable_bonuswinningchestitemdata(); }), "C2 05 00");
    EXPECT_EQ(Hex(EncodeRecord(Card(GOLDEN, {0, 1, 2}, 5, 3))), "08 01 10 02 18 01 22 03 00 01 02 28 05 30 03");
    // NORMAL and 0 pieces equal the defaults and are left out, but zeros inside a list are
    // written, because their places count.
    EXPECT_EQ(Hex(EncodeRecord(Card(NORMAL, {0, 0, 0}, 0, 1))), "08 01 10 02 22 03 00 00 00 30 01");

    // Each of the three lists takes 10 bytes with key and length, which gives the 1E, 30 in
    // decimal; with its own two bytes a deck is 32 long.
    const std::string deck =
        "0A 1E 0A 08 01 02 01 01 01 00 00 00 12 08 02 0A 05 04 03 00 00 00 1A 08 00 00 00 00 00 00 00 00";
    PlayerDecks decks = NewPlayersDecks();
    EXPECT_EQ(Hex(EncodeRecord(decks)), deck + " " + deck + " " + deck);
    decks.set_deckactiveindex(2);
    EXPECT_EQ(Hex(EncodeRecord(decks)), deck + " " + deck + " " + deck + " 10 02");
}

TEST(Record, WritesNoFloatThatEqualsZero) {
    SavedPlayerData player;
    player.set_dailyquestsecondstoend(-0.0f);
    player.mutable_currentgempromotionitem()->set_firstpurchasemultiply(-0.0f);
    player.mutable_currentpromotionlandpackshopitem()->set_dollaprice(4.99f);
    player.add_newunits();
    const std::string bytes = EncodeRecord(player);
    // Both negative zeros are gone, also the one inside a message. The message itself stays,
    // empty, as AA 06 00, because being present is information too; so does the empty unit at the
    // end. The price stands as four bytes, lowest first.
    EXPECT_EQ(Hex(bytes), "AA 06 00 F2 06 05 45 14 AE 9F 40 8A 07 00");
    EXPECT_TRUE(std::signbit(player.dailyquestsecondstoend())) << "encoding must not touch the record";

    player.Clear();
    player.set_dailyquestsecondstoend(std::numeric_limits<float>::quiet_NaN());
    // Two bytes of key and four of value. Only the size is compared, as not-a-number has many bit
    // patterns.
    EXPECT_EQ(EncodeRecord(player).size(), 6u) << "not a number is a value like any other";
}

TEST(Record, ReadsWhatOtherVersionsWrote) {
    struct Case {
        const char* name;
        const char* read;
        const char* written;
    };
    // Lists may come as single numbers, packed, or both in turn; they are joined in the order read
    // and written packed.
    const Case decks[] = {{"numbers one by one", "08 01 08 02", "0A 02 01 02"},
                          {"both forms mixed", "08 01 0A 01 02", "0A 02 01 02"}};
    for (const Case& c : decks)
        EXPECT_EQ(Hex(EncodeRecord(Decoded<SoldierEquippedSlotDeck>(c.read))), c.written) << c.name;

    const Case cards[] = {{"race that we don't know", "08 09", "08 09"},
                          {"last number counts", "08 01 08 02", "08 02"}};
    for (const Case& c : cards)
        EXPECT_EQ(Hex(EncodeRecord(Decoded<CharacterSoldierKind>(c.read))), c.written) << c.name;

    // The unknown field is kept and moves behind the known ones, so that saving here loses
    // nothing.
    const Case stuff[] = {{"field that we don't know", "40 05 08 03", "08 03 40 05"}};
    for (const Case& c : stuff)
        EXPECT_EQ(Hex(EncodeRecord(Decoded<SavedPlayerStuffData>(c.read))), c.written) << c.name;

    // The parts are merged into one message, whose length grows from 2 to 4.
    const Case offers[] = {{"a message in two parts", "6A 02 08 01 6A 02 10 02", "6A 04 08 01 10 02"}};
    for (const Case& c : offers) EXPECT_EQ(Hex(EncodeRecord(Decoded<DailyDealShopItem>(c.read))), c.written) << c.name;
}

TEST(Record, RefusesDamagedBytes) {
    const std::string whole = EncodeRecord(NewPlayersDecks());
    for (size_t length = 0; length < whole.size(); ++length) {
        PlayerDecks decks;
        // A deck takes 32 bytes, so a cut at 0, 32 or 64 leaves whole decks and reads as a shorter
        // but valid record. A cut anywhere else, at 33 for instance, must be refused.
        const bool endsBetweenDecks = length % 32 == 0;
        EXPECT_EQ(DecodeRecord(std::string_view(whole).substr(0, length), decks), endsBetweenDecks) << length;
    }
}

// A name may come from an input field that cut it, or from another program.
TEST(Record, HalfALetterCostsOneLetter) {
    SavedPlayerData player;
    player.set_playername("Zo\xC3");
    // Each byte of the broken letter becomes a question mark, two here, while the whole letter at
    // the end stays as it is.
    player.add_listpurchasesuccess("\xE2\x82 and \xE2\x82\xAC");
    player.add_dailydealslotdatas()->set_name("\xFF");
    SavedPlayerData read;
    ASSERT_TRUE(DecodeRecord(EncodeRecord(player), read));
    // These bytes didn't pass through EncodeRecord, so the reading side has to mend the names on
    // its own.
    ASSERT_TRUE(DecodeRecord(player.SerializeAsString(), read)) << "as others may have written it";
    EXPECT_EQ(read.playername(), "Zo?");
    EXPECT_EQ(read.listpurchasesuccess(0), "?? and \xE2\x82\xAC");
    EXPECT_EQ(read.dailydealslotdatas(0).name(), "?");
}
