/*
 * Brings a screen of sample widgets to life: a long list, pages, a speech bubble, a chest whose
 * coins fly to a purse, and cards that change places. Start() fills the widgets and sets the
 * endless movements going, while Celebrate() starts the coins, which raise the sum only when they
 * land. In a drag, the card follows the finger and glides home by itself; the place that takes the
 * drop changes only who is whose parent.
 */
#include "debug/Gallery.h"

#include "engine/core/Random.h"
#include "engine/draw/Effect.h"
#include "engine/draw/Group.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "foundation/VellUtil.h"

REGISTER_COMPONENT(Gallery);
REGISTER_COMPONENT(GalleryCard);
REGISTER_COMPONENT(GalleryPlace);

namespace {
constexpr int COINS_IN_CHEST = 8, COIN_VALUE = 25;
constexpr int IN_HAND = 3;  // the drawing order of a card that is being carried

struct Words {
    const char* language;
    const char* text;
    // Shows the text as it stands, so the colour tag in the player's name is not obeyed.
    bool isPlain = false;
};
constexpr Words WORDS[] = {
    {"English", "Hold the gates, archers!"},
    {"Русский", "Битва за замок началась!"},
    {"한국어", "성문을 지켜라, 왕이 보고 있다!"},
    {"فارسی", "دروازه‌ها را نگه دارید!"},
    {"Polski", "Żółw wśród źródeł, gęś na łące"},
    {"Français", "À l'assaut, les œufs sont brûlés !"},
    {"Rich text", "Win <color=#c8741a>1,200 gold</color> and <color=#2a86f0>glory</color>"},
    {"A player's name", "<color=red>Mallory</color>", true},
    {"Türkçe", "Şövalye, İzmir'e gidiyor"},
    {"Tiếng Việt", "Giữ vững cổng thành!"},
};
constexpr const char* ARENAS[] = {"Green Valley", "Iceberg", "Marshland", "Volcano", "Space Town"};
constexpr const char* SPEECH[] = {"Drag the cards from place to place.", "Turn the pages, scroll the list.",
                                  "Then press the green button!"};

constexpr int ROWS = 1000;  // the words again and again: a long list costs no more than a short one

void ShowWords(Object& row, int index) {
    // The ten samples repeat down the list: row 13 shows the sample with index 3.
    const Words& words = WORDS[size_t(index) % std::size(WORDS)];
    row.Find("Language")->Get<Label>()->SetText(DisplayOrder(words.language));
    const Ref<Label> text = row.Find("Text")->Get<Label>();
    TextStyle style = text->Style();
    // Set for ordinary texts too, so that a row object filled once with a plain text does not keep
    // that style for its next one.
    style.isPlain = words.isPlain;
    text->SetStyle(style);
    text->SetText(DisplayOrder(words.text));
}
}  // namespace

void Gallery::Describe(Fields& f) {
    f("purse", purse_, Needed);
    f("purseIcon", purseIcon_, Needed);
    f("speech", speech_, Needed);
    f("arenaName", arenaName_, Needed);
    f("progress", progress_, Needed);
    f("chest", chest_, Needed);
    f("list", list_, Needed);
    f("fliers", fliers_, Needed);
    f("sparks", sparks_, Needed);
    f("arenas", arenas_, Needed);
    f("coin", coin_, Needed);
    f.Operation("Celebrate", [this] { Celebrate(); });
}

void Gallery::Start() {
    list_->fill = ShowWords;
    list_->SetCount(ROWS);
    // Adds nothing, but writes the starting sum into the purse.
    AddCoins(0);
    ShowArena(0);
    arenas_->pageChanged.Add(this, &Gallery::ShowArena);
    progress_->FillTo(1, 3).Ease(Ease::InOutSine).Loops(-1, Loop::BackAndForth);
    StartRoutine(*this, Talk());
}

// Takes pages 0 to 4 and does not check them, so the pager must not have more pages than ARENAS
// has names.
void Gallery::ShowArena(int page) {
    arenaName_->SetText(ARENAS[page]);
}

Routine Gallery::Talk() {
    for (size_t next = 0;; next = (next + 1) % std::size(SPEECH)) {
        // The typing is not awaited: the four seconds below run from its start and include it.
        speech_->TypeTo(SPEECH[next], 1).Ease(Ease::Linear);
        co_await Seconds{4};
    }
}

void Gallery::Celebrate() {
    // A second press may come while the chest is still jumping. Finishing that jump first lets the
    // new one start from the chest's resting size.
    Tween::CompleteAll(chest_->transform);
    Tween::PunchScale(chest_, {0.25f, -0.2f, 0}, 0.6f, 4, 0.5f);
    sparks_->Restart();
    // The coins leave 0.06 seconds apart, the last after 0.42, and together bring 8 * 25 = 200.
    for (int i = 0; i < COINS_IN_CHEST; ++i) SendCoin(0.06f * float(i));
}

void Gallery::SendCoin(float delay) {
    const Ref<Object> coin = Instantiate(coin_, fliers_);
    const Vec3 from = chest_->transform.Position(), to = purseIcon_->transform.Position();
    // One random offset bends both ends of the path to the same side, which spreads the coins out
    // although they share start and goal.
    const float side = Random::Shared().Real(-260, 260);
    coin->transform.SetPosition(from);
    // All coins are made at once; at zero size, each stays unseen on the chest until its delay is
    // over.
    coin->transform.SetLocalScale({0, 0, 1});
    Tween::Scale(coin, 1, 0.2f).Delay(delay).Ease(Ease::OutBack);
    Tween::Curve(coin, {from + Vec3{side, 260, 0}, to + Vec3{side, -260, 0}, to}, 0.9f)
        .Delay(delay)
        .Ease(Ease::InOutSine)
        .Then([this, coin] {
            coin->Destroy();
            AddCoins(COIN_VALUE);
            // Coins land every 0.06 seconds but a punch lasts 0.2, so the one before is usually
            // still running and would otherwise add to this one.
            Tween::CompleteAll(purseIcon_->transform);
            Tween::PunchScale(purseIcon_, {0.2f, 0.2f, 0}, 0.2f, 1, 0);
        });
}

void Gallery::AddCoins(int coins) {
    coins_ += coins;
    purse_->SetText(VellUtil::ConvertMoney(coins_));
}

// ---- drag and drop

bool GalleryCard::Handles(PointerKind kind) const {
    return kind == PointerKind::BeginDrag || kind == PointerKind::Drag || kind == PointerKind::EndDrag;
}

void GalleryCard::OnPointer(PointerEvent& event) {
    Transform& card = transform();
    if (event.kind == PointerKind::BeginDrag) {
        Tween::CompleteAll(card);
        // Keeps the card from jumping under the finger. A press at x = 100 on a card at 90 gives a
        // grip of -10, so a finger at 130 puts the card at 120.
        grip_ = card.Position().xy() - event.pressPosition;
        object().GetOrAdd<Canvas>()->SetOrder(IN_HAND);
        object().GetOrAdd<Group>()->blocksTouches = false;  // the place below takes the drop
        Tween::Scale(&object(), scale_ * 1.15f, 0.12f).Ease(Ease::OutBack);
    }
    if (event.kind == PointerKind::EndDrag)
        GlideHome();
    else
        card.SetPosition({event.position + grip_, card.Position().z});
}

void GalleryCard::GlideHome() {
    // Dropped rather than completed, so the card sets out from the place and size that it has now.
    Tween::DropAll(transform());
    Tween::Scale(&object(), scale_, 0.25f);
    // Zero is the middle of the parent, so a new parent must be set before this is called. The
    // card keeps its drawing order and lets touches through until it has arrived.
    Tween::LocalMove(&object(), {}, 0.3f).Ease(Ease::OutBack).Then([this] {
        // A card that was pushed out by another was never lifted and may have no canvas.
        if (const Ref<Canvas> lift = Get<Canvas>()) lift->Remove();
        object().GetOrAdd<Group>()->blocksTouches = true;
    });
}

void GalleryPlace::OnPointer(PointerEvent& event) {
    const Ref<GalleryCard> card = event.dragged ? event.dragged->Get<GalleryCard>() : nullptr;
    // A card stays the child of its old place while it is dragged, so its parent tells where it
    // came from. Dropped on that same place, it needs nothing from here.
    const Ref<Object> before = card ? card->object().Parent() : nullptr;
    if (!card || before == &object()) return;
    // Looked up before the new card moves in, or the search could find the new card itself.
    if (const Ref<GalleryCard> other = GetInChildren<GalleryCard>()) {
        other->object().SetParent(before, Keep::World);
        other->GlideHome();
    }
    // No glide is started here: the card's own EndDrag does that, towards the place that is its
    // parent by then.
    card->object().SetParent(&object(), Keep::World);
}
