#include "Bench.h"
#include "engine/core/World.h"
#include "engine/draw/SkeletonRenderer.h"

// 100 units that run and fight: poses, notices and what they add to the picture.
BENCH(skeletons_100_ms, "ms") {
    std::vector<Skeleton> units(100);
    constexpr const char* NAMES[] = {"swordman", "axe", "huntress", "skeleton"};
    for (size_t i = 0; i < units.size(); ++i) {
        units[i].SetData(SkeletonData::Find(NAMES[i % 4]));
        units[i].SetLook(Atlas::Load("art/" + std::string(NAMES[i % 4]) + (i % 2 ? "/red" : "/blue")));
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

// Skeletons and sprites of 16 units, as at the beginning of a battle.
BENCH(battle_art_load_ms, "ms") {
    constexpr const char* NAMES[] = {"giant", "priest", "lancer", "balloon", "gladiator", "cavalry", "treant", "druid",
                                     "beast", "shaman", "rider", "horde", "dragon", "void", "prism", "core"};
    return Milliseconds([&] {
        for (const char* name : NAMES) {
            SkeletonData::Find(name);
            Atlas::Load("art/" + std::string(name) + "/blue");
        }
    });
}
