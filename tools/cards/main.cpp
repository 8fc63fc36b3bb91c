// What any card is worth: as a sheet, as a table of all cards, or as the plain record.
#include <algorithm>
#include <cstdio>
#include <iostream>
#include <nlohmann/json.hpp>

#include "cards/rules/StatTexts.h"
#include "design/DesignHelper.h"
#include "engine/core/CommandLine.h"
#include "engine/core/Content.h"
#include "engine/core/Text.h"
#include "foundation/LocalizeService.h"

namespace {

// The options that all records of a run share. The empty braces set the talents to 0, which stands
// for no chosen branch.
struct Choice {
    int level = 1, upgrade = 1, player = -1;
    TalentBranchIndices talents{};
};

// Table, sheet and JSON all get their numbers here, so the same choice gives the same numbers in
// each.
Ser_Soldier Record(SOLDIER_RACE race, SOLDIER_CLASS unit, const Choice& c) {
    return DesignHelper::GetDesignSoldierData(race, unit, c.level, c.upgrade, c.talents[0], c.talents[1], c.talents[2],
                                              true, c.player);
}

// Towers and spells are sorted out before the general rule is asked. The spell test is a range in
// the order of the enum, so a class that is put between FrozenField and TheDeath becomes a spell.
SOLDIER_RACE RaceOf(SOLDIER_CLASS unit) {
    if (unit == SOLDIER_CLASS::BallistaTower) return SOLDIER_RACE::Tower;
    if (unit >= SOLDIER_CLASS::FrozenField && unit <= SOLDIER_CLASS::TheDeath) return SOLDIER_RACE::Spell;
    return SoldierRaceHelperClass::DetermindRace(unit);
}

// Numbers as 32-bit floats, so that 0.1 is printed as 0.1.
using Json = nlohmann::basic_json<nlohmann::ordered_map, std::vector, std::string, bool, int64_t, uint64_t, float>;

// Makes a value ready for JSON, enums as their numbers. Text and target types go to the overloads
// below, because a plain function is preferred to a template when both fit equally well.
template <class Value>
Json Plain(const Value& value) {
    if constexpr (std::is_enum_v<Value>)
        return static_cast<int>(value);
    else
        return value;
}
// A view without any text behind it becomes null, which keeps it apart from an empty text.
Json Plain(const std::string_view& text) {
    return text.data() == nullptr ? Json() : Json(text);
}
Json Plain(const TargetTypes& types) {
    Json list = Json::array();
    for (const SOLDIER_TYPE type : types) list.push_back(static_cast<int>(type));
    return list;
}

// A member's name is also its key, so renaming one changes the JSON, and PrintSheet, which looks
// for keys as text, would lose it without an error. The order of the lines here is the order of
// the output, in the JSON and on the sheet.
Json ToJson(const Ser_Soldier& unit) {
    Json record, upgrade;
#define FIELD(name) record[#name] = Plain(unit.name)
    FIELD(SoldierNameTxtID);
    FIELD(SoldierDescriptionTxtID);
    FIELD(Level);
    FIELD(SoldierType);
    FIELD(Unit);
    FIELD(Hp);
    FIELD(MinDamage);
    FIELD(MaxDamage);
    FIELD(SpecialDamge);
    FIELD(Attack_Speed);
    FIELD(Area_Damage);
    FIELD(Speed);
    FIELD(Range);
    FIELD(RangeFind);
    FIELD(RangeBack);
    FIELD(Deploy_Time);
    FIELD(Size);
    FIELD(Target_Types);
    FIELD(Cost);
    FIELD(Cooldown);
    FIELD(Duration);
    FIELD(Attack_Buff);
    FIELD(Attack_Speed_Buff);
    FIELD(Reduce_Damage_Per_Second);
    FIELD(Burning_Damage_Range);
    FIELD(Burning_Damage_Range_Width);
    FIELD(Burning_Damage_Range_Height);
    FIELD(Burning_Damage_Duration_Unit);
    FIELD(Reduce_Damage_On_Tower_Percent);
    FIELD(Reduce_Damage_On_Gate_Percent);
    FIELD(Reduce_Damage_On_Castle_Percent);
    FIELD(Stuning_Damage_Range);
    FIELD(Burning_Hit_Rate);
    FIELD(Regen_hp);
    FIELD(Hook_Speed_Multiply);
    FIELD(Hook_Throw_Time);
    FIELD(Dragon_Max_Aoe_Targets);
    FIELD(Dragon_chain_duration);
    FIELD(Dragon_chain_delay);
    FIELD(Dragon_Aoe_Range);
    FIELD(Speed_Buff);
    FIELD(StunTime);
    FIELD(RangeBomb);
    FIELD(NumberShoots);
    FIELD(NumberTargets);
    FIELD(SubSize);
    FIELD(ChainCooldown);
    FIELD(Speed_Spell);
    FIELD(Mass);
    FIELD(PhysicsBodySizeRadius);
    FIELD(Area_Attack_Radius);
    FIELD(Rarity);
    FIELD(pathToLoadBluePrefab);
    FIELD(pathToLoadRedPrefab);
    FIELD(BoundOffsetX);
    FIELD(BoundOffsetY);
    FIELD(BoundRange);
    FIELD(AoeDamageRange);
    FIELD(AttackFrames);
    FIELD(AttackDealDamageFrameIndex);
    FIELD(RaiseFrameTimes);
    FIELD(Race);
    FIELD(JobClass);
    FIELD(State);
    FIELD(UpgradePointReward);
    FIELD(Lifetime);
    FIELD(SpawnMaxField);
    FIELD(CanSpawnOnCastle);
    FIELD(DamageStackOnSoldierIncrease);
    FIELD(DamageStackOnCastleIncrease);
    FIELD(MaxNumAmmo);
    FIELD(ReloadTime);
#undef FIELD
// The same macro again, now for what the card's own level adds. These values go into an object of
// their own, which is put at the end of the record.
#define FIELD(name) upgrade[#name] = unit.CardUpgradeData.name
    FIELD(Level);
    FIELD(AddHitPoint);
    FIELD(AddDamage);
    FIELD(ReduceAtkSpeed);
    FIELD(AddMoveSpeed);
    FIELD(AddRange);
    FIELD(ReduceDeployTime);
    FIELD(AddAreaDamage);
    FIELD(AddRangeBack);
    FIELD(AddLifeTime);
    FIELD(AddDamagePerSecond);
#undef FIELD
    record["CardUpgradeData"] = upgrade;
    return record;
}

std::string Targets(const Ser_Soldier& unit) {
    std::string words;
    for (const std::string_view word : DesignHelper::GetSoldierStringFromType(unit.Target_Types))
        words += (words.empty() ? "" : "/") + std::string(word);
    return words.empty() ? "-" : words;
}

// Of one soldier, with all that its card adds.
struct Strength {
    int hitPoints, damage;
    float secondsPerHit, perSecond;

    explicit Strength(const Ser_Soldier& unit) {
        const CharacterCardUpgradeData& more = unit.CardUpgradeData;
        hitPoints = unit.Hp + more.AddHitPoint;
        // A direct hit counts with its lowest damage: MinDamage 100 and AddDamage 20 give 120,
        // whatever the area damage is. With MinDamage 0 the area damage and its own bonus take
        // over, so the two bonuses are never mixed.
        damage = unit.MinDamage > 0 ? unit.MinDamage + more.AddDamage : unit.Area_Damage + more.AddAreaDamage;
        secondsPerHit = StatTexts::SecondsPerAttack(unit);
        // 120 damage every 1.5 seconds makes 80. A unit without an attack time gets 0, which
        // avoids a division by zero.
        perSecond = secondsPerHit > 0 ? static_cast<float>(damage) / secondsPerHit : 0;
    }
};

// printf needs text that ends with a zero character, which a string_view doesn't promise. The
// returned string lives until the end of the whole call, so its c_str() can be passed on directly.
std::string Word(std::string_view view) {
    return std::string(view);
}

// What players call it in English; empty for what they never read of.
std::string PlayersNameOf(SOLDIER_CLASS soldierClass) {
    // Read on the first call and then kept, since table and search ask for many classes. A missing
    // file counts as an empty one; cards are then still found by their class.
    static const LocalizeService::Texts TEXTS =
        LocalizeService::ReadTexts(Content::Read("localize/lang_en.txt").value_or(""));
    const auto found = TEXTS.find("unit_text_" + Text::Lower(NameOf(soldierClass)));
    return found == TEXTS.end() ? "" : found->second;
}

// By its class or by what players call it, in any letter case. A class comes first: players' "Giant" is another card.
std::optional<SOLDIER_CLASS> FindCard(const std::string& name) {
    const std::string wanted = Text::Lower(name);
    // The outer loop goes over the kinds of name, so every class name is tried before the first
    // players' name. Swapped, a players' name early in the enum would win over a class further
    // down. The plus signs turn lambda and function into pointers of one type, which the list in
    // braces needs.
    for (const auto nameOf : {+[](SOLDIER_CLASS unit) { return Word(NameOf(unit)); }, +PlayersNameOf})
        for (const EnumName& member : EnumNames<SOLDIER_CLASS>::All())
            if (const auto unit = static_cast<SOLDIER_CLASS>(member.value);
                unit != SOLDIER_CLASS::NoneClass && Text::Lower(nameOf(unit)) == wanted)
                return unit;
    return std::nullopt;
}

void PrintTable(const Choice& choice) {
    std::printf("%-18s%-18s%-8s%-10s%5s%7s%7s%7s%6s%7s%7s%6s  %s\n", "card", "players say", "race", "rarity", "cost",
                "hp", "damage", "every", "dps", "range", "speed", "size", "attacks");
    for (const EnumName& member : EnumNames<SOLDIER_CLASS>::All()) {
        const auto soldierClass = static_cast<SOLDIER_CLASS>(member.value);
        const SOLDIER_RACE race = RaceOf(soldierClass);
        const Ser_Soldier unit = Record(race, soldierClass, choice);
        // The test looks at the bare record, without the card's bonus: what has no hit points of
        // its own gets no row.
        if (unit.Hp == 0) continue;
        const Strength strength(unit);
        const int rarity = DesignHelper::GetDesignSoldierRarityType(race, soldierClass);
        std::printf("%-18s%-18s%-8s%-10s%5d%7d%7d%7.2f%6.0f%7.2f%7.2f%6d  %s\n", Word(member.name).c_str(),
                    PlayersNameOf(soldierClass).c_str(), Word(NameOf(race)).c_str(),
                    Word(DesignHelper::GetSoldierRarityNameFromId(rarity)).c_str(), unit.Cost, strength.hitPoints,
                    strength.damage, strength.secondsPerHit, strength.perSecond, unit.Range, unit.Speed, unit.Size,
                    Targets(unit).c_str());
    }
}

std::string Describe(const SimpleSoldierTalentBranchDesign& branch) {
    std::string text;
    for (const SimpleTalentDesign& talent : branch.Talents) {
        std::string name = Word(NameOf(talent.TalentKind));
        // A name like ATTACK_SPEED would become "attack speed".
        std::ranges::transform(name, name.begin(),
                               [](char c) { return c == '_' ? ' ' : static_cast<char>(std::tolower(c)); });
        // Json prints a fraction in its short form, 0.1 rather than 0.100000.
        text += (text.empty() ? "" : ", ") + name + " " + Json(talent.Value).dump();
    }
    return text;
}

// The head and the main numbers are always printed; special fields, talents and the next upgrade
// follow only where the unit has them.
void PrintSheet(SOLDIER_CLASS soldierClass, const Choice& choice) {
    const SOLDIER_RACE race = RaceOf(soldierClass);
    const Ser_Soldier unit = Record(race, soldierClass, choice);
    // A record that was filled in carries its own class, so a different one means that nothing did
    // so. The test comes before the first output, so a failure doesn't leave half a sheet.
    if (unit.JobClass != soldierClass) {
        const char* const file =
            race == SOLDIER_RACE::NoneRace ? "UnitNames.cpp, which gives it its race" : "UnitBuilders.cpp";
        throw std::invalid_argument(Word(NameOf(soldierClass)) + " has no line in " + file);
    }
    const Strength strength(unit);
    CharacterSoldierKind card{race, soldierClass};
    card.CardUpgradeLevel = choice.upgrade;
    const int rarity = DesignHelper::GetDesignSoldierRarityType(race, soldierClass);

    const std::string playersName = PlayersNameOf(soldierClass);
    // The separators are arguments too, so that a card without a rarity or a players' name shows
    // no loose comma or semicolon.
    std::printf("%s  (%s%s%s%s%s)\n\n", Word(NameOf(soldierClass)).c_str(), Word(NameOf(race)).c_str(),
                rarity < 0 ? "" : ", ", Word(DesignHelper::GetSoldierRarityNameFromId(rarity)).c_str(),
                playersName.empty() ? "" : "; players call it ", playersName.c_str());
    std::printf("  cost          %d stamina for %d of them\n", unit.Cost, unit.Size);
    std::printf("  hit points    %d\n", strength.hitPoints);
    std::printf("  damage        %d every %.2f s: %.0f a second\n", strength.damage, strength.secondsPerHit,
                strength.perSecond);
    std::printf("  attacks       %s within %.2f, looks %.2f far\n", Targets(unit).c_str(), unit.Range, unit.RangeFind);
    std::printf("  speed         %.2f, ready %.2f s after it is placed\n", unit.Speed, unit.Deploy_Time);

    // Whatever else this unit has and most others don't.
    const Json record = ToJson(unit);
    // The loop goes over the record and not over SPECIAL, so the lines come in ToJson's order. A
    // name in the list shows up only if ToJson writes it and its value isn't 0; a misspelt one is
    // just never found.
    for (const auto& [name, value] : record.items())
        if (static constexpr std::string_view SPECIAL[] = {"SpecialDamge",
                                                           "Cooldown",
                                                           "Duration",
                                                           "Attack_Buff",
                                                           "Attack_Speed_Buff",
                                                           "Reduce_Damage_Per_Second",
                                                           "Burning_Damage_Range",
                                                           "Stuning_Damage_Range",
                                                           "Speed_Buff",
                                                           "StunTime",
                                                           "RangeBomb",
                                                           "NumberShoots",
                                                           "SubSize",
                                                           "Area_Attack_Radius",
                                                           "AoeDamageRange",
                                                           "Lifetime",
                                                           "DamageStackOnSoldierIncrease",
                                                           "DamageStackOnCastleIncrease",
                                                           "MaxNumAmmo",
                                                           "ReloadTime",
                                                           "Dragon_Max_Aoe_Targets"};
            std::ranges::find(SPECIAL, name) != std::end(SPECIAL) && value != 0)
            std::printf("  %-28s%s\n", name.c_str(), value.dump().c_str());

    if (unit.TalentDesign) {
        std::printf("\n  talents            left                      right\n");
        // The loop runs over the addresses of the two levels, and comparing with the first tells
        // which number to print. Both branches are listed, whatever --talents has chosen.
        for (const auto* branches :
             {&unit.TalentDesign->TalentBranchesAtLevel_2, &unit.TalentDesign->TalentBranchesAtLevel_3})
            std::printf("    level %d          %-26s%s\n",
                        branches == &unit.TalentDesign->TalentBranchesAtLevel_2 ? 2 : 3,
                        Describe((*branches)[0]).c_str(), Describe((*branches)[1]).c_str());
    }
    const DesignSoldierCardUpgradeInfo next = DesignHelper::GetDesignSoldierUpgradeInfo(card);
    // Where no pieces are required there is no next level to tell of. With --upgrade 3 the line
    // speaks of an upgrade to 4.
    if (next._piece_require_next_level > 0)
        std::printf("\n  upgrade to %d of %d: %d pieces, %d coins, gives %d experience\n", choice.upgrade + 1,
                    next._max_level, next._piece_require_next_level, next._unlock_price, next._unlock_bonus_xp);
}

int Fail(const std::string& what) {
    std::cerr << what << "\nRun with --help for more information.\n";
    return 2;
}

}  // namespace

// The try block spans the whole function, so an exception from the options, the tables or a sheet
// ends with the same hint and exit code as a wrong argument.
int main(int argc, char** argv) try {
    std::vector<std::string> words;
    Choice choice;
    bool json = false;
    const auto takeTalents = [&](const std::string& text) {
        // All three numbers must be there: "0,1,2" is taken, "1,2" is not, although its two
        // numbers have been stored by then.
        return std::sscanf(text.c_str(), "%d,%d,%d", &choice.talents[0], &choice.talents[1], &choice.talents[2]) == 3;
    };
    CommandLine line("./tool cards", "What any card is worth.");
    line.Option("card", words,
                "one as a sheet: Swordman, or as players call it: Bone Archer; all: every card in one table");
    line.Flag("--json", json, "the record of RACE CLASS under its field names, in world units");
    line.Option("--level", choice.level, "of the kingdom in the battle, 1 to 3");
    line.Option("--upgrade", choice.upgrade, "the card's own level");
    line.Option("--talents", takeTalents, "a,b,c: chosen branches, 0 none, 1 left, 2 right; a is not used");
    line.Option("--player", choice.player, "the player's level, which strengthens titans");
    if (const auto exitCode = line.Parse(argc, argv)) return *exitCode;
    if (words.size() < (json ? 2 : 1)) return Fail("which card?");
    if (!json && words[0] == "all") return PrintTable(choice), 0;
    std::string name;
    // A name like Bone Archer may arrive as two words and is joined again with a blank. With
    // --json the first word is the race and stays out of the name.
    for (size_t i = json ? 1 : 0; i < words.size(); ++i) name += (name.empty() ? "" : " ") + words[i];
    const auto soldierClass = FindCard(name);
    if (!soldierClass) return Fail("no card is called " + name);
    if (!json) return PrintSheet(*soldierClass, choice), 0;
    // Here the race is the one on the command line and not RaceOf's, so the record is asked for
    // exactly the pair that was named.
    const auto race = FromName<SOLDIER_RACE>(words[0]);
    if (!race) return Fail("no race is called " + words[0]);
    std::cout << ToJson(Record(*race, *soldierClass, choice)).dump(2) << "\n";
} catch (const std::exception& error) {
    return Fail(error.what());
}
