// Recipes and scores as the asset compiler reads them.
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "Checkout.h"
#include "engine/audio/ClipFile.h"
#include "engine/core/Files.h"

namespace fs = std::filesystem;

namespace {
// The folder is new for each test and holds everything a run reads or writes: assets, cache,
// content and captured output. `folder` refers into `scratch`, so it must be declared after it.
struct SoundSourcesTest : testing::Test {
    const Files::ScratchFolder scratch;
    const fs::path& folder = scratch.path;

    void SetUp() override {
        fs::create_directories(folder / "assets/sounds");
        fs::create_directories(folder / "assets/music");
    }

    void Write(const char* file, const std::string& text) { std::ofstream(folder / "assets" / file) << text; }
    // What it complains about.
    std::string Compile() {
        const std::string command = "CRESTFALL_CACHE=" + (folder / "cache").string() + " " + ASSET_COMPILER +
                                    " --assets " + (folder / "assets").string() + " --only s --content " +
                                    (folder / "content").string() + " >" + (folder / "said").string() + " 2>&1";
        // The exit status is not looked at, since a faulty source is what some tests want. The
        // call returns when the compiler has ended, so the output file is whole when it is read.
        [[maybe_unused]] const int result = std::system(command.c_str());
        std::ifstream said(folder / "said");
        return {std::istreambuf_iterator<char>(said), {}};
    }
    ClipHeader HeaderOf(const char* clip) {
        ClipHeader header;
        // If the clip is missing, the read leaves the header as it is, and only the magic then has
        // a known value. Callers must therefore check the magic before any other field.
        header.magic = 0;
        std::ifstream(folder / "content/sounds" / (std::string(clip) + ".clip"), std::ios::binary)
            .read(reinterpret_cast<char*>(&header), sizeof header);
        return header;
    }
};
}  // namespace

TEST_F(SoundSourcesTest, RecipesBecomeClips) {
    Write("sounds/a.snd",
          "template knock f=400\n  ring of=wood f=$f t=0.2\nclip ATK_DOOR room=none\n  knock f=500 n=2 every=0.3\nclip "
          "HUM loop\n  tone f=A3 t=1.25 c=0\n");
    Compile();
    const ClipHeader door = HeaderOf("ATK_DOOR"), hum = HeaderOf("HUM");
    ASSERT_EQ(door.magic, ClipHeader::MAGIC);
    EXPECT_EQ(door.takes, 6u);
    // Knocks of 0.2 s begin at 0 and 0.3 s, so the sound ends near 0.5 s; a single knock would end
    // at 0.2 s.
    EXPECT_GT(door.frames[0], 0.35 * door.rate) << "it knocks twice";
    EXPECT_LT(door.frames[0], 0.55 * door.rate);
    EXPECT_EQ(hum.frames[0], hum.rate) << "a quarter of a second went into the seam";
}

TEST_F(SoundSourcesTest, FaultsNameFileAndLine) {
    struct Case {
        const char *file, *text, *said;
    };
    const Case CASES[] = {
        {"sounds/b.snd", "clip A\n  noise t=0.1\n  tone t=0.1\n", "b.snd:3: tone: needs f="},
        {"sounds/b.snd", "clip A\n  bonk t=0.1\n", "b.snd:2: bonk: "},
        {"sounds/b.snd", "clip A weight=fat\n  noise t=0.1\n", "b.snd:1: fat: "},
        {"sounds/b.snd", "template x f=1\n  tone f=$f t=0.1\nclip A\n  x f=4o\n", "b.snd:4: x: "},
        {"sounds/b.snd", "clip A\n  noise t=0.1\nclip A\n", "b.snd:3: A is there twice"},
        {"music/b.mus", "piece M tempo=100 loop\npart p of=harp\nsection A\n  chords C\n  p c2\nform A\n",
         "b.mus:5: p: bar 1 is 2 eighths long"},
        {"music/b.mus", "piece M tempo=100\nsection A\n  chords H7\n", "b.mus:3: unknown chord H7"}};
    for (const Case& c : CASES) {
        Write(c.file, c.text);
        // The second Compile runs only when the check fails, to show the whole output.
        EXPECT_NE(Compile().find(c.said), std::string::npos) << c.said << "\n" << Compile();
        // Without this, b.snd would still be complaining while b.mus is tried.
        fs::remove(folder / "assets" / c.file);
    }
}
