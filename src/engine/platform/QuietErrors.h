// While it lives, nothing is written to the error output: libraries complain there on their own about a machine without
// a display or a sound card, and the game has said it better.
#pragma once

#include <fcntl.h>
#include <unistd.h>

class QuietErrors {
public:
    QuietErrors() : before_(::dup(STDERR_FILENO)) {
        const int nowhere = ::open("/dev/null", O_WRONLY);
        if (nowhere < 0) return;
        ::dup2(nowhere, STDERR_FILENO);
        ::close(nowhere);
    }
    ~QuietErrors() {
        if (before_ < 0) return;
        ::dup2(before_, STDERR_FILENO);
        ::close(before_);
    }
    QuietErrors(const QuietErrors&) = delete;
    QuietErrors& operator=(const QuietErrors&) = delete;

private:
    int before_;
};
