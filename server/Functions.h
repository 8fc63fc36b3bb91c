// What is asked by plain HTTP GET: the time, the country, the probe, and the clean-up of one's own notices.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace server {

class Workers;
struct Origin;

struct HttpReply {
    int status = 200;
    std::string body;
};
using HttpReplied = std::function<void(const HttpReply&)>;

struct HttpCall {
    const std::shared_ptr<Origin>& origin;
    std::string_view target, auth, country;
    int64_t now;
};

void CallFunction(Workers& workers, const HttpCall& call, HttpReplied replied);

// Whether the store takes what is written, and within two seconds. All who ask within a second share one look at it.
class Health {
public:
    Health(Workers& workers, std::string node) : workers_(workers), node_(std::move(node)) {}
    void Ask(HttpReplied replied);
    void Tick(double seconds);

private:
    void Tell(const HttpReply& reply);

    Workers& workers_;
    const std::string node_;
    std::vector<HttpReplied> asking_;
    double seconds_ = 0, askedAt_ = 0, wasWellUntil_ = 0;
    bool isLooking_ = false;
};

}  // namespace server
