#include "server/program/Certificate.h"

#include <openssl/pem.h>
#include <openssl/ssl.h>

#include <stdexcept>

#include "online/link/sockets/Tls.h"
#include "server/store/Store.h"

namespace server {
namespace {

constexpr std::string_view KEPT_AS = "SERVER/certificate.pem";  // on no shelf that a caller can reach

template <class Thing, class Free>
auto Owned(Thing* thing, Free free) {
    if (thing == nullptr) throw std::runtime_error("the server's certificate cannot be made or read");
    return std::unique_ptr<Thing, Free>(thing, free);
}

// The certificate, then its key.
std::string NewPem() {
    const auto key = Owned(EVP_EC_gen("P-256"), EVP_PKEY_free);
    const auto certificate = Owned(X509_new(), X509_free);
    X509* made = certificate.get();
    X509_set_version(made, X509_VERSION_3);
    ASN1_INTEGER_set(X509_get_serialNumber(made), 1);
    X509_gmtime_adj(X509_getm_notBefore(made), 0);
    ASN1_TIME_set_string(X509_getm_notAfter(made), "99991231235959Z");  // players pin it, so it never runs out
    X509_NAME* name = X509_get_subject_name(made);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("Crestfall"), -1, -1,
                               0);
    X509_set_issuer_name(made, name);
    X509_set_pubkey(made, key.get());
    X509_sign(made, key.get(), EVP_sha256());

    const auto text = Owned(BIO_new(BIO_s_mem()), BIO_free);
    if (!PEM_write_bio_X509(text.get(), made) ||
        !PEM_write_bio_PrivateKey(text.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr))
        throw std::runtime_error("the server's certificate cannot be made");
    char* first = nullptr;
    const long size = BIO_get_mem_data(text.get(), &first);
    return {first, size_t(size)};
}

}  // namespace

Certificate Certificate::Own(Store& store, int64_t now) {
    std::string pem;
    store.InTransaction([&] {
        store.Lock(KEPT_AS);
        pem = store.File(KEPT_AS).value_or("");
        if (pem.empty()) store.PutFile(KEPT_AS, pem = NewPem(), now);
    });
    const auto text = Owned(BIO_new_mem_buf(pem.data(), int(pem.size())), BIO_free);
    const auto certificate = Owned(PEM_read_bio_X509(text.get(), nullptr, nullptr, nullptr), X509_free);
    const auto key = Owned(PEM_read_bio_PrivateKey(text.get(), nullptr, nullptr, nullptr), EVP_PKEY_free);
    const online::TlsContext context = online::NewTlsContext();
    if (SSL_CTX_use_cert_and_key(context.get(), certificate.get(), key.get(), nullptr, 1) != 1)
        throw std::runtime_error("the server's certificate cannot be used");
    return {context, online::FingerprintOf(certificate.get())};
}

Certificate Certificate::FromFiles(const std::string& chain, const std::string& key) {
    const online::TlsContext context = online::NewTlsContext();
    if (SSL_CTX_use_certificate_chain_file(context.get(), chain.c_str()) != 1)
        throw std::runtime_error(chain + " holds no certificate");
    if (SSL_CTX_use_PrivateKey_file(context.get(), key.c_str(), SSL_FILETYPE_PEM) != 1 ||
        SSL_CTX_check_private_key(context.get()) != 1)
        throw std::runtime_error(key + " does not hold the certificate's key");
    return {context, online::FingerprintOf(SSL_CTX_get0_certificate(context.get()))};
}

}  // namespace server
