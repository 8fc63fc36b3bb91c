// What both ends of a TLS connection agree on.
#pragma once

#include <openssl/types.h>

#include <memory>
#include <string>

namespace online {

using TlsContext = std::shared_ptr<SSL_CTX>;
TlsContext NewTlsContext();
std::string FingerprintOf(const X509* certificate);

}  // namespace online
