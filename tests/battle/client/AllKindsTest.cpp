// Battles of decks by chance, in which every kind of unit meets every other: views may lag behind the match, but catch
// up.
#include "BattleScene.h"

#include <cstdlib>
#include <limits>
#include <map>

#include "GuestBattle.h"
#include "battle/client/AIOpponent.h"
#include "battle/sim/HeadlessBattle.h"
#include "battle/sim/UnitFactory.h"
#include "design/DesignHelper.h"

namespace {

constexpr size_t CARDS = 8;
constexpr float FAR = 0.45f;                       // farther than a stunned unit jumps
constexpr int FRAMES_BETWEEN = 15, TOO_OFTEN = 4;  // looks, of which so many in a row may not be wrong

// Lists the classes race by race, as far as a race has them, without those whose names end in
// "Minion". The order decides which card a drawn number means, so a change of it changes the decks
// of all seeds.
std::vector<SOLDIER_CLASS> KindsOfCards() {
    std::vector<SOLDIER_CLASS> kinds;
    using enum SOLDIER_RACE;
    for (const SOLDIER_RACE race : {Human, Elf, Orc, Undead, Spell, Tower})
        for (const EnumName& unit : EnumNames<SOLDIER_CLASS>::All())
            if (HasUnitKind(race, SOLDIER_CLASS(unit.value)) && !unit.name.ends_with("Minion"))
                kinds.push_back(SOLDIER_CLASS(unit.value));
    return kinds;
}

// Draws eight different kinds, and draws again when a number came before. The decks depend on
// nothing but the state of the given Random, so a seed is enough to repeat a battle. KINDS must
// hold at least eight entries, or the loop would not end.
Deck AnyDeck(Random& chance) {
    static const std::vector<SOLDIER_CLASS> KINDS = KindsOfCards();
    std::vector<int> chosen;
    while (chosen.size() < CARDS)
        if (const int kind = chance.Int(0, int(KINDS.size())); std::ranges::count(chosen, kind) == 0)
            chosen.push_back(kind);
    std::string names;
    for (const int kind : chosen) names.append(NameOf(KINDS[size_t(kind)])).append(" ");
    Deck deck = DeckOf(names);
    for (size_t i = 0; i < CARDS; ++i) deck[i].TalentBranchSelectedIndices = {0, chance.Int(0, 3), chance.Int(0, 3)};
    return deck;
}

class AllKinds : public BattleScene {
protected:
    // The given cards are static and outlive the scene, so they are taken back here, or the
    // opponent of a later test would still have them.
    void TearDown() override {
        AIOpponent::GivenCards.clear();
        BattleScene::TearDown();
    }
    static void ChooseDecks(uint64_t seed) {
        Random chance(seed);
        // The own deck is drawn first. To swap the two would change the battle behind each seed.
        // Of the own cards only race and class are passed on, while the opponent gets his with the
        // drawn talents.
        const Deck own = AnyDeck(chance), other = AnyDeck(chance);
        for (size_t i = 0; i < CARDS; ++i)
            PLAYER_SCENE_DATA::setup.deck[i] = {own[i].SoldierRace, own[i].SoldierClass, {}, 0};
        AIOpponent::GivenCards.assign(other.begin(), other.begin() + CARDS);
    }
    // Looks a view up by squad and soldier number. One that the match no longer lists counts as
    // dead, like one in the state DEATH.
    static bool LivesInMatch(const ClientSoldier& view) {
        for (const ServerTeamSoldier* team : Match().GetKingdom(view.ClientID)->TeamSoldiers)
            for (const ServerSoldier* soldier : team->Soldiers)
                if (team->TeamID == view.TeamID && soldier->SoldierID == view.SoldierID)
                    return soldier->State() != SOLDIER_STATE::DEATH;
        return false;
    }

    // To the end of the battle, or for so long.
    static void ExpectEachViewWhereTheMatchHasIt(uint64_t seed, int frames = std::numeric_limits<int>::max()) {
        // Holds for each view how many looks in a row found it wrong. A view wrong in frames 0,
        // 15, 30 and 45 reaches 4 and fails, while one that was right in frame 30 begins again at
        // 1.
        std::map<const ClientSoldier*, int> wrong;
        for (int frame = 0; frame < frames && !Game().IsCompleteBattle(); ++frame) {
            World::Step();
            if (frame % FRAMES_BETWEEN != 0 || !Game().Client_GC->EnemyKingdom()) continue;
            std::map<const ClientSoldier*, int> now;
            const auto note = [&](const ClientSoldier& view, std::string_view what) {
                now[&view] = wrong[&view] + 1;
                // Compares for inequality, so a view that stays wrong is reported at its fourth
                // look and not again at the fifth.
                EXPECT_NE(now[&view], TOO_OFTEN)
                    << NameOf(view.JobClass) << " " << what << " in frame " << frame << " of " << seed;
            };
            ForEachFighter([&](const ServerSoldier& soldier, const Ref<ClientSoldier>& view) {
                if (view && Distance(view->Place(), soldier.GetPosition().xy()) > FAR) note(*view, "is elsewhere");
            });
            // The look above starts from the living soldiers of the match and cannot find a view
            // whose soldier is dead. This one goes the other way, from the views to the match.
            for (const ClientKingdom* kingdom : {&Home(), &Enemy()})
                for (const Ref<ClientTeamSoldier>& team : kingdom->Army)
                    for (const Ref<ClientSoldier>& view : team->Soldiers)
                        if (team->State == TEAM_STATE::FIGHTING && !LivesInMatch(*view))
                            note(*view, "is dead and stands");
            // Only views noted in this look are in the new map, which is how a view that has
            // caught up loses its count.
            wrong.swap(now);
        }
    }

    static bool IsAnyoneUnderAnEffect() {
        for (const ClientKingdom* kingdom : {&Home(), &Enemy()})
            for (const Ref<ClientTeamSoldier>& team : kingdom->Army)
                for (const Ref<ClientSoldier>& view : team->Soldiers)
                    for (const EnumName& effect : EnumNames<BUFF_EFFECT_TYPE>::All())
                        if (view->IsHaveBuff(BUFF_EFFECT_TYPE(effect.value))) return true;
        return false;
    }

private:
};

}  // namespace

TEST_F(AllKinds, AreSeenWhereTheMatchHasThem) {
    for (const uint64_t seed : {4, 5, 7, 8, 28, 115, 119, 120}) {
        ChooseDecks(seed);
        Open(seed);
        ExpectEachViewWhereTheMatchHasIt(seed);
    }
}

// TAKEOVERS=50 tries that many.
TEST_F(AllKinds, StayWhereTheMatchHasThemWhenTheHostIsLost) {
    const char* const wanted = std::getenv("TAKEOVERS");
    size_t squads = 0;
    for (uint64_t seed = 1; seed <= (wanted != nullptr ? std::strtoull(wanted, nullptr, 10) : 4); ++seed) {
        ChooseDecks(seed);
        Random chance(seed);
        KingdomJoin join = GuestBattle::UsualHost();
        join.cards = AnyDeck(chance);
        PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
        Open(seed);
        {
            GuestBattle battle{join};
            battle.Start(true);
            // Until an effect holds somebody: the new match does not know it. In their order the cards are in the hand
            // again when their turn comes.
            size_t hosts = 0, own = 0;
            // Runs for at least eleven rounds, seconds 0 to 10, before an effect may end it, and
            // for 90 at most.
            for (int second = 0; second < 90 && !(second > 10 && IsAnyoneUnderAnEffect()); ++second) {
                const float x = chance.Real(0.3f, 1.5f), y = chance.Real(-1.4f, 1.7f);
                // The index moves on only when the card was taken, so a refused card is tried
                // again a second later.
                if (battle.host.Deploy(join.cards[hosts % CARDS], {-x, y})) ++hosts;
                const BattleSetup::Slot& card = PLAYER_SCENE_DATA::SLOTS[own % CARDS];
                const int cost = DesignHelper::GetDesignSoldierData({card.race, card.soldierClass}).Cost;
                // Stamina is spent here, before the command goes out, and a squad that cannot be
                // paid is not sent.
                if (Home().StaminaManager.SpendStamina(cost)) {
                    Game().SendCommand(COMMAND_ID::SPAWN_ARMY,
                                       {"8", 0, card.race, card.soldierClass, Home().Level, 1, x, -y, 0.0f});
                    ++own;
                }
                battle.RunFor(1);
            }
            squads += hosts + own;
            Game().SwitchOnlineBattleToOffline();
        }
        ExpectEachViewWhereTheMatchHasIt(seed, 20 * 60);
        World::Clear();
        StartServices();
    }
    // Keeps the test from passing on battles in which hardly anybody was deployed.
    EXPECT_GT(squads, 20u);
}
