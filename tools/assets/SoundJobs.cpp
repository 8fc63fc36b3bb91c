// Sounds and music: a file for each clip of the game, sounds/NAME.clip.
#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <memory>

#include "MusicRender.h"
#include "SoundBook.h"
#include "engine/audio/ClipFile.h"
#include "engine/audio/SoftCeiling.h"

namespace {

constexpr const char* CODE = "sound 6 ";  // grows when the same recipe is to sound different

void Append(std::string& file, const void* data, size_t size) {
    file.append(static_cast<const char*>(data), size);
}

int16_t Round(double v) {
    // Clamped before the conversion, which could otherwise overflow. Both ends are alike: -1
    // becomes -32767, and -32768 does not occur.
    return int16_t(std::lround(std::clamp(v, -1.0, 1.0) * 32767));
}

// The header, then the takes one after another, each with its channels interleaved: left 0, right
// 0, left 1, right 1. The first take decides the number of channels, so there must be one and the
// others must match it.
std::string PlainFile(const std::vector<Stereo>& takes, bool isCue) {
    ClipHeader header;
    const uint32_t channels = takes[0].right.empty() ? 1 : 2;
    header.channels = channels;
    header.isCue = isCue;
    header.takes = uint32_t(takes.size());
    for (size_t i = 0; i < takes.size(); ++i) header.frames[i] = uint32_t(takes[i].size());
    std::string file;
    Append(file, &header, sizeof header);
    for (const Stereo& take : takes)
        for (size_t i = 0; i < take.size(); ++i)
            for (uint32_t c = 0; c < channels; ++c) {
                const int16_t sample = Round((c == 0 ? take.left : take.right)[i]);
                Append(file, &sample, sizeof sample);
            }
    return file;
}

// Encodes two sides, so x.right must be as long as x.left. The whole stream is gathered in memory.
std::string Vorbis(const Stereo& x, float quality) {
    std::string out;
    vorbis_info info;
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, 2, RATE, quality) != 0) throw std::runtime_error("Ogg Vorbis does not start");
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state state;
    vorbis_analysis_init(&state, &info);
    vorbis_block block;
    vorbis_block_init(&state, &block);
    ogg_stream_state stream;
    // A fixed serial number instead of a random one, so that it adds no difference between two
    // runs.
    ogg_stream_init(&stream, 1);

    ogg_page page;
    const auto keep = [&] {
        // A page points into memory of the stream that the next call may reuse, so it is copied at
        // once.
        Append(out, page.header, size_t(page.header_len));
        Append(out, page.body, size_t(page.body_len));
    };
    ogg_packet packets[3];
    // The three header packets are flushed before any sound, because Vorbis wants the audio to
    // begin on a page of its own.
    vorbis_analysis_headerout(&state, &comment, &packets[0], &packets[1], &packets[2]);
    for (ogg_packet& packet : packets) ogg_stream_packetin(&stream, &packet);
    while (ogg_stream_flush(&stream, &page)) keep();

    constexpr size_t STRETCH = 4096;
    // Less or equal, so that a length of exactly 8192 gets a third round with n = 0 that announces
    // the end. With 5000 the second round holds 904 samples and announces it too. Either way, and
    // for an empty sound, the end is told once.
    for (size_t at = 0; at <= x.size(); at += STRETCH) {
        const size_t n = std::min(STRETCH, x.size() - at);
        if (n > 0) {
            float** sides = vorbis_analysis_buffer(&state, int(n));
            for (size_t i = 0; i < n; ++i) {
                sides[0][i] = float(x.left[at + i]);
                sides[1][i] = float(x.right[at + i]);
            }
            vorbis_analysis_wrote(&state, int(n));
        }
        if (n < STRETCH) vorbis_analysis_wrote(&state, 0);  // the end
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            // No packet is asked for here: the block passes through the bitrate management, which
            // hands out the packets below.
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            ogg_packet packet;
            while (vorbis_bitrate_flushpacket(&state, &packet)) {
                ogg_stream_packetin(&stream, &packet);
                while (ogg_stream_pageout(&stream, &page)) keep();
            }
        }
    }
    while (ogg_stream_flush(&stream, &page)) keep();
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return out;
}

// The header lies bare before the Ogg stream, which starts right after it. Lengths and loop points
// count samples for each side, not bytes.
std::string MusicFile(const Recording& music) {
    ClipHeader header;
    header.coding = ClipHeader::Vorbis;
    header.channels = 2;
    header.frames[0] = uint32_t(music.sound.size());
    header.loopStart = MUSIC_OVERLAP;
    header.loopLength = uint32_t(music.loopLength);
    std::string file;
    Append(file, &header, sizeof header);
    return file + Vorbis(music.sound, 0.4f);
}

fs::path ClipPath(const std::string& name) {
    return fs::path("sounds") / (name + ".clip");
}

// A cue that has a recipe of the same name sounds together with it.
void AddRecipe(Stereo& cue, const Stereo& recipe) {
    // A one-sided recipe goes to both sides alike. The cue keeps its length: what the recipe has
    // beyond its end is dropped.
    const Samples& right = recipe.right.empty() ? recipe.left : recipe.right;
    for (size_t i = 0; i < std::min(cue.size(), recipe.size()); ++i) {
        cue.left[i] = SoftCeiling(cue.left[i] + recipe.left[i]);
        cue.right[i] = SoftCeiling(cue.right[i] + right[i]);
    }
}

// The orchestra sits wider than a phone can show: heard on one speaker, a cue must lose nothing.
void KeepNarrow(Stereo& cue) {
    constexpr double SIDES = 0.178;  // -15 dB
    double middle = 0, side = 0;
    for (size_t i = 0; i < cue.size(); ++i) {
        middle += std::pow(cue.left[i] + cue.right[i], 2);
        side += std::pow(cue.left[i] - cue.right[i], 2);
    }
    // One factor for the whole cue, never above 1, so it can only become narrower. With as much
    // energy in the difference as in the sum it is 0.178; with a hundredth of it, 1.78 is cut to 1
    // and nothing changes. The small floor keeps a cue without any width from dividing by zero.
    const double keep = std::min(1.0, SIDES * std::sqrt(middle / std::max(side, 1e-9)));
    for (size_t i = 0; i < cue.size(); ++i) {
        const double half = (cue.left[i] + cue.right[i]) / 2, width = (cue.left[i] - cue.right[i]) / 2 * keep;
        // Left and right still add up to the same sum, so one speaker plays what it played before.
        cue.left[i] = half + width;
        cue.right[i] = half - width;
    }
}

Job PieceJob(const Piece& piece, const std::shared_ptr<const SoundBook>& book) {
    const bool both = book->Clips().count(piece.name) != 0;
    // All that shapes the clip must be in this text. A change to the code alone does not show in
    // it, which is what the number in CODE is for.
    const std::string source = CODE + piece.name + piece.source + (both ? book->SourceOf(piece.name) : "");
    const fs::path output = ClipPath(piece.name);
    // Captured by value, with a share in the book, because the job runs after the planner has
    // returned.
    const auto run = [piece, book, both, output](const fs::path& content) {
        Recording music = Perform(piece);
        if (both) AddRecipe(music.sound, book->Render(piece.name));
        // After the recipe is added, so that its width counts too. Looping music keeps its full
        // width and is stored as Vorbis, the rest as plain samples.
        if (!piece.Loops()) KeepNarrow(music.sound);
        WriteFile(content / output, piece.Loops() ? MusicFile(music) : PlainFile({music.sound}, piece.keys.Has("cue")));
    };
    return {"music " + piece.name, {}, source, {output}, run, piece.Loops() ? 50 : 10};
}

Job ClipJob(const std::string& name, const std::shared_ptr<const SoundBook>& book) {
    const fs::path output = ClipPath(name);
    const auto run = [name, book, output](const fs::path& content) {
        // What is heard again and again has several takes, or twenty swordmen sound like a machine.
        const Keys& keys = book->Clips().at(name).keys;
        // The name comes before the weight: an ATK clip gets six takes even if it has one. The
        // number of takes is not in the job's source text, so a change to this rule needs a higher
        // number in CODE.
        const int count = name.find("ATK") != name.npos ? 6 : keys.Has("weight") ? 3 : 1;
        std::vector<Stereo> takes;
        for (int take = 0; take < count; ++take) takes.push_back(book->Render(name, take));
        WriteFile(content / output, PlainFile(takes, keys.Has("cue")));
    };
    return {"sound " + name, {}, CODE + name + book->SourceOf(name), {output}, run};
}

std::vector<Job> PlanSounds(const fs::path& assets) {
    const auto book = std::make_shared<const SoundBook>(assets / "sounds");
    std::vector<Job> jobs;
    std::map<std::string, bool> scored;
    for (const Piece& piece : ReadScores(assets / "music")) {
        jobs.push_back(PieceJob(piece, book));
        scored[piece.name] = true;
    }
    // A clip with a score of the same name gets no job of its own: PieceJob already mixes it in,
    // and both would write the same file.
    for (const auto& [name, block] : book->Clips())
        if (!scored.count(name)) jobs.push_back(ClipJob(name, book));
    return jobs;
}

}  // namespace

REGISTER_PLANNER(PlanSounds);
