// Names that outlive the program: scenes, and keys of the stored settings.
#pragma once

// The only names under which scenes are loaded and compared.
namespace SCENE_NAME {
constexpr const char* MENU = "Menu";
constexpr const char* GAMEPLAY = "GameScene";
constexpr const char* REPLAY = "ReplayScene";
constexpr const char* SPLASH = "Splash";
constexpr const char* TUT_GAMEPLAY = "TutorialGameScene";
constexpr const char* TUT_MENU = "TutorialMenuScene";  // never loaded
constexpr const char* INIT_SINGLETON = "InitSingleton";
constexpr const char* LOGO_SCENE = "LogoScene";
}  // namespace SCENE_NAME

namespace PLAYER_PREF {
constexpr const char* IsMuteLogoSound = "IsMuteLogoSound";              // number, 0: the logo and intro sounds play
constexpr const char* AppLanguage = "AppLanguage";                      // text: the code of the chosen language
constexpr const char* AppLanguageSelectType = "AppLanguageSelectType";  // number, 0: how it was chosen
constexpr const char* IsPassedGDPR = "IsPassedGDPR";                    // number, 0: 1 once the player has agreed
constexpr const char* HasAccount = "HasAccount";                        // number, 0: 1 once somebody has signed in
constexpr const char* DeviceId = "DeviceId";                            // text: chosen at random, the same for good
constexpr const char* KEY_FPS_SAVED = "KEY_FPS_SAVED";                  // number, -1: the target frame rate
constexpr const char* LogEventScore = "LogEventScore";                  // number, 0: 1 once the device scores were sent
}  // namespace PLAYER_PREF
