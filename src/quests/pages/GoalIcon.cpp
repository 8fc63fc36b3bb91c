/*
 * Turns the type of a quest or the id of an achievement into a small picture. Two constant tables
 * map ids to looks, each a subject with an optional sign for the deed. ShowQuest and
 * ShowAchievement differ only in the table they search; both end in Show, which switches between
 * drawing and portrait. Adding a goal takes one more table entry and no other change here.
 */
#include "quests/pages/GoalIcon.h"

#include <variant>

#include "design/ResourceManager.h"
#include "engine/ui/Image.h"
#include "quests/rules/Achievements.h"
#include "quests/rules/DailyQuestController.h"

REGISTER_COMPONENT(GoalIcon);

// One table entry. The subject is either the name of a sprite or a unit's class, and which of the
// two it holds decides between a plain drawing and a card with a portrait. A deed of nullptr means
// no sign.
struct GoalLook {
    using Subject = std::variant<const char*, SOLDIER_CLASS>;
    // Takes ids of different types and stores them as int, so both tables can share this struct
    // and one search.
    template <class Id>
    constexpr GoalLook(Id id, Subject subject, const char* deed = nullptr)
        : id(int(id)), subject(subject), deed(deed) {}

    int id;
    Subject subject;
    const char* deed;
};

namespace {

using enum DailyQuestController::DailyQuestType;
using enum SOLDIER_CLASS;
using A = ACHIEVEMENT;

// Sprites for the deeds that many entries share. The names keep the tables short and let a sign be
// changed in one place.
constexpr const char *FIGHT = "quest_battle", *WIN = "quest_win", *BLOW = "quest_damage", *SIEGE = "quest_wall",
                     *CARDS = "quest_cards";

// The first entry must stay first, since LookOf falls back on it for unknown ids of either table.
// The order of the others doesn't matter, as entries are found by id. WIN_ONLINE_WITH_PRIEST, for
// instance, gives the Priest's portrait with the sign "quest_win", while COLLECT_STAR gives the
// drawing "StarAvailable" and no sign.
constexpr GoalLook QUESTS[] = {
    {NONE, "tab_quests"},
    {DAILY_LOGIN, "calendar"},
    {DAILY_ENTER_CODE, "key"},
    {FIGHT_ONLINE_BATTLE, "quest_battle"},
    {WIN_ONLINE_BATTLE, "quest_win"},
    {OPEN_CHEST, "quest_chest"},
    {COLLECT_STAR, "StarAvailable"},
    {OPEN_STAR_CHEST, "quest_chest", "StarAvailable"},
    {COLLECT_CARD, "quest_cards"},
    {COLLECT_DAILY_QUEST, "tab_quests"},
    {FIGHT_ONLINE_WITH_COMMON, "rarity_common", FIGHT},
    {FIGHT_ONLINE_WITH_RARE, "rarity_rare", FIGHT},
    {FIGHT_ONLINE_WITH_EPIC, "rarity_epic", FIGHT},
    {FIGHT_ONLINE_WITH_HUMAN, "race_human", FIGHT},
    {FIGHT_ONLINE_WITH_ELF, "race_elf", FIGHT},
    {FIGHT_ONLINE_WITH_ORC, "race_orc", FIGHT},
    {FIGHT_ONLINE_WITH_UNDEAD, "race_undead", FIGHT},
    {WIN_ONLINE_WITH_COMMON, "rarity_common", WIN},
    {WIN_ONLINE_WITH_RARE, "rarity_rare", WIN},
    {WIN_ONLINE_WITH_EPIC, "rarity_epic", WIN},
    {WIN_ONLINE_WITH_HUMAN, "race_human", WIN},
    {WIN_ONLINE_WITH_ELF, "race_elf", WIN},
    {WIN_ONLINE_WITH_ORC, "race_orc", WIN},
    {WIN_ONLINE_WITH_UNDEAD, "race_undead", WIN},
    {FIGHT_ONLINE_WITH_GIANT, Giant, FIGHT},
    {FIGHT_ONLINE_WITH_CALVARY, Cavalry, FIGHT},
    {FIGHT_ONLINE_WITH_ONE_HIGH_ENEGY_CARD, "quest_heavy"},
    {FIGHT_ONLINE_WITH_ONE_LOW_ENEGY_CARD, "quest_light"},
    {WIN_ONLINE_WITH_HUNTRESS, Huntress, WIN},
    {WIN_ONLINE_WITH_SWORDMAN, Swordman, WIN},
    {WIN_ONLINE_WITH_PRIEST, Priest, WIN},
    {WIN_ONLINE_WITH_INFANTRY_AND_SUMMONNER, Necromancer, WIN},
    {WIN_ONLINE_WITH_WIND_RIDER, WingsRider, WIN},
    {WIN_ONLINE_WITH_CENTAUR_AND_DRAGON, Dragon, WIN},
    {WIN_ONLINE_WITH_BALLOON, Balloon, WIN},
    {WIN_ONLINE_WITH_FLETCHER_AND_BOOMSHIP, Fletcher, WIN},
    {COLLECT_TROPHY, "trophy"},
};

// Searched apart from QUESTS, so an achievement may have the same number as a quest type. Should
// an id stand here twice, the first entry wins. The stages of a series differ only in their sign:
// THE_RAID_I and THE_RAID_II both draw "race_orc", with "ach_2" and "ach_3".
constexpr GoalLook ACHIEVEMENTS[] = {
    {A::EXPERIENCED_WARLORD, "quest_battle"},
    {A::HEAD_HUNTER, "quest_win"},
    {A::BULLSEYES, Huntress, BLOW},
    {A::CHARGE, "icon_movespeed", WIN},
    {A::KEEP_DISTANCE, "icon_range", WIN},
    {A::SWORD_IS_WORD, "icon_areadamage", WIN},
    {A::CLOSE_DISTANCE, "icon_damage", WIN},
    {A::GREAT_LORD, "quest_cards"},
    {A::THE_WEALTHY, "shop_gem_3"},
    {A::DECISIVE_VICTORY, "quest_castle", WIN},
    {A::UNSTOPPABLE, "ach_3"},
    {A::MISSION_POSSIBLE, "tab_quests"},
    {A::GOOD_MORE_NICE, "calendar", WIN},
    {A::FOR_THE_HORDE, "race_orc", CARDS},
    {A::CALL_OF_DUTY, "race_human", CARDS},
    {A::UNDER_THE_MOON, "race_elf", CARDS},
    {A::SKELETAL_REIGN, "race_undead", CARDS},
    {A::AM_I_ROOT, Druid, BLOW},
    {A::SECURE_THE_SKY, Balloon, SIEGE},
    {A::THE_RAID_I, "race_orc", "ach_2"},
    {A::THE_RAID_II, "race_orc", "ach_3"},
    {A::THE_ALLIANCE_I, "race_human", "ach_2"},
    {A::THE_ALLIANCE_II, "race_human", "ach_3"},
    {A::NATURE_ARMY_I, "race_elf", "ach_2"},
    {A::NATURE_ARMY_II, "race_elf", "ach_3"},
    {A::UNDER_WORLD_I, "race_undead", "ach_2"},
    {A::UNDER_WORLD_II, "race_undead", "ach_3"},
    {A::GIANT_SLAYER, Giant, FIGHT},
    {A::DRAGON_HUNTER, Dragon, FIGHT},
    {A::SKILL_IS_NOT_LUCK, "quest_upgrade", WIN},
    {A::BREAK_THROUGH_THE_WALL, "quest_wall"},
    {A::THE_PUSHER, Swordman, SIEGE},
    {A::WINGED_HUSSAR, Cavalry, BLOW},
    {A::HUG_THE_TOWER, Giant, SIEGE},
    {A::BATTLE_HUNGER, Axe, WIN},
    {A::SHARP_LANCE, Lancer, BLOW},
    {A::BONANZA, Gunner, BLOW},
    {A::CHERRY_BLOSSOM, BombBat, BLOW},
    {A::SURROUND_ENEMY, Skeleton, BLOW},
    {A::GHOST_RIDER, Rider, SIEGE},
    {A::SALEM_WITCH, Priest, WIN},
    {A::IMMUNE, Shaman, "clock"},
    {A::LITTLE_CREATURES, Horde, BLOW},
    {A::I_BELIEVE_I_CAN_FLY, WingsRider, BLOW},
    {A::RAIN_OF_ARROW, Fletcher, BLOW},
    {A::FREEDOM_OF_BUSH, Grove, SIEGE},
    {A::NECRONOMICON, Necromancer, "icon_summon"},
    {A::AIR_SUPPORT, Dragon, BLOW},
    {A::FERVOR, Spearman, WIN},
    {A::NATURE_CALL, Treant, "icon_summon"},
    {A::THE_LAST_GUARDIANS, Angel, SIEGE},
    {A::WAR_RUNNER, Centaurus, WIN},
    {A::BUILDING_AND_THE_BEAST, Beast, SIEGE},
    {A::BOOM_SHIP, BombShip, BLOW},
    {A::PRECIOUS_TREASURE, "shop_gem_5"},
};

// Newer tables may hold goals that have no look yet.
const GoalLook& LookOf(std::span<const GoalLook> looks, int id) {
    // A plain search from the front, comparing the id field of each entry. The tables are short
    // and not sorted by id, so a binary search would not work on them.
    const auto look = std::ranges::find(looks, id, &GoalLook::id);
    // The result refers to an entry of a constant table and stays valid for the whole run, also
    // for the fallback.
    return look == looks.end() ? QUESTS[0] : *look;
}

}  // namespace

void GoalIcon::Describe(Fields& f) {
    f("drawing", drawing_, Needed);
    f("card", card_, Needed);
    f("portrait", portrait_, Needed);
    f("deed", deed_, Needed);
}

void GoalIcon::ShowQuest(int dailyQuestType) {
    Show(LookOf(QUESTS, dailyQuestType));
}

void GoalIcon::ShowAchievement(int achievementID) {
    Show(LookOf(ACHIEVEMENTS, achievementID));
}

void GoalIcon::Show(const GoalLook& look) {
    // Null when the subject is a sprite name, so this one pointer tells the two cases apart below.
    const auto* unit = std::get_if<SOLDIER_CLASS>(&look.subject);
    // Card and drawing are both switched each time, because the same icon may have shown the other
    // kind before.
    card_->SetActive(unit != nullptr);
    drawing_->object().SetActive(unit == nullptr);
    if (unit)
        portrait_->SetSprite(ResourceManager::GetSlotSprite(*unit, false, false, {}));
    else
        drawing_->SetSprite(std::get<const char*>(look.subject));
    // An entry without a deed has to hide the sign, or one from an earlier goal would remain. The
    // sprite is set only if there is a name to give.
    deed_->object().SetActive(look.deed != nullptr);
    if (look.deed) deed_->SetSprite(look.deed);
}
