/*
 * Checks the text form of a command batch in both directions, as CommandText::AppendBatch writes
 * it and GetDataFromNetwork reads it. The first tests fix the stored form and send awkward names
 * through it and back. The next one feeds in damaged text, which must give false and leave an
 * empty batch. The last one changes a good text at random and requires that whatever is accepted
 * can be written and read again with the same result.
 */
#include "battle/net/CommandText.h"

#include <gtest/gtest.h>

#include "engine/core/Random.h"

static PipeCommand Batch() {
    PipeCommand batch;
    batch.FrameIndex = 1234;
    batch.CommandListInFrame.Add(COMMAND_ID::CLIENT_SET_AVAIBLE_UPGRADE, {"12", true});
    return batch;
}

// AppendBatch adds to what the string already holds, so it gets an empty one.
static std::string TextOf(const PipeCommand& batch) {
    std::string text;
    CommandText::AppendBatch(text, batch);
    return text;
}

TEST(BatchText, HasTheStoredForm) {
    EXPECT_EQ(TextOf(Batch()), R"({"F":1234,"C":[{"C":11,"P":["12","True"]}]})");
}

TEST(BatchText, GivesAnyTextBackAndHoldsNoBlank) {
    for (const std::string name :
         {"Red_Fox", "Red Fox", "\"quoted\\\"", "Бобр", "두 번째", "", "tab\there", "True", "1e5"}) {
        PipeCommand batch;
        batch.CommandListInFrame.Add(COMMAND_ID::READY, {"7", name, -3, 0.1f});
        const std::string text = TextOf(batch);
        // Values in a line of the connection are separated by blanks, so a blank inside a name
        // must not stand in the text as such.
        EXPECT_EQ(text.find(' '), text.npos) << name;
        PipeCommand read;
        ASSERT_TRUE(CommandText::GetDataFromNetwork(text, read)) << name;
        EXPECT_EQ(read.CommandListInFrame[0].Text(1), name);
        EXPECT_EQ(read.CommandListInFrame[0].ReadInt(2), -3);
        EXPECT_EQ(read.CommandListInFrame[0].ReadFloat(3), 0.1f);
    }
    PipeCommand damaged;
    // The bytes 0xff and 0xfe do not occur in UTF-8. The batch has to be readable all the same,
    // but the name need not come back unchanged.
    damaged.CommandListInFrame.Add(COMMAND_ID::READY, {"7", "bad \xff\xfe name"});
    PipeCommand read;
    EXPECT_TRUE(CommandText::GetDataFromNetwork(TextOf(damaged), read)) << "a bad name must not stop the stream";
}

TEST(BatchText, DamagedTextIsAnEmptyBatch) {
    for (const char* text :
         {"", "{", "[]", "7", R"({"F":"x"})", R"({"F":1,"C":7})", R"({"F":1,"C":[7]})", R"({"F":99999999999,"C":[]})",
          R"({"F":1,"C":[{"C":300,"P":[]}]})", R"({"F":1,"C":[{"C":1,"P":[7]}]})", R"({"F":1,"C":[{"C":1,"P":["a]}]})",
          R"({"F":1,"C":[{"C":5,"P":["a"]}]}x)"}) {
        // Starts out with frame 1234 and one command, so the checks show that a failed read clears
        // what was there before.
        PipeCommand batch = Batch();
        EXPECT_FALSE(CommandText::GetDataFromNetwork(text, batch)) << text;
        EXPECT_TRUE(batch.CommandListInFrame.IsEmpty()) << text;
        EXPECT_EQ(batch.FrameIndex, 0) << text;
    }
    PipeCommand other;
    EXPECT_TRUE(CommandText::GetDataFromNetwork("{ \"C\": [ {\"P\": [\"a\"], \"C\": 5} ], \"F\": 3 }", other))
        << "another order";
    EXPECT_EQ(other.FrameIndex, 3);
}

// Breaks a good text in every way: the reader must survive, and whatever it accepts must be written again.
TEST(BatchText, ReaderSurvivesWhateverComes) {
    PipeCommand batch = Batch();
    // Adds negative numbers, fractions and a quote inside a string, so that the changes hit more
    // kinds of text.
    batch.CommandListInFrame.Add(COMMAND_ID::CLIENT_SET_SOLDIER_TARGET, {"3", 2, 0, -1.5f, 0.25f, "x\"y"});
    const std::string good = TextOf(batch);
    Random random(3);
    int accepted = 0;
    for (int i = 0; i < 100000; ++i) {
        std::string text = good;
        for (int changes = random.Int(1, 5); changes > 0 && !text.empty(); --changes) {
            // Int leaves out its upper end, so this is a valid index as long as the text is not
            // empty, which the loop tests before each change.
            const size_t at = size_t(random.Int(0, int(text.size())));
            // Overwrites one byte, erases up to 8, copies up to 12 from elsewhere in the text, or
            // cuts off the rest.
            switch (random.Int(0, 4)) {
                case 0: text[at] = char(random.Int(0, 256)); break;
                case 1: text.erase(at, size_t(random.Int(1, 9))); break;
                case 2: text.insert(at, text.substr(size_t(random.Int(0, int(text.size()))), 12)); break;
                default: text.resize(at); break;
            }
        }
        PipeCommand read;
        if (!CommandText::GetDataFromNetwork(text, read)) continue;
        ++accepted;
        PipeCommand again;
        ASSERT_TRUE(CommandText::GetDataFromNetwork(TextOf(read), again)) << text;
        ASSERT_EQ(TextOf(again), TextOf(read));
    }
    // If hardly any text were accepted, the writing and reading again would have been tested on
    // next to nothing.
    EXPECT_GT(accepted, 100);
}
