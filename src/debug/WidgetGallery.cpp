// Fills the scene "WidgetGallery".
#include "app/widgets/CardView.h"
#include "app/widgets/Countdown.h"
#include "app/widgets/ListRow.h"
#include "app/widgets/PriceButton.h"
#include "app/widgets/RewardView.h"
#include "design/ResourceManager.h"
#include "engine/scene/Template.h"
#include "engine/ui/Label.h"
#include "foundation/TimeService.h"

// Lays out samples of the app's widgets so that their looks can be compared in one scene. Describe
// binds five parents, one for each group, and Start fills them in turn with instances of
// templates. The values are fixed samples that run from small to large numbers and take in states
// such as locked, shining and claimed. Only the clocks depend on the moment at which the scene
// starts.
class WidgetGallery : public Component {
public:
    void Describe(Fields& f) override {
        f("cards", cards_, Needed);
        f("rewards", rewards_, Needed);
        f("prices", prices_, Needed);
        f("rows", rows_, Needed);
        f("clocks", clocks_, Needed);
    }

    void Start() override {
        ShowCards();
        ShowRewards();
        ShowPrices();
        ShowRows();
        // CountTo takes a moment and not a duration, so the present time is added first. The three
        // spans are 1 min 15 s, 2 h 15 min, and 2 days 7 h 33 min 20 s.
        for (const int seconds : {75, 8100, 200000})
            Add<Countdown>("Countdown", clocks_)->CountTo(TimeService::GetCurrentTimeStamp() + seconds);
    }

private:
    using enum SOLDIER_RACE;
    using enum SOLDIER_CLASS;

    // A template must exist under this name and its object must carry a Widget, since the callers
    // use the result at once.
    template <class Widget>
    static Ref<Widget> Add(std::string_view name, Ref<Object> parent) {
        return Instantiate(Template::Find(name), parent)->Get<Widget>();
    }

    void ShowCards() {
        // Every call makes a new card under the same parent, so each line below adds one more
        // sample.
        const auto card = [this] { return Add<CardView>("CardWithBar", cards_); };
        card()->Show({Human, Swordman, SOLDIER_SKIN_TYPE::Normal, {}, 7, 3});
        card()->Show({Elf, Huntress, SOLDIER_SKIN_TYPE::Golden, {}, 60, 2});
        card()->Show({Elf, Treant, SOLDIER_SKIN_TYPE::Normal, {}, 0, 1});
        card()->Show({Undead, Dragon, SOLDIER_SKIN_TYPE::Ultimate, {}, 0, 20});
        card()->ShowLocked({Undead, Core});
    }

    void ShowRewards() {
        const auto reward = [this] { return Add<RewardView>("RewardTile", rewards_); };
        for (const int coins : {50, 2000, 150000}) reward()->ShowCoins(coins);
        for (const int gems : {10, 1200}) reward()->ShowGems(gems);
        reward()->ShowCard({Human, Cavalry}, 12);
        reward()->ShowCards(SOLDIER_RARITY_TYPE::EPIC, 4);
        reward()->ShowChest(3);
        // These two take a second call on the same widget, so each is held in a Ref; calling
        // reward() again would make another tile.
        const Ref<RewardView> shining = reward(), claimed = reward();
        shining->ShowGems(300);
        shining->SetShining(true);
        claimed->ShowCoins(500);
        claimed->SetClaimed(true);
    }

    void ShowPrices() {
        const auto price = [this] { return Add<PriceButton>("PriceButton", prices_); };
        price()->ShowCoins(50);
        price()->ShowGems(90000);
        price()->ShowText("$4.99");
        price()->ShowFree();
        const Ref<PriceButton> titled = Add<PriceButton>("TitledPriceButton", prices_);
        // The caption is found by the child's name, so renaming that child in the template breaks
        // this line.
        titled->object().Find("Caption")->Get<Label>()->SetText("Upgrade");
        titled->ShowCoins(1000);
    }

    void ShowRows() {
        const auto row = [this] { return Add<ListRow>("ListRow", rows_); };
        row()->Show(ResourceManager::GetRankMedalFromAtlas(4, 1), "Morwen", "Platinum II", "2,410");
        const Ref<ListRow> own = row();
        own->Show(ResourceManager::GetRankMedalFromAtlas(3, 2), "Rowena", "Gold III", "1,985");
        own->SetHighlighted(true);
        row()->Show(ResourceManager::GetSprite("quest_win"), "Win three battles");
    }

    Ref<Object> cards_, rewards_, prices_, rows_, clocks_;
};
REGISTER_COMPONENT(WidgetGallery);
