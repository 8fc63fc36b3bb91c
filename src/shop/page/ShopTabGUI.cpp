/*
 * Builds the shop page over many frames and keeps the view steady while groups come and go.
 * Initialize clears the page and starts Build, which launches the sections one after another. A
 * group passes through CreateGroup, gets its slots, and is then listed in ItemGroups by
 * FinishGroup, so a lookup by id does not find one that is still being filled. FinishGroup,
 * RefreshLayout and RemoveOffer note what is in view before they change it; LateUpdate then shifts
 * the scroll to match and switches off what is out of sight.
 */
#include "shop/page/ShopTabGUI.h"

#include <algorithm>
#include <cmath>

#include "engine/core/World.h"
#include "engine/scene/Template.h"
#include "engine/ui/ScrollView.h"
#include "foundation/AnimatedWidgets.h"
#include "menu/MenuController.h"
#include "menu/MenuLesson.h"
#include "profile/PlayerData.h"
#include "shop/rules/Catalogue.h"
#include "shop/rules/DailyDealCountDownManager.h"

REGISTER_COMPONENT(ShopTabGUI);

namespace {

constexpr float SHOP_SCROLL_SPEED = 2;  // whole pages a second
// A scroll position along the height, as StartScroll takes it, not a length.
constexpr float TALENT_STONES_HEIGHT = 0.113f;

// The free ones are the daily gifts.
std::vector<TradingShopItem> CoinPacksForSale() {
    auto packs = DesignHelper::GetDesignAllShopCoinItems();
    std::erase_if(packs, [](const TradingShopItem& pack) { return pack.Price < 1; });
    return packs;
}

// Sets the player owns are left out, so the result can be empty; Build then makes no sticker
// group.
std::vector<StickerShopItem> StickerSetsForSale() {
    const auto& owned = PlayerData::Instance->PlayerDataFile->unlockablestickersets();
    auto sets = DesignHelper::GetDesignAllShopStickerItems();
    std::erase_if(sets,
                  [&](const StickerShopItem& set) { return std::ranges::count(owned, int(set.StickerSetID)) > 0; });
    return sets;
}

bool IsPackGroup(SHOP_GROUP id) {
    return id == SHOP_GROUP::PROMOTION_LAND_PACK || id == SHOP_GROUP::PROMOTION_LEVEL_PACK;
}

// Corners 0 and 2 lie opposite each other, so half their sum is the middle.
Vec2 WorldMiddleOf(const UiRect& rect) {
    const auto corners = rect.WorldCorners();
    return (corners[0] + corners[2]) / 2;
}

}  // namespace

void ShopTabGUI::Stall::Describe(Fields& f) {
    f("group", group, Needed);
    f("slot", slot, Needed);
    // Not needed, because only timed offers have one. Clear relies on this: a stall with a button
    // is taken as a timed offer.
    f("button", button);
}

void ShopTabGUI::Describe(Fields& f) {
    TabGUI::Describe(f);
    f("ShopScrollRect", ShopScrollRect, Needed);
    f("ShopItemContent", ShopItemContent, Needed);
    f("maskTransform", maskTransform, Needed);
    f("LeftPadder", LeftPadder, Needed);
    f("RightPadder", RightPadder, Needed);
    f("ShopAutoDisableLayoutGroup", ShopAutoDisableLayoutGroup, Needed);
    // The id is the index into stalls_, whose size comes from PROMOTION_GEM, so that must stay the
    // highest id. An id without a line below keeps a stall of null templates.
    const auto stall = [&](std::string_view name, SHOP_GROUP id) { f(name, stalls_[size_t(id)]); };
    stall("dailyDeals", SHOP_GROUP::DAILY_DEAL);
    stall("royalChests", SHOP_GROUP::ROYAL_CHEST);
    stall("coins", SHOP_GROUP::PREMIUM_TRADING);
    stall("gems", SHOP_GROUP::PREMIUM);
    stall("stickers", SHOP_GROUP::STICKER);
    stall("goldenAvatar", SHOP_GROUP::GOLDEN_AVATAR_SKIN);
    stall("coinPromotion", SHOP_GROUP::PROMOTION_COIN);
    stall("gemPromotion", SHOP_GROUP::PROMOTION_GEM);
    stall("landPack", SHOP_GROUP::PROMOTION_LAND_PACK);
    stall("levelPack", SHOP_GROUP::PROMOTION_LEVEL_PACK);
    f.Operation("OnBtnSwitchOffShopContent", [this] { OnBtnSwitchOffShopContent(); });
}

void ShopTabGUI::Created() {
    Instance = this;
    TabGUI::Created();
    // LateUpdate reads layout_ each time, so it has to be set before the first one.
    layout_ = ShopItemContent->Get<Layout>();
}

void ShopTabGUI::Destroyed() {
    // If another page has taken over Instance, it is left in place.
    if (!Instance || Instance == this) Instance = nullptr;
    if (PlayerData::Instance) PlayerData::Instance->ArenaChanged.Remove(arenaChanged_);
}

void ShopTabGUI::OnOpen() {
    DealsCountdown().StartCountDown();
    RefreshDailyDealData();
    MenuLesson::Instance->ShopOpened();
}

void ShopTabGUI::OnClose() {
    DealsCountdown().StopCountdown();
}

void ShopTabGUI::Run(Routine routine) {
    object().SetActive(true);
    StartRoutine(*this, std::move(routine));
}

// ---- building ----

void ShopTabGUI::Initialize() {
    TabGUI::Initialize();
    Clear();
    arenaChanged_ = PlayerData::Instance->ArenaChanged.Add(this, &ShopTabGUI::RenewRoyalChests);
    Run(Build());
}

// A change of language builds the page a second time.
void ShopTabGUI::Clear() {
    // Comes first, so that a build still under way cannot add groups to the page that is being
    // emptied.
    StopRoutines(*this);
    // Walks a copy, because RemoveOffer erases from ItemGroups. Timed offers go this way so that
    // their buttons leave the menu's strip too.
    for (const Ref<ShopItemGroupGUI>& group : std::vector(ItemGroups))
        if (StallOf(group->ID).button) RemoveOffer(group->ID);
    ItemGroups.clear();
    // This also catches groups that were never finished, and those switched off because they were
    // out of view.
    for (const Ref<ShopItemGroupGUI>& group :
         ShopItemContent->object().GetAllInChildren<ShopItemGroupGUI>(Inactive::Included))
        group->object().Destroy();
}

// The routines started here are not waited for: a section may still be adding slots while the next
// ones start. The frames between them spread the cost.
Routine ShopTabGUI::Build() {
    InitDailyDealItems();
    co_await NextFrame{};
    Run(BuildGroup(SHOP_GROUP::ROYAL_CHEST, DesignHelper::GetDesignAllShopRoyalChestItems(Random::Shared())));
    co_await NextFrame{};
    Run(BuildGroup(SHOP_GROUP::PREMIUM_TRADING, CoinPacksForSale()));
    co_await NextFrame{};
    Run(BuildGroup(SHOP_GROUP::PREMIUM, DesignHelper::GetDesignAllIAP()));
    co_await NextFrame{};
    if (auto sets = StickerSetsForSale(); !sets.empty()) Run(BuildGroup(SHOP_GROUP::STICKER, std::move(sets)));
    co_await NextFrame{};
    InitGoldenAvatarSkinItems();
    co_await NextFrame{};
    InitPromotionCoin();
    co_await NextFrame{};
    InitPromotionGem();
    co_await NextFrame{};
    InitPromotionLandPack(true);
    co_await NextFrame{};
    InitPromotionLevelPack();
    co_await NextFrame{};

    // From here on the page counts as built. IsInit is set before the menu is told, and it also
    // lets RememberView begin to work; until then the view is not held.
    RefreshLayout();
    if (!IsActive) CanvasGroupTab->alpha = 0;
    IsInit = true;
    MenuController::Instance->CheckTabGUIInit();
}

// The wares are taken by value because the routine outlives the call that starts it: a reference
// to the caller's list would dangle after the first wait.
template <class Record>
Routine ShopTabGUI::BuildGroup(SHOP_GROUP id, std::vector<Record> wares) {
    const Ref<ShopItemGroupGUI> group = CreateGroup(id);
    co_await NextFrame{};
    for (const Record& ware : wares) {
        group->AddItem(StallOf(id).slot, ware, this);
        co_await NextFrame{};
    }
    FinishGroup(group);
}

// They hold more in a new arena.
void ShopTabGUI::RenewRoyalChests(MINI_MAP) {
    const Ref<ShopItemGroupGUI> group = GetShopItemGroup(SHOP_GROUP::ROYAL_CHEST);
    if (!group) return;
    const auto chests = DesignHelper::GetDesignAllShopRoyalChestItems(Random::Shared());
    // The slots stay and are filled again by position, so there must be at least as many chests as
    // slots; at() throws otherwise.
    for (size_t i = 0; i < group->ShopItems.size(); ++i) group->ShopItems[i]->Initialize(chests.at(i), this, false);
}

// ---- groups ----

const ShopTabGUI::Stall& ShopTabGUI::StallOf(SHOP_GROUP id) const {
    return stalls_[size_t(id)];
}

Ref<ShopItemGroupGUI> ShopTabGUI::GetShopItemGroup(SHOP_GROUP groupID) const {
    const auto found = std::ranges::find(ItemGroups, groupID, [](const auto& group) { return group->ID; });
    return found != ItemGroups.end() ? *found : nullptr;
}

Ref<ShopItemGroupGUI> ShopTabGUI::CreateGroup(SHOP_GROUP id) {
    object().SetActive(true);
    const auto group = Instantiate(StallOf(id).group, &ShopItemContent->object())->Get<ShopItemGroupGUI>();
    // Sets the group's ID, which FinishGroup and GetShopItemGroup go by.
    group->Initialize();
    return group;
}

void ShopTabGUI::FinishGroup(Ref<ShopItemGroupGUI> group) {
    // Has to come before the insertion, or the new group itself could be noted as something the
    // player was looking at.
    RememberView();
    ItemGroups.insert(IsPackGroup(group->ID) ? ItemGroups.begin() : ItemGroups.end(), group);
    RefreshLayout();
}

// The layout is on for a moment only: it would close the gaps of the groups that are switched off.
void ShopTabGUI::RefreshLayout() {
    RememberView();
    // Groups out of view are off and would take no room in the layout. Once the layout is off
    // again, shopScrollCallback switches them back.
    for (const Ref<ShopItemGroupGUI>& group : ItemGroups) group->object().SetActive(true);
    ShopAutoDisableLayoutGroup->AutoDisable();
    Layout::Rebuild(ShopItemContent->object());
}

float ShopTabGUI::PlaceInView(const ShopItemGroupGUI& group) const {
    // Measured in the scroll view's own space, so the value changes when the content moves under
    // the window.
    return ShopScrollRect->transform().ToLocal(group.transform().Position().xy()).x;
}

void ShopTabGUI::RememberView() {
    // A view already noted is kept, so after several changes in one frame the places are still
    // those from before the first.
    if (!IsActive || !IsInit || !view_.empty()) return;
    const auto window = maskTransform->WorldCorners();
    for (const Ref<ShopItemGroupGUI>& group : ItemGroups) {
        const auto stall = group->C_RectTransform->WorldCorners();
        // Counts a group that overlaps the window even in part; one that merely touches its edge
        // does not count.
        if (stall[2].x > window[0].x && stall[0].x < window[2].x) view_[PlaceInView(*group)] = group->ID;
    }
}

// Offers come and go on the left, and one may take another's place within a frame.
void ShopTabGUI::KeepView() {
    // The map is sorted by place, so the leftmost noted group that still exists is the anchor. If
    // it stood at -120 and now stands at 180, the content shifts by -300. The exchange empties
    // view_, which makes room for the next note.
    for (const auto& [place, id] : std::exchange(view_, {}))
        if (const Ref<ShopItemGroupGUI> group = GetShopItemGroup(id))
            return ShopScrollRect->Shift({place - PlaceInView(*group), 0});
}

bool ShopTabGUI::IapPurchaseSuccess(std::string_view iapId) {
    for (const Ref<ShopItemGroupGUI>& group : ItemGroups) {
        // Other groups are passed over, so a product sold elsewhere on the page gives false.
        if (!IsPackGroup(group->ID)) continue;
        for (const Ref<IShopItemElement>& slot : group->ShopItems) {
            if (slot->GetStoreId() != iapId) continue;
            slot->OnConfirmBuyItem();
            // Leaving at once means that one purchase confirms one slot, even if two slots carry
            // the same product.
            return true;
        }
    }
    return false;
}

void ShopTabGUI::OnBtnSwitchOffShopContent() {
    for (const Ref<ShopItemGroupGUI>& group : ItemGroups) {
        Object& slots = group->ShopGroupItem->object();
        // Each container is flipped by its own switch, so groups that differ before the call still
        // differ after it.
        slots.SetActive(!slots.IsActiveSelf());
    }
}

// ---- scrolling ----

// What is out of view is switched off, and so is all of the closed page: it then costs other pages nothing.
void ShopTabGUI::shopScrollCallback() {
    // While the layout is on, positions are not settled, and switching a group off would close its
    // gap.
    if (layout_->IsEnabled()) return;
    const float left = LeftPadder->transform.Position().x, right = RightPadder->transform.Position().x;
    for (const Ref<ShopItemGroupGUI>& group : ItemGroups) {
        const float x = group->transform().Position().x, width = group->C_RectTransform->Size().x;
        // A full width is allowed on both sides, so it does not matter where within the group its
        // position lies. With left at -100, a group at -300 that is 400 wide reaches 100 and stays
        // on.
        group->object().SetActive(IsActive && left <= x + width && x - width <= right);
    }
}

void ShopTabGUI::ScrollToGroup(SHOP_GROUP id) {
    if (const Ref<ShopItemGroupGUI> group = GetShopItemGroup(id))
        ScrollHorizontalToItems(GetNormalizedPosition(*group->C_RectTransform).x);
}

void ShopTabGUI::ScrollHorizontalToItems(float pos) {
    StartScroll(&Vec2::x, pos);
}

void ShopTabGUI::ScrollToTalentStoneItems() {
    StartScroll(&Vec2::y, TALENT_STONES_HEIGHT);
}

void ShopTabGUI::StartScroll(float Vec2::*axis, float target) {
    // Two scrolls at once would pull the position in different directions.
    scroll_.Stop();
    object().SetActive(true);
    scroll_ = StartRoutine(*this, Scroll(axis, target));
}

Routine ShopTabGUI::Scroll(float Vec2::*axis, float target) {
    float value = ShopScrollRect->Position().*axis;
    while (value != target) {
        co_await NextFrame{};
        const float step = SHOP_SCROLL_SPEED * World::DeltaTime();
        // At 60 frames a second a step is about 0.033 of the way. The clamp lands exactly on the
        // target when it is within a step, which is what lets the loop end.
        value = std::clamp(target, value - step, value + step);
        // Read anew each frame, so movement along the other axis is not undone.
        Vec2 position = ShopScrollRect->Position();
        position.*axis = value;
        ShopScrollRect->SetPosition(position);
    }
}

Vec2 ShopTabGUI::GetNormalizedPosition(const UiRect& target) const {
    const ScrollView& view = *ShopScrollRect;
    const Transform& place = view.transform();
    // How far the content has to move to bring the target to the middle of the window.
    const Vec2 way = place.ToLocal(WorldMiddleOf(*maskTransform)) - place.ToLocal(WorldMiddleOf(target));
    // The length the content can travel; where it is zero or less, the axis keeps its present
    // position.
    const Vec2 play = ShopItemContent->Size() - view.rect().Size();
    const auto along = [&](float Vec2::*axis, bool scrolls) {
        // With 2000 to travel and the target 500 right of the middle, way is -500, so a position
        // of 0.5 becomes 0.75. From 0.9 it would be 1.15, which is cut to 1 unless the edge is
        // free.
        const float position = view.Position().*axis - (scrolls && play.*axis > 0 ? way.*axis / play.*axis : 0);
        return view.edge == ScrollEdge::Free ? position : Clamp01(position);
    };
    return {along(&Vec2::x, view.horizontal), along(&Vec2::y, view.vertical)};
}
