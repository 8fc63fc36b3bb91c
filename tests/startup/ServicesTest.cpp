/*
 * Starts the services once and checks that a text is found and a sound plays, then clears the
 * world they stood in.
 */
#include "startup/Services.h"

#include <gtest/gtest.h>

#include "app/audio/AudioController.h"
#include "engine/core/World.h"
#include "foundation/LocalizeService.h"

TEST(Services, StandAfterStart) {
    StartServices();
    EXPECT_TRUE(LocalizeService::Instance->HasText("battle_win"));
    AudioController::Instance->PlayIntroSound();
    AudioController::Instance->PlayButtonSound();
    EXPECT_TRUE(AudioController::Instance->AudioSources()[0]->IsPlaying());
    World::Clear();
}
