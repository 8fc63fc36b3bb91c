/*
 * Plays the computer opponent in battles without a screen and checks its choices, its strength and
 * its timing. OfflineBattle lets the AI join by itself and runs battle and AI together, while
 * Table seats it at once and runs only the AI, with its stamina set by the test. Other tests ask
 * the design lookups for decks, counters and reaction times and need no battle. Seeds are fixed
 * throughout, so the limits on win counts judge the same battles in each run.
 */
#include <gmock/gmock.h>

#include <numeric>
#include <set>

#include "ai/AILevels.h"
#include "ai/AITeams.h"
#include "ai/OstvaneAILevel.h"
#include "ai/ZavudireAI_P1.h"
#include "ai/ZavudireAI_P3.h"
#include "ai/ZavudireAI_Tut.h"
#include "design/DesignHelper.h"
#include "save/userdata.pb.h"
#include "tools/battle/HeadlessOpponent.h"

using testing::ElementsAre, testing::IsEmpty, testing::Not;

namespace {

constexpr std::string_view DECK = "Swordman Huntress Giant Gunner Cavalry Axe Balloon Priest";

// The win count goes in as the AI's measure of the player; tests that leave it out play as
// somebody with no wins on the first land.
PlayerRecord RecordWith(std::string_view deck, MINI_MAP map = MINI_MAP::HOLLY, int wins = 0) {
    PlayerRecord record;
    record.currentMap = map;
    record.ContinuousWinCount = wins;
    const Deck cards = DeckOf(deck);
    record.deck.assign(cards.begin(), cards.end());
    return record;
}

// The right side is left to an AI that joins by itself.
struct OfflineBattle {
    // Declared before the opponent, which is built from it and must be destroyed first.
    HeadlessBattle battle;
    HeadlessOpponent opponent;

    // The right deck stays empty because the AI brings its own cards when it joins.
    explicit OfflineBattle(const PlayerRecord& record, int level, uint64_t seed = 4)
        : battle({.seed = seed, .decks = {DeckOf(DECK), Deck{}}, .hasRightSide = false}),
          opponent(battle, record, seed, level) {}
    // Waits on the battle's own clock, so it returns only if Step() keeps that clock going, after
    // the end of the battle as well. Any positive length runs at least one round.
    void RunFor(float seconds) {
        for (const double end = battle.Seconds() + seconds; battle.Seconds() < end;) {
            battle.Step();
            opponent.manager.Update(BATTLE_FRAME);
        }
    }
    const ServerKingdom& Own() const { return battle.Kingdom(Side::Right); }
};

// An AI with given cards over a field that stands still.
struct Table {
    HeadlessBattle battle;
    HeadlessOpponent opponent;
    // Bound by Seat(), which runs after battle and opponent are built but before the list of plays
    // below exists. Nothing may report a play during Seat().
    ZavudireAI_P4& ai;
    std::vector<std::string> played;

    // The left side gets a single card, as it only acts when a test places something for it.
    explicit Table(std::string_view deck, uint64_t seed = 1, int level = 30)
        : battle({.seed = seed, .decks = {DeckOf("Swordman"), DeckOf(deck)}}),
          opponent(battle, {}, seed, level),
          ai(Seat()) {}
    // Stamina is set again before each update, so whatever the AI spends is back in the next
    // frame. With 0 it can choose a card but not pay for it. A large frameSeconds jumps over a
    // pause in a single update.
    void Think(int frames, float stamina, float frameSeconds = BATTLE_FRAME) {
        for (int i = 0; i < frames; ++i) {
            Own().StaminaManager.SetCurrentStamina(stamina);
            opponent.manager.Update(frameSeconds);
        }
    }
    ServerKingdom& Own() { return battle.Kingdom(Side::Right); }

private:
    // The fight has to be started before the AI takes its side. The listener keeps this Table's
    // address, so a Table must stay where it was built.
    ZavudireAI_P4& Seat() {
        battle.StartFight();
        opponent.TakeOver(Side::Right, std::make_unique<OstvaneAILevel_1>());
        opponent.manager.Thought.Add([this](const std::string& thought) {
            if (thought.starts_with("plays")) played.push_back(thought);
        });
        // Holds only while OstvaneAILevel_1 derives from ZavudireAI_P4; another kind of AI seated
        // here would need another cast.
        return static_cast<ZavudireAI_P4&>(*opponent.manager.AI());
    }
};

// Teams led by bowmen are left out, as the wall has archers of its own; 0 then means that nothing
// has been played yet.
int SquadsOf(const ServerKingdom& kingdom) {
    return int(std::ranges::count_if(kingdom.AllTeams(),
                                     [](const auto& team) { return team->TeamBestJob != SOLDIER_CLASS::BowMan; }));
}

}  // namespace

// The left side never plays a card. The AI has to join within 4 seconds, hold back until then, and
// have two squads after 19.
TEST(AIOpponent, JoinsWaitsForThePlayerAndWinsAgainstNobody) {
    OfflineBattle game(RecordWith(DECK), 30);
    game.opponent.manager.StartOffline();
    game.RunFor(4);
    ASSERT_NE(game.battle.Match().GetKingdom("10"), nullptr);
    EXPECT_EQ(SquadsOf(game.Own()), 0) << "the start is still being shown";
    game.RunFor(15);
    EXPECT_GE(SquadsOf(game.Own()), 2);
    game.RunFor(400);
    ASSERT_TRUE(game.battle.IsOver());
    EXPECT_EQ(game.battle.peer.End()->winner, "10");
    // Taken after the end, so that 20 more seconds show whether the AI still plays into a finished
    // battle.
    const int squads = SquadsOf(game.Own());
    game.RunFor(20);
    EXPECT_EQ(SquadsOf(game.Own()), squads) << "the battle is over";
}

// Both sides have the same eight cards and the same kind of AI, so only the level, with the
// upgrades and player level drawn from it, sets them apart.
TEST(AIOpponent, StrengthFollowsTheLevel) {
    const auto winsOf = [](int left, int right) {
        int wins = 0;
        for (uint64_t seed = 1; seed <= 30; ++seed) {
            const auto deckAt = [](int level) {
                // A new generator with the same seed for each deck: equal levels get equal
                // upgrades, and the battle's seed has no part in them.
                Random chance(1);
                Deck deck = DeckOf("Axe Huntress Giant Gunner Cavalry Skeleton BombBat Swordman");
                for (CharacterSoldierKind& card : deck)
                    card.CardUpgradeLevel =
                        DesignHelper::GetDesignAISoldierCardUpgradeLevelBaseOnAILevel(level, card, chance);
                return deck;
            };
            HeadlessBattle battle({.seed = seed,
                                   .decks = {deckAt(left), deckAt(right)},
                                   .playerLevels = {DesignHelper::GetDesignAILevelForBattleComponent(left),
                                                    DesignHelper::GetDesignAILevelForBattleComponent(right)}});
            battle.StartFight();
            // 2 * seed and 2 * seed + 1 give each AI a seed of its own: battle 1 uses 2 and 3,
            // battle 2 uses 4 and 5.
            HeadlessOpponent one(battle, {}, 2 * seed, left), other(battle, {}, 2 * seed + 1, right);
            one.TakeOver(Side::Left, std::make_unique<OstvaneAILevel_1>());
            other.TakeOver(Side::Right, std::make_unique<OstvaneAILevel_1>());
            while (!battle.IsOver() && battle.Seconds() < 900) {
                battle.Step();
                one.manager.Update(BATTLE_FRAME);
                other.manager.Update(BATTLE_FRAME);
            }
            // A battle still undecided after 900 seconds counts as not won. IsOver() is asked
            // first because only then is there an end to read.
            wins += battle.IsOver() && battle.peer.End()->winner == HeadlessBattle::CLIENT_IDS[0];
        }
        return wins;
    };
    // The stronger side has to win at least 24 of 30, and the weaker one at most 6.
    EXPECT_GE(winsOf(30, 10), 24);
    EXPECT_LE(winsOf(1, 10), 6);
}

// Twelve careless beginners, whose cards stay as they are.
TEST(AIOpponent, LetsBeginnersWinAndGrowsWithThem) {
    constexpr int BATTLES = 15;
    // Counted by the battle's place in a career, not by beginner: wins[0] holds how many of the
    // twelve won their first battle.
    std::array<int, BATTLES> wins{};
    for (uint64_t beginner = 1; beginner <= 12; ++beginner) {
        // Lives through all 15 battles of one beginner, so each result changes the win count that
        // the next opponent is built from.
        userdata::SavedPlayerData profile;
        Random chance(beginner);
        for (int i = 0; i < BATTLES; ++i) {
            AIManager::DrawComboLengths(chance);
            // Beginner 3 plays the eighth battle with 307. As i stays below 100, no two battles
            // share a seed.
            const uint64_t seed = 100 * beginner + uint64_t(i);
            // The level stays 0 throughout; what grows with the player is the win count in the
            // record.
            OfflineBattle game(RecordWith(DECK, MINI_MAP::HOLLY, profile.continuouswincount()), 0, seed);
            game.opponent.manager.StartOffline();
            game.RunFor(7);
            CarelessPlayer player(Side::Left, seed);
            while (!game.battle.IsOver() && game.battle.Seconds() < 600) {
                player.Step(game.battle);
                // Half a frame is over after one round, so the player and the AI take turns frame
                // by frame.
                game.RunFor(BATTLE_FRAME / 2);
            }
            const bool isWin = game.battle.IsOver() && game.battle.peer.End()->winner == HeadlessBattle::CLIENT_IDS[0];
            wins[size_t(i)] += isWin;
            // Only now, after the record for this battle has been used: the result counts from the
            // next one on.
            AIManager::CountBattle(profile, isWin);
        }
    }
    // The last index is left out: (0, 4) adds the first four battles of twelve beginners, 48 in
    // all, and (10, 15) the last five, 60 in all.
    const auto winsOf = [&](int first, int last) {
        return std::accumulate(wins.begin() + first, wins.begin() + last, 0);
    };
    EXPECT_GE(winsOf(0, 4), 44) << "of 48";
    EXPECT_GE(winsOf(10, 15), 20) << "of 60";
    // The upper limit matters as much as the lower one: later battles must be winnable, but no
    // longer won nearly every time.
    EXPECT_LE(winsOf(10, 15), 50) << "of 60";
}

TEST(AIOpponent, EveryKindOfAIFinishesABattle) {
    // Functions instead of finished AIs, because StartOffline() takes ownership and each battle
    // needs a new one.
    const std::pair<const char*, std::function<std::unique_ptr<ZavudireAI>()>> KINDS[] = {
        {"P4", [] { return std::make_unique<ZavudireAI_P4>(); }},
        {"P1", [] { return std::make_unique<ZavudireAI_P1>(); }},
        {"P2", [] { return std::make_unique<ZavudireAI_P2>(); }},
        {"P3", [] { return std::make_unique<ZavudireAI_P3>(); }}};
    for (const auto& [name, make] : KINDS) {
        OfflineBattle game(RecordWith(DECK), 20);
        game.opponent.manager.StartOffline(make());
        game.RunFor(600);
        EXPECT_TRUE(game.battle.IsOver()) << name;
    }
}

TEST(AIOpponent, HandOfSpellsMakesRoomWithoutWaste) {
    constexpr std::string_view SPELLS = "FrozenField DefendingWave CannonBall TheDeath Swordman Axe Giant Gunner";
    Table empty(SPELLS);
    const float full = empty.Own().StaminaManager.GetMaxStamina();
    // Just below the full meter, waiting still gains something, so 600 frames must pass without a
    // play.
    empty.Think(600, full - 0.1f);
    EXPECT_THAT(empty.played, IsEmpty()) << "nobody is there, and stamina still grows";
    // At the full meter further stamina would be lost, and a card has to go although no enemy is
    // there.
    empty.Think(600, full);
    ASSERT_THAT(empty.played, Not(IsEmpty()));
    // Index 1 is the squad just played, behind the team that the kingdom already had. The right
    // side's wall lies at positive x.
    EXPECT_GE(empty.Own().AllTeams()[1]->Position().x, 3) << "at its own wall";
}

// An enemy at x = 2 stands on the AI's half and calls for defence, one at -3 does not. Eight seeds
// per case show that the pick follows the order and cost of the cards and not chance.
TEST(AIOpponent, PicksByItsRules) {
    const struct {
        const char* name;
        std::string_view deck;
        float enemyX;
        AI_STATE state;
        SOLDIER_CLASS pick;
    } CASES[] = {
        {"defends with the first melee card", "Gunner Huntress Swordman Giant", 2, AI_STATE::DEFEND,
         SOLDIER_CLASS::Swordman},
        {"attacks with it while it has no melee squad", "Gunner Giant Swordman Huntress", -3, AI_STATE::ATTACK,
         SOLDIER_CLASS::Giant},
        {"without one, with the cheapest unit", "BombShip DefendingWave Gunner Priest", 2, AI_STATE::DEFEND,
         SOLDIER_CLASS::Gunner},
    };
    for (const auto& c : CASES)
        for (uint64_t seed = 1; seed <= 8; ++seed) {
            Table table(c.deck, seed);
            table.battle.Place(Side::Left, SOLDIER_CLASS::Swordman, {c.enemyX, 0});
            // Two updates, as the first one only ends the opening. Without stamina the chosen card
            // stays selected and can be looked at.
            table.Think(2, 0);
            EXPECT_EQ(table.ai.State(), c.state) << c.name;
            ASSERT_NE(table.ai.SelectedCard(), nullptr) << c.name;
            EXPECT_EQ(table.ai.SelectedCard()->Kind.SoldierClass, c.pick) << c.name;
        }
}

TEST(AIOpponent, GoesAllOutAgainstAFallingCastle) {
    Table table(DECK);
    // An enemy here would normally mean DEFEND, as in the cases above, so ALL_ATTACK can only come
    // from the weak castle.
    table.battle.Place(Side::Left, SOLDIER_CLASS::Swordman, {2, 0});
    // Enough points for a level-up, so staying at level 1 is the AI's choice and not a lack of
    // points.
    table.Own().UpgradeManager.CurrentPointUpgrade = table.Own().UpgradeManager.PointUpgrade;
    ServerPillar& castle = table.battle.Kingdom(Side::Left).GetMainPillar();
    // Leaves the enemy's castle 29 percent of its health.
    castle.SetPillarProperties(castle.State, castle.GetMaxHp() * 29 / 100, 0, 0);
    table.Think(2, 0);
    EXPECT_EQ(table.ai.State(), AI_STATE::ALL_ATTACK);
    EXPECT_EQ(table.Own().Level, 1) << "no time for a level-up";
}

TEST(AIOpponent, PlaysAUnitAnywhereAfter22SearchesAndCyclesIt) {
    // No rule tells where a summoned unit goes.
    Table table("TreantMinion TreantMinion TreantMinion TreantMinion Giant Axe");
    table.battle.Place(Side::Left, SOLDIER_CLASS::Swordman, {-3, 0});
    table.Think(1, 0);
    table.Think(1, 10, 100);  // its pause is over, and the first search fails
    // Searches 2 to 21 fail as well; the single update after them is the 22nd and plays the card.
    table.Think(20, 10);
    EXPECT_THAT(table.played, IsEmpty());
    table.Think(1, 10);
    EXPECT_EQ(table.played.size(), 1u);
    std::vector<SOLDIER_CLASS> cards;
    // The hand began as four equal cards, so it does not matter which was played. Giant moves up
    // into the hand, Axe follows, and the played card queues up behind the last real one, before
    // the empty places.
    for (size_t i = 3; i < 7; ++i) cards.push_back(table.ai.EquipedCards()[i].Kind.SoldierClass);
    EXPECT_THAT(cards, ElementsAre(SOLDIER_CLASS::Giant, SOLDIER_CLASS::Axe, SOLDIER_CLASS::TreantMinion,
                                   SOLDIER_CLASS::NoneClass));
}

TEST(AIOpponent, WaitingOpeningsBeginWithTheCheapestMeleeCard) {
    for (const auto opening : {AI_BEGINNING_CASE::WAITING_FOR_A_WHILE, AI_BEGINNING_CASE::WAITING_FOR_FULL_ENERGY}) {
        Table table("Giant Gunner Swordman Cavalry");
        table.ai.InitializeBeginningState(opening, 3);
        // Stops shortly before the wait of 3 given above has passed. Even with stamina at 10
        // neither opening may choose yet.
        table.Think(170, 10);
        EXPECT_EQ(table.ai.SelectedCard(), nullptr);
        table.Think(20, 0);
        // One line for both openings: the wait is now over, which is enough for the first, while
        // the second still has no stamina and must go on waiting.
        EXPECT_EQ(table.ai.SelectedCard() == nullptr, opening == AI_BEGINNING_CASE::WAITING_FOR_FULL_ENERGY);
        table.Think(20, 10);
        ASSERT_NE(table.ai.SelectedCard(), nullptr);
        EXPECT_EQ(table.ai.SelectedCard()->Kind.SoldierClass, SOLDIER_CLASS::Swordman);
    }
}

// The AI never gets an update here, so these answers have to come straight from the field as it
// stands.
TEST(AIOpponent, SeesTheField) {
    Table table(DECK);
    const ZavudireAI_P4& ai = table.ai;
    EXPECT_EQ(ai.GetRushAttackDetail(), AI_STATE::ATTACK);
    ServerTeamSoldier& giant = table.battle.Place(Side::Left, SOLDIER_CLASS::Giant, {0.5f, 0});
    const ServerTeamSoldier& gunners = table.battle.Place(Side::Left, SOLDIER_CLASS::Gunner, {-3, 0});
    // Counts squads that have come forward: the giant at 0.5, but not the gunners at -3. The two
    // counts below are of soldiers and include the gunners.
    EXPECT_EQ(ai.GetNumEnemyInField(), 1);
    EXPECT_EQ(ai.GetEnemyMeleeSoldierCount(), 1);
    EXPECT_EQ(ai.GetEnemyRangerSoldierCount(), int(gunners.Soldiers.size())) << "not the wall's archers";
    EXPECT_FALSE(ai.CheckIsInAttackState() || ai.GetIsHaveEnemyOnLand() || ai.GetIsWallUnderAttack());
    // One step in front of the AI's wall; at 0.5 the same giant was neither on its land nor a
    // danger to the wall.
    giant.SetPosition(table.Own().GetWallPillar().GetPosition() - Vec3{1, 0, 0});
    EXPECT_TRUE(ai.GetIsHaveEnemyOnLand() && ai.GetIsWallUnderAttack());

    const float enemyWall = table.battle.Kingdom(Side::Left).GetWallPillar().GetPosition().x;
    table.battle.Place(Side::Right, SOLDIER_CLASS::Giant, {1, 1});
    // Of the AI's two giants, this one close to the enemy's wall has to set both the rush and the
    // melee position, not the one at x = 1.
    table.battle.Place(Side::Right, SOLDIER_CLASS::Giant, {0, 1}).SetPosition({enemyWall + 1, 1, 0});
    EXPECT_EQ(ai.GetRushAttackDetail(), AI_STATE::RUSH_ATTACK);
    EXPECT_NEAR(ai.GetMeleeUnitPosition().value().x, enemyWall + 1, 0.3f);
}

TEST(AIOpponent, PaysExactlyWhatACardCosts) {
    OfflineBattle game(RecordWith("Swordman"), 60);
    game.opponent.manager.StartOffline();
    // Long enough for the AI to have joined; the kingdom is used below without a check for null.
    game.RunFor(7);
    ServerKingdom& own = *game.battle.Match().GetKingdom("10");
    const CharacterSoldierKind& card = own.EquippedKinds[4];
    const int cost = AIManager::GetSoldierDesign(card, 1).Cost;
    // A tenth short is refused, the exact price is accepted and leaves exactly 0.
    own.StaminaManager.SetCurrentStamina(float(cost) - 0.1f);
    EXPECT_FALSE(game.opponent.manager.DeployArmy(own, card, cost, {2, 0}, -1, -1));
    own.StaminaManager.SetCurrentStamina(float(cost));
    EXPECT_TRUE(game.opponent.manager.DeployArmy(own, card, cost, {2, 0}, -1, -1));
    EXPECT_EQ(own.StaminaManager.GetCurrentStamina(), 0);
    EXPECT_FALSE(game.opponent.manager.InitFakeAI("nobody"));
}

TEST(AIOpponent, LevelsUpAndBringsItsTitan) {
    OfflineBattle game(RecordWith(DECK), 40);
    game.opponent.manager.StartOffline();
    game.RunFor(7);
    ServerKingdom& own = *game.battle.Match().GetKingdom("10");
    // Fills the points up, so that the level-up is due at once and need not be earned in battle.
    own.UpgradeManager.CurrentPointUpgrade = own.UpgradeManager.PointUpgrade;
    game.RunFor(1);
    EXPECT_EQ(own.Level, 2);
    // A level-up raises an AI of level 20 to 21, as the next test shows; here only the kingdom's
    // level may change.
    EXPECT_EQ(game.opponent.manager.AI()->GetLevel(), 40) << "above the highest level of a rise it stays as it is";
    game.RunFor(30);
    EXPECT_TRUE(std::ranges::any_of(own.AllTeams(),
                                    [](const auto& team) { return team->TeamClass == SOLDIER_CLASS::ThornbarkSmall; }));
}

// Runs both orders, the wall first and the level-up first. The first event takes the AI from 20 to
// 21, and the second must leave it there.
TEST(AIOpponent, RisesOnceInABattleByAFallenWallOrALevelUp) {
    for (const bool wallFallsFirst : {true, false}) {
        Table table(DECK, 1, 20);
        table.battle.Place(Side::Left, SOLDIER_CLASS::Swordman, {-3, 0});
        table.Think(1, 0);  // the opening is over
        const auto breakWall = [&] { table.Own().GetWallPillar().Injure(1'000'000, {}); };
        const auto levelUp = [&] {
            // Only supplies the points; the level-up itself is the AI's own decision in the next
            // Think().
            table.Own().UpgradeManager.CurrentPointUpgrade = table.Own().UpgradeManager.PointUpgrade;
        };
        wallFallsFirst ? breakWall() : levelUp();
        table.Think(2, 0);
        EXPECT_EQ(table.ai.GetLevel(), 21);
        wallFallsFirst ? levelUp() : breakWall();
        table.Think(2, 0);
        EXPECT_EQ(table.ai.GetLevel(), 21);
        // The kingdom levels up in both orders, even when the fallen wall has already used up the
        // AI's one rise.
        EXPECT_EQ(table.Own().Level, 2);
        EXPECT_EQ(table.ai.EquipedCards()[ZavudireAI_P4::HAND].Kind.SoldierClass, SOLDIER_CLASS::ThornbarkSmall);
    }
}

TEST(AIOpponent, PutsItsCardsWhereTheyHelp) {
    Table table("Gunner Huntress Swordman Giant", 2);
    HeadlessBattle& battle = table.battle;
    // Has to run before placeOf() whenever the field has changed, as the place depends on the
    // state found here. With no stamina the AI adds no squads, so only what the test places is on
    // the field.
    const auto look = [&] {
        table.Think(2, 0);
        return table.ai.State();
    };
    // Asks for a place without playing the card; a search without a result fails the test under
    // the card's name.
    const auto placeOf = [&](SOLDIER_CLASS card) {
        const ZavudireAI_P4::Position position = table.ai.GetSoldierPosition(AICharacterKind({RaceOf(card), card}));
        EXPECT_TRUE(position.IsHasResult) << NameOf(card);
        return position.place;
    };
    EXPECT_EQ(look(), AI_STATE::BEGINNING);
    EXPECT_GE(placeOf(SOLDIER_CLASS::Gunner).x, 3) << "at its own wall";

    ServerTeamSoldier& enemy = battle.Place(Side::Left, SOLDIER_CLASS::Axe, {-3, 0});
    ServerTeamSoldier& giant = battle.Place(Side::Right, SOLDIER_CLASS::Giant, {0.3f, 0.5f});
    EXPECT_EQ(look(), AI_STATE::ATTACK);
    const Vec2 behind = placeOf(SOLDIER_CLASS::Huntress);
    // The AI's own side lies towards larger x, so a larger x than the giant's means behind it.
    EXPECT_GT(behind.x, giant.Position().x + 1) << "archers behind the giant";
    EXPECT_NEAR(behind.y, giant.Position().y, 0.2f);

    enemy.SetPosition({2, 0, 0});
    EXPECT_EQ(look(), AI_STATE::DEFEND);
    EXPECT_GE(placeOf(SOLDIER_CLASS::Huntress).x, 3.4f) << "archers at the wall";

    enemy.SetPosition({-3, 0, 0});
    // With the enemy's wall gone the state goes to ALL_ATTACK, although the enemy stands at -3
    // again, where it meant ATTACK before.
    battle.Kingdom(Side::Left).GetWallPillar().SetPillarProperties(PILLAR_STATE::DEATH, 0, 0, 0);
    giant.SetPosition({-3, 0.5f, 0});
    EXPECT_EQ(look(), AI_STATE::ALL_ATTACK);
    EXPECT_LT(placeOf(SOLDIER_CLASS::Swordman).x, -1.5f) << "with the giant, on the enemy's half";
}

TEST(AIOpponent, ItsWavesPushSomebody) {
    int waves = 0, useful = 0;
    for (uint64_t seed = 1; seed <= 30; ++seed) {
        HeadlessBattle battle({.seed = seed,
                               .decks = {DeckOf("Giant Swordman Gunner Axe Skeleton Cavalry Balloon Huntress"),
                                         DeckOf("DefendingWave Swordman Gunner Axe Giant Skeleton Huntress Horde")}});
        battle.StartFight();
        HeadlessOpponent opponent(battle, {}, seed, 30);
        opponent.TakeOver(Side::Right, std::make_unique<OstvaneAILevel_1>());
        // Begins as true, so that a push before the first wave is not counted.
        bool hasPushed = true;
        battle.peer.onCommand = [&](int32_t, const Command& command) {
            // Only the right deck holds this card, so each such command is one of the AI's waves.
            if (command.CommandID == COMMAND_ID::CLIENT_SET_TEAM_START_DEPLOY &&
                command.Enum<SOLDIER_CLASS>(4) == SOLDIER_CLASS::DefendingWave)
                ++waves, hasPushed = false;
            // The exchange counts a wave at its first push only: a wave that pushes three times
            // adds 1 to both numbers.
            if (command.CommandID == COMMAND_ID::CLIENT_SET_POSITION_PUSH_BACK && !std::exchange(hasPushed, true))
                ++useful;
        };
        CarelessPlayer player(Side::Left, seed);
        while (!battle.IsOver() && battle.Seconds() < 400) {
            player.Step(battle);
            battle.Step();
            opponent.manager.Update(BATTLE_FRAME);
        }
    }
    EXPECT_GT(waves, 20);
    // Whole numbers: with 21 waves the limit is 15, and at least 16 must have pushed somebody.
    EXPECT_GT(useful, waves * 3 / 4) << "of " << waves;
}

TEST(AITeam, AnswersThePlayersDeck) {
    // On the first land with a high win count the best answers come first: "giant" is met with the Defending Wave.
    const PlayerRecord player = RecordWith("Giant Giant Giant Giant Giant Giant Giant Giant", MINI_MAP::HOLLY, 100);
    for (uint64_t seed = 1; seed <= 50; ++seed) {
        Random chance(seed);
        const Cards team = DesignHelper::GetDesignAITeamFollowLand(player, 30, chance);
        ASSERT_EQ(team.size(), 12u);
        const auto has = [&](SOLDIER_CLASS card) {
            // Looks through all 12 cards, so a card from the first eight may not turn up again
            // among the last four.
            return std::ranges::count(team, card, &CharacterSoldierKind::SoldierClass);
        };
        // Eight giants still bring the answer once and not eight times.
        EXPECT_EQ(has(SOLDIER_CLASS::DefendingWave), 1) << seed;
        for (size_t i = 0; i < 8; ++i) {
            if (team[i].SoldierClass == SOLDIER_CLASS::NoneClass) continue;
            EXPECT_EQ(has(team[i].SoldierClass), 1) << seed;
            EXPECT_GE(team[i].CardUpgradeLevel, 2) << seed << " " << i;
        }
    }
}

TEST(AITeam, ADeckWithHolesLeavesHoles) {
    // The third card is missing: walked from the front, the AI's third place is emptied.
    PlayerRecord player = RecordWith("Swordman Giant Axe Gunner Huntress Cavalry Druid Angel");
    player.deck[2] = {};
    int emptied = 0;
    for (uint64_t seed = 1; seed <= 40; ++seed) {
        Random chance(seed);
        // Somewhere between 9 and 31 of 40: the hole has to show up in the third place often, but
        // not each time, since the deck is not walked from the front in each draw.
        emptied +=
            DesignHelper::GetDesignAITeamFollowLand(player, 1, chance)[2].SoldierClass == SOLDIER_CLASS::NoneClass;
    }
    EXPECT_GT(emptied, 8);
    EXPECT_LT(emptied, 32);
}

// Tries both sides of each limit: the answer to the Swordman changes between 46 and 47 wins and
// again between 72 and 73. Race and land count too, as the orc's Swordman has no answer and the
// Giant gets another one in SPACETOWN.
TEST(AICounters, FollowTheWinCount) {
    const struct {
        SOLDIER_RACE race;
        SOLDIER_CLASS unit;
        int wins;
        MINI_MAP land;
        SOLDIER_CLASS answer;
    } CASES[] = {
        {SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman, 0, MINI_MAP::HOLLY, SOLDIER_CLASS::Huntress},
        {SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman, 46, MINI_MAP::HOLLY, SOLDIER_CLASS::Huntress},
        {SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman, 47, MINI_MAP::HOLLY, SOLDIER_CLASS::Gunner},
        {SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman, 72, MINI_MAP::HOLLY, SOLDIER_CLASS::Gunner},
        {SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman, 73, MINI_MAP::HOLLY, SOLDIER_CLASS::Swordman},
        {SOLDIER_RACE::Human, SOLDIER_CLASS::Giant, 120, MINI_MAP::HOLLY, SOLDIER_CLASS::DefendingWave},
        {SOLDIER_RACE::Human, SOLDIER_CLASS::Giant, 120, MINI_MAP::SPACETOWN, SOLDIER_CLASS::BombShip},
        {SOLDIER_RACE::Human, SOLDIER_CLASS::Priest, 10, MINI_MAP::HOLLY, SOLDIER_CLASS::NoneClass},
        {SOLDIER_RACE::Orc, SOLDIER_CLASS::Swordman, 0, MINI_MAP::HOLLY, SOLDIER_CLASS::NoneClass},
        {SOLDIER_RACE::Titan, SOLDIER_CLASS::Thornbark, 10, MINI_MAP::VOLCANO, SOLDIER_CLASS::NoneClass},
        {SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman, 0, MINI_MAP(5), SOLDIER_CLASS::NoneClass},
    };
    for (const auto& c : CASES)
        EXPECT_EQ(DesignHelper::GetDesignAICounterSoldiersFollowLand({c.race, c.unit}, c.land, c.wins)
                      .value_or(CharacterSoldierKind{})
                      .SoldierClass,
                  c.answer)
            << NameOf(c.unit) << " after " << c.wins;
}

TEST(AILevels, TheTutorialHasItsOwnPace) {
    // Step and level both matter: level 12 waits 25 to 35 at step 6, but 6 to 7 at step 9. Level 0
    // gets the same 11 to 12 as level 1 with step -1.
    const struct {
        int level, step;
        float shortest, longest;
    } CASES[] = {{1, 0, 1000, 1000}, {5, 100, 9, 9.5f}, {12, 6, 25, 35}, {12, 9, 6, 7},
                 {1, -1, 11, 12},    {500, 100, 1, 1},  {0, 100, 11, 12}};
    for (const auto& c : CASES) {
        const AIReaction reaction = DesignHelper::GetDesignAIReactionSlowLimits(c.level, c.step);
        EXPECT_EQ(reaction.minReaction, c.shortest) << c.level << " " << c.step;
        EXPECT_EQ(reaction.maxReaction, c.longest) << c.level << " " << c.step;
    }
}

TEST(AILevels, WinsAndLossesMoveTheOpponentsStrength) {
    // Two results in a row make a streak; the numbers below hold only for this length.
    AIManager::CURRENT_AI_WIN_CONTINOUS_COUNT = AIManager::CURRENT_AI_LOSE_CONTINOUS_COUNT = 2;
    userdata::SavedPlayerData player;
    // The streak goes on from one call to the next: the loss that ends "WL" and the single "L"
    // after it make two in a row.
    const auto play = [&](std::string_view results) {
        for (const char result : results) AIManager::CountBattle(player, result == 'W');
        return player.continuouswincount();
    };
    EXPECT_EQ(play("W"), 1);
    // The first win adds 1, and the second in a row adds 5. Losses mirror this: 6 falls to 5, and
    // a second loss in a row takes 5 more.
    EXPECT_EQ(play("W"), 6) << "two in a row";
    EXPECT_EQ(play("L"), 5);
    EXPECT_EQ(play("WL"), 5);
    EXPECT_EQ(play("L"), 0) << "two in a row";
    EXPECT_EQ(play("LLLL"), 0);
    player.set_continuouswincount(29);
    // The win lifts 29 to 30, and four losses then take nothing away.
    EXPECT_EQ(play("WLLLL"), 30) << "a level once reached stays";
    player.set_continuouswincount(117);
    // Four wins from 117 add only 1, so 118 is the top.
    EXPECT_EQ(play("WWWW"), 118);
}

TEST(TutorialAI, SendsWhatTheLessonsAskFor) {
    PlayerRecord record = RecordWith("Swordman Giant");
    record.CurrentTutorialStep = TUTORIAL_MAIN_STEP::BATTLE_3;
    OfflineBattle game(record, 0);
    auto made = std::make_unique<ZavudireAI_Tut>(Vec2{1.5f, 0});
    // Taken before the move below, which empties the pointer but leaves the AI itself where it is.
    ZavudireAI_Tut& ai = *made;
    game.opponent.manager.StartOffline(std::move(made));
    // A whole minute without a request, and the AI must not have sent anything by itself.
    game.RunFor(60);
    EXPECT_EQ(SquadsOf(game.Own()), 0);
    ai.SpawnTutorialUnit(SOLDIER_RACE::Orc, SOLDIER_CLASS::Axe, {1.5f, -0.7f});
    EXPECT_EQ(SquadsOf(game.Own()), 1);
    EXPECT_EQ(game.Own().AllTeams().back()->Position().xy(), (Vec2{1.5f, -0.7f}));
    ai.SpawnTutorialUnit(SOLDIER_RACE::Elf, SOLDIER_CLASS::Huntress, {0, 0});
    EXPECT_EQ(SquadsOf(game.Own()), 1) << "not in its deck";

    // One after the other, from a full meter each time.
    const EnmeyDeployer cavalry{SOLDIER_RACE::Human, SOLDIER_CLASS::Cavalry, {2, 1}, 2};
    ai.SetEnemyPlay_Tut3({cavalry, cavalry, cavalry});
    ai.SetEnemyPlay_Tut3({cavalry});
    game.RunFor(1);
    EXPECT_EQ(SquadsOf(game.Own()), 2);
    game.RunFor(5);
    // The axe from before and three cavalry squads; the second list has added none by now.
    EXPECT_EQ(SquadsOf(game.Own()), 4);
}

TEST(TutorialAI, MayBeAskedAtAnyTime) {
    OfflineBattle game(RecordWith("Swordman Giant"), 0);
    game.opponent.manager.StartOffline(std::make_unique<ZavudireAI_Tut>(Vec2{1.5f, 0}));
    // The AI was handed over as it was made, so it has to be fetched back; the cast relies on the
    // kind given one line above.
    auto& ai = static_cast<ZavudireAI_Tut&>(*game.opponent.manager.AI());
    for (int frame = 0; frame < 12; ++frame) {
        // The first request comes before a single frame has run, and the others during the frames
        // right after the start.
        ai.SpawnTutorialUnit(SOLDIER_RACE::Spell, SOLDIER_CLASS::CannonBall);
        game.RunFor(BATTLE_FRAME / 2);
    }
    game.RunFor(2);
    const int before = SquadsOf(game.Own());
    // Sets the stamina by hand, so that a refusal could not be put down to an empty meter.
    game.battle.Match().GetKingdom("10")->StaminaManager.SetCurrentStamina(10);
    ai.SpawnTutorialUnit();
    EXPECT_EQ(SquadsOf(game.Own()), before + 1) << "during the countdown";
}

// Both decks draw from one generator, one after the other, so swapping the two calls would change
// what each of them gets.
TEST(AITeam, NewCardsComeFirstAndAttackersOnce) {
    Random chance(5);
    const AICharacterGroup group{3, DesignHelper::GetDesignAITypeCharacterKinds("Attack")};
    const ZavudireAI_P4::Deck byRoles = ZavudireAI_P4::GetAICharacterKindDesigns(group, chance);
    ASSERT_EQ(byRoles.size(), 5u);
    EXPECT_EQ(byRoles[0].Kind, DesignHelper::GetDesignUnlockNewCharacterByLevel(3)[0]);
    EXPECT_FALSE(byRoles[0].SoldierBattleType.empty());

    // A set, so 8 means eight different cards; empty places are skipped.
    std::set<SOLDIER_CLASS> attackers;
    for (const CharacterSoldierKind& card : ZavudireAI_P3::GetEquippmentCharacter(group, chance))
        if (IsCard(card)) attackers.insert(card.SoldierClass);
    EXPECT_EQ(attackers.size(), 8u);
}

TEST(TutorialAI, GoesOnByItselfAfterTheLessons) {
    PlayerRecord record = RecordWith("Swordman Giant");
    record.CurrentTutorialStep = TUTORIAL_MAIN_STEP::BATTLE_3;  // a squad every 35 to 45 seconds
    OfflineBattle game(record, 0);
    auto made = std::make_unique<ZavudireAI_Tut>(Vec2{1.5f, 0});
    made->GoOnByItself();
    game.opponent.manager.StartOffline(std::move(made));
    game.RunFor(100);
    // Two squads are out after 90 seconds at the latest (2 x 45), and a third comes after 105 at
    // the earliest (3 x 35), so at 100 there are exactly 2.
    EXPECT_EQ(SquadsOf(game.Own()), 2);
}
