/*
 * Unlocks a reward by a code, once per profile: the claimed mark is checked before the code, and a
 * successful claim is saved at once.
 */
#include "menu/rules/ThankYouEvent.h"

#include "engine/core/Text.h"
#include "online/AnalyticGoogleController.h"
#include "profile/PlayerData.h"

bool ThankYouEvent::CheckCode(std::string_view inputCode) {
    // Only the input is raised to capitals, so the constant has to be written in capitals to
    // match.
    return Text::Upper(inputCode) == GAME_SETTING::ULTIMATE_THANK_YOU_CODE;
}

bool ThankYouEvent::IsClaimed() {
    return PlayerData::Instance->PlayerDataFile->isclaimedultimatethankyoureward();
}

bool ThankYouEvent::Claim(std::string_view inputCode) {
    if (IsClaimed() || !CheckCode(inputCode)) return false;
    PlayerData::Instance->ClaimUltimateThankYouReward();
    PlayerData::Instance->SavePlayerData(true);
    AnalyticGoogleController::LogEventTutorial(11, "Get ultimate giant");
    return true;
}
