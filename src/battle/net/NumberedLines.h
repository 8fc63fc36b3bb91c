// What is on its way when a connection breaks is lost, and a battle must not miss a line. So lines are numbered from 1,
// and the latest are kept: after a rejoin each peer says how many he has, and is sent the rest again.
#pragma once

#include <deque>
#include <functional>
#include <string>
#include <string_view>

class NumberedLines {
public:
    int Keep(std::string_view line);  // of one that is sent; says its number
    // Those after the first `count`; none, if some of them are no longer kept. Nor for who asks so often that the
    // server would take it for a flood of ours.
    void SendAgain(int count, const std::function<void(int number, const std::string& line)>& send);
    void Update(float dt);

    bool Accept(int number);  // false: it has been here, or one before it is missing
    int Received() const { return received_; }

private:
    std::deque<std::string> kept_;
    size_t keptBytes_ = 0;
    int sent_ = 0, received_ = 0;
    float sentAgain_ = 0;  // lately
};
