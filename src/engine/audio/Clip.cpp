/*
 * Finds clips by name and keeps them in one map for the whole run. Find reads only the header; the
 * sound itself is loaded by Bytes when somebody wants it. The kept bytes are shared, so DropUnused
 * can let go of them while a player still holds its own reference.
 */
#include "engine/audio/Clip.h"

#include <fstream>
#include <map>

#include "engine/core/Content.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"

static std::string FileOf(std::string_view name) {
    return "sounds/" + std::string(name) + ".clip";
}

static bool ReadHeader(std::string_view name, ClipHeader& header) {
    std::ifstream file(Content::Folder() / FileOf(name), std::ios::binary);
    // A file shorter than the header fails the read and counts as missing.
    return file.read(reinterpret_cast<char*>(&header), sizeof header) && header.magic == ClipHeader::MAGIC &&
           header.takes > 0 && header.takes <= ClipHeader::MAX_TAKES && header.rate > 0 && header.frames[0] > 0;
}

// Never destroyed: a lost display ends the program while the device still plays them.
static auto& Known() {
    static auto& clips = *new std::map<std::string, std::unique_ptr<Clip>, std::less<>>;
    return clips;
}

void Clip::DropUnused() {
    for (const auto& [name, clip] : Known())
        if (clip) clip->kept_ = nullptr;  // whoever plays it holds it, too
}

const Clip* Clip::Find(std::string_view name) {
    auto& clips = Known();
    const auto known = clips.find(name);
    // The entry may be null: a failed search is remembered too, so it is neither repeated nor
    // warned of again.
    if (known != clips.end()) return known->second.get();
    auto clip = std::make_unique<Clip>();
    clip->name_ = name;
    if (!ReadHeader(name, clip->header_)) {
        Log::Warning("sound " + std::string(name) + ": not in the content, it stays silent");
        clip = nullptr;
    }
    return (clips[std::string(name)] = std::move(clip)).get();
}

uint32_t Clip::NextTake() const {
    static Random chance;  // a battle draws from others, so it is the same with and without sound
    // Steps on from the last take and wraps round: with 3 takes, from take 2 by 2 gives 4 % 3 = 1.
    if (header_.takes > 1) lastTake_ = (lastTake_ + uint32_t(chance.Int(1, int(header_.takes)))) % header_.takes;
    return lastTake_;
}

std::shared_ptr<const std::string> Clip::Bytes() const {
    if (kept_) return kept_;
    // A file that cannot be read gives an empty string, not a null pointer.
    auto bytes = std::make_shared<const std::string>(Content::Read(FileOf(name_)).value_or(""));
    if (header_.coding == ClipHeader::Samples) kept_ = bytes;
    return bytes;
}
