/*
 * Gives the mixer stereo floats from a clip's bytes, either from raw 16-bit samples at a chosen
 * speed or by decoding Ogg Vorbis. SoundReader::Open chooses by IsMusic, builds the reader and
 * asks IsGood before handing it out. Both kinds start behind the ClipHeader, share ownership of
 * the bytes they point into, and keep their place in at_ from one Read to the next.
 */
#include "engine/platform/SoundReader.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>
#include <numeric>

#include "engine/audio/Clip.h"
#include "engine/core/Log.h"

namespace {

class PlainReader : public SoundReader {
public:
    PlainReader(const Clip& clip, uint32_t take, double speed)
        : bytes_(clip.Bytes()), channels_(clip.Header().channels), frames_(clip.Header().frames[take]), speed_(speed) {
        const uint32_t* lengths = clip.Header().frames;
        // Takes lie one after another behind the header. With mono takes of 1000 and 800 frames,
        // take 1 begins 2000 bytes after it. The take must be a valid index into the header's
        // frames.
        const size_t before = std::accumulate(lengths, lengths + take, size_t(0));
        const size_t begin = sizeof(ClipHeader) + before * channels_ * sizeof(int16_t);
        // A take that reaches beyond the bytes leaves samples_ null, which is what IsGood reports.
        if (begin + frames_ * channels_ * sizeof(int16_t) <= bytes_->size())
            samples_ = reinterpret_cast<const int16_t*>(bytes_->data() + begin);
    }
    bool IsGood() const { return samples_ != nullptr; }

    size_t Read(float* out, size_t frames, bool loop) override {
        // The place is a fraction that moves by the speed. At 1.03 a clip of 1000 frames gives
        // 971: the place after them is 1000.13, past the end.
        for (size_t i = 0; i < frames; ++i, at_ += speed_) {
            if (at_ >= double(frames_)) {
                if (!loop) return i;
                // Subtracting instead of setting to zero keeps the fraction, here 0.13, so the
                // loop stays in step.
                at_ -= double(frames_);
            }
            out[2 * i] = Between(0);
            out[2 * i + 1] = channels_ == 1 ? out[2 * i] : Between(1);
        }
        return frames;
    }

private:
    // A smooth curve through the four samples round the place.
    float Between(size_t side) const {
        const size_t whole = size_t(at_);
        // Before and behind the take there is silence, also while looping. Dividing by 32768 maps
        // the samples to -1 up to just below 1.
        const auto sample = [&](size_t i) { return i < frames_ ? float(samples_[i * channels_ + side]) / 32768 : 0; };
        const float part = float(at_ - double(whole)), b = sample(whole);
        // At speed 1 the place stays whole, so the samples come out unchanged.
        if (part == 0) return b;
        const float a = whole > 0 ? sample(whole - 1) : 0, c = sample(whole + 1), d = sample(whole + 2);
        // A Catmull-Rom cubic: it gives b at part 0 and nears c at part 1. With a = b = 0, c = d =
        // 1 and part 0.5 the result is 0.5.
        return b + part / 2 * (c - a + part * (2 * a - 5 * b + 4 * c - d + part * (3 * (b - c) + d - a)));
    }

    std::shared_ptr<const std::string> bytes_;
    const int16_t* samples_ = nullptr;
    size_t channels_, frames_;
    double speed_, at_ = 0;
};

// Decodes while it plays. The file lies in memory: the device's thread never waits for a disk.
class VorbisReader : public SoundReader {
public:
    explicit VorbisReader(const Clip& clip) : bytes_(clip.Bytes()), start_(clip.Header().loopStart) {
        // The intro plays once. With loopStart 1000 and loopLength 5000 the first pass runs to
        // frame 6000 and each further one repeats the last 5000. Without a loop length the end is
        // that of the whole clip.
        end_ = clip.Header().loopLength ? start_ + clip.Header().loopLength : clip.Header().frames[0];
        // There is no close function, since bytes_ owns the memory. The library keeps this
        // object's address, so the reader must not be moved or copied.
        const ov_callbacks access = {ReadBytes, SeekByte, nullptr,
                                     [](void* self) { return long(static_cast<VorbisReader*>(self)->offset_); }};
        // The size comes first: the callbacks subtract the header's size, which would wrap round
        // on shorter bytes. Read needs both sides, hence exactly two channels.
        isGood_ = bytes_->size() > sizeof(ClipHeader) && ov_open_callbacks(this, &file_, nullptr, 0, access) == 0 &&
                  ov_info(&file_, -1)->channels == 2;
    }
    // Runs after a failed opening as well; file_ starts out zeroed, so it holds no stray pointers.
    ~VorbisReader() override { ov_clear(&file_); }
    bool IsGood() const { return isGood_; }

    size_t Read(float* out, size_t frames, bool loop) override {
        size_t done = 0;
        while (done < frames) {
            if (at_ == end_) {
                if (!loop || ov_pcm_seek(&file_, ogg_int64_t(start_)) != 0) break;
                // at_ is counted here and not asked of the library, so it has to follow each seek.
                at_ = start_;
            }
            float** sides = nullptr;
            int section = 0;
            // Never decodes past end_, so the loop closes on the exact frame. The library may give
            // less than asked, hence the outer loop.
            const long read = ov_read_float(&file_, &sides, int(std::min(frames - done, end_ - at_)), &section);
            // Zero is the end of the stream, a negative number an error. Either way the short
            // count tells the caller that the clip is over.
            if (read <= 0) break;
            for (long i = 0; i < read; ++i) {
                out[2 * (done + size_t(i))] = sides[0][i];
                out[2 * (done + size_t(i)) + 1] = sides[1][i];
            }
            done += size_t(read);
            at_ += size_t(read);
        }
        return done;
    }

private:
    // Behaves like fread: it returns whole items, and 0 at the end.
    static size_t ReadBytes(void* out, size_t size, size_t count, void* self) {
        VorbisReader& reader = *static_cast<VorbisReader*>(self);
        const size_t length = reader.bytes_->size() - sizeof(ClipHeader),
                     bytes = std::min(size * count, length - reader.offset_);
        std::memcpy(out, reader.bytes_->data() + sizeof(ClipHeader) + reader.offset_, bytes);
        reader.offset_ += bytes;
        return size ? bytes / size : 0;
    }
    static int SeekByte(void* self, ogg_int64_t offset, int whence) {
        VorbisReader& reader = *static_cast<VorbisReader*>(self);
        const size_t length = reader.bytes_->size() - sizeof(ClipHeader);
        const ogg_int64_t from = whence == SEEK_SET ? 0 : ogg_int64_t(whence == SEEK_CUR ? reader.offset_ : length);
        // The sign is tested before the cast to an unsigned type. The very end is a valid place,
        // as with fseek; a refused seek leaves offset_ alone.
        if (from + offset < 0 || size_t(from + offset) > length) return -1;
        reader.offset_ = size_t(from + offset);
        return 0;
    }

    std::shared_ptr<const std::string> bytes_;
    OggVorbis_File file_{};
    bool isGood_ = false;
    size_t offset_ = 0, at_ = 0, start_, end_;
};

}  // namespace

std::unique_ptr<SoundReader> SoundReader::Open(const Clip& clip, uint32_t take, double speed) {
    if (clip.IsMusic()) {
        auto music = std::make_unique<VorbisReader>(clip);
        if (music->IsGood()) return music;
    } else {
        auto sound = std::make_unique<PlainReader>(clip, take, speed);
        if (sound->IsGood()) return sound;
    }
    Log::Once(LogLevel::Warning, "sound " + clip.Name() + ": its file is broken, it stays silent");
    return nullptr;
}
