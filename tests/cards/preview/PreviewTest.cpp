/*
 * Plays the animated card previews on a bare stage, without menu or dialogs, and steps the world
 * by hand to see what the units, dummies and shots do. The fixture creates the host, which
 * replaces its current clip whenever another card is displayed; the tests reach through it to the
 * clip's units, dummies and effects. They look mainly for things that only show over time: attacks
 * that stop, loops that double, shots that pile up and old clips that stay behind.
 */
#include "cards/preview/ClipReviewController.h"
#include "cards/preview/ClipSpineReviewController.h"
#include "cards/preview/PreviewShot.h"
#include "cards/preview/SpriteClip.h"
#include "design/Cards.h"
#include "design/NewPlayer.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"

namespace {

using enum SOLDIER_RACE;
using enum SOLDIER_CLASS;

// The stage is created from its template under a canvas of its own, and the host found in it is
// shared by the helpers. Count and IsDummyStruckWithin need a clip to be on display already.
struct Preview : NewPlayer {
    Preview() {
        const Ref<Object> screen = Object::Create("screen");
        screen->Add<Canvas>();
        host = Instantiate(Template::Find("PreviewStage"), screen)->GetInChildren<ClipReviewController>();
    }
    // Steps whole frames at 60 a second and cuts off the rest: 0.02 seconds give 1.2 and so one
    // frame, and a gap of 0 steps nothing.
    static void Wait(float seconds) {
        for (int frame = 0; frame < int(seconds * 60); ++frame) World::Step();
    }
    // How often the first unit ends an animation of that name meanwhile.
    int Count(std::string_view animation, float seconds) const {
        int count = 0;
        ::Skeleton& skeleton = host->Clip_GC->Units().front().SkeGraphic->skeleton;
        const ListenerKey key =
            skeleton.completed.Add([&](const TrackEntry& entry) { count += entry.Name() == animation; });
        Wait(seconds);
        // The listener refers to the local counter, so it must be gone before this method returns.
        skeleton.completed.Remove(key);
        return count;
    }
    // A dummy flinches, or is moved.
    bool IsDummyStruckWithin(float seconds) const {
        // Only the first dummy is watched, and its place is taken at the start, so a dummy that
        // was moved earlier does not count as struck.
        const ReviewSkeleton& first = host->Clip_GC->Dummies().front();
        const Vec3 place = first.object().transform.Position();
        for (int frame = 0; frame < int(seconds * 60); ++frame) {
            World::Step();
            if (first.Plays(DUMMY_ANIMATION_NAME::INJURED) || first.object().transform.Position() != place) return true;
        }
        return false;
    }

    Ref<ClipReviewController> host;
};

// Runs through the cards one after another on the same host and collects the errors logged
// meanwhile, so a missing animation or skin that is merely logged fails the test as well.
TEST_F(Preview, EveryCardKeepsStrikingInEachOfItsSkins) {
    std::vector<std::string> errors;
    const Log::SinkGuard log([&](LogLevel level, std::string_view line) {
        if (level == LogLevel::Error) errors.emplace_back(line);
    });
    Cards cards = ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS;
    cards.insert(cards.end(), {{Human, Bandit},
                               {Undead, Void},
                               {Undead, Core},
                               {Undead, Prism},
                               {Spell, FrozenField},
                               {Tower, BallistaTower}});
    for (const CharacterSoldierKind& card : cards) {
        SCOPED_TRACE(NameOf(card.SoldierClass));
        host->DisplayReview(card);
        ASSERT_TRUE(host->Clip_GC);
        // The strike is looked for only after 12 seconds, to catch previews that attack at first
        // and then fall still. By then spent shots must have been removed too.
        Wait(12);
        EXPECT_TRUE(IsDummyStruckWithin(6));
        EXPECT_LT(host->Clip_GC->Effects()->ChildCount(), 16u) << "shots pile up";
        // Spells and towers are left out of the skin checks.
        if (card.SoldierRace == Spell || card.SoldierRace == Tower) continue;

        for (const auto& [skin, look] : {std::pair(SOLDIER_SKIN_TYPE::Golden, "blue+golden"),
                                         std::pair(SOLDIER_SKIN_TYPE::Ultimate, "blue+ultimate")}) {
            host->ChangeSkin(skin, true);
            Wait(6);
            EXPECT_EQ(host->Clip_GC->Units().back().SkeGraphic->Look(), look);
            EXPECT_TRUE(IsDummyStruckWithin(6)) << look;
        }
    }
    EXPECT_EQ(errors, std::vector<std::string>());
}

// The requests follow each other at gaps from none to 0.7 seconds, so they hit the fading of the
// previous clip at different points. Whatever was asked for in between, one clip may be left after
// a second, fully visible.
TEST_F(Preview, HoweverFastCardsChangeOnlyTheLastOnePlays) {
    for (const float gap : {0.0f, 0.1f, 0.3f, 0.5f, 0.7f}) {
        host->DisplayReview({Elf, Treant});
        Wait(gap);
        host->StopReview();
        Wait(gap);
        host->DisplayReview({Orc, Axe});
        Wait(gap);
        host->DisplayReview({Human, Gunner});
        Wait(1);
        ASSERT_EQ(host->object().ChildCount(), 1u) << gap;
        EXPECT_EQ(host->Clip_GC->SoldierClass, Gunner);
        EXPECT_EQ(host->Clip_GC->Units().front().fade->alpha, 1);
    }
    // Stopping is not immediate; the last clip may take up to 0.6 seconds to go.
    host->StopReview();
    Wait(0.6f);
    EXPECT_EQ(host->object().ChildCount(), 0u);
}

// Compares the attacks in 20 undisturbed seconds with those in 20 seconds after several restarts.
// A loop that survived a restart would add its own attacks and raise the second count.
TEST_F(Preview, StartingAgainAddsNoSecondLoop) {
    host->DisplayReview({Human, Cavalry});
    const int calm = Count("anim_attack_review", 20);
    for (int i = 0; i < 5; ++i) {
        host->DisplayClipReviewAndResetAnim(true, nullptr, true);
        Wait(0.9f);
    }
    host->ChangeSkin(SOLDIER_SKIN_TYPE::Golden, true);
    host->DisplayClipReviewAndResetAnim(true, nullptr, true);
    // Without this, two counts of zero would pass as equal.
    EXPECT_GE(calm, 3);
    EXPECT_EQ(Count("anim_attack_review", 20), calm);
    EXPECT_EQ(host->Clip_GC->Units().front().SkeGraphic->Look(), "blue+golden");
}

TEST_F(Preview, TheBazookaReloadsAfterItsLastRocket) {
    host->DisplayReview({Orc, Bazooka});
    const ReviewSkeleton& unit = host->Clip_GC->Units().front();
    int rockets = 0;
    // Counts one frame at a time, since 0.02 seconds round down to a single step, and looks for
    // the reload in between. The limit of 1200 frames, or 20 seconds, ends the loop if it never
    // comes.
    for (int frame = 0; frame < 1200 && !unit.Plays("anim_reload"); ++frame)
        rockets += Count("anim_attack_review", 0.02f);
    EXPECT_EQ(rockets, 4);
}

// Waits up to 10 seconds for a second child among the effects, which is the missile at index 1,
// and expects its trail to be alive shortly afterwards.
TEST_F(Preview, TheVoidsMissileDrawsATrail) {
    host->DisplayReview({Undead, Void});
    const Ref<Object> effects = host->Clip_GC->Effects();
    for (int frame = 0; frame < 600 && effects->ChildCount() < 2; ++frame) World::Step();
    Wait(0.1f);
    const Ref<PreviewShot> missile = effects->Child(1)->Get<PreviewShot>();
    ASSERT_TRUE(missile);
    EXPECT_TRUE(missile->FireEffect->IsAlive());

    missile->FireEffect->Stop();
    // The restart takes effect a frame later: the trail is still silent right after the routine
    // starts and plays after one step.
    StartRoutine(*missile, missile->RestartFireEffect());
    EXPECT_FALSE(missile->FireEffect->IsPlaying());
    Wait(0.02f);
    EXPECT_TRUE(missile->FireEffect->IsPlaying());
}

// The attack has to begin between 30 and 33 frames after the routine is started, neither at once
// nor much later.
TEST_F(Preview, AnAttackCanBeCalledForLater) {
    host->PreloadReview({Spell, TheDeath});
    ClipSpineReviewController& clip = *host->Clip_GC;
    const auto attacks = [&] { return clip.Units().front().Plays("anim_attack"); };
    StartRoutine(clip, clip.DelaySetPlayUnitAnimationAttack(2, 0));
    Wait(0.5f);
    EXPECT_FALSE(attacks());
    Wait(0.05f);
    EXPECT_TRUE(attacks());
}

TEST_F(Preview, ASpriteClipGoesRoundAndPauses) {
    // The two sprites are alike, so the checks compare their addresses. The clip is given
    // pointers, which is why the array has to outlive it.
    const Sprite frames[2];
    const Ref<Object> object = Object::Create("clip");
    const Ref<SpriteClip> clip = object->Add<SpriteClip>();
    clip->Clip = object->Add<Image>();
    clip->SetClipData({&frames[0], &frames[1]});
    clip->PlayClip(true);
    Wait(0.6f);
    // Paused on the second sprite, the clip must still show it half a second later. Played again,
    // it comes round to the first one, and stopping clears the image.
    clip->PauseClip();
    Wait(0.5f);
    EXPECT_EQ(clip->Clip->GetSprite(), &frames[1]);
    clip->PlayClip(true);
    Wait(0.5f);
    EXPECT_EQ(clip->Clip->GetSprite(), &frames[0]);
    clip->StopClip();
    EXPECT_EQ(clip->Clip->GetSprite(), nullptr);
}

}  // namespace
