/*
 * Measures how long a full player profile takes to load and to save. A fixture fills the profile
 * in a fresh World and saves it once, so that the loading bench finds something to read and the
 * saving benches have a live PlayerData to write. Each bench then repeats its step 50 times and
 * reports the middle time. PlayerData is reached through its static Instance, so the fixture must
 * outlive the rounds.
 */
#include "Bench.h"
#include "design/Cards.h"
#include "engine/core/Files.h"
#include "engine/core/World.h"
#include "profile/ChangeProfile.h"
#include "profile/GameDataHelper.h"

namespace {

// Of somebody who has played for months: every card, used and marked, every list filled.
struct FullProfile {
    Files::ScratchFolder folder;

    FullProfile() {
        World::Clear();
        Object::Create("profile")->Add<PlayerData>()->Initialize();
        PlayerData& data = *PlayerData::Instance;
        for (const CharacterSoldierKind& card : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS) {
            data.UnlockCharacterCardPiece(card, 1000);
            data.IncreaseNumPickOfSoldier(card.SoldierRace, card.SoldierClass);
        }
        for (auto& quest : *ChangeProfile().mutable_currentdailyquestitemdata()) {
            quest.set_name("Win with Crusader and Necromancer");
            quest.set_desc("Win {0} battle with Crusader and Necromancer in your deck");
        }
        for (int i = 0; i < 200; ++i) ChangeProfile().add_listpurchasesuccess("purchase-0123456789-0123456789");
        Save();
    }
    // The body runs before `folder` is destroyed, so the World goes while its files still have
    // their place.
    ~FullProfile() { World::Clear(); }
    void Save() {
        PlayerData::Instance->SavePlayerData(true);
        GameDataHelper::Finish();
    }
};

}  // namespace

BENCH(profile_load_ms, "ms") {
    FullProfile profile;
    std::vector<double> all;
    for (int i = 0; i < 50; ++i) {
        // Drops the PlayerData of the round before, so that each load starts on a new component.
        // Only the load itself is timed.
        World::Clear();
        const Ref<PlayerData> data = Object::Create("profile")->Add<PlayerData>();
        all.push_back(Milliseconds([&] { data->LoadPlayerData(); }));
    }
    return Middle(std::move(all));
}

// What a frame pays for a save; a thread does the rest.
BENCH(profile_save_ms, "ms") {
    FullProfile profile;
    std::vector<double> all;
    for (int i = 0; i < 50; ++i) {
        all.push_back(Milliseconds([] { PlayerData::Instance->SavePlayerData(true); }));
        // Outside the timed part, so that the thread's work does not count and no round starts on
        // top of the last one's save.
        GameDataHelper::Finish();
    }
    return Middle(std::move(all));
}

BENCH(profile_on_disk_ms, "ms") {
    FullProfile profile;
    return Median(50, [&] { profile.Save(); });
}
