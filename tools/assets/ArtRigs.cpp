/*
 * Resolves the JSON of rigs and animations into final poses and keys, then packs them into the
 * bytes of a skeleton file. The rig is read first, because it names the animation files to merge,
 * and the compiler needs both results. Inheritance, copies by "like", the link to the stance and
 * retiming are all settled while reading, so the compiler only converts. Readers add the files
 * they open to the caller's list. Lengths keep the drawing's units with y downwards until the
 * compiler scales them and turns them over.
 */
#include "ArtRigs.h"

#include <cmath>
#include <functional>

#include "engine/draw/SkeletonFile.h"

Json ReadJson(const fs::path& path) {
    const std::string text = ReadFile(path);
    try {
        return Json::parse(text);
    } catch (const Json::parse_error& error) {
        // The parser counts bytes from 1 and may point past the end when the text stops too early,
        // hence the limit. The line is one more than the line breaks up to there.
        const auto end = text.begin() + std::min<ptrdiff_t>(ptrdiff_t(error.byte), ptrdiff_t(text.size()));
        throw SourceError(path, int(1 + std::count(text.begin(), end, '\n')), "broken JSON here or just before");
    }
}

// ---- rigs ----

// A race changes only some bones of the shared rig.
Json ReadRig(const fs::path& art, const std::string& name, std::vector<fs::path>& files) {
    const fs::path path = art / "rigs" / (name + ".json");
    files.push_back(path);
    Json rig = ReadJson(path);
    // A rig without a base is returned as written, so its own bones must already stand parents
    // first.
    if (!rig.contains("base")) return rig;
    // A base may have a base of its own; the bones that come back are already merged and sorted.
    Json base = ReadRig(art, rig["base"], files);
    std::vector<Json> bones(base["bones"].begin(), base["bones"].end());
    for (const Json& bone : rig.value("bones", Json::array())) {
        const auto same = std::find_if(bones.begin(), bones.end(), [&](const Json& b) { return b[0] == bone[0]; });
        // A bone of the same name is replaced whole, so the derived rig must repeat even the
        // values that it keeps.
        if (same != bones.end())
            *same = bone;
        else
            bones.push_back(bone);
    }
    // Parents first.
    Json sorted = Json::array();
    std::set<std::string> known;
    // Each pass moves out the bones whose parent is already placed. A pass that moves none means
    // that a parent is missing or that bones hang on each other in a circle, and without the check
    // below the loop would not end.
    while (!bones.empty()) {
        const size_t before = bones.size();
        for (size_t i = 0; i < bones.size();) {
            if (bones[i][1].is_null() || known.count(bones[i][1])) {
                known.insert(bones[i][0]);
                sorted.push_back(bones[i]);
                bones.erase(bones.begin() + ptrdiff_t(i));
            } else {
                // Only here, because erasing has already brought the next bone to this index.
                ++i;
            }
        }
        if (bones.size() == before)
            throw SourceError(path, 0, "bone " + bones[0][0].dump() + " has no parent " + bones[0][1].dump());
    }
    base["bones"] = sorted;
    // Other entries such as "order" or "hidden" replace those of the base as a whole; lists are
    // not joined.
    for (const auto& [key, value] : rig.items())
        if (key != "base" && key != "bones") base[key] = value;
    return base;
}

// ---- animations ----

static void Merge(Json& target, const Json& over) {
    for (const auto& [key, value] : over.items())
        if (key != "bones") target[key] = value;
    const Json bones = over.value("bones", Json::object());
    // A bone's channels are replaced together: if the new file gives only "rot", a shared "x" of
    // that bone is gone.
    for (const auto& [bone, channels] : bones.items()) target["bones"][bone] = channels;
}

// Shared blows and falls begin in the stance of the unit, and blows come back to it.
static void StartFromStance(const std::string& name, Json& clip, const Json& stance) {
    const bool isBlow = name.starts_with("anim_attack"), isFall = name.starts_with("anim_defeat");
    if ((!isBlow && !isFall) || clip.value("loop", false)) return;
    constexpr double QUICKLY = 0.12;
    const double length = clip["length"];
    for (const auto& [bone, channels] : stance["bones"].items())
        for (const char* value : {"x", "y", "rot", "sx", "sy"}) {
            if (!channels.contains(value)) continue;
            const bool isAngle = std::string_view(value) == "rot", isScale = value[0] == 's';
            Json& keys = clip["bones"][bone][value];
            // A bone that the clip does not move gets one key at its neutral value, so that it too
            // has something to start from.
            if (keys.empty()) keys = Json::array({Json::array({0, isScale ? 1 : 0})});
            const double first = keys.front()[1], last = keys.back()[1];
            double change = double(channels[value].front()[1]) - first;
            // Takes the shorter way round: from 350 to 10 degrees the difference of -340 becomes
            // 20, and the bone does not spin.
            if (isAngle) change = std::remainder(change, 360);
            // Differences below 2 percent of scale, one unit or one degree are too small to be
            // worth changing the clip.
            if (std::abs(change) < (isScale ? 0.02 : 1)) continue;
            const auto isSame = [&](double a, double b) {
                return std::abs(isAngle ? std::remainder(a - b, 360) : a - b) < 0.5;
            };
            if (keys.size() == 1) {
                // A still channel leaves the stance within QUICKLY and, for a blow, returns at the
                // end. In a blow of 1 second the keys lie at 0, 0.12, 0.88 and 1. A fall stays
                // where it has arrived.
                keys = Json::array({Json::array({0, first + change}), Json::array({QUICKLY, first})});
                if (isBlow) {
                    keys.push_back(Json::array({length - QUICKLY, first}));
                    keys.push_back(Json::array({length, first + change}));
                }
            } else {
                // The end follows the stance only if the blow was drawn to end where it began; a
                // deliberately different end is kept.
                if (isBlow && isSame(first, last)) keys.back()[1] = last + change;
                keys.front()[1] = first + change;
            }
        }
}

// "hit": the second in which the blow must land: the wind-up is stretched, the last 0.1 s before it and all that
// follows keep their pace. "pace": 0.7 plays everything slower, for units that walk slowly.
static void Retime(Json& clip, const fs::path& path) {
    std::function<double(double)> move;
    if (clip.contains("hit")) {
        double old = -1;
        for (const Json& event : clip.value("events", Json::array()))
            if (event[1] == "deal_damage" && old < 0) old = event[0];
        // Only the first deal_damage in the list sets the pace; later ones just move along with
        // the rest.
        if (old < 0) throw SourceError(path, 0, "\"hit\" needs an event deal_damage");
        // A very early hit leaves no room for a full 0.1 s, so half of it is kept for the wind-up.
        const double hit = clip["hit"], blow = std::min(0.1, hit / 2);
        // Moving a blow from 0.5 to 0.9 stretches the first 0.4 s to 0.8 s, so 0.2 becomes 0.4.
        // From there times shift by 0.4: 0.5 becomes 0.9 and 0.6 becomes 1.0. Both halves meet at
        // the seam, so keys keep their order.
        move = [=](double t) { return t < old - blow ? t * (hit - blow) / (old - blow) : t + hit - old; };
    } else if (clip.contains("pace")) {
        const double pace = clip["pace"];
        move = [=](double t) { return t / pace; };
    } else {
        return;
    }
    // Length, still, events and keys must all go through the same function, or blows and sounds of
    // the clip would drift from its movement.
    clip["length"] = move(clip["length"]);
    if (clip.contains("still")) clip["still"] = move(clip["still"]);
    for (Json& event : clip["events"]) event[0] = move(event[0]);
    for (auto& [bone, channels] : clip["bones"].items())
        for (auto& [value, keys] : channels.items())
            for (Json& key : keys) key[0] = move(key[0]);
}

// Shared animations; a rig's or unit's own file replaces only the bones that it names.
Json ReadAnimations(const fs::path& art, const std::string& unit, const Json& rig, std::vector<fs::path>& files) {
    std::vector<std::string> names = rig.value("anims", std::vector<std::string>{"humanoid"});
    // The unit's own file comes last and so has the last word, unless the rig already lists it at
    // another place.
    if (std::find(names.begin(), names.end(), unit) == names.end()) names.push_back(unit);
    Json clips = Json::object();
    std::map<std::string, fs::path> source;
    for (const std::string& name : names) {
        const fs::path path = art / "anim" / (name + ".json");
        if (!fs::exists(path)) continue;
        files.push_back(path);
        const Json file = ReadJson(path);
        for (const auto& [clip, own] : file.items()) {
            if (!own.is_object()) continue;
            // A clip with "like" drops what earlier files gave it; otherwise those bones would be
            // laid over the animation that it copies.
            if (own.contains("like") || !clips.contains(clip)) clips[clip] = Json{{"bones", Json::object()}};
            Merge(clips[clip], own);
            source[clip] = path;
        }
    }
    for (auto& [name, clip] : clips.items()) {
        if (!clip.contains("like")) continue;
        const std::string like = clip["like"];
        // Must come before the lookup, which would otherwise insert an empty clip into the object
        // being walked through.
        if (!clips.contains(like))
            throw SourceError(source[name], 0, name + ": there is no animation \"" + like + "\"");
        // A copy, because each clip is later timed on its own. What the clip itself states is laid
        // over it, so it can copy a movement but keep its own "hit" or "pace".
        Json whole = clips[like];
        Merge(whole, clip);
        clip = whole;
    }
    // Runs only after the copying, so a copied clip takes over times that have not been stretched
    // yet and is retimed just once.
    for (auto& [name, clip] : clips.items()) {
        if (!clip.contains("length")) throw SourceError(source[name], 0, name + " has no length");
        // Before Retime, so the keys added here are stretched with the others. Of the stance only
        // first values are used, so it does not matter whether it has been retimed already.
        if (clips.contains("anim_stand")) StartFromStance(name, clip, clips["anim_stand"]);
        Retime(clip, source[name]);
    }
    return clips;
}

// ---- the compiled skeleton ----

namespace {

class Names {
public:
    uint32_t Add(const std::string& name) {
        const auto [place, isNew] = places_.emplace(name, uint32_t(text_.size()));
        // Names lie one after another, each ended by a zero byte, and are known by where they
        // begin: after "ab" at 0, "cd" begins at 3. A repeated name gets its earlier place.
        if (isNew) text_ += name + '\0';
        return place->second;
    }
    const std::string& Text() const { return text_; }

private:
    std::map<std::string, uint32_t> places_;
    std::string text_;
};

template <class T>
void Append(std::string& bytes, const std::vector<T>& values) {
    // Copies the values as they lie in memory, so the layout of these structs is the layout of the
    // file.
    bytes.append(reinterpret_cast<const char*>(values.data()), values.size() * sizeof(T));
}

KeyEase EaseOf(const Json& key) {
    // A key is a time, a value and perhaps an ease. Without one, or with a name not listed below,
    // it is smooth.
    if (key.size() < 3) return KeyEase::Smooth;
    const std::string name = key[2];
    return name == "step"   ? KeyEase::Step
           : name == "in"   ? KeyEase::In
           : name == "out"  ? KeyEase::Out
           : name == "line" ? KeyEase::Line
                            : KeyEase::Smooth;
}

}  // namespace

std::string CompileSkeleton(const Json& rig, const Json& animations, double unit, const fs::path& source) {
    Names names;
    std::vector<BoneSetup> bones;
    std::map<std::string, int> boneIndex;
    const auto hidden = rig.value("hidden", std::vector<std::string>{});
    for (const Json& bone : rig["bones"]) {
        const std::string name = bone[0];
        BoneSetup setup;
        setup.name = names.Add(name);
        // Fails if the parent has not been listed yet, so in the file a parent's index is smaller
        // than its child's.
        setup.parent = bone[1].is_null() ? -1 : boneIndex.at(bone[1]);
        setup.x = float(double(bone[2]) * unit);
        // The drawing's y points down and the skeleton's up. Such a mirroring also reverses the
        // sense of turning, so angles change sign as well, here and in the keys.
        setup.y = float(-double(bone[3]) * unit);
        setup.angle = float(-double(bone[4]));
        setup.scale = bone.size() > 5 ? float(bone[5]) : 1;
        setup.alpha = std::count(hidden.begin(), hidden.end(), name) ? 0 : 1;
        boneIndex[name] = int(bones.size());
        bones.push_back(setup);
    }
    // Slots and channels store a bone's index in a single byte.
    if (bones.size() > 255) throw SourceError(source, 0, "more than 255 bones");

    SkeletonHeader header;
    std::string order;
    const auto ground = rig.value("ground", std::vector<std::string>{});
    // Two passes put the ground slots in front and keep the rig's order within both groups, so
    // their count alone tells where the others begin.
    for (const bool lower : {true, false})
        for (const std::string slot : rig["order"]) {
            if (lower != (std::count(ground.begin(), ground.end(), slot) > 0)) continue;
            if (!boneIndex.count(slot))
                throw SourceError(source, 0, "its order names a bone \"" + slot + "\" that it does not have");
            order += char(boneIndex[slot]);
            header.groundSlots += lower;
        }
    header.slots = uint32_t(order.size());
    // Fills up to a multiple of four after the true count was taken: 5 slots take 8 bytes, and the
    // blocks behind them keep their alignment.
    order.resize((order.size() + 3) / 4 * 4);

    static const std::pair<const char*, BoneValue> VALUES[] = {{"x", BoneValue::X},       {"y", BoneValue::Y},
                                                               {"rot", BoneValue::Angle}, {"sx", BoneValue::ScaleX},
                                                               {"sy", BoneValue::ScaleY}, {"alpha", BoneValue::Alpha}};
    std::vector<SkeletonClip> clips;
    std::vector<ClipEvent> events;
    std::vector<Channel> channels;
    std::vector<Key> keys;
    for (const auto& [name, animation] : animations.items()) {
        SkeletonClip clip;
        clip.name = names.Add(name);
        clip.length = float(animation["length"]);
        clip.loops = animation.value("loop", false);
        clip.still = animation.value("still", 0.0f);
        clip.firstEvent = uint32_t(events.size());
        for (const Json& event : animation.value("events", Json::array()))
            events.push_back({float(event[0]), names.Add(event[1])});
        // Sorts only this clip's events; those at the same moment stay in the order in which they
        // were written.
        std::stable_sort(events.begin() + clip.firstEvent, events.end(),
                         [](const ClipEvent& a, const ClipEvent& b) { return a.time < b.time; });
        clip.eventCount = uint32_t(events.size()) - clip.firstEvent;
        clip.firstChannel = uint32_t(channels.size());
        for (const auto& [bone, moves] : animation["bones"].items()) {
            if (!boneIndex.count(bone)) continue;  // shared animations also move what other rigs have
            for (const auto& [what, value] : VALUES) {
                if (!moves.contains(what) || moves[what].empty()) continue;
                const double factor = value == BoneValue::X       ? unit
                                      : value == BoneValue::Y     ? -unit
                                      : value == BoneValue::Angle ? -1
                                                                  : 1;
                // Points at the next free place in keys, so the channel must be added before its
                // keys are.
                channels.push_back(
                    {uint8_t(boneIndex[bone]), value, uint16_t(moves[what].size()), uint32_t(keys.size())});
                for (const Json& key : moves[what])
                    keys.push_back({float(key[0]), float(double(key[1]) * factor), EaseOf(key)});
            }
        }
        clip.channelCount = uint32_t(channels.size()) - clip.firstChannel;
        clips.push_back(clip);
    }
    header.bones = uint32_t(bones.size());
    header.clips = uint32_t(clips.size());
    header.events = uint32_t(events.size());
    header.channels = uint32_t(channels.size());
    header.keys = uint32_t(keys.size());
    header.nameBytes = uint32_t(names.Text().size());
    header.ring = float(rig.value("shadow", 40.0) * unit);

    // Blocks carry no marks of their own: a reader finds them by the header's counts and this
    // fixed order. The names come last, as their length fits no alignment.
    std::string bytes(reinterpret_cast<const char*>(&header), sizeof header);
    Append(bytes, bones);
    bytes += order;
    Append(bytes, clips);
    Append(bytes, events);
    Append(bytes, channels);
    Append(bytes, keys);
    return bytes + names.Text();
}
