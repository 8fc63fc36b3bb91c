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

// Whether the store answers, and within two seconds. All who ask meanwhile share one look at it.
class Health {
public:
    explicit Health(Workers& workers) : workers_(workers) {}
    void Ask(HttpReplied replied);
    void Tick(double seconds);

private:
    void Tell(const HttpReply& reply);

    Workers& workers_;
    std::vector<HttpReplied> asking_;
    double seconds_ = 0, askedAt_ = 0;
    bool isLooking_ = false;
};

}  // namespace server
