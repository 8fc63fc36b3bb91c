/*
 * Plays the queen's animations on her skeleton and brings her back to standing. Created hooks
 * State_End to the skeleton's completed event; when an order or a cheer ends, that starts
 * StandSoon, which plays the standing loop after a tiny wait. Initialize stores the id by which
 * RefreshSpineQueen later picks her side's look.
 */
#include "battle/client/ClientQueen.h"

#include "battle/client/GameManagerController.h"
#include "battle/client/StructureLevelUp.h"
#include "battle/views/HitFlash.h"

REGISTER_COMPONENT(ClientQueen);

constexpr std::string_view STAND_ANIM_NAME = "anim_stand", ORDER_1_ANIM_NAME = "anim_oder_1",
                           ORDER_2_ANIM_NAME = "anim_oder_2", WIN_ANIM_NAME = "anim_win", LOSE_ANIM_NAME = "anim_lose";

void ClientQueen::Created() {
    VellGameObject::Created();
    QueenSkeleton = Get<SkeletonRenderer>();
    QueenSkeleton->skeleton.completed.Add(this, &ClientQueen::State_End);
}

void ClientQueen::Initialize(const std::string& clientID) {
    ClientID = clientID;
    PlayStandAnimation();
}

void ClientQueen::SetAnimation(std::string_view name, bool isLoop) {
    QueenSkeleton->SetAnimation(name, isLoop);
}

void ClientQueen::PlayStandAnimation() {
    SetAnimation(STAND_ANIM_NAME, true);
}
void ClientQueen::PlayWinAnimation(bool isLoop) {
    SetAnimation(WIN_ANIM_NAME, isLoop);
}
void ClientQueen::PlayDeathAnimation() {
    SetAnimation(LOSE_ANIM_NAME, false);
}
void ClientQueen::PlayInjureAnimation() {
    // Colours her and leaves the current animation running, so a hit does not cut off an order.
    FlashRed(*QueenSkeleton);
}

void ClientQueen::PlayOrderAnimation() {
    // Each of the two gestures gets about half of the draws.
    SetAnimation(Random::Shared().Real(0, 100) >= 50 ? ORDER_1_ANIM_NAME : ORDER_2_ANIM_NAME, false);
}

void ClientQueen::State_End(const TrackEntry& entry) {
    // The losing pose is left out so that it stays, and standing because it loops already and
    // would be restarted after each pass.
    if (entry.Name() != LOSE_ANIM_NAME && entry.Name() != STAND_ANIM_NAME) StartRoutine(*this, StandSoon());
}

Routine ClientQueen::StandSoon() {
    co_await Seconds{0.01f};
    PlayStandAnimation();
}

void ClientQueen::RefreshSpineQueen(MINI_MAP mapID) {
    // The town in the sky has no queen of its own.
    const MINI_MAP home = mapID == MINI_MAP::SPACETOWN ? MINI_MAP::VOLCANO : mapID;
    QueenSkeleton->SetLook(StructureLook(GameManagerController::GetIsHome(ClientID), home, 1));
    PlayStandAnimation();
}
