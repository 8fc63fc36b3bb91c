/*
 * Follows a downloaded table bundle from its file into use. Download writes the file and then
 * raises the flag, and TakeWaiting swaps the tables if it can. A battle that holds KeepTables
 * delays the swap, and a damaged bundle leaves both the tables and the older folder as they were.
 */
#include "design/GameDesignScriptableObject.h"

#include <gtest/gtest.h>

#include "design/Tables.h"
#include "design/UnitTables.h"
#include "engine/core/Content.h"
#include "engine/core/Files.h"

namespace fs = std::filesystem;

namespace {

class DesignDownload : public testing::Test {
protected:
    DesignDownload() { Object::Create("design")->Add<GameDesignScriptableObject>(); }
    static void Download(const std::string& bundle) {
        Files::Write(GameDesignScriptableObject::Download(), bundle);
        GameDesignScriptableObject::Instance->SetNeedUpdateFromAssetBundle();
    }
    static int GiantHitPoints() { return design::Rows<design::Giant>()[0].Hit_Point; }

    Files::ScratchFolder scratch_;
    const fs::path& folder_ = scratch_.path;
    std::string strongerGiants_ = [] {
        std::string text = Content::Read("tables.txt").value();
        // The neighbouring 90 belongs to the search to pick the right cell; the 5 characters
        // replaced are the tab and 1600.
        return text.replace(text.find("\t1600\t90\t"), 5, "\t2600");
    }();
};

TEST_F(DesignDownload, ComesInOnceTheBattleIsOver) {
    // An older download, which has to go once version 3 has been taken in.
    Files::Write(folder_ / "DSG" / "2" / "gdab", "old");
    {
        const design::KeepTables battle;
        Download(strongerGiants_);
        GameDesignScriptableObject::Instance->TakeWaiting();
        EXPECT_EQ(GiantHitPoints(), 1600);
    }
    GameDesignScriptableObject::Instance->TakeWaiting();
    EXPECT_EQ(GiantHitPoints(), 2600);
    EXPECT_FALSE(fs::exists(folder_ / "DSG" / "2"));
    EXPECT_TRUE(fs::exists(folder_ / "DSG" / "3" / "gdab"));
}

TEST_F(DesignDownload, ADamagedOneChangesNothing) {
    Files::Write(folder_ / "DSG" / "2" / "gdab", "old");
    Download(strongerGiants_.substr(0, 5000));
    GameDesignScriptableObject::Instance->TakeWaiting();
    EXPECT_EQ(GiantHitPoints(), 1600);
    EXPECT_TRUE(fs::exists(folder_ / "DSG" / "2"));
}

}  // namespace
