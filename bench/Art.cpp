/*
 * Measures the art of a battle from two sides. One benchmark advances and draws a crowd of
 * skeletons into a DrawList, without a screen. The other two report the time and the size of a
 * single load, which LoadBattle does on its first call and keeps in a static, so both figures
 * describe the same run.
 */
#include "Bench.h"
#include "engine/core/World.h"
#include "engine/draw/SkeletonRenderer.h"

// 100 units that run and fight: poses, notices and what they add to the picture.
BENCH(skeletons_100_ms, "ms") {
    std::vector<Skeleton> units(100);
    constexpr const char* NAMES[] = {"swordman", "axe", "huntress", "skeleton"};
    for (size_t i = 0; i < units.size(); ++i) {
        units[i].SetData(SkeletonData::Find(NAMES[i % 4]));
        // The look follows the parity of the index and the name its remainder by four, so a name
        // has one colour here: 0 is swordman in blue, 1 axe in red, 2 huntress in blue, 3 skeleton
        // in red.
        units[i].SetLook(Atlas::Load("art/" + std::string(NAMES[i % 4]) + (i % 2 ? "/red" : "/blue")));
        // Indices divisible by three attack, 34 of the 100, and the others run. The start times go
        // from 0 to 0.99, so units with the same animation don't share one pose.
        units[i].SetAnimation(i % 3 ? "anim_run" : "anim_attack_1", true).trackTime = float(i) * 0.01f;
    }
    DrawList list;
    return Median(300, [&] {
        list.Begin({1920, 1080});
        list.PushView({});
        for (Skeleton& unit : units) {
            unit.Advance(FRAME_SECONDS);
            unit.TellNotices([] { return true; });
            unit.Draw(list, {}, {}, Skeleton::Ground);
            unit.Draw(list, {}, {}, Skeleton::Body);
        }
        list.PopView();
    });
}

namespace {

// All that is drawn in a battle of two decks and two arenas, and the whole interface.
struct BattleArt {
    double milliseconds = 0, megabytes = 0;
    std::vector<std::shared_ptr<const Atlas>> held;
};
const BattleArt& LoadBattle() {
    // Runs once, for whichever of the two benchmarks comes first. A second load would find the
    // atlases already held and measure something else.
    static const BattleArt art = [] {
        constexpr const char* DECKS[2][8] = {
            {"giant", "priest", "lancer", "balloon", "gladiator", "cavalry", "treant", "thornbark"},
            {"beast", "shaman", "rider", "horde", "dragon", "void", "core", "frostmaw"}};
        constexpr const char* EFFECTS[] = {"arrow",
                                           "castle_shot_explosion",
                                           "balloon_explosion",
                                           "smoke_hero_down",
                                           "water_footstep",
                                           "levelupeffect",
                                           "housefire",
                                           "housesmoke",
                                           "castle_break_explosion",
                                           "titanmeteor",
                                           "titanmeteorexplosion",
                                           "stuneffect"};
        constexpr const char* SPRITES[] = {"field_iceberg_left",
                                           "field_volcano_right",
                                           "field_iceberg_front_left",
                                           "field_volcano_front_right",
                                           "glow",
                                           "snow_flake",
                                           "btn_green",
                                           "coin_icon",
                                           "hand_tray",
                                           "medal_gold_1",
                                           "wood_chest_1",
                                           "gui_gameplay_card_frame_common",
                                           "shop_gem_1",
                                           "menu_sky"};
        BattleArt loaded;
        // Subtracted at the end, so that atlases in memory from earlier work don't count as part
        // of this load.
        const size_t before = Atlas::Bytes();
        const auto load = [&](std::string name, std::string look) {
            SkeletonData::Find(name);
            // Held by the static result, so the atlases are still alive when the bytes are read
            // after the timed part.
            loaded.held.push_back(Atlas::Load("art/" + name + "/" + look));
        };
        loaded.milliseconds = Milliseconds([&] {
            // Side 0 is blue on ice, side 1 red on volcano with golden units. That gives paths
            // such as "art/giant/blue", "art/beast/red+golden" and "art/castle/blue+ice+lv2".
            for (const int side : {0, 1}) {
                const std::string team = side ? "red" : "blue", arena = side ? "+volcano" : "+ice";
                for (const char* unit : DECKS[side]) load(unit, team + (side ? "+golden" : ""));
                // Three buildings with three levels make nine looks a side; with eight units,
                // gate, queen and bowman a side loads 20 atlases.
                for (const char* building : {"castle", "column", "cannon"})
                    for (const char* level : {"", "+lv2", "+lv3"}) load(building, team + arena + level);
                load("gate", team + arena);
                load("queen", team + arena);
                load("bowman", team);
            }
            for (const char* effect : EFFECTS) load(effect, "blue");
            for (const char* sprite : SPRITES) FindSprite(sprite);
        });
        loaded.megabytes = double(Atlas::Bytes() - before) / 1e6;
        return loaded;
    }();
    return art;
}

}  // namespace

BENCH(battle_art_load_ms, "ms") {
    return LoadBattle().milliseconds;
}
BENCH(battle_art_mb, "MB") {
    return LoadBattle().megabytes;
}
