/*
 * Runs tweens on one card and checks its place, its scale and the callbacks that were told. Say
 * makes a callback that notes a word and the frame in which it ran, so one string shows order and
 * time together. At 60 frames a second, 0.1 s are six steps of Run.
 */
#include "engine/core/Tween.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/core/World.h"

namespace {
struct TweenTest : testing::Test {
    const Ref<Object> card = Object::Create("card");
    std::string told;
    std::function<void()> Say(const char* what) {
        return [this, what] { told += (told.empty() ? "" : " ") + std::string(what) + std::to_string(World::Frame()); };
    }
    void Run(int frames) {
        for (int i = 0; i < frames; ++i) World::Step();
    }
    float X() const { return card->transform.LocalPosition().x; }
    void TearDown() override { World::Clear(); }
};
}  // namespace

TEST_F(TweenTest, ReadsItsStartAfterItsDelayAndEndsExactly) {
    const Tween move =
        Tween::LocalMoveX(card, 10, 0.1f).Delay(0.1f).Ease(Ease::Linear).OnStart(Say("start")).Then(Say("end"));
    Run(5);
    // Moved during the delay, so the tween must start from 4 and not from 0. At frame 9 it is
    // halfway: 4 + 0.5 * (10 - 4) = 7. An inactive card is moved all the same, and y is left
    // alone.
    card->transform.SetLocalPosition({4, 1});
    card->SetActive(false);
    Run(4);
    EXPECT_NEAR(X(), 7, 1e-4f);
    EXPECT_EQ(card->transform.LocalPosition().y, 1);
    Run(3);
    EXPECT_EQ(X(), 10);
    EXPECT_FALSE(move.IsRunning());
    EXPECT_EQ(told, "start6 end12");
}

TEST_F(TweenTest, DropAndComplete) {
    const Tween first = Tween::LocalMoveX(card, 10, 1).Then(Say("end")).OnKill(Say("kill"));
    Run(10);
    const float x = X();
    // Drop leaves the card where it is and calls OnKill but not Then.
    first.Drop();
    Run(2);
    EXPECT_EQ(X(), x);
    EXPECT_EQ(told, "kill10");

    // Out of its delay; the completion sees a finished tween and completes one that completes this one.
    told.clear();
    // Declared before either is made, because each completion refers to the other.
    Tween one, two;
    one = Tween::LocalMoveX(card, 20, 1).Delay(1).Then([&] {
        Say("one")();
        EXPECT_FALSE(one.IsRunning());
        two.Complete();
    });
    two = Tween::Scale(card, 3, 1).Then([&] {
        Say("two")();
        one.Complete();
    });
    // one tells, completes two, and two completes one again. By then one counts as finished, so
    // the circle ends and each is told once.
    one.Complete();
    EXPECT_EQ(X(), 20);
    EXPECT_EQ(card->transform.LocalScale().x, 3);
    EXPECT_EQ(told, "one12 two12");

    const Tween endless = Tween::LocalMoveX(card, 0, 1).Loops(-1, Loop::BackAndForth).Then(Say("never"));
    Run(10);
    Tween::CompleteGroup("");
    EXPECT_TRUE(endless.IsRunning());
    // An endless tween has no end to reach, so completing it just stops it, without its Then.
    endless.Complete();
    EXPECT_FALSE(endless.IsRunning());
    EXPECT_EQ(told, "one12 two12");
}

TEST_F(TweenTest, TargetsAreToldApart) {
    const Tween move = Tween::LocalMoveX(card, 10, 1);
    const Tween free = Tween::Value(0, 1, 1, [](float) {}).Of(*card);
    // The move belongs to the card's transform and the free tween to the card itself, so only the
    // second is dropped.
    Tween::DropAll(*card);
    EXPECT_TRUE(move.IsRunning() && !free.IsRunning());
    EXPECT_TRUE(Tween::AnyOn(card->transform));
    Tween::CompleteAll(card->transform);
    EXPECT_EQ(X(), 10);

    Tween::LocalMoveX(card, 0, 0.1f).Then(Say("never"));
    // A tween whose target is destroyed ends without being completed.
    card->Destroy();
    Run(10);
    EXPECT_EQ(told, "");
}

TEST_F(TweenTest, Loops) {
    struct Case {
        const char* name;
        Loop loop;
        // After 15 frames the second round is half done: Restart is at 5 again, BackAndForth is at
        // 5 on its way down, and Incremental is at 10 + 5. The third round of BackAndForth goes up
        // again and so ends at 10.
        float after15, end;  // three rounds of 10 frames from 0 to 10
    };
    for (const Case& c : {Case{"restart", Loop::Restart, 5, 10}, Case{"back and forth", Loop::BackAndForth, 5, 10},
                          Case{"incremental", Loop::Incremental, 15, 30}}) {
        card->transform.SetLocalPosition({});
        Tween::LocalMoveX(card, 10, 10.0f / 60).Ease(Ease::Linear).Loops(3, c.loop);
        Run(15);
        EXPECT_NEAR(X(), c.after15, 0.01f) << c.name;
        Run(20);
        EXPECT_NEAR(X(), c.end, 0.01f) << c.name;
    }
}

TEST_F(TweenTest, PunchesAndShakesEndWhereTheyBegan) {
    card->transform.SetLocalPosition({1, 2});
    Tween::PunchScale(card, {0.5f, 0.5f, 0}, 0.15f, 1, 0);
    Tween::ShakePosition(card, 0.5f, {10, 10});
    float widest = 1, farthest = 0;
    // 40 frames outlast the longer of the two, which takes 30. The start values must then be back
    // exactly, not nearly.
    for (int i = 0; i < 40; ++i) {
        Run(1);
        EXPECT_GE(card->transform.LocalScale().x, 1) << "elasticity 0 swings to one side only";
        widest = std::max(widest, card->transform.LocalScale().x);
        farthest = std::max(farthest, Distance(card->transform.LocalPosition().xy(), Vec2{1, 2}));
    }
    EXPECT_GT(widest, 1.3f);
    EXPECT_GT(farthest, 3);
    EXPECT_EQ(card->transform.LocalScale(), Vec3(1, 1, 1));
    EXPECT_EQ(card->transform.LocalPosition(), Vec3(1, 2));
}

TEST_F(TweenTest, ASequenceKeepsItsTimes) {
    const auto move = [&](float to, float seconds) { return Tween::LocalMoveX(card, to, seconds).Ease(Ease::Linear); };
    const Tween all = Sequence()
                          .Append(move(6, 0.1f).Then(Say("a")))
                          .Join(Tween::Scale(card, 2, 0.2f).Then(Say("b")))  // the longer one sets the end
                          .Interval(0.1f)
                          .Call(Say("c"))
                          .Append(move(0, 0.1f).Delay(0.1f).Then(Say("d")))  // its delay counts
                          .Insert(0.05f, Tween::Rotate(card, 90, 0.05f).Then(Say("e")))
                          .Start()
                          .Loops(2)
                          .Then(Say("end"));
    Run(3);
    EXPECT_NEAR(X(), 3, 0.01f);
    Run(27);
    // The join ends at frame 12 and the interval at 18; six frames of delay and six of movement
    // then give 30. e is inserted at 3 and lasts 3, so it ends at 6.
    EXPECT_EQ(told, "a6 e6 b12 c18 d30");
    Run(3);
    EXPECT_NEAR(X(), 3, 0.01f) << "the second round begins where the first did";
    all.Complete();
    EXPECT_EQ(X(), 0);
    // The rest of the round is told at once, in the order in which the parts begin: b comes before
    // e, although e ends sooner.
    EXPECT_EQ(told, "a6 e6 b12 c18 d30 a33 b33 e33 c33 d33 end33");

    told.clear();
    Sequence().Append(move(6, 0.1f)).Call(Say("never"));
    card->Destroy();
    Run(20);
    EXPECT_EQ(told, "") << "a sequence ends with the last target of its parts";
}
