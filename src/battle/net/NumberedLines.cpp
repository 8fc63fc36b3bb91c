#include "battle/net/NumberedLines.h"

#include <zlib.h>

#include <algorithm>
#include <array>

constexpr size_t MOST_BYTES = 300'000;  // of the busiest host, 20 seconds; less than the server takes at once
constexpr float MOST_AGAIN = 600'000, AGAIN_A_SECOND = 60'000;
// The busiest host says 80 kB a second, and all of an outage at once.
constexpr float MOST_UNPACKED = 4e6f, UNPACKED_A_SECOND = 200'000;
constexpr size_t BYTES_OF_LINE = 100;  // that a line costs besides its own, of which it has as many on average
constexpr int WITHOUT_HEADER = -MAX_WBITS;
constexpr std::string_view END_OF_FLUSH("\0\0\xff\xff", 4);  // of each piece; not sent

NumberedLines::NumberedLines()
    : packer_(new z_stream{},
              [](z_stream* stream) {
                  deflateEnd(stream);
                  delete stream;
              }),
      unpacker_(new z_stream{}, [](z_stream* stream) {
          inflateEnd(stream);
          delete stream;
      }) {
    constexpr int MEMORY = 8;
    if (deflateInit2(packer_.get(), Z_DEFAULT_COMPRESSION, Z_DEFLATED, WITHOUT_HEADER, MEMORY, Z_DEFAULT_STRATEGY) !=
            Z_OK ||
        inflateInit2(unpacker_.get(), WITHOUT_HEADER) != Z_OK)
        throw std::bad_alloc();
}

static Bytef* BytesOf(std::string_view text) {
    return reinterpret_cast<Bytef*>(const_cast<char*>(text.data()));  // zlib's input is not const
}

// Lets the stream work on all of `input`, and adds what comes out. False: it is damaged, or grows beyond `most`.
template <class Work>
static bool Run(z_stream& stream, std::string_view input, std::string& output, size_t most, Work work) {
    std::array<char, 16'384> piece;
    stream.next_in = BytesOf(input);
    stream.avail_in = uInt(input.size());
    do {
        stream.next_out = BytesOf({piece.data(), piece.size()});
        stream.avail_out = uInt(piece.size());
        if (const int result = work(&stream, Z_SYNC_FLUSH); result != Z_OK && result != Z_BUF_ERROR) return false;
        output.append(piece.data(), piece.size() - stream.avail_out);
        if (output.size() > most) return false;
    } while (stream.avail_out == 0);
    return stream.avail_in == 0;
}

void NumberedLines::SendWaiting(const Send& send) {
    if (waiting_.empty()) return;
    std::string& parcel = kept_.emplace_back();
    Run(*packer_, waiting_, parcel, SIZE_MAX, deflate);
    parcel.resize(parcel.size() - END_OF_FLUSH.size());
    waiting_.clear();
    send(++sent_, parcel);
    for (keptBytes_ += parcel.size(); keptBytes_ > MOST_BYTES; kept_.pop_front()) keptBytes_ -= kept_.front().size();
}

bool NumberedLines::SendAgain(int count, const Send& send) {
    const int forgotten = sent_ - int(kept_.size()), first = std::max(count, 0);
    if (first < forgotten) return false;
    for (int before = first; before < sent_ && sentAgain_ < MOST_AGAIN; ++before) {
        const std::string& parcel = kept_[size_t(before - forgotten)];
        sentAgain_ += float(parcel.size());
        send(before + 1, parcel);
    }
    return true;
}

void NumberedLines::Update(float dt) {
    sentAgain_ = std::max(sentAgain_ - dt * AGAIN_A_SECOND, 0.0f);
    unpacked_ = std::max(unpacked_ - dt * UNPACKED_A_SECOND, 0.0f);
}

std::optional<std::vector<std::string>> NumberedLines::Open(int number, std::string_view parcel) {
    std::vector<std::string> lines;
    if (number != received_ + 1) return lines;
    ++received_;
    std::string text;
    const auto room = size_t(std::max(MOST_UNPACKED - unpacked_, 0.0f));
    if (!Run(*unpacker_, std::string(parcel).append(END_OF_FLUSH), text, room, inflate)) return std::nullopt;
    // Before there are any: a parcel of zeros would be millions of them.
    unpacked_ += float(text.size() + BYTES_OF_LINE * size_t(std::ranges::count(text, '\0')));
    if (unpacked_ > MOST_UNPACKED) return std::nullopt;
    for (size_t start = 0; start < text.size();) {
        const size_t end = std::min(text.find('\0', start), text.size());
        lines.push_back(text.substr(start, end - start));
        start = end + 1;
    }
    return lines;
}
