// Where things stand on the battlefield, in world units. Blue is the left side; y goes up.
#pragma once

struct PRE_DEFINE_POSITION {
    // The simulation and the views place the other castle at the mirror image of the blue one.
    static constexpr float BLUE_CASTLE_POS_X = -7.53f, BLUE_CASTLE_POS_Y = -0.14f, BLUE_CASTLE_POS_Z = 1;
    static constexpr float RED_CASTLE_POS_X = 7.66f, RED_CASTLE_POS_Y = -0.14f, RED_CASTLE_POS_Z = 1;

    static constexpr float BLUE_WALL_POS_X = -4.24f, BLUE_WALL_POS_Y = 0.68f, BLUE_WALL_POS_Z = 1;
    static constexpr float RED_WALL_POS_X = 4.2f, RED_WALL_POS_Y = 0.53f, RED_WALL_POS_Z = 1;
    // The wall's ends, from its position.
    static constexpr float WALL_TOP_OFFSET_Y = 1.7f, WALL_BOTTOM_OFFSET_Y = -1.85f;

    static constexpr float BLUE_BOW_MAN_UP_POS_X = -4.2f, BLUE_BOW_MAN_UP_POS_Y = 2.73f, BLUE_BOW_MAN_UP_POS_Z = 0;
    static constexpr float BLUE_BOW_MAN_DOWN_POS_X = -4.2f, BLUE_BOW_MAN_DOWN_POS_Y = -0.59f,
                           BLUE_BOW_MAN_DOWN_POS_Z = -8;
    static constexpr float RED_BOW_MAN_UP_POS_X = 4.22f, RED_BOW_MAN_UP_POS_Y = 2.95f, RED_BOW_MAN_UP_POS_Z = 0;
    static constexpr float RED_BOW_MAN_DOWN_POS_X = 4.22f, RED_BOW_MAN_DOWN_POS_Y = -0.28f, RED_BOW_MAN_DOWN_POS_Z = -8;

    // Marching squads also take the cannon's x as the end of the field.
    static constexpr float BLUE_CANNON_POS_X = -7.62f, BLUE_CANNON_POS_Y = 1.15f, BLUE_CANNON_POS_Z = 0;
    static constexpr float RED_CANNON_POS_X = 7.62f, RED_CANNON_POS_Y = 1.15f, RED_CANNON_POS_Z = 0;

    // Drawing depths.
    static constexpr float AIR_SOLDIER_OFFSET = -7;
    static constexpr float WEATHER_POS_Z = 0;

    static constexpr float RIVER_MIN_X = -0.9f, RIVER_MAX_X = 0.7f;
};

// Lower on the field is nearer to the player.
constexpr float DepthAt(float worldY) {
    return (worldY + 5) / 10;
}
