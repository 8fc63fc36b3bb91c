/*
 * Plays real animations on a unit and checks what listeners hear, how poses blend and when art
 * leaves memory. The fixture shows a swordman and writes what its skeleton tells into heard, in
 * the order in which it comes; tests set animations, step the World with Run and compare.
 * Completed means that an animation has reached its end, ended that another has taken its place,
 * and keyed is an event within it. Later tests cover bone followers, the memory of atlases, and
 * clips that play as effects.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/draw/SkeletonRenderer.h"
#include "engine/draw/SpriteRenderer.h"

namespace {

class SkeletonTest : public testing::Test {
protected:
    void SetUp() override {
        // The look comes first, then the listeners on its skeleton. Key events are written down by
        // their bare name, the others with "complete" or "end" before the animation's name.
        unit->Show("swordman", "blue");
        unit->skeleton.completed.Add(
            [this](const TrackEntry& entry) { heard.push_back("complete " + std::string(entry.Name())); });
        unit->skeleton.ended.Add(
            [this](const TrackEntry& entry) { heard.push_back("end " + std::string(entry.Name())); });
        unit->skeleton.keyed.Add([this](const TrackEntry&, std::string_view event) { heard.emplace_back(event); });
    }
    void TearDown() override { World::Clear(); }
    void Run(float seconds) {
        // Rounded to the nearest whole number of frames.
        for (int i = 0; i < int(seconds / FRAME_SECONDS + 0.5f); ++i) World::Step();
    }
    // The bone is not checked, so it must exist in the look that is shown.
    float Angle(const char* bone) const { return unit->skeleton.FindBone(bone)->local[size_t(BoneValue::Angle)]; }

    Ref<SkeletonRenderer> unit = Object::Create("unit")->Add<SkeletonRenderer>();
    std::vector<std::string> heard;
};

TEST_F(SkeletonTest, TellsWhatHappensInOrder) {
    unit->SetAnimation("anim_attack_1", false);
    // Long enough for the blow to finish, yet "end" comes only when the run replaces it. The run
    // itself completes at 0.5 s and 1.0 s and is still playing at 1.2 s, so it has no "end".
    Run(1.5f);
    unit->SetAnimation("anim_run", true);
    Run(1.2f);  // a run takes 0.5 s
    EXPECT_THAT(heard, testing::ElementsAre("deal_damage", "complete anim_attack_1", "end anim_attack_1",
                                            "complete anim_run", "complete anim_run"));
}

TEST_F(SkeletonTest, AHandlerMaySetAnimationsAndPoolTheUnit) {
    const ListenerKey key = unit->skeleton.completed.Add([this](const TrackEntry& entry) {
        // Sets an animation from within the callback of the one that has just completed. The entry
        // that is being told about must last until its own "end", which is heard afterwards.
        if (entry.Name() == "anim_attack_1") unit->SetAnimation("anim_stand", true);
    });
    unit->SetAnimation("anim_attack_1", false);  // 1.13 s
    Run(1.3f);
    EXPECT_EQ(unit->skeleton.Current()->Name(), "anim_stand");
    EXPECT_EQ(heard.back(), "end anim_attack_1");

    // Otherwise the first handler would still be there to start standing again in the second half.
    unit->skeleton.completed.Remove(key);
    unit->skeleton.keyed.Add([this](const TrackEntry&, std::string_view) { unit->object().SetActive(false); });
    // At 100 times the speed 1.13 s pass in about 0.011 s. The handler makes the unit inactive at
    // the blow, so the "complete" that is due in the same frame must not come any more.
    unit->SetAnimation("anim_attack_1", false).timeScale = 100;  // the blow and the end fall into one frame
    // Cleared after SetAnimation, and yet "end anim_stand" is expected: it is told in the next
    // step and not by SetAnimation itself.
    heard.clear();
    Run(0.1f);
    EXPECT_THAT(heard, testing::ElementsAre("end anim_stand", "deal_damage"));
}

TEST_F(SkeletonTest, AFinishedAnimationHoldsAndAnUnknownOneChangesNothing) {
    std::vector<std::string> logged;
    const Log::SinkGuard guard([&](LogLevel, std::string_view line) { logged.emplace_back(line); });
    unit->SetAnimation("anim_attack_1", false);
    Run(2);
    const float held = Angle("arm_near");
    // An unknown name still yields an entry that can be written to, so callers may chain without a
    // check. What is set on it must not reach the animation that stays current.
    unit->SetAnimation("anim_dance", true).timeScale = 0;
    Run(1);
    EXPECT_EQ(unit->skeleton.Current()->Name(), "anim_attack_1");
    EXPECT_TRUE(unit->skeleton.Current()->IsComplete());
    EXPECT_EQ(Angle("arm_near"), held);
    // One line for the unknown name, whatever its level, and none for each frame that follows.
    EXPECT_EQ(logged.size(), 1u);
}

// The blow leaves the arm more than a whole turn away from where standing begins.
TEST_F(SkeletonTest, CrossFadesTurnTheShortWay) {
    unit->SetAnimation("anim_attack_1", false);
    Run(2);
    unit->SetAnimation("anim_stand", true);
    float before = Angle("arm_near"), turned = 0;
    for (int i = 0; i < 12; ++i) {
        World::Step();
        // remainder brings the difference into -180 to 180, so a step from 350 to 0 counts as 10
        // degrees. The sum is the way that the arm really goes, and not just the distance between
        // start and end.
        turned += std::abs(std::remainder(Angle("arm_near") - before, 360.0f));
        before = Angle("arm_near");
    }
    EXPECT_LT(turned, 20);

    // No fading, so atOnce is the pure pose one step into the victory. The same animation is then
    // begun again with its fade set far ahead, and a fade that is over must give the same pose.
    unit->SetAnimation("anim_attack_1", false).mixDuration = 0;
    World::Step();
    unit->SetAnimation("anim_victory", true).mixDuration = 0;
    World::Step();
    const float atOnce = Angle("arm_near");
    unit->SetAnimation("anim_victory", true);
    unit->skeleton.Current()->mixTime = 1;
    World::Step();
    EXPECT_NEAR(Angle("arm_near"), atOnce, 0.01f);
}

TEST_F(SkeletonTest, ListenersSurviveANewSkin) {
    unit->SetAnimation("anim_attack_1", false);
    Run(0.1f);
    // Both changes come in the middle of the blow, first to another skin and then to another kind
    // of unit. The animation goes on from where it was, so its event and its completion are each
    // heard once.
    unit->Show("swordman", "red+golden");
    unit->Show("lancer", "red");
    Run(1.5f);
    EXPECT_THAT(heard, testing::ElementsAre("deal_damage", "complete anim_attack_1"));
}

TEST_F(SkeletonTest, ThreeTimeScalesMultiply) {
    struct Case {
        float entry, component, skeleton, expected;
    };
    // Expected is 0.1 s times the product of the three: 2 * 2 * 0.5 = 2 gives 0.2, and a single 0
    // stops the time however large the others are.
    constexpr Case CASES[] = {{1, 1, 1, 0.1f}, {2, 1, 1, 0.2f}, {2, 2, 0.5f, 0.2f}, {1, 8, 0, 0}};
    for (const Case& c : CASES) {
        // Setting the same animation again begins at time 0, so the cases do not add up.
        TrackEntry& entry = unit->SetAnimation("anim_stand", true);
        entry.timeScale = c.entry;
        unit->timeScale = c.component;
        unit->skeleton.timeScale = c.skeleton;
        Run(0.1f);
        EXPECT_NEAR(unit->skeleton.Current()->trackTime, c.expected, 0.001f);
    }
}

TEST_F(SkeletonTest, ALoopKeepsItsPaceForDays) {
    TrackEntry& run = unit->SetAnimation("anim_run", true);
    // Eight days are 691200 s, where neighbouring float values lie 0.0625 s apart; adding small
    // frame times to such a number would lose the pace. Ten seconds of a run of 0.5 s should still
    // complete about 20 times.
    run.trackTime = 8 * 24 * 3600;
    Run(10);
    EXPECT_NEAR(double(heard.size()), 10 / run.Length(), 1);
}

TEST_F(SkeletonTest, QueuedAnimationsFollowOneAnother) {
    unit->SetAnimation("anim_attack_1", false);
    unit->skeleton.QueueAnimation("anim_attack_2", false);
    unit->skeleton.QueueAnimation("anim_stand", true);
    // The first blow takes 1.13 s, so after 1.3 s the second is on, and after 2.6 s that is over
    // as well.
    Run(1.3f);
    EXPECT_EQ(unit->skeleton.Current()->Name(), "anim_attack_2");
    Run(1.3f);
    EXPECT_EQ(unit->skeleton.Current()->Name(), "anim_stand");
}

TEST_F(SkeletonTest, ThingsHangOnBones) {
    unit->transform().SetPosition({3, 1});
    // Mirrored, so that a follower that ignored the scale would hang on the wrong side: a bone at
    // x 0.1 belongs at 3 - 0.1 = 2.9.
    unit->transform().SetScale({-1, 1, 1});
    const Ref<Object> lamp = Object::Create("lamp", &unit->object());
    lamp->Add<BoneFollower>()->bone = "head";
    unit->SetAnimation("anim_run", true);
    Run(0.3f);
    // BonePosition counts from the unit, hence ToWorld; Bounds below is already in the world.
    const Vec2 bone = *unit->BonePosition("head"), expected = unit->transform().ToWorld(bone);
    EXPECT_NEAR(lamp->transform.Position().x, expected.x, 1e-4f);
    EXPECT_NEAR(lamp->transform.Position().y, expected.y, 1e-4f);
    EXPECT_GT(bone.y, 0.2f);  // world units, upright
    EXPECT_FALSE(unit->BonePosition("wheel"));
    const Rect bounds = unit->Bounds();
    EXPECT_TRUE(bounds.Contains(expected));
    EXPECT_NEAR(bounds.height, 0.95f, 0.2f);
}

TEST_F(SkeletonTest, LooksThatNobodyWearsLeaveTheMemory) {
    Atlas::DropUnused();  // of earlier tests
    const size_t before = Atlas::Bytes();
    std::shared_ptr<const Atlas> field = Atlas::Load("art/fields/field_iceberg_left");
    ASSERT_NE(field, nullptr);
    // The pointer in field is what keeps the atlas: with it DropUnused must leave the bytes alone,
    // and once it is null the same call frees them.
    Atlas::DropUnused();
    EXPECT_GT(Atlas::Bytes(), before + 5'000'000);
    field = nullptr;
    Atlas::DropUnused();
    EXPECT_EQ(Atlas::Bytes(), before);
    EXPECT_GT(unit->Bounds().height, 0.5f);  // those that are worn stay
}

TEST_F(SkeletonTest, SceneryLeavesTheMemoryWithItsLastObject) {
    Atlas::DropUnused();
    const size_t before = Atlas::Bytes();
    const Ref<Object> field = Object::Create("field");
    field->Add<SpriteRenderer>()->SetSprite("field_marshland_left");
    Atlas::DropUnused();
    EXPECT_GT(Atlas::Bytes(), before + 5'000'000);
    field->Destroy();
    // The World gets a step to let go of the destroyed object before unused art is dropped. The
    // Ref is still in scope and must not hold the picture in memory.
    World::Step();
    Atlas::DropUnused();
    EXPECT_EQ(Atlas::Bytes(), before);
}

// The same operations as for particles.
TEST_F(SkeletonTest, ClipsPlayAsEffects) {
    const Ref<ClipEffect> burst = Object::Create("burst")->Add<ClipEffect>(),
                          fire = Object::Create("fire")->Add<ClipEffect>();
    burst->clip = "castle_shot_explosion";
    fire->clip = "helicopterrain";
    fire->animation = "anim_loop";
    fire->ending = "anim_end";
    fire->loop = true;
    for (const Ref<ClipEffect>& effect : {burst, fire}) {
        // The clip and its animations are chosen before Created and Restart, so both already see
        // them.
        effect->Created();
        effect->Restart();
        EXPECT_TRUE(effect->IsPlaying());
    }
    Run(burst->Length() + 0.1f);
    EXPECT_FALSE(burst->IsAlive());
    EXPECT_TRUE(fire->IsPlaying());
    // A loop goes on until it is stopped, and then its ending is played: meanwhile the effect no
    // longer plays but is still alive. The burst has no loop and is over after its own length.
    fire->Stop();
    Run(0.1f);
    EXPECT_FALSE(fire->IsPlaying());
    EXPECT_TRUE(fire->IsAlive());  // burns down
    Run(3);
    EXPECT_FALSE(fire->IsAlive());
}

}  // namespace
