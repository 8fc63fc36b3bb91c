// How far the player has come in the tutorial, as the profile stores it. -1: not begun.
#pragma once

struct TUTORIAL_MAIN_STEP {
    static constexpr int BATTLE_1 = 0, MENU_1 = 1, BATTLE_2 = 2, MENU_2 = 3, BATTLE_3 = 4, MENU_3 = 5, BATTLE_4 = 6,
                         BATTLE_5 = 7, BATTLE_6 = 8, BATTLE_7 = 9, COMPLETED = 100;
};
