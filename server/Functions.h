// What is asked by plain HTTP GET: the time, the country, the probe, and the clean-up of one's own notices.
#pragma once

#include <functional>
#include <string>

namespace server {

class Workers;

struct HttpReply {
    int status = 200;
    std::string body;
};
using HttpReplied = std::function<void(const HttpReply&)>;

struct HttpCall {
    std::string_view target, auth, country;
    int64_t now;
};

void CallFunction(Workers& workers, const HttpCall& call, HttpReplied replied);

}  // namespace server
