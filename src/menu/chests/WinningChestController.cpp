/*
 * Fills the row of slots from the saved records, answers questions about what the slots hold, and
 * times the stars that fly to the star chest. The answers come from the state of the slots, so the
 * row has to be loaded before they mean anything. Whether chests shake is decided here for the
 * whole row, and slots call back into UpdateShakingEffect when their state changes. A star flight
 * ends by handing the gained number to the start-battle page.
 */
#include "menu/chests/WinningChestController.h"

#include "app/audio/AudioController.h"
#include "engine/core/Random.h"
#include "engine/ui/Image.h"
#include "menu/chests/WinningChestSlotController.h"
#include "menu/home/StarChestPanel.h"
#include "menu/home/StartBattleTabGUINew.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(WinningChestController);

using enum WinningChestSlotState;
using Slot = Ref<WinningChestSlotController>;

static StarChestPanel& StarChest() {
    return *StartBattleTabGUINew::Instance->starChest;
}

void WinningChestController::Describe(Fields& f) {
    f("WinningChestItemList", WinningChestItemList, Needed);
    f("Star", Star, Needed);
    f("MiddleMap", MiddleMap);
}

// Stars rest at zero scale, unseen, until FlyStar grows them.
void WinningChestController::Init() {
    for (const Ref<Object>& star : Star) star->transform.SetLocalScale({0, 0, 1});
}

void WinningChestController::LoadCurrentWinningChestSlot() {
    const auto& records = PlayerData::Instance->PlayerDataFile->currentwinningchestitems();
    for (const Slot& slot : WinningChestItemList) {
        // A slot past the end of the saved list counts as empty: with two records, indexes 2 and 3
        // are cleared. The size test comes first and guards the lookup after it.
        if (slot->SlotIndex >= records.size() || records[slot->SlotIndex].state() == int(EMPTY))
            slot->SetEmptySlot();
        else
            slot->SetSlotData(*this, false);
    }
    // SetEmptySlot does not ask for this, and the calls made while loading saw a half-filled row.
    // This last one judges the complete row.
    UpdateShakingEffect();
}

void WinningChestController::SetWinningChestSlot(int index) {
    WinningChestItemList.at(size_t(index))->SetSlotData(*this, true);
}

void WinningChestController::UpdateShakingEffect() {
    const bool isCounting =
        std::ranges::any_of(WinningChestItemList, [](const Slot& s) { return s->State() == COUNT_DOWN; });
    for (const Slot& slot : WinningChestItemList) slot->SetFlagNew(!isCounting);
}

// A chest still flying in already takes its slot, since just EMPTY counts as free.
bool WinningChestController::IsFullSlotsChest() const {
    return std::ranges::none_of(WinningChestItemList, [](const Slot& slot) { return slot->State() == EMPTY; });
}

bool WinningChestController::IsEmptyChest(int index) const {
    // An index outside the row is reported as empty. A negative one becomes a huge size_t and
    // fails the same test.
    return size_t(index) >= WinningChestItemList.size() || WinningChestItemList[size_t(index)]->State() == EMPTY;
}

bool WinningChestController::WillContainChest(int index) const {
    // The range is tested again because IsEmptyChest also says true outside the row.
    return size_t(index) < WinningChestItemList.size() && IsEmptyChest(index) &&
           PlayerData::Instance->PlayerDataFile->has_bonuswinningchestitemdata();
}

Slot WinningChestController::GetChestItemCur(const userdata::WinningChestItemData& data, int slot) const {
    if (IsEmptyChest(slot)) return nullptr;
    const Slot& found = WinningChestItemList[size_t(slot)];
    // The slot may hold another chest by now, so the ids must match or the caller gets null.
    return found->Chest().Record().chestid() == data.chestid() ? found : nullptr;
}

bool WinningChestController::HasChestUnlocking(const userdata::WinningChestItemData& data, int slot) const {
    const Slot own = GetChestItemCur(data, slot);
    return own && own->State() == COUNT_DOWN;
}

bool WinningChestController::HasAnotherChestUnlocking(const userdata::WinningChestItemData& data, int slot) const {
    const Slot own = GetChestItemCur(data, slot);
    // When the given chest is not in its slot, own is null and any countdown counts as another
    // one.
    return std::ranges::any_of(WinningChestItemList,
                               [&](const Slot& s) { return s != own && s->State() == COUNT_DOWN; });
}

void WinningChestController::StartAnimFlyStar(int starNumber, bool isAnim) {
    if (!isAnim) return;
    // With 0.6 and 0.4 the flight takes 1 second. The particles play at 0.9, the gain starts at
    // 1.0 and the bar is tinted at 1.15, while the first star, delayed by 0.2, lands at 1.2.
    const float flight = timeToFlyPhase1 + timeToFlyPhase2;
    for (size_t i = 0; i < std::min(size_t(starNumber), Star.size()); ++i) FlyStar(*Star[i], 0.2f + 0.1f * float(i));
    object().After(flight - 0.1f, [] { StarChest().BreakWallChestProgressParticle->Play(); });
    // The full number is passed on, even if there are fewer star objects to fly.
    object().After(flight + 0.2f - timeToFlyPhase2 / 2, [this, starNumber] { StartProcessGainStar(starNumber); });
    const Ref<Image> bar = StarChest().BreakWallChestProgressImg;
    bar->ColorTo(Color::Hex(0xB1FBDB), 0.15f).Delay(flight + 0.15f).Then([bar] { bar->ColorTo({}, 0.2f); });
}

void WinningChestController::FlyStar(Object& star, float delay) {
    Random& chance = Random::Shared();
    const Vec3 middle = MiddleMap->transform.Position();
    const Vec3 aside{chance.Real(RandomVectorX.x, RandomVectorX.y), chance.Real(RandomVectorY.x, RandomVectorY.y)};
    const Vec3 goal = StarChest().BreakWallChestProgressImg->transform().Position();
    star.transform.SetPosition(middle);
    star.transform.SetLocalScale({0, 0, 1});
    Tween::Scale(&star, AppearScale, timeToScale).Ease(Ease::OutQuart).Delay(delay);
    Tween::Position(&star, middle + aside, timeToFlyPhase1).Ease(Ease::OutQuart).Delay(delay);
    // Both position tweens drive the same star, so this one waits for the first to end. The first
    // star spreads out from 0.2 to 0.8 and heads for the bar until 1.2.
    Tween::Position(&star, goal, timeToFlyPhase2).Ease(Ease::OutQuart).Delay(delay + timeToFlyPhase1);
    object().After(delay + timeToFlyPhase1 + timeToFlyPhase2 - 0.2f,
                   [] { AudioController::Instance->PlayGainStarSound(); });
}

void WinningChestController::StartProcessGainStar(int starNumber) {
    for (const Ref<Object>& star : Star) Tween::Scale(star, 0, 0.5f).Ease(Ease::OutQuart);
    StartBattleTabGUINew::Instance->ProcessGainStar(starNumber);
}
