/*
 * Moves a content rectangle inside the view that is its parent, by finger, wheel and glide, and on
 * top of that from page to page. Pointer events only set the drag, the speed or the way still to
 * go; StepAll then runs once a frame, glides what is not dragged, adjusts the bars and reports a
 * changed position. All places derive from FindGaps, the distances between the edges of content
 * and view. Pager replaces the glide by a pull towards its current page.
 */
#include "engine/ui/ScrollView.h"

#include <utility>

#include "engine/core/World.h"

REGISTER_COMPONENT(ScrollView);
REGISTER_COMPONENT(Pager);

namespace {
constexpr float KEPT_AFTER_A_SECOND = 0.135f;  // of the speed
constexpr float RESTING = 15;                  // how fast a finger that rests takes the speed out, per second
constexpr float SPRING = 12;                   // how fast the way back shrinks, per second
constexpr float SLOWEST = 4, NEAR = 0.1f;      // units a second, units: below them it rests
constexpr float CAUGHT = 150;                  // units a second that a touch stops instead of pressing what is there
constexpr float SHORTEST_BAR = 0.1f;           // of its track
constexpr float LEAST_TO_SCROLL = 1;           // units; below that the whole track is hidden
constexpr float FLICK = 500;                   // units a second that turn a page

// Holds enabled views only: Enabled adds the raw pointer, and Disabled must take it out again.
std::vector<ScrollView*> running;

// The further past the end, the less it follows the finger.
float Rubber(float past, float viewLength) {
    if (past == 0 || viewLength <= 0) return past;
    return std::copysign((1 - 1 / (std::abs(past) * 0.55f / viewLength + 1)) * viewLength, past);
}
}  // namespace

std::span<const EnumName> EnumNames<ScrollEdge>::All() {
    static constexpr EnumName NAMES[] = {{"Spring", 0}, {"Stop", 1}, {"Free", 2}};
    return NAMES;
}

void ScrollView::Describe(Fields& f) {
    f("content", content, Needed);
    f("horizontal", horizontal);
    f("vertical", vertical);
    f("glides", glides);
    f("edge", edge);
    f("horizontalBar", horizontalBar_);
    f("verticalBar", verticalBar_);
    f("onChange", onChange_);
}

void ScrollView::Enabled() {
    running.push_back(this);
}

// Ending the drag here matters: a Drag that arrives after the view is enabled again has no valid
// start and is passed over.
void ScrollView::Disabled() {
    std::erase(running, this);
    isDragged_ = false;
    Stop();
}

void ScrollView::StepAll(float seconds) {
    // By index, as a callback may enable another view and so make the vector grow during the loop.
    for (size_t i = 0; i < running.size(); ++i) {
        ScrollView& view = *running[i];
        if (!view.content) continue;
        // Reads and clears the mark that Drag sets. Without a Drag since the last step the speed
        // fades, by a quarter in a frame of 1/60 second, so a finger that stops before it lifts
        // throws nothing.
        const bool isFingerAtRest = !std::exchange(view.hasFingerMoved_, false);
        if (!view.isDragged_)
            view.Glide(seconds);
        else if (isFingerAtRest)
            view.speed_ = view.speed_ * std::max(0.0f, 1 - RESTING * seconds);
        view.ShowBar();  // the content may have grown while its position stays
        const Vec2 position = view.Position();
        if (position == view.told_) continue;
        view.told_ = position;
        CallAll(view.onChange_);
        view.changed(position);
    }
}

bool ScrollView::Handles(PointerKind kind) const {
    return kind == PointerKind::PotentialDrag || kind == PointerKind::BeginDrag || kind == PointerKind::Drag ||
           kind == PointerKind::EndDrag || kind == PointerKind::Scroll;
}

void ScrollView::OnPointer(PointerEvent& event) {
    if (!content) return;
    switch (event.kind) {
        case PointerKind::PotentialDrag:
            event.wasCaught = speed_.Length() > CAUGHT;  // not when the wheel moves it: a mouse presses what it is on
            // After the speed has been read for wasCaught, not before.
            Stop();
            break;
        case PointerKind::BeginDrag: BeginDrag(event); break;
        case PointerKind::Drag: Drag(event); break;
        case PointerKind::EndDrag: EndDrag(event); break;
        case PointerKind::Scroll: Wheel(event.delta.y); break;
        default: break;
    }
}

void ScrollView::BeginDrag(PointerEvent& event) {
    isDragged_ = true;
    speed_ = {};
    // Where the finger is now, not where it pressed: the content does not jump by the drag
    // threshold.
    dragFrom_ = event.position;
    contentFrom_ = lastPlace_ = content->AnchoredPosition();
}

void ScrollView::Drag(const PointerEvent& event) {
    if (!isDragged_) return;
    const Transform& place = transform();
    Vec2 way = place.ToLocal(event.position) - place.ToLocal(dragFrom_);
    if (!horizontal) way.x = 0;
    if (!vertical) way.y = 0;
    // Placed from the start of the drag each time, not from the last frame. What Stop or Rubber
    // takes off below is thus not taken off again in the next call.
    MoveContent(contentFrom_ + way - content->AnchoredPosition());
    const Vec2 past = Overshoot(), view = ViewSize();
    if (edge == ScrollEdge::Stop) MoveContent(-past);
    if (edge == ScrollEdge::Spring) MoveContent(Vec2{Rubber(past.x, view.x), Rubber(past.y, view.y)} - past);
    // At least a millisecond, as the way is divided by it.
    const float seconds = std::max(World::UnscaledDelta(), 1e-3f);
    const Vec2 now = content->AnchoredPosition(), current = (now - lastPlace_) / seconds;
    // Blends each new measurement in, a sixth of it at 1/60 second, so that one uneven frame does
    // not decide the throw.
    speed_ = Lerp(speed_, current, 10 * seconds);
    lastPlace_ = now;
    hasFingerMoved_ = true;
}

void ScrollView::EndDrag(PointerEvent&) {
    isDragged_ = false;
}

void ScrollView::Wheel(float notches) {
    constexpr float NOTCH = 300;  // units
    if (isDragged_) return;
    speed_ = {};
    // Several notches add up, and Glide works the sum off. Turning up, a positive count, lowers
    // the content and shows what is above.
    wheelWay_ += vertical ? Vec2{0, -notches * NOTCH} : Vec2{notches * NOTCH, 0};
}

void ScrollView::Glide(float seconds) {
    if (wheelWay_ != Vec2{}) {
        // At 1/60 second a fifth of the rest: of 300 units first 60, then 48. Once 0.1 or less
        // remains, it goes in one step, as the rest would otherwise never end.
        const Vec2 step = wheelWay_.Length() > NEAR ? wheelWay_ * std::min(1.0f, SPRING * seconds) : wheelWay_;
        wheelWay_ -= step;
        MoveContent(step);
        // The wheel stops hard at the ends, for Spring as well, and forgets the way that is left.
        if (const Vec2 past = edge == ScrollEdge::Free ? Vec2{} : Overshoot(); past != Vec2{}) {
            MoveContent(-past);
            wheelWay_ = {};
        }
        return;
    }
    const Vec2 past = edge == ScrollEdge::Free ? Vec2{} : Overshoot();
    if (past == Vec2{} && speed_ == Vec2{}) return;
    // Each axis by itself: one may spring back while the other still glides. The limit of 1 keeps
    // a long frame from carrying the spring beyond the edge.
    const auto axis = [&](float past, float& speed) {
        if (past != 0) {
            speed = 0;
            if (edge == ScrollEdge::Stop || std::abs(past) < NEAR) return -past;
            return -past * std::min(1.0f, SPRING * seconds);
        }
        if (!glides || std::abs(speed) < SLOWEST) return speed = 0;
        // A power of the time, so the frame rate does not matter: 1000 units a second are 135
        // after one second.
        speed *= std::pow(KEPT_AFTER_A_SECOND, seconds);
        return speed * seconds;
    };
    const float x = axis(past.x, speed_.x), y = axis(past.y, speed_.y);
    MoveContent({x, y});
}

void ScrollView::MoveContent(Vec2 by) {
    if (by != Vec2{}) content->SetAnchoredPosition(content->AnchoredPosition() + by);
}

void ScrollView::Shift(Vec2 by) {
    MoveContent(by);
    // The start of the drag moves along, or the next Drag would undo the shift; so does the last
    // place, or the shift would count as speed.
    contentFrom_ += by;
    lastPlace_ += by;
}

Ref<UiRect> ScrollView::View() const {
    const Ref<Object> parent = content->object().Parent();
    return parent ? parent->Get<UiRect>() : nullptr;
}

Vec2 ScrollView::ViewSize() const {
    const Ref<UiRect> view = View();
    return view ? view->Size() : Vec2{};
}

// In the view's own units, with the content's scale but no rotation. A view 500 wide over a
// content of 1200 at its left end gives left 0 and right -700; the sum is always view less
// content.
ScrollView::Gaps ScrollView::FindGaps() const {
    const Ref<UiRect> view = View();
    if (!view) return {};
    const Rect outer = view->Local(), inner = content->Local();
    const Vec3 place = content->transform().LocalPosition(), scale = content->transform().LocalScale();
    return {place.x + inner.x * scale.x - outer.x, outer.xMax() - place.x - inner.xMax() * scale.x,
            place.y + inner.y * scale.y - outer.y, outer.yMax() - place.y - inner.yMax() * scale.y};
}

Vec2 ScrollView::Overshoot() const {
    const Gaps gaps = FindGaps();
    // Content that is smaller than the view rests at its left or upper edge.
    const auto past = [](float start, float end) {
        // A sum of 0 or more means that everything fits. The whole gap at the start is then too
        // much, which brings the content to the left or upper edge.
        if (start + end >= 0) return start;
        return start > 0 ? start : end > 0 ? -end : 0.0f;
    };
    // Vertically the top is the start, and the sign turns because y grows upwards: a gap above is
    // closed by moving up.
    return {horizontal ? past(gaps.left, gaps.right) : 0, vertical ? -past(gaps.top, gaps.bottom) : 0};
}

bool ScrollView::Follows(Vec2 way) const {
    const bool isUpright = std::abs(way.y) > std::abs(way.x);
    if (!content || !IsEnabled() || !(isUpright ? vertical : horizontal)) return false;
    const Gaps gaps = FindGaps();
    // A finger going up reveals what is hidden below, one going right what is hidden at the left.
    const float gap = isUpright ? (way.y > 0 ? gaps.bottom : gaps.top) : (way.x > 0 ? gaps.left : gaps.right);
    return gap < -NEAR || speed_ != Vec2{} || Overshoot() != Vec2{};
}

Vec2 ScrollView::Position() const {
    if (!content) return {0, 1};
    const Gaps gaps = FindGaps();
    constexpr float TOUCHING = 0.01f;
    const auto fraction = [](float start, float end, float whenSmall) {
        // Content that fits reports 0 across and 1 upright, matching the edges where Overshoot
        // lets it rest.
        if (start + end >= -TOUCHING) return whenSmall;
        if (std::abs(start) < TOUCHING) return 0.0f;
        if (std::abs(end) < TOUCHING) return 1.0f;
        // With 175 hidden at the left and 525 at the right this is 0.25. Past an end it leaves the
        // range from 0 to 1.
        return start / (start + end);
    };
    return {fraction(gaps.left, gaps.right, 0), fraction(gaps.bottom, gaps.top, 1)};
}

void ScrollView::SetPosition(Vec2 position) {
    if (!content) return;
    Stop();
    const Gaps gaps = FindGaps();
    const float hiddenX = gaps.left + gaps.right, hiddenY = gaps.bottom + gaps.top;
    // The reverse of Position: 0.25 of -700, less a left gap of 0, moves by -175. An axis with
    // nothing hidden stays. The listeners hear of it in the next StepAll.
    MoveContent(
        {hiddenX < 0 ? position.x * hiddenX - gaps.left : 0, hiddenY < 0 ? position.y * hiddenY - gaps.bottom : 0});
}

void ScrollView::ShowBar() {
    const Gaps gaps = FindGaps();
    const Vec2 view = ViewSize();
    const auto show = [](UiRect* bar, float before, float length, float after, bool isHorizontal) {
        if (bar == nullptr) return;
        const float hidden = std::max(0.0f, -before - after);
        if (const Ref<Object> track = bar->object().Parent()) track->SetActive(hidden > LEAST_TO_SCROLL);
        // For 500 seen of 1200 the bar takes 0.42 of its track. Its start runs over what the bar
        // leaves free, so it meets the track's end exactly even at the shortest length.
        const float share = std::max(SHORTEST_BAR, length / std::max(1.0f, length + hidden));
        const float from = hidden > 0 ? -before / hidden * (1 - share) : 0;
        Vec2 min = bar->AnchorMin(), max = bar->AnchorMax();
        (isHorizontal ? min.x : min.y) = Clamp01(from);
        (isHorizontal ? max.x : max.y) = Clamp01(from + share);
        if (min != bar->AnchorMin() || max != bar->AnchorMax()) bar->SetAnchors(min, max);
    };
    show(horizontalBar_.get(), gaps.left, view.x, gaps.right, true);
    show(verticalBar_.get(), gaps.bottom, view.y, gaps.top, false);
}

// ---- pages

Pager::Pager() {
    horizontal = true;
    vertical = false;
}

void Pager::Describe(Fields& f) {
    ScrollView::Describe(f);
    f("page", page_);
    f.Operation("Next", [this] { Next(); });
    f.Operation("Previous", [this] { Previous(); });
}

// Gathered afresh on each call, so pages added or switched off count at once. The result is one
// shared vector: the next call of Pages, also through PageCount, Page or WayTo, overwrites it.
const std::vector<UiRect*>& Pager::Pages() const {
    pages_.clear();
    if (content)
        for (Object* child : content->object().Children())
            if (child->IsActiveSelf())
                if (UiRect* rect = child->Get<UiRect>().get()) pages_.push_back(rect);
    return pages_;
}

int Pager::PageCount() const {
    return int(Pages().size());
}

int Pager::Page() const {
    // Clamped on reading as well, since pages may have gone since page_ was set; with none it is
    // 0.
    return std::clamp(page_, 0, std::max(0, PageCount() - 1));
}

void Pager::GoTo(int page, bool atOnce) {
    const int before = Page();
    page_ = std::clamp(page, 0, std::max(0, PageCount() - 1));
    // Also for the same page, so that a content dragged a little way returns to it.
    isMoving_ = true;
    if (atOnce && content) MoveContent(WayTo(page_));
    if (page_ != before) pageChanged(page_);
}

void Pager::Next() {
    GoTo(PageCount() > 0 ? (Page() + 1) % PageCount() : 0);
}
void Pager::Previous() {
    // Adding the count first keeps the remainder from going negative: from page 0 of 3 it leads to
    // 2.
    GoTo(PageCount() > 0 ? (Page() + PageCount() - 1) % PageCount() : 0);
}

// From the page's middle to the view's.
Vec2 Pager::WayTo(int page) const {
    const std::vector<UiRect*>& pages = Pages();
    if (page < 0 || page >= int(pages.size())) return {};
    const UiRect& rect = *pages[size_t(page)];
    const Gaps gaps = FindGaps();
    const Vec2 view = ViewSize(), scale = content->transform().LocalScale().xy();
    const Vec2 middle = rect.transform().LocalPosition().xy() + rect.Local().Center();
    const Rect inner = content->Local();
    // Half the view less the place of the page's middle in the view. In a view of 500 with a left
    // gap of 0, a middle at 750 gives -500.
    return {horizontal ? view.x / 2 - gaps.left - (middle.x - inner.x) * scale.x : 0,
            vertical ? view.y / 2 - gaps.bottom - (middle.y - inner.y) * scale.y : 0};
}

void Pager::BeginDrag(PointerEvent& event) {
    ScrollView::BeginDrag(event);
    isMoving_ = false;
}

void Pager::EndDrag(PointerEvent& event) {
    ScrollView::EndDrag(event);
    movedByTouch_ = true;
    // The sign makes a negative speed mean forwards in both directions, as later pages lie to the
    // right or below.
    const float speed = horizontal ? speed_.x : -speed_.y;
    int nearest = 0;
    for (int i = 0, count = PageCount(); i < count; ++i)
        if (WayTo(i).LengthSquared() < WayTo(nearest).LengthSquared()) nearest = i;
    // A quick flick turns the page even if the finger went less than half of it. If the drag has
    // already reached another page, the speed adds nothing. GoTo clamps what runs past the ends.
    if (nearest == Page() && std::abs(speed) > FLICK) nearest += speed < 0 ? 1 : -1;
    GoTo(nearest);
}

void Pager::Wheel(float notches) {
    // Parts of a notch add up: three times 0.4 turn one page, and the surplus is dropped. Unlike
    // Next, this does not run round from the last page to the first.
    notches_ += notches;
    if (std::abs(notches_) < 1 || IsDragged()) return;
    GoTo(std::max(0, Page() + (notches_ < 0 ? 1 : -1)));
    notches_ = 0;
}

void Pager::Glide(float seconds) {
    if (!isMoving_) return;
    // The throw has served its purpose in EndDrag; from here on only the distance to the page
    // counts.
    speed_ = {};
    // Also after it has arrived: the pages may be laid out only later.
    const Vec2 way = WayTo(Page());
    if (way.Length() < 0.01f) return;
    MoveContent(way.Length() >= NEAR ? way * std::min(1.0f, SPRING * seconds) : way);
}
