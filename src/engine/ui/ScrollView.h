// A window onto something larger that the finger moves. The content hangs directly below the part that shows it.
#pragma once

#include "engine/core/Event.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"

enum class ScrollEdge { Spring, Stop, Free };  // what happens past the ends
template <>
struct EnumNames<ScrollEdge> {
    static std::span<const EnumName> All();
};

class ScrollView : public UiPart, public PointerHandler {
public:
    void Describe(Fields& f) override;
    void Created() override { rect(); }
    void Enabled() override;
    void Disabled() override;
    bool Handles(PointerKind kind) const override;
    void OnPointer(PointerEvent& event) override;

    Ref<UiRect> content;
    bool horizontal = false, vertical = true;
    bool glides = true;  // goes on after the finger has left
    ScrollEdge edge = ScrollEdge::Spring;

    // 0 left, 1 right; vertically 0 bottom, 1 top. At rest exactly 0 and 1 at the ends.
    Vec2 Position() const;
    void SetPosition(Vec2 position);
    void SetHorizontal(float position) { SetPosition({position, Position().y}); }
    void SetVertical(float position) { SetPosition({Position().x, position}); }
    Event<Vec2> changed;  // by the finger, by code, by a new size

    void Shift(Vec2 by);  // the content, under a finger too: it has changed its size before what is seen

    bool IsDragged() const { return isDragged_; }
    bool Follows(Vec2 way) const;  // a finger that moves so: there is more to be seen, or it has not come to rest
    void Stop() { speed_ = wheelWay_ = {}; }

    static void StepAll(float seconds);  // part of every frame

protected:
    virtual void BeginDrag(PointerEvent& event);
    virtual void EndDrag(PointerEvent& event);
    virtual void Glide(float seconds);
    virtual void Wheel(float notches);
    void MoveContent(Vec2 by);
    Vec2 speed_;  // units a second

    // How far the content's edges stand within the view's: above 0 there is a gap.
    struct Gaps {
        float left, right, bottom, top;
    };
    Gaps FindGaps() const;
    Vec2 ViewSize() const;

private:
    Ref<UiRect> View() const;  // what shows the content
    void Drag(const PointerEvent& event);
    void ShowBar();
    Vec2 Overshoot() const;  // how far it stands past its ends: what the spring takes back

    bool isDragged_ = false, hasFingerMoved_ = false;  // the second: in this frame
    Vec2 dragFrom_, contentFrom_, lastPlace_;
    Vec2 wheelWay_;  // that the content has still to go
    Vec2 told_{-1, -1};
    std::vector<Binding> onChange_;
    Ref<UiRect> horizontalBar_, verticalBar_;  // their anchors show the part that is seen
};

// Scrolls from page to page: each active child of the content is one.
class Pager : public ScrollView {
public:
    Pager();
    void Describe(Fields& f) override;

    int PageCount() const;
    int Page() const;                          // where it was sent, also while it still glides
    void GoTo(int page, bool atOnce = false);  // a page past the end is the last one
    void Next();                               // from the last to the first
    void Previous();
    Event<int> pageChanged;
    bool WasMovedByTouch() const { return movedByTouch_; }
    void ForgetTouch() { movedByTouch_ = false; }
    Vec2 WayTo(int page) const;  // how far the content has to move

protected:
    void BeginDrag(PointerEvent& event) override;
    void EndDrag(PointerEvent& event) override;
    void Glide(float seconds) override;
    void Wheel(float notches) override;

private:
    const std::vector<UiRect*>& Pages() const;

    mutable std::vector<UiRect*> pages_;
    int page_ = 0;
    float notches_ = 0;  // of the wheel, that have not turned a page yet
    bool isMoving_ = true, movedByTouch_ = false;
};
