// A view that comes back from its pool brings nothing of its last life.
#include "../client/BattleScene.h"

#include "battle/sim/HeadlessBattle.h"
#include "battle/views/PoolingSystemHelper.h"
#include "design/DesignHelper.h"
#include "engine/scene/Template.h"

namespace {

// Counts the object itself and everything below it, so a childless object gives 1, and an effect
// left hanging at any depth raises the number.
size_t PartsOf(const Object& object) {
    size_t count = 1;
    for (const Object* child : object.Children()) count += PartsOf(*child);
    return count;
}

}  // namespace

// Each unit's view lives twice here. The first life is loaded with buffs, an upgrade, a skill and
// a death; the second is measured against what the first looked like right after Initialize.
TEST_F(BattleScene, PooledViewsComeBackAsNew) {
    Open(1);
    RunFor(8);
    using enum BUFF_EFFECT_TYPE;
    constexpr std::pair<BUFF_EFFECT_TYPE, SOLDIER_CLASS> BUFFS[] = {
        {DEBUFF_STUNNING, SOLDIER_CLASS::Druid}, {DEBUFF_TITAN_STUNNING, SOLDIER_CLASS::Beast},
        {DEBUFF_SLOW, SOLDIER_CLASS::BombBat},   {DEBUFF_ATTACK_DOWN, SOLDIER_CLASS::Shaman},
        {BUFF_SPEED, SOLDIER_CLASS::Centaurus},  {DRAGON_ELECTRIC_LIGHT, SOLDIER_CLASS::Dragon}};
    for (const EnumName& name : EnumNames<SOLDIER_CLASS>::All()) {
        const auto unit = static_cast<SOLDIER_CLASS>(name.value);
        if (unit == SOLDIER_CLASS::NoneClass || unit == SOLDIER_CLASS::Sentry) continue;
        for (const bool isHome : {true, false})
            for (const std::string& part : PoolingSystemHelper::GetPrefabNameForUnit(unit, isHome))
                EXPECT_NE(Template::FindIfAny(part), nullptr) << part;

        // Both lives begin by the same steps with the same arguments, so a difference between them
        // points to what the first one left behind.
        const auto enter = [&] {
            const Ref<ClientSoldier> view =
                PoolingSystemHelper::GetSoldierObjectFromPool(unit, true)->Get<ClientSoldier>();
            Ser_Soldier record = DesignHelper::GetDesignSoldierData(RaceOf(unit), unit, 1, 1, 0, 0, 0, false, -1);
            record.ClientID = Home().ClientID;
            view->Initialize(record, nullptr);
            return view;
        };
        Ref<ClientSoldier> view = enter();
        // Taken before anything happens to the view; the second life has to match these.
        const size_t parts = PartsOf(view->object());
        const Vec3 scale = view->transform().LocalScale();
        view->SetMarchingState();
        for (const auto& [buff, giver] : BUFFS) view->StartBuffEffect(buff, {{RaceOf(giver), giver, 1, 1}, ""});
        view->Upgrade(Ser_Soldier(view->Design_Data));
        view->StartSkill({});
        RunFor(0.3f);
        // The scene has run on and the death calls may end the view too, so the Ref is asked again
        // before each use.
        if (view) view->SetDeathState();
        if (view) view->PlayOnDeathAnim(true);
        RunFor(0.5f);
        if (view) view->DestroySoldier();

        view = enter();
        EXPECT_EQ(PartsOf(view->object()), parts) << name.name << " still wears something";
        EXPECT_EQ(view->transform().LocalScale(), scale) << name.name;
        EXPECT_EQ(view->GetSpineSkeleton().color, Color()) << name.name;
        EXPECT_EQ(view->GetSpineSkeleton().tint, Color()) << name.name;
        EXPECT_EQ(view->GetSpineSkeleton().height, 0) << name.name;
        EXPECT_FALSE(view->IsHaveBuff(DEBUFF_SLOW)) << name.name;
        view->DestroySoldier();
    }
}

// paceAfter gives the speed at which a unit's attack plays after a number of slows. If one slow
// leaves a Fletcher 0.8, loss is 0.2: two must still leave a Gunner 0.8 and bring a Fletcher below
// it. Taking 0.2 off fifty times would end at -9, an animation running backwards, so the last
// check wants more than 0.
TEST_F(BattleScene, TheSameSlowAddsUpOnAFletcherOnlyAndNeverTurnsHimBack) {
    using enum SOLDIER_CLASS;
    Open(1);
    RunFor(1);
    const auto paceAfter = [](int slows, SOLDIER_CLASS unit) {
        const Ref<ClientSoldier> view = PoolingSystemHelper::GetSoldierObjectFromPool(unit, true)->Get<ClientSoldier>();
        Ser_Soldier record = DesignHelper::GetDesignSoldierData(RaceOf(unit), unit, 1, 1, 0, 0, 0, false, -1);
        record.ClientID = Home().ClientID;
        view->Initialize(record, nullptr);
        // The pace is read from the current animation, so one is set before the slows arrive.
        view->SetPlayAnimation(SOLDIER_ANIMATION_NAME::ATTACK_1, false);
        for (int i = 0; i < slows; ++i)
            view->StartBuffEffect(BUFF_EFFECT_TYPE::DEBUFF_SLOW, {{RaceOf(BombBat), BombBat, 1, 1}, ""});
        const float pace = view->GetSpineSkeleton().skeleton.Current()->timeScale;
        view->DestroySoldier();
        return pace;
    };
    const float loss = 1 - paceAfter(1, Fletcher);
    ASSERT_GT(loss, 0);
    EXPECT_FLOAT_EQ(paceAfter(2, Gunner), 1 - loss);
    EXPECT_LT(paceAfter(2, Fletcher), 1 - loss);
    EXPECT_GT(paceAfter(50, Fletcher), 0);
}
