// With what the server proves who it is.
#pragma once

#include <openssl/types.h>

#include <memory>
#include <string>

namespace server {

class Store;

struct Certificate {
    // Made at the first start and kept in the store: all nodes show the same one, and a backup holds it.
    static Certificate Own(Store& store, int64_t now);
    static Certificate FromFiles(const std::string& chain, const std::string& key);  // PEM

    std::shared_ptr<SSL_CTX> context;
    std::string fingerprint;
};

}  // namespace server
