// Broken drawings are told with file and line, and nothing else is.
#include <gtest/gtest.h>

#include <array>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "Checkout.h"
#include "engine/core/Files.h"

namespace fs = std::filesystem;

namespace {

struct Break {
    const char *file, *text, *by, *said;  // the text in that file is replaced
};
// Putting no_ in front of a name makes one that does not exist, so those rows work whatever name
// follows in the drawing.
constexpr Break BREAKS[] = {
    {"units/axe.svg", "<g id=\"hand_far\">", "<g id=\"hand_far\"", "units/axe.svg:"},
    {"units/axe.svg", "href=\"#", "href=\"#no_", "there is no part \"no_"},
    {"parts/orc.svg", "</g>", "", "parts/orc.svg:"},
    {"rigs/humanoid.json", "\"main_body\", \"hip\"", "\"main_body\", \"hop\"", "has no parent \"hop\""},
    {"anim/humanoid.json", "\"length\": 2.4,", "\"length\": 2.4,,", "anim/humanoid.json:2:"},
    {"anim/treant.json", "\"like\": \"", "\"like\": \"no_", "there is no animation \"no_"},
    {"ui/icons.svg", "data-also=\"available disable\"", "data-also=\"available sparkling\"",
     "there is no version \"sparkling\""},
};

std::string Compile(const fs::path& assets) {
    // popen reads only standard output, so 2>&1 is needed to bring the error messages into it.
    const std::string command = std::string(ASSET_COMPILER) + " --assets " + assets.string() + " --content " +
                                (assets / "content").string() + " --only none-of-them 2>&1";
    std::string said;
    FILE* pipe = popen(command.c_str(), "r");
    std::array<char, 512> buffer;
    while (fgets(buffer.data(), buffer.size(), pipe)) said += buffer.data();
    pclose(pipe);
    return said;
}

}  // namespace

TEST(ArtSources, BrokenOnesAreNamedWithFileAndLine) {
    const Files::ScratchFolder scratch;
    const fs::path& assets = scratch.path;
    // The breaks are made in a copy, so the checkout stays as it is.
    fs::copy(fs::path(SOURCES) / "assets" / "art", assets / "art", fs::copy_options::recursive);
    // The untouched drawings must give no output at all, or a message found later might not come
    // from the break.
    EXPECT_EQ(Compile(assets), "");
    for (const Break& broken : BREAKS) {
        const fs::path file = assets / "art" / broken.file;
        std::ostringstream whole;
        whole << std::ifstream(file).rdbuf();
        std::string text = whole.str();
        const size_t at = text.find(broken.text);
        // If a drawing has been edited and the text is gone, the row would break nothing, so the
        // test stops here.
        ASSERT_NE(at, std::string::npos) << broken.file << " no longer holds " << broken.text;
        // Only text is changed; whole keeps the original for putting the file back. The unnamed
        // stream closes at the end of the statement, so the file is complete before the compiler
        // reads it.
        std::ofstream(file) << text.replace(at, std::string_view(broken.text).size(), broken.by);
        EXPECT_NE(Compile(assets).find(broken.said), std::string::npos) << broken.file << ": " << Compile(assets);
        // Put back so that each row is tested alone.
        std::ofstream(file) << whole.str();
    }
}
