/*
 * Plays battles by touch for the errands: a real fight, a training and the watching of a replay.
 * Fight and Train share PlayToTheEnd, which offers PlayACard a chance every quarter of a second
 * until the battle is over or has lasted too long. Each of them then compares the profile with
 * what it held before, so a battle that counts wrongly fails the errand.
 */
#include "Sight.h"
#include "WayHome.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/hud/GUIController.h"
#include "battle/hud/GUISlotManager.h"
#include "battle/views/ClientSoldier.h"
#include "engine/core/World.h"
#include "engine/draw/Camera.h"
#include "robot/Errands.h"

namespace Errands {

// The enemy comes from the side of large x, so the smallest x is the foremost. Empty soldier
// references are skipped, and without any soldier the result is empty.
static std::optional<Vec2> ForemostEnemy(const ClientKingdom& enemy) {
    std::optional<Vec2> foremost;
    for (const Ref<ClientTeamSoldier>& squad : enemy.Army)
        for (const Ref<ClientSoldier>& soldier : squad->Soldiers)
            if (soldier && (!foremost || soldier->Place().x < foremost->x)) foremost = soldier->Place();
    return foremost;
}

// Saves up for a wave, unless the enemy is at the gate. Squads meet the foremost enemy, spells fall on him.
// True: a card has left the hand.
static bool PlayACard(Driver& game, Random& chance, const KingdomManagerClient& sides) {
    const StaminaObject& stamina = sides.HomeKingdom()->StaminaManager;
    const std::optional<Vec2> enemy = ForemostEnemy(*sides.EnemyKingdom());
    const bool isPressed = enemy && enemy->x < -1;
    // With a maximum of 10 it waits for 8.5, unless the enemy has come past x = -1.
    if (!isPressed && stamina.GetCurrentStamina() < 0.85f * stamina.GetMaxStamina()) return false;

    const auto& hand = GUIController::Instance->player.hand->CurrentSlots;
    // One random slot is tried per call; if its card is not ready, the next call draws again. The
    // draw serves as an index, so the upper end of Int must be exclusive.
    const Ref<GUISlot> card = hand[size_t(chance.Int(0, int(hand.size())))];
    if (!card || card->IsEmpty() || !card->IsReady()) return false;
    // A spell goes right where the enemy stands. A squad lands 2.5 before him, kept between -6 and
    // -1: an enemy at -2 gives -4.5, one at 3 would give 0.5 and is held at -1. Without an enemy
    // the spot starts from 4, 0.
    Vec2 spot = enemy.value_or(Vec2{4, 0});
    if (card->Info().SoldierRace != SOLDIER_RACE::Spell)
        spot = {std::clamp(spot.x - 2.5f, -6.f, -1.f), std::clamp(spot.y + chance.Real(-0.4f, 0.4f), -1.5f, 2.f)};
    game.DragAt(Sight::Middle(card->object()), World::FindComponent<Camera>()->ToScreen({spot, 0}), 0.2f);
    game.Wait(0.2f);
    // hand refers to the live slots while card is a copy, so a drag that the game refused still
    // finds the card there and gives false.
    return std::ranges::find(hand, card) == hand.end();
}

static void GiveUp(Driver& game) {
    game.Tap("Hud/Pause");
    game.Wait(0.5f);
    // The battle may have ended during the wait, and then there is nothing to give up.
    if (!GameManagerController::Instance->IsCompleteBattle()) Touch(game, "GiveUp");
}

// Battles have no time limit: one that stands still is given up.
static void PlayToTheEnd(Driver& game, Random& chance) {
    constexpr float LONGEST_BATTLE = 300;
    // A reference, because Instance may still be null here and is set only when the battle scene
    // comes up.
    const auto& battle = GameManagerController::Instance;
    Expect(game, "the battle to begin", [&] { return battle && battle->HasStartBattle(); });
    const double end = World::Time() + LONGEST_BATTLE;
    // Two clocks run: the battle may last 300 seconds in all and is then given up, but
    // STUCK_SECONDS without a card played is a failure.
    for (double lastCard = World::Time(); !battle->IsCompleteBattle() && World::Time() < end; game.Wait(0.25f)) {
        if (PlayACard(game, chance, *battle->Client_GC)) lastCard = World::Time();
        if (World::Time() > lastCard + STUCK_SECONDS) throw Driver::Failure("no card can be played");
    }
    if (!battle->IsCompleteBattle()) GiveUp(game);
    // About one battle in four also opens and closes the statistics.
    if (chance.Int(0, 4) == 0) {
        Touch(game, "ShowStatistics");
        Touch(game, "HideStatistics");
    }
    Touch(game, "End/Continue");
}

bool Fight(Driver& game, Random& chance) {
    const auto fought = [] { return Player().totalwin() + Player().totallose(); };
    const int before = fought();
    Touch(game, "FightBtn");
    while (game.Find("ConfirmYes")) Touch(game, "ConfirmYes");  // no chest is to be won
    PlayToTheEnd(game, chance);
    // Wins and losses are added up, so either outcome will do, but the sum must have grown by
    // exactly one.
    Expect(game, "the battle to count", [&] { return fought() == before + 1; });
    return true;
}

bool Train(Driver& game, Random& chance) {
    const int trophies = Player().trophyexp();
    Touch(game, "TrainingBtn");
    PlayToTheEnd(game, chance);
    // The trophies are compared only at home, when GoHome has waited for pending payouts.
    GoHome(game);
    if (Player().trophyexp() != trophies) throw Driver::Failure("training has changed the trophies");
    return true;
}

bool WatchReplay(Driver& game, Random&) {
    Touch(game, "BattleLogBtn");
    Touch(game, "WatchBtn");
    Touch(game, "Controls/Speed");
    // Looks once a second for either closing button and leaves it untapped; after more than 400
    // seconds the errand fails.
    for (int seconds = 0; !game.CanTap("CloseReplay") && !game.CanTap("LeaveReplay"); ++seconds, game.Wait(1))
        if (seconds > 400) throw Driver::Failure("the replay does not end");
    return true;
}

}  // namespace Errands
