#include "online/link/sockets/Tls.h"

#include <openssl/ssl.h>

#include <span>
#include <stdexcept>

namespace online {

TlsContext NewTlsContext() {
    const TlsContext context(SSL_CTX_new(TLS_method()), SSL_CTX_free);
    if (context == nullptr) throw std::runtime_error("OpenSSL cannot be started");
    SSL_CTX_set_min_proto_version(context.get(), TLS1_2_VERSION);
    // WebSocket and HTTP tell by themselves when a message is cut off.
    SSL_CTX_set_options(context.get(), SSL_OP_NO_RENEGOTIATION | SSL_OP_NO_TICKET | SSL_OP_IGNORE_UNEXPECTED_EOF);
    SSL_CTX_set_mode(context.get(), SSL_MODE_RELEASE_BUFFERS);
    SSL_CTX_set_session_cache_mode(context.get(), SSL_SESS_CACHE_OFF);
    SSL_CTX_set_num_tickets(context.get(), 0);
    return context;
}

std::string FingerprintOf(const X509* certificate) {
    unsigned char hash[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (certificate == nullptr || X509_digest(certificate, EVP_sha256(), hash, &size) != 1) return "";
    std::string digits;
    for (const unsigned char byte : std::span(hash, size))
        digits += {"0123456789abcdef"[byte / 16], "0123456789abcdef"[byte % 16]};
    return digits;
}

}  // namespace online
