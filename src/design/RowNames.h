// Rows that code takes by their position, by name.
#pragma once

namespace design {

enum class AchievementTreasureRow { TOME_BUNDLE, AVATAR_BUNDLE, TOME_OF_XP, TOME_OF_TROPHY };
enum class GloryTreasureRow { BOOKLET_OF_GLORY, TOME_OF_GLORY, GEM, CHARACTER_PIECE };
enum class LevelUpTreasureRow { GEM, CODEX_OF_GLORY };
enum class DropRateRow { LUCKYLEAF, COIN, TALENT_STONE };

// How the AI stands: its stamina and hit points against the enemy's.
enum class AiConditionRow {
    STA_GREATER_HP_GREATER,
    STA_GREATER_HP_LESSER,
    STA_LESSER_HP_GREATER,
    STA_LESSER_HP_LESSER
};

}  // namespace design
