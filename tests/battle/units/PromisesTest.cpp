// What a card's details promise, against what its unit does. Each row of the table is one card at one level, for ten
// seconds among enemies, then at a wall, and at last killed.
#include <cmath>
#include <iomanip>
#include <map>
#include <set>
#include <sstream>

#include "Duel.h"
#include "battle/sim/ArmyBattleGameUtil.h"
#include "cards/rules/LevelUpGains.h"
#include "cards/rules/StatTable.h"
#include "design/Cards.h"
#include "design/NewPlayer.h"
#include "design/SoldierData.h"
#include "design/Structures.h"
#include "engine/core/Text.h"

namespace {

// Measures every unit class that has a race in small staged duels and compares the outcome, as
// text, with the table below. RowOf plays four separate duels for a card, among ground enemies,
// against a flyer, at a wall and at its death, and writes one column after another. Send puts the
// unit into each of them, while Chronicle listens to the commands of the first two for effects,
// called units and pushes. The first test does this at the first and the top level; the other two
// check the places within a squad and the strength of castle and gate.
constexpr float SECONDS = 10;
// Send puts this effect on every measured unit, so Chronicle leaves it out for client 1. On the
// enemies it still counts and appears as BURNING_DAMAGE.
constexpr BUFF_EFFECT_TYPE PASSING = BUFF_EFFECT_TYPE::BOMBSHIP_GROUND_BURNING_DAMAGE;

// One line where the first and the top level do the same, in their own measure. Damage is counted in what the details
// show, times in seconds; "first" is when the first hit comes. After a change of rules or tables, copy the new lines.
constexpr std::string_view TABLE = R"(
                         shown | among enemies on the ground: damage to   | to a flyer, and   | at a wall
card              levels every  first target beside   far behind   lane  first  flyer ground  first   wall  leaves
Swordman          1-13   1.08   0.85      9      0      0      0      0      -      0      8   1.15      9       -
Gunner            1-11   1.73    0.7      6      0      0      0      0    0.7      6      0    0.7      6       -
Giant             1-11   1.21      -      0      0      0      0      0      -      0      0   1.37      8       -
Cavalry           1-8    1.76   0.83      6      0      0      0      0      -      0    5.5   0.92      6       -
Priest            1-8    1.13   0.68      9      9      0      0      0   0.73      9      0   0.73     11       -
Lancer            1-11   0.56   0.18     17      0      0      0      0      -      0     15   0.32     17       -
Balloon           1-8     2.5      -      0      0      0      0      0      -      0      0   2.28      4       -
Gladiator         1-13   1.38   0.85      7      0      0      0      0      -      0      6    1.1      7       -
Huntress          1-11   0.35   0.32     27      0      0      0      0   0.32     27      0   0.32     27       -
Centaurus         1-8    2.13   0.88      5      5      5      0      0      -      0      5   0.95      5       -  own BUFF_SPEED 2x8s
Treant            1-8    3.01      -      0      0      0      0      0      -      0      0   2.78      3       -  1 TreantMinion
Druid             1      2.96   0.75   1.85      0      0   1.23      0   0.75   3.08      0   0.73      4       -  STUNNING 2x1.5s
Druid             11     2.96   0.75   0.96      0      0   0.64      0   0.75    1.6      0   0.73      4       -  STUNNING 2x1.5s
TreantMinion             1.28      -      0      0      0      0      0      -      0      0   1.37      7       -
Grove             1-13   1.08      -      0      0      0      0      0      -      0      0    1.3      9       -
Angel             1-5     0.5   0.42     19      0      0      0      0   0.42     19      0   0.42     19       -
Beast             1-8    2.65   0.68      8      4      4      4      4      -      0      8   0.68      4       -  BEAST_STUNNING 5x0.5s
Spearman          1-8     0.4   0.48     23      0      0      0      0   0.62     23      0   0.62     23       -
Shaman            1-11    1.4   0.83      3      0      0      2      2   0.83      7      0   0.83      8       -  ATTACK_DOWN 4x3s
Rider             1-11   1.63      -      0      0      0      0      0      -      0      0   0.97      6       -
Axe               1-13   1.63   0.53      6      6      0      6      0      -      0      5    1.1      6       -
Horde             1-11    1.5   0.58      7      0      0      0      0   0.67      7      0   0.67      7       -
WingsRider        1-11   1.45   0.58      7      0      0      0      0   0.67      7      0   0.67      7       -
Skeleton          1-11   1.13   0.98      8      0      0      0      0      -      0      7   1.43      8       -
Fletcher          1-5    2.02   1.33     15      0      0      0      0   1.43     10      5   1.43     15       -
Necromancer       1      1.01   0.38  12.39      0      0   4.39      0      -      0  12.85   0.38  15.32       -  2 NecromancerMinion
Necromancer       5      1.01   0.38  10.34      0      0   2.34      0      -      0  10.12   0.38   11.9       -  2 NecromancerMinion
NecromancerMinion        0.93   0.95     10      0      0      0      0      -      0      9   1.32     10       -
Dragon            1      1.45   0.93      7      3   1.73   1.73   1.73      -      0      7   1.03      7       -  DRAGON_ELECTRIC_LIGHT 5x1s
Dragon            5      1.45   0.93      7      3   1.79   1.79   1.79      -      0      7   1.03      7       -  DRAGON_ELECTRIC_LIGHT 5x1s
BombBat           1-13   0.33   0.25      1      0      0      0      0    0.4      1      0   0.43      1       -  SLOW 1x5s ends 0.35s
BombShip          1       3.1   1.38    8.6   7.74    5.6      0    5.6      -      0    8.6   1.38   9.67       4  own BURNING 5.4s BURNING_DAMAGE 4x0.2s
BombShip          5       3.1   1.38    5.8   3.87    2.8      0    2.8      -      0    5.8   1.38   6.33       4  own BURNING 5.4s BURNING_DAMAGE 4x0.2s
BombShipMinion           0.33   0.25      1      0      0      0      0    0.4      1      0   0.43      1       -  SLOW 1x5s ends 0.35s
Thornbark                2.52   0.02      5      5      4      1      0      -      0      2   1.38      4       -  TITAN_STUNNING 3x1.5s
Gravebone                2.52   0.02      5      5      4      1      0      -      0      2   1.38      4       -  TITAN_STUNNING 3x1.5s
Frostmaw                 2.52   0.02      5      5      4      1      0      -      0      2   1.38      4       -  TITAN_STUNNING 3x1.5s
Emberhorn                2.52   0.02      5      5      4      1      0      -      0      2   1.38      4       -  TITAN_STUNNING 3x1.5s
ThornbarkSmall           2.52   0.02      5      5      4      1      0      -      0      2   1.38      4       -  TITAN_STUNNING 3x1.5s
GraveboneSmall           2.52   0.02      5      5      4      1      0      -      0      2   1.38      4       -  TITAN_STUNNING 3x1.5s
FrostmawSmall            2.52   0.02      5      5      4      1      0      -      0      2   1.38      4       -  TITAN_STUNNING 3x1.5s
EmberhornSmall           2.52   0.02      5      5      4      1      0      -      0      2   1.38      4       -  TITAN_STUNNING 3x1.5s
Core              1      1.98   0.75     85     80     80      0     80      -      0     85   0.75  21.25       -  own BURNING 1.8s BURNING_DAMAGE 4x0.1s
Core              13     1.98   0.75     85     80     80      0     80      -      0     85   0.75   25.5       -  own BURNING 1.8s BURNING_DAMAGE 4x0.1s
Bazooka           1-8    1.05   0.57      5      5      5      0      5   0.57      5      0   0.57      5       -
Void              1      1.13   0.75  16.15      0      0      0      0   0.75  16.15      0   0.75  19.74       -  ATTACK_DOWN 1x2s
Void              11     1.13   0.75  16.17      0      0      0      0   0.75  16.17      0   0.75  19.77       -  ATTACK_DOWN 1x2s
FrozenField       1-8       -      -      0      0      0      0      0      -      0      0      -      0       -  FROZEN_SLOW 4x4s ends 10s
BallistaTower     1-13    0.6   0.52     16     16     16      0      0      -      0     16   0.52    4.8       -
CannonBall        1         -   0.45   1.64      1   0.21      1      1   0.45   1.43   0.93   0.45   0.45       -  BURNING_DAMAGE 5x0.2s ends 5.5s
CannonBall        13        -   0.45   1.38      1   0.13      1      1   0.45   1.25   0.55   0.45   0.42       -  BURNING_DAMAGE 5x0.2s ends 5.5s
DefendingWave     1         -      -      0      0      0      0      0      -      0      0      -      0       -  PUSH_BACK 4x1.2s to 1.48 ends 0.03s
DefendingWave     11        -      -      0      0      0      0      0      -      0      0      -      0       -  PUSH_BACK 4x3s to 3.5 ends 0.03s
TheDeath          1-8       -   0.52      1      0      0      0      0   0.52      1      0      -      0       -  ends 3.03s
Helicopter        1      3.85   0.13     98    104    102      0    107      -      0    103   0.13  25.83       -  own BURNING 4.2s BURNING_DAMAGE 4x0.1s
Helicopter        13     3.85   0.13  54.89  57.78  56.67      0  59.44      -      0  58.11   0.13  26.17       -  own BURNING 4.2s BURNING_DAMAGE 4x0.1s
Bandit            1       1.1   0.02   10.6    2.6      0    2.6    2.6   1.42      1      7   0.13    8.6       -  own BURNING 3s TITAN_STUNNING 4x1s BURNING_DAMAGE 4x0.1s
Bandit            13      1.1   0.02   9.85   1.85      0   1.85   1.85   1.42      1      7   0.13   7.85       -  own BURNING 3s TITAN_STUNNING 4x1s BURNING_DAMAGE 4x0.1s
Prism             1-8    1.53   0.75      7      0      0      0      0   1.43      1      7   0.75      7       -  TITAN_STUNNING 2x1s
)";

// Collects the digits and points that stand outside of angle brackets: "<b>1.5</b>s" gives 1.5.
// Everything else is dropped without a break, so a value with two numbers would run together,
// "2x3" into 23.
float Shown(const StatTable& table, Stat stat) {
    std::string number;
    bool isInMark = false;
    for (const char letter : table[stat].value) {
        // The opening bracket is noted before the test and the closing one after it, so digits
        // inside a mark, such as those of a size or colour, never get into the number.
        isInMark |= letter == '<';
        if (!isInMark && (std::isdigit(letter) || letter == '.')) number += letter;
        isInMark &= letter != '>';
    }
    // A stat without a number counts as 0, which RowOf raises to 1 before it divides by it.
    return Text::ToFloat(number).value_or(0);
}

// Rounds before it prints, so that tiny differences don't change the table: 0.847 with two digits
// becomes 84.7, then 85, then 0.85.
std::string Cut(double value, int digits) {
    const double unit = std::pow(10, digits);
    return Text::Of(float(std::round(value * unit) / unit));
}

// Effects that begin and end, of both sides, and who is called.
struct Chronicle {
    struct Effect {
        // The battle time at which the effect first began, and how long it took until its first
        // end. Zero seconds mean that no end has been heard yet.
        double since = 0, seconds = 0;
        // Pairs of team and soldier number, so an effect that is renewed on the same unit counts
        // it once.
        std::set<std::pair<int, int>> units;
    };
    // The client is part of the key, so the same effect on friend and enemy stays apart. The map's
    // order also keeps the text the same from run to run, with client 1 ahead of the higher
    // numbers.
    std::map<std::pair<std::string, BUFF_EFFECT_TYPE>, Effect> effects;
    std::map<SOLDIER_CLASS, int> called;
    // Each push overwrites it, so the last one heard is what the row shows.
    std::optional<float> pushedTo;

    // Takes over the battle's command handler and keeps a pointer to itself in it, so it has to
    // stay in place while the battle steps. It is made before Send, so that effects which come
    // with the unit are heard as well.
    explicit Chronicle(HeadlessBattle& battle) {
        battle.peer.onCommand = [this, &battle, start = battle.Seconds()](int32_t, const Command& command) {
            if (command.CommandID == COMMAND_ID::CLIENT_SET_TEAM_START_DEPLOY) ++called[command.Enum<SOLDIER_CLASS>(4)];
            if (command.CommandID == COMMAND_ID::CLIENT_SET_POSITION_PUSH_BACK) pushedTo = command.Float(3);
            const bool begins = command.CommandID == COMMAND_ID::CLIENT_SET_SOLDIER_BUFF_EFFECT;
            // What is neither the beginning nor the end of an effect has nothing more to add here.
            if (!begins && command.CommandID != COMMAND_ID::CLIENT_SET_SOLDIER_REMOVE_BUFF_EFFECT) return;
            if (command.Enum<BUFF_EFFECT_TYPE>(3) == PASSING && command.Is(0, "1")) return;
            Effect& effect = effects[{command.Text(0), command.Enum<BUFF_EFFECT_TYPE>(3)}];
            // Only the first unit sets the time. If one is stunned at 2 s and another at 2.5 s,
            // the effect began at 2 s.
            if (begins && effect.units.empty()) effect.since = battle.Seconds();
            if (begins) effect.units.insert({command.Int(1), command.Int(2)});
            // The first end fixes the length; later ones are ignored. An end without a heard
            // beginning has since at 0, so it is measured from the start of listening: an end at
            // 8.4 s after a start at 3 s gives 5.4 s.
            if (!begins && effect.seconds == 0) effect.seconds = battle.Seconds() - std::max(start, effect.since);
        };
    }
    // Effects come first, then called units, then the push. Each part begins with a space, and the
    // result is empty if nothing was heard, which RowOf relies on.
    std::string Text() const {
        std::string text;
        for (const auto& [key, effect] : effects) {
            std::string name(NameOf(key.second));
            // The prefixes are tried one after the other, which turns
            // BOMBSHIP_GROUND_BURNING_DAMAGE into BURNING_DAMAGE. BUFF_SPEED matches neither and
            // stays whole.
            for (const std::string_view prefix : {"DEBUFF_", "BOMBSHIP_GROUND_"})
                if (name.starts_with(prefix)) name.erase(0, prefix.size());
            text += (key.first == "1" ? " own " : " ") + name + " " +
                    (effect.units.empty() ? "" : std::to_string(effect.units.size()) + "x") + Cut(effect.seconds, 1) +
                    "s";
        }
        for (const auto& [kind, count] : called) text += " " + std::to_string(count) + " " + std::string(NameOf(kind));
        if (pushedTo) text += " to " + Cut(*pushedTo, 2);
        return text;
    }
};

// The card's unit alone, at its place.
ServerSoldier& Send(Duel& duel, const CharacterSoldierKind& card, Vec2 place, const ServerSoldier& victim) {
    // The victim's team and soldier number go along as the target, so the victim must already be
    // on the field.
    ServerTeamSoldier& squad = *duel.battle.Kingdom(Side::Left)
                                    .AddNewArmy(card.SoldierRace, card.SoldierClass, 1, card.CardUpgradeLevel,
                                                Vec3(place), victim.TeamID, victim.SoldierID);
    // A card may bring a whole squad. The first soldier stays and the rest die at once, so that
    // the row tells what a single unit does.
    ServerSoldier& unit = *squad.Soldiers.front();
    for (ServerSoldier* soldier : squad.Soldiers)
        if (soldier != &unit) soldier->SetDeath();
    // Without this the unit would keep its place in the squad's formation, and its distance to the
    // enemies would vary with the card.
    unit.SetLocalPosition({});
    // Marching and the end of the deployment are set by hand, so that the measured seconds need
    // not include a wait for them.
    squad.SetMarchingState();
    squad.OnDeployCompleted();
    // An effect that comes and goes takes nothing of what the card has.
    unit.AddBuff({PASSING, 0.05f}, {});
    return unit;
}

// The time of the first hit counted from start, or a dash if there was none; front may not be
// called on an empty list.
std::string FirstOf(const std::vector<Duel::Hit>& hits, double start) {
    return hits.empty() ? "-" : Cut(hits.front().seconds - start, 2);
}

// Without its name and level.
std::string RowOf(const CharacterSoldierKind& card) {
    StatTable table(card);
    table.FillAll(LevelsOf(card));
    // Area damage comes before single damage if the details show it. The lower limit of 1 avoids a
    // division by zero for cards that show no damage, whose columns then hold plain hit points.
    const float shown =
        std::max(1.0f, Shown(table, table[Stat::AreaDamage].isShown ? Stat::AreaDamage : Stat::SingleDamage));
    std::ostringstream row;
    // A stream forgets its width after one output, so each write sets it anew.
    const auto write = [&](int width, const std::string& text) { row << std::setw(width) << text; };
    // Damage in multiples of what the card shows: with 120 shown, 1080 lost hit points make 9, and
    // 1020 make 8.5.
    const auto writeLost = [&](const IServerBattleObject& object) {
        write(7, Cut(float(Duel::Lost(object)) / shown, 2));
    };
    const float pace = Shown(table, Stat::AtkSpeed);
    write(6, table[Stat::AtkSpeed].isShown ? Cut(pace, 2) : "-");
    std::string story;
    {
        // Every stage has a duel of its own, so that wounds, effects and leftovers of one do not
        // reach the next.
        Duel duel;
        // The enemy's cannon would otherwise shoot at the unit, and its losses would mix with the
        // card's own doings.
        duel.battle.Kingdom(Side::Right).Cannon->Damage = 0;
        std::vector<ServerSoldier*> enemies;
        // The order is that of the columns: target, beside, far, behind and lane, seen from a unit
        // at the origin. Moving a dummy changes what its column means.
        for (const Vec2 place : {Vec2{0.9f, 0}, {1, 0.45f}, {1.9f, -0.1f}, {-1, 0.1f}, {0.9f, 1.1f}}) {
            enemies.push_back(&duel.PlaceDummy(place.x, place.y));
            enemies.back()->SoldierID = int(enemies.size());  // a bolt strikes only one of each number
        }
        duel.Place(Side::Left, SOLDIER_CLASS::Balloon, -4);  // a friend
        const Chronicle chronicle(duel.battle);
        ServerSoldier& unit = Send(duel, card, {0, 0}, *enemies[0]);
        // At full hit points a healing would not show, so the unit starts with half of them.
        unit.SetCurrentHp(unit.GetMaxHp() / 2);
        const int hurt = unit.GetCurrentHP();
        const double start = duel.battle.Seconds();
        // Zero stands for "not yet", which works because now is above zero after the first step.
        double first = 0, end = 0;
        // The duel goes on after the unit's death, so that damage and effects that outlast it are
        // still counted.
        while (duel.battle.Seconds() < start + SECONDS) {
            duel.battle.Step();
            const double now = duel.battle.Seconds() - start;
            // Only the first enemy, the target, sets this time; damage to the others beforehand
            // does not.
            if (first == 0 && Duel::Lost(*enemies[0]) > 0) first = now;
            if (end == 0 && unit.IBattleObjectIsDead()) end = now;
        }
        write(7, first > 0 ? Cut(first, 2) : "-");
        for (const ServerSoldier* enemy : enemies) writeLost(*enemy);
        story = chronicle.Text();
        // The gain is given in percent of the maximum: from 500 to 620 of 1000 is 12%. A unit that
        // has died is left out, as its end is told instead.
        if (end == 0 && unit.GetCurrentHP() > hurt)
            story += " heals " + Cut(100.0 * (unit.GetCurrentHP() - hurt) / unit.GetMaxHp(), 1) + "%";
        if (end > 0) story += " ends " + Cut(end, 2) + "s";
    }
    {
        Duel duel;
        // The ground dummy stands one unit behind the flyer. A card that cannot hit flyers shows a
        // dash and 0, and the third column tells whether it went on to the enemy below.
        const ServerSoldier &flyer = duel.PlaceFlyingDummy(1.2f), &below = duel.PlaceDummy(2.2f, 0.1f);
        const Chronicle chronicle(duel.battle);
        const double start = duel.battle.Seconds();
        Send(duel, card, {0, 0}, flyer);
        // WatchHits plays the ten seconds, so it must come before the losses are read.
        write(7, FirstOf(duel.WatchHits(flyer, SECONDS), start));
        writeLost(flyer);
        writeLost(below);
        // Used only if the first duel had nothing to tell, or most effects would be in the row
        // twice.
        if (story.empty()) story = chronicle.Text();
    }
    {
        Duel duel;
        ServerPillar& wall = duel.EnemyWall();
        // With a million hit points the wall is meant to last through the ten seconds, so that the
        // column shows the damage done rather than what the wall could take.
        wall.MaxHp = 1'000'000;
        wall.SetPillarProperties(wall.State, wall.MaxHp, 0, 0);
        duel.battle.Kingdom(Side::Right).Cannon->Damage = 0;
        const double start = duel.battle.Seconds();
        // The unit starts 1.5 to the left of the wall. Send needs a soldier as victim, so it gets
        // a dummy at x = -6, apart from the wall that is measured.
        Send(duel, card, wall.Position.xy() - Vec2{1.5f, 0}, duel.PlaceDummy(-6));
        write(7, FirstOf(duel.WatchHits(wall, SECONDS), start));
        writeLost(wall);
    }
    {
        Duel duel;
        ServerSoldier& unit = Send(duel, card, {0, 0}, duel.PlaceDummy(1.5f));
        // Far more than a unit has, so that this one blow kills it and whatever follows its death
        // begins.
        unit.Injure(1'000'000, {});
        duel.RunFor(1);  // bats burst, and riders fall
        size_t left = 0;
        // Counts soldiers of other classes than the card's. The squad mates that Send killed share
        // its class and so don't count as left behind.
        for (const ServerTeamSoldier* team : duel.battle.Kingdom(Side::Left).TeamSoldiers)
            if (team->TeamClass != card.SoldierClass) left += team->Soldiers.size();
        write(8, left > 0 ? std::to_string(left) : "-");
    }
    // The story has a space in front already, so two of them part it from the last column.
    if (!story.empty()) row << " " << story;
    return row.str();
}

}  // namespace

using Promises = NewPlayer;

TEST_F(Promises, EachCardDoesWhatItsDetailsShow) {
    // Must equal the head of TABLE to the letter, with the line break that the raw string begins
    // with.
    std::string table =
        "\n"
        "                         shown | among enemies on the ground: damage to   | to a flyer, and   | at a wall\n"
        "card              levels every  first target beside   far behind   lane  first  flyer ground  first   wall  "
        "leaves\n";
    // The rows follow the order of the enum, so a new class with a race, or a change of order,
    // asks for a change of TABLE.
    for (const EnumName& kind : EnumNames<SOLDIER_CLASS>::All()) {
        CharacterSoldierKind card{RaceOf(SOLDIER_CLASS(kind.value)), SOLDIER_CLASS(kind.value)};
        if (card.SoldierRace == SOLDIER_RACE::NoneRace) continue;
        const int top = DesignHelper::GetDesignSoldierMaxLevelCardUpgrade(card);
        const std::string first = RowOf(card);
        // Classes without upgrades may have a top below 1. They are then measured at level 1
        // again, both rows agree, and the levels stay blank, as for TreantMinion.
        card.CardUpgradeLevel = std::max(1, top);
        const std::string last = RowOf(card);
        const auto add = [&](const std::string& levels, const std::string& row) {
            std::ostringstream line;
            line << std::left << std::setw(18) << kind.name << std::setw(5) << levels << row << "\n";
            table += line.str();
        };
        // Whole rows are compared, so a single differing number gives two lines, as for Druid at 1
        // and 11. Levels in between are not played.
        if (first == last) {
            add(top > 1 ? "1-" + std::to_string(top) : "", first);
        } else {
            add("1", first);
            add(std::to_string(top), last);
        }
    }
    EXPECT_EQ(TABLE, table);  // a difference shows the new lines with a plus
}

// Players count what they have bought.
TEST_F(Promises, NoTwoOfASquadStandInOnePlace) {
    // In units of the field; a distance of exactly this much fails too.
    constexpr float APART = 0.12f;
    for (const EnumName& kind : EnumNames<SOLDIER_CLASS>::All()) {
        // The 27 combinations below often give the same size, and the set leaves each size to be
        // checked once.
        std::set<int> sizes;
        const SOLDIER_CLASS unit = SOLDIER_CLASS(kind.value);
        for (const int second : {0, 1, 2})
            for (const int third : {0, 1, 2})
                for (const int level : {1, 2, 3})
                    sizes.insert(
                        DesignHelper::GetDesignSoldierData(RaceOf(unit), unit, level, 1, 0, second, third, true, -1)
                            .Size);
        for (const int size : sizes) {
            // A negative size becomes 0, and squads of none or one have no pair to compare.
            const std::vector<Vec3> places = ArmyBattleGameUtil::PlacesInSquad(unit, std::max(size, 0), true, true);
            // Takes each pair once, the later place against the earlier ones: three places give
            // 1-0, 2-0 and 2-1.
            for (size_t i = 0; i < places.size(); ++i)
                for (size_t k = 0; k < i; ++k)
                    EXPECT_GT(Distance(places[i], places[k]), APART)
                        << kind.name << " " << k << " and " << i << " of " << size;
        }
    }
}

// The level-up dialog names these sums.
TEST_F(Promises, CastleAndGateAreAsStrongAsTheirPlayer) {
    for (const int playerLevel : {1, GAME_SETTING::MAX_PLAYER_LEVEL}) {
        // Gains describe a step up to a level, so the smallest one asked for is 2. Player level 1
        // is therefore read as "before" of level 2, the top level as "after" of its own step.
        // Defender 0 is the castle with its cannon, 1 the gate with its archer.
        const auto promised = [&](size_t defender) {
            const LevelUpGains::Defender gains = LevelUpGains::Of(std::max(2, playerLevel)).defenders[defender];
            return playerLevel == 1 ? std::pair(gains.hitPoints.before, gains.damage.before)
                                    : std::pair(gains.hitPoints.after, gains.damage.after);
        };
        // Only the right side, which is the one examined, gets the level in question.
        HeadlessBattle battle({.playerLevels = {1, playerLevel}});
        battle.StartFight();
        const ServerKingdom& kingdom = battle.Kingdom(Side::Right);
        EXPECT_EQ(std::pair(kingdom.GetMainPillar().GetMaxHp(), kingdom.Cannon->Damage), promised(0));
        EXPECT_EQ(std::pair(kingdom.GetWallPillar().GetMaxHp(), kingdom.TeamSoldiers[0]->Soldiers[0]->Damage),
                  promised(1));
        // Kept before the upgrade, which changes both values in place.
        const int cannon = kingdom.Cannon->Damage, archer = kingdom.TeamSoldiers[0]->Soldiers[0]->Damage;
        // What the cannon gains from the first to the second castle level at player level 1. The
        // same sum is expected at the top player level, so the player's own bonus must be added
        // and not multiplied: a step from 100 to 130 is 30 at either.
        const int more =
            DesignHelper::GetDesignPillarMain(2, 1).AttackPower - DesignHelper::GetDesignPillarMain(1, 1).AttackPower;
        battle.Upgrade(Side::Right);
        EXPECT_EQ(kingdom.Cannon->Damage, cannon + more);
        EXPECT_GT(kingdom.TeamSoldiers[0]->Soldiers[0]->Damage, archer);
    }
    // Checks every step of the dialog for its own arithmetic: 500 before and an increment of 50
    // must give 550 after. It starts at 2, as no step leads to level 1.
    for (int level = 2; level <= GAME_SETTING::MAX_PLAYER_LEVEL; ++level)
        for (const LevelUpGains::Defender& gains : LevelUpGains::Of(level).defenders)
            for (const LevelUpGains::Value& value : {gains.hitPoints, gains.damage})
                EXPECT_EQ(value.before + value.increment, value.after) << level;
}
