// What the game asks its drawings for by name must be there: the code finds all of it by these texts alone.
#include <gtest/gtest.h>

#include <fstream>
#include <regex>
#include <sstream>

#include "Checkout.h"
#include "battle/sim/HeadlessBattle.h"
#include "battle/sim/UnitFactory.h"
#include "design/DesignHelper.h"
#include "engine/core/Content.h"
#include "engine/core/Text.h"
#include "engine/draw/Skeleton.h"

namespace fs = std::filesystem;

namespace {

// Keeps the drawings in step with the names asked of them. The first test goes through the rows
// below and looks each name up in the skeleton's own data. The second plays the walks and measures
// how far a standing foot slips, and the third searches the yaml files of scenes and templates for
// names. In a row the lists are split at blanks, and an empty list asks for nothing.
struct Wanted {
    const char* skeletons;                    // none: every unit's
    const char *animations, *events, *bones;  // "a/b": one of them
};

// The rows add up: a skeleton named in several of them must meet each one. The bowman stands in
// four rows by name, so it needs three attacks as well as a stand clip and a deal_damage event.
// Skeleton names are looked up exactly as written here.
constexpr Wanted WANTED[] = {
    {nullptr,
     "anim_run anim_stand anim_victory anim_attack_review anim_defeated_tomp_break/anim_defeat_tomp_break "
     "anim_defeated/anim_defeat",
     "deal_damage", "main_body/body water_point"},
    {"angel axe balloon bandit bazooka beast bombbat bombship bombshipminion cavalry centaurus dragon druid emberhorn "
     "emberhornsmall fletcher frostmaw "
     "frostmawsmall giant gladiator gravebone gravebonesmall grove gunner lancer necromancer necromancerminion priest "
     "prism rider shaman skeleton spearman "
     "swordman thornbark thornbarksmall treant treantminion bowman",
     "anim_attack_1", "", ""},
    {"core dragon fletcher helicopter horde void beast giant necromancer treant spearman bowman cavalry grove gunner "
     "frostmaw frostmawsmall",
     "anim_attack_2", "", ""},
    {"huntress fletcher prism bowman", "anim_attack_3", "", ""},
    {"bowman", "anim_stand", "deal_damage", ""},
    {"necromancerminion treantminion", "anim_raise", "", ""},
    {"ballistatower", "anim_stand anim_attack anim_attack_up anim_attack_down anim_defeated", "deal_damage",
     "main_body"},
    {"bazooka", "anim_reload", "", ""},
    {"beast giant", "", "atk1 atk2", ""},
    {"spearman", "", "deal_damage deal_damage_2", ""},
    {"necromancer treant", "", "summon_key", ""},
    {"dragon", "", "fire_attack", "main_body"},
    {"fletcher", "", "bow_flame_on bow_flame_off", "bow_flame"},
    {"centaurus", "anim_buff", "", ""},
    {"portal frozenfield thedeath", "anim_attack anim_stand", "", ""},
    {"wingsrider", "anim_stand_air anim_run_air anim_attack_2_air anim_attack_3_air anim_victory_air anim_falling_down",
     "", ""},
    {"wingsrider_pet", "anim_stand anim_run anim_attack_2_air anim_defeated anim_victory", "", "seat"},
    {"castle", "01_castle_stay 02_castle_break", "", ""},
    {"gate", "01_gate_blue_stay 02_gate_blue_open 03_gate_blue_close 04_gate_blue_break", "", ""},
    {"column", "01_gate_up_stay 02_gate_down_stay", "", ""},
    {"queen", "anim_stand anim_oder_1 anim_oder_2 anim_win anim_lose", "", ""},
    {"cannon", "anim_stand_cannon_body anim_shoot_3 anim_lose_cannon_body anim_stand_wheel anim_wheel anim_lose_wheel",
     "", ""},
    {"squirrel rabbit", "01_idle 02_jump 03_run", "", ""},
    {"butterfly", "01_butterfly", "", ""},
    {"levelupeffect", "light_castle light_gate nil", "", ""},
    {"axeslash", "anim_effect_slash_active", "", ""},
    {"stuneffect", "anim_hitting_fall", "", ""},
    {"attackdownbuffavatar", "animation", "", ""},
    {"flag", "animation animation2 animation3", "", ""},
    {"upgrade_alert", "zoom fx_level_up", "", ""},
    {"start_battle", "sword_nofade", "", ""},
    {"banner_win banner_lose", "01_appear 02_play", "", ""},
    {"sticker_gunner sticker_treant sticker_axe sticker_queen", "angry bravo happy cry surprise taunt", "", ""},
    {"sticker_text", "goodgame goodluck lol okay wellplayed Whoops", "", ""},
};

// Tries every class with each race and keeps the pairs that exist. A class found under two races
// comes twice, which only repeats its checks; the blank after the last name does no harm, as the
// list is split at blanks.
std::string UnitSkeletons() {
    std::string names;
    using enum SOLDIER_RACE;
    // The races are written out by hand: units of a race left out here would escape the row meant
    // for every unit.
    for (const SOLDIER_RACE race : {Human, Elf, Orc, Undead, Titan})
        for (const EnumName& unit : EnumNames<SOLDIER_CLASS>::All())
            if (HasUnitKind(race, SOLDIER_CLASS(unit.value))) names += Text::Lower(unit.name) + " ";
    return names;
}

// Any run of blanks parts two words, and an empty text never calls the test. That is why "" in a
// row asks for nothing.
template <class Test>
void ForEachWord(const std::string& words, Test test) {
    std::istringstream in(words);
    for (std::string word; in >> word;) test(word);
}

// Gives the whole file as one string; a file that is empty or cannot be opened gives an empty one.
std::string TextOf(const fs::path& file) {
    std::ostringstream text;
    text << std::ifstream(file).rdbuf();
    return text.str();
}

// How far the foot slides on the ground in a step, in design pixels, while the unit goes on at this speed.
float SlideOf(const SkeletonData* unit, const std::string& foot, float speed) {
    // A foot stands while its ty is below the setup pose's plus this much, so small wobbles do not
    // break the contact.
    constexpr float ON_THE_GROUND = 0.7f;
    constexpr int MOMENTS = 200;
    Skeleton figure;
    figure.SetData(unit);
    // The ground is the foot's height in the setup pose, so it must be read before the run begins
    // to move the bones. The foot has to be a bone of this skeleton, as what FindBone returns is
    // used at once.
    figure.ShowSetupPose();
    const float ground = figure.FindBone(foot)->place.ty;
    const float step = figure.SetAnimation("anim_run", true).Length() / MOMENTS;
    // The slide is counted from where the contact began; least and most are its limits within this
    // contact, worst the widest spread of all contacts. A foot that never stands for two moments
    // running gives 0.
    float slide = 0, least = 0, most = 0, worst = 0, last = 0;
    bool stood = false;
    // Two rounds of the looping clip, so that a contact running over its end into its beginning is
    // also seen in one piece.
    for (int i = 0; i < 2 * MOMENTS; ++i) {
        figure.Advance(step);
        const Affine& place = figure.FindBone(foot)->place;
        const bool stands = place.ty < ground + ON_THE_GROUND;
        if (stands && stood) {
            // The figure runs on the spot, so a standing foot moves back in the drawing while the
            // unit would move on by speed * step. A foot that goes back 2 pixels while the unit
            // gains 2.1 has slid 0.1.
            slide += place.tx - last + speed * step;
            least = std::min(least, slide);
            most = std::max(most, slide);
            // The spread counts, not the last value: slides of 1, -2 and 3 make 5.
            worst = std::max(worst, most - least);
        } else {
            // In the air, or at the first moment of a contact, there is no earlier footing to
            // compare with, so the count starts afresh.
            slide = least = most = 0;
        }
        stood = stands;
        last = place.tx;
    }
    return worst;
}

}  // namespace

TEST(Art, SkeletonsHaveWhatTheCodeAsksFor) {
    // One of the names between the slashes is enough; a failure shows the whole group as the row
    // has it.
    const auto expectOneOf = [](const SkeletonData& data, const std::string& names, const char* what, auto has) {
        bool found = false;
        std::istringstream in(names);
        for (std::string name; std::getline(in, name, '/');) found |= has(name);
        EXPECT_TRUE(found) << data.name << " has no " << what << " " << names;
    };
    for (const Wanted& wanted : WANTED)
        ForEachWord(wanted.skeletons ? wanted.skeletons : UnitSkeletons(), [&](const std::string& skeleton) {
            const SkeletonData* data = SkeletonData::Find(skeleton);
            // This leaves only the lambda for this skeleton, so the other skeletons are still
            // checked.
            ASSERT_NE(data, nullptr) << skeleton;
            ForEachWord(wanted.animations, [&](const std::string& names) {
                expectOneOf(*data, names, "animation",
                            [&](const std::string& name) { return data->FindClip(name) != nullptr; });
            });
            ForEachWord(wanted.bones, [&](const std::string& names) {
                expectOneOf(*data, names, "bone", [&](const std::string& name) { return data->FindBone(name) >= 0; });
            });
            ForEachWord(wanted.events, [&](const std::string& names) {
                expectOneOf(*data, names, "event", [&](const std::string& name) {
                    // Events hold their name in a form that the data must first turn back into
                    // text.
                    return std::ranges::any_of(data->events,
                                               [&](const ClipEvent& event) { return data->Name(event.name) == name; });
                });
            });
        });
}

TEST(Art, FeetStandStillWhileUnitsWalk) {
    // A speed of 1 comes to about 107.9 pixels, the measure in which the bones are placed.
    constexpr float PIXELS_A_UNIT = 1920 / 17.8f, ALLOWED = 7;  // less than half a boot
    // Spelled as the classes are, since the speed is looked up by class; the skeleton's name is
    // made from it below.
    constexpr std::pair<const char*, const char*> WALKERS[] = {
        {"Swordman Lancer Gladiator Bandit Gunner Priest Giant Huntress Druid Grove Treant TreantMinion Skeleton "
         "Fletcher Prism Necromancer "
         "NecromancerMinion Axe Spearman Shaman Bazooka Horde Beast Thornbark Emberhorn Frostmaw Gravebone "
         "ThornbarkSmall",
         "foot_near foot_far"},
        {"Cavalry Rider Centaurus", "hoof_1 hoof_2 hoof_3 hoof_4"},
    };
    for (const auto& [units, feet] : WALKERS)
        ForEachWord(units, [&, feet = feet](std::string name) {
            const SOLDIER_CLASS unit = FromName<SOLDIER_CLASS>(name).value();
            const float speed =
                DesignHelper::GetDesignSoldierData(RaceOf(unit), unit, 1, 1, 0, 0, 0, false, -1).Speed * PIXELS_A_UNIT;
            // Only after the class is found, because skeletons go by small letters.
            std::ranges::transform(name, name.begin(), [](char letter) { return char(std::tolower(letter)); });
            ForEachWord(feet, [&](const std::string& foot) {
                EXPECT_LT(SlideOf(SkeletonData::Find(name), foot, speed), ALLOWED) << name << "'s " << foot;
            });
        });
}

TEST(Art, ScenesAndTemplatesNameOnlyWhatIsThere) {
    // The first group is the kind, the second the name, with or without a quote before it. An
    // entry without a name does not match and so is not checked.
    const std::regex reference("(sprite|skeleton|ClipEffect: *\\{clip): *\"?([A-Za-z0-9_]+)");
    for (const char* folder : {"scenes", "templates"})
        for (const auto& entry : fs::recursive_directory_iterator(fs::path(SOURCES) / "assets" / folder)) {
            if (entry.path().extension() != ".yaml") continue;
            // The matches point into this text, so it must outlive the loop.
            const std::string text = TextOf(entry.path());
            for (std::sregex_iterator found(text.begin(), text.end(), reference), end; found != end; ++found) {
                const std::string kind = (*found)[1], name = (*found)[2];
                // Whatever is not a sprite, clip effects included, is looked up as a skeleton.
                EXPECT_TRUE(kind == "sprite" ? HasSprite(name) : SkeletonData::Find(name) != nullptr)
                    << entry.path().filename().string() << ": there is no " << kind << " " << name;
            }
        }
}
