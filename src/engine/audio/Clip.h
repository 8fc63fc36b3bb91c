// A sound or a piece of music by its name.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/audio/ClipFile.h"

class Clip {
public:
    // Null, and said once, when the content has none of that name. A clip lives as long as the program.
    static const Clip* Find(std::string_view name);
    static void DropUnused();  // forgets the sounds that do not play just now: with their scene

    const std::string& Name() const { return name_; }
    const ClipHeader& Header() const { return header_; }
    float Seconds(uint32_t take = 0) const { return float(header_.frames[take]) / float(header_.rate); }
    bool IsMusic() const { return header_.coding == ClipHeader::Vorbis; }
    uint32_t NextTake() const;  // by chance, never the last one again

    // The whole file. A short sound stays in memory once it was played, music only while it plays.
    std::shared_ptr<const std::string> Bytes() const;

private:
    std::string name_;
    ClipHeader header_;
    mutable uint32_t lastTake_ = 0;
    mutable std::shared_ptr<const std::string> kept_;
};
