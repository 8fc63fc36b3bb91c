// What is on its way when a connection breaks is lost, and a battle must not miss a line. So lines go out in numbered
// parcels, and the latest are kept: after a rejoin each peer says how many he has, and is sent the rest again.
//
// A battle repeats itself: its lines are one deflated stream, of which each parcel is the next piece.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct z_stream_s;

class NumberedLines {
public:
    NumberedLines();

    using Send = std::function<void(int number, const std::string& parcel)>;
    void Add(std::string_view line) { (waiting_ += line) += '\0'; }
    void SendWaiting(const Send& send);  // as one parcel
    // Those after the first `count`; none for who asks so often that the server would take it for a flood of ours.
    // False: some of them are no longer kept.
    bool SendAgain(int count, const Send& send);
    void Update(float dt);

    // None of a parcel that has been here, or before which one is missing. No answer: it is no parcel, or holds more
    // than any game says.
    std::optional<std::vector<std::string>> Open(int number, std::string_view parcel);
    int Received() const { return received_; }

private:
    using Stream = std::unique_ptr<z_stream_s, void (*)(z_stream_s*)>;
    Stream packer_, unpacker_;
    std::string waiting_;
    std::deque<std::string> kept_;
    size_t keptBytes_ = 0;
    int sent_ = 0, received_ = 0;
    float sentAgain_ = 0, unpacked_ = 0;  // bytes, lately
};
