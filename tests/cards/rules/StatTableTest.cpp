/*
 * Checks that a card's numbers agree wherever they are told: in the table before an upgrade, in
 * the sheet that reveals it and in the table afterwards. Some tests fill a table from units made
 * by hand and compare the exact text with its colours. Others go through TableOf, which adds the
 * bonus of the next level, and strip the text with Bare to compare plain numbers.
 */
#include "cards/rules/StatTable.h"

#include "cards/rules/CardTexts.h"
#include "cards/rules/UpgradeSheet.h"
#include "design/Cards.h"
#include "design/NewPlayer.h"
#include "design/SoldierData.h"
#include "design/Talents.h"
#include "profile/ChangeProfile.h"

namespace {

using enum Stat;
using StatTexts::Green;
using Stats = NewPlayer;

// Drops tags and thousands separators, so that a coloured "12,445" becomes 12445; std::stoi would
// stop at the comma and read 12.
std::string Bare(const std::string& text) {
    std::string bare;
    bool isInTag = false;
    for (const char letter : text) {
        if (letter == '<' || letter == '>')
            isInTag = letter == '<';
        else if (!isInTag && letter != ',')
            bare += letter;
    }
    return bare;
}

// The record one level up supplies the bonus. Tests call this at the top level too, so
// StatTexts::RecordOf is also asked for a level past the maximum.
StatTable TableOf(const CharacterSoldierKind& card) {
    CharacterSoldierKind next = card;
    ++next.CardUpgradeLevel;
    StatTable table(card);
    table.UpdateAddValueCard(StatTexts::RecordOf(card), StatTexts::RecordOf(next));
    table.FillAll(LevelsOf(card));
    return table;
}

const StatRow& DamageOf(const StatSheet& sheet) {
    return sheet[sheet[AreaDamage].isShown ? AreaDamage : SingleDamage];
}

TEST_F(Stats, ValuesAreWrittenByWhatHasChangedThem) {
    struct Case {
        Stat stat;
        void (*change)(UnitLevels&);
        const char* text;
    };
    // The text depends on what has changed the value. 12345 hit points are shortened to 12.3K, but
    // an upgrade of 100 writes 12,445 in full. Attack speed is 1.234 plus the 0.5 of AttackFrames,
    // written as 1.73s, and an upgrade of 0.2 makes it 1.53 without the s. A range of 2.5 is a
    // word for the Swordman and ten times the number, 25, for the Gunner.
    const Case CASES[] = {
        {HitPoints, [](UnitLevels&) {}, "12.3K"},
        {HitPoints, [](UnitLevels& u) { u[0].CardUpgradeData.AddHitPoint = 100; }, "<color=#FFFFFF>12,445</color>"},
        {HitPoints, [](UnitLevels& u) { u[2].Hp = 1; }, "<color=white>12.3K</color><color=#00ff00></color>"},
        {AtkSpeed, [](UnitLevels&) {}, "1.73s"},
        {AtkSpeed, [](UnitLevels& u) { u[0].CardUpgradeData.ReduceAtkSpeed = 0.2f; }, "<color=#FFFFFF>1.53</color>"},
        {DeployTime, [](UnitLevels& u) { u[0].CardUpgradeData.ReduceDeployTime = 0.5f; },
         "<color=#FFFFFF>1.5s</color>"},
        {Range, [](UnitLevels&) {}, "Melee"},
        {Range, [](UnitLevels& u) { u[0].JobClass = SOLDIER_CLASS::Gunner; }, "25"},
        {MoveSpeed, [](UnitLevels&) {}, "Slow"},
        {SummonNumber,
         [](UnitLevels& u) {
             for (int i = 0; i < 3; ++i) u[i].JobClass = SOLDIER_CLASS::BombShip, u[i].SubSize = i + 2;
         },
         "<color=white>2</color>/<color=#00ff00>3</color>/<color=yellow>4</color>"},
    };
    Ser_Soldier unit;
    unit.Race = SOLDIER_RACE::Human;
    unit.JobClass = SOLDIER_CLASS::Swordman;
    unit.Hp = 12345, unit.Attack_Speed = 1.234f, unit.AttackFrames = 0.5f, unit.Deploy_Time = 2;
    unit.Range = 2.5f, unit.Speed = 0.35f;
    for (const Case& c : CASES) {
        UnitLevels levels{unit, unit, unit};
        c.change(levels);
        // Built for the Swordman even where a case makes the first level a Gunner, so the 25
        // expected for Range comes from the levels given to FillAll.
        StatTable table({unit.Race, unit.JobClass});
        table.FillAll(levels);
        EXPECT_EQ(table[c.stat].value, c.text);
    }
}

TEST_F(Stats, ValuesOfSeveralLevelsAreJoined) {
    using namespace StatTexts;
    EXPECT_EQ(Bare(GetRichTextFormatStates("5", "6", "7")), "5/6/7");
    // Empty levels take their slash with them. The fourth text follows a slash here, but in the
    // green form it follows a space and the plus sign is dropped.
    EXPECT_EQ(Bare(GetRichTextFormatStates("5", "", "", "2")), "5/2");
    EXPECT_EQ(Bare(GetRichTextFormatStatesGreen("5", "6", "7")), "+5/6/7");
    EXPECT_EQ(Bare(GetRichTextFormatStatesGreen("5", "6", "7", "2")), "5/6/7 2");
    EXPECT_EQ(GetRichTextFormatStatesGreen(""), "");
}

TEST_F(Stats, ASpellGivesTheDamageToBuildingsThatItsUpgradePromises) {
    CharacterSoldierKind card{SOLDIER_RACE::Spell, SOLDIER_CLASS::CannonBall};
    while (card.CardUpgradeLevel < DesignHelper::GetDesignSoldierMaxLevelCardUpgrade(card)) {
        const StatRow before = TableOf(card)[BuildingDamage];
        ++card.CardUpgradeLevel;
        const int after = std::stoi(Bare(TableOf(card)[BuildingDamage].value));
        // Asked with the level already raised, yet its rows start from the old values and carry
        // the gain as bonus.
        UpgradeSheet reveal = UpgradeSheet::Of(card);
        const StatRow promised = reveal[BuildingDamage];
        // Puts the final value into the row, which is why the promised row was copied beforehand.
        reveal.UpdateGUIInfoValue(0);
        EXPECT_EQ(std::stoi(Bare(before.value)) + std::stoi(Bare(before.bonus)), after) << card.CardUpgradeLevel;
        EXPECT_EQ(std::stoi(Bare(promised.value)) + std::stoi(Bare(promised.bonus)), after) << card.CardUpgradeLevel;
        EXPECT_EQ(std::stoi(Bare(reveal[BuildingDamage].value)), after) << card.CardUpgradeLevel;
    }
}

// What the table promises, the reveal counts up to, and the table shows afterwards.
TEST_F(Stats, EveryUpgradeOfEveryCardIsToldAlikeEverywhere) {
    for (CharacterSoldierKind card : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS) {
        const int top = DesignHelper::GetDesignSoldierMaxLevelCardUpgrade(card);
        while (card.CardUpgradeLevel < top) {
            SCOPED_TRACE(std::string(NameOf(card.SoldierClass)) + " " + std::to_string(card.CardUpgradeLevel));
            const StatTable before = TableOf(card);
            ++card.CardUpgradeLevel;
            const StatTable after = TableOf(card);
            UpgradeSheet reveal = UpgradeSheet::Of(card);
            EXPECT_EQ(Bare(DamageOf(reveal).value), Bare(DamageOf(before).value));
            // A hidden bonus must amount to nothing; std::atoi reads an empty text as 0, where
            // std::stoi would throw.
            EXPECT_TRUE(DamageOf(before).isBonusShown || std::atoi(Bare(DamageOf(before).bonus).c_str()) == 0);
            reveal.UpdateGUIInfoValue(0);
            EXPECT_EQ(Bare(DamageOf(reveal).value), Bare(DamageOf(after).value));
            // Of a text such as 5/6/7 the first number is read, so the sum is checked for the
            // first level.
            EXPECT_EQ(std::stoi(Bare(DamageOf(before).value)) + std::atoi(Bare(DamageOf(before).bonus).c_str()),
                      std::stoi(Bare(DamageOf(after).value)));
            // Rows hidden on either side are skipped. A word such as Melee reads as 0, so it
            // equals another word but not a number above 0.
            for (const Stat stat : {HitPoints, Range, AtkSpeed, DeployTime, BuildingDamage, InstantKill, Rangback})
                if (reveal[stat].isShown && after[stat].isShown)
                    EXPECT_NEAR(std::atof(Bare(reveal[stat].value).c_str()), std::atof(Bare(after[stat].value).c_str()),
                                stat == BuildingDamage ? 1 : 0)  // one rounds, the other cuts off
                        << NameOf(stat);
        }
    }
}

TEST_F(Stats, TheTableShowsTheUnitThatFights) {
    for (CharacterSoldierKind card : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS) {
        if (card.SoldierRace == SOLDIER_RACE::Spell) continue;
        PlayerData::Instance->UnlockCharacterCardPiece(card, 1);
        // The level is set in the profile and in the local card, since the unit is read from the
        // one and the table from the other. Unlocking comes first because the result of FindCard
        // is dereferenced.
        ChangePart(*PlayerData::Instance->FindCard(card.SoldierRace, card.SoldierClass)).set_cardupgradelevel(3);
        card.CardUpgradeLevel = 3;
        for (const TalentBranchIndices tree : {TalentBranchIndices{0, 1, 2}, {0, 2, 1}, {0, 3, 3}}) {
            PlayerData::Instance->UnlockTalentTreeForSoldier(card.SoldierRace, card.SoldierClass, tree);
            card.TalentBranchSelectedIndices = tree;
            const Ser_Soldier unit =
                DesignHelper::GetDesignSoldierData(PlayerData::Instance->GetCard(card.SoldierRace, card.SoldierClass));
            const StatTable table = TableOf(card);
            EXPECT_EQ(Bare(table[HitPoints].value), std::to_string(unit.Hp + unit.CardUpgradeData.AddHitPoint));
            const int damage = unit.MaxDamage > 0 ? unit.MaxDamage + unit.CardUpgradeData.AddDamage
                                                  : unit.Area_Damage + unit.CardUpgradeData.AddAreaDamage;
            EXPECT_EQ(Bare(DamageOf(table).value), std::to_string(damage)) << NameOf(card.SoldierClass);
            EXPECT_EQ(Bare(table[Count].value), "x " + std::to_string(unit.Size));
        }
    }
}

TEST_F(Stats, HeadersAndTalentsRead) {
    CharacterSoldierKind card{SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman};
    EXPECT_EQ(CardTexts::RaceAndRarity(card), "Race: HUMAN - Rarity: COMMON");
    EXPECT_EQ(CardTexts::LevelAndName(card), "Level 1 SWORDSMAN");
    card.CardUpgradeLevel = 13;
    EXPECT_EQ(CardTexts::LevelAndName(card), "Level 13 (MAX) SWORDSMAN");

    // A design value of 25 is told as a tenth of it, 2.5.
    const SimpleTalentDesign range[] = {{SIMPLE_TALENT_ID::ADD_RANGE, 25}};
    EXPECT_EQ(CardTexts::OfTalent({range}).description, "+2.5 range");
    EXPECT_EQ(CardTexts::OfTalent({}).name, "NONE");
}

}  // namespace
