/*
 * Draws random tokens and hashes tokens, passwords and other bytes with libsodium. Tokens get a
 * fast hash that can be compared directly, passwords a slow salted one that only IsPasswordOf can
 * check. Except for the password hash, which is libsodium's own string, results are hexadecimal
 * digits.
 */
#include "server/Secrets.h"

#include <sodium.h>

#include <stdexcept>
#include <vector>

namespace server {

static void StartSodium() {
    // Runs once, even with several threads; if it fails, each later call throws as well.
    static const bool isStarted = sodium_init() >= 0;
    if (!isStarted) throw std::runtime_error("there is no source of chance");
}

static std::string Hex(const std::vector<unsigned char>& bytes) {
    std::string digits(2 * bytes.size(), '\0');
    // The extra byte is for the ending zero, which falls on the string's own: 16 bytes give 32
    // digits and need room for 33.
    sodium_bin2hex(digits.data(), digits.size() + 1, bytes.data(), bytes.size());
    return digits;
}

std::string RandomToken(size_t bytes) {
    StartSodium();
    std::vector<unsigned char> drawn(bytes);
    randombytes_buf(drawn.data(), drawn.size());
    return Hex(drawn);
}

std::string HashOfToken(std::string_view token) {
    StartSodium();
    std::vector<unsigned char> hash(crypto_generichash_BYTES);
    crypto_generichash(hash.data(), hash.size(), reinterpret_cast<const unsigned char*>(token.data()), token.size(),
                       nullptr, 0);
    return Hex(hash);
}

bool IsTokenOf(std::string_view hash, std::string_view token) {
    const std::string shown = HashOfToken(token);
    // The lengths are compared first, because sodium_memcmp reads equally many bytes from both. It
    // takes the same time wherever they differ.
    return shown.size() == hash.size() && sodium_memcmp(shown.data(), hash.data(), hash.size()) == 0;
}

std::string Sha256(std::string_view bytes) {
    std::vector<unsigned char> hash(crypto_hash_sha256_BYTES);
    crypto_hash_sha256(hash.data(), reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    return Hex(hash);
}

std::string HashOfPassword(std::string_view password, PasswordCost cost) {
    StartSodium();
    const bool isFull = cost == PasswordCost::Full;
    char hash[crypto_pwhash_STRBYTES];
    if (crypto_pwhash_str_alg(hash, password.data(), password.size(),
                              isFull ? crypto_pwhash_OPSLIMIT_INTERACTIVE : crypto_pwhash_OPSLIMIT_MIN,
                              isFull ? crypto_pwhash_MEMLIMIT_INTERACTIVE : crypto_pwhash_MEMLIMIT_MIN,
                              crypto_pwhash_ALG_ARGON2ID13) != 0)
        throw std::runtime_error("there is no memory to hash a password in");
    // The text holds its own salt and cost, so one password gives another text each time, and
    // hashes of either cost can be checked alike.
    return hash;
}

bool IsPasswordOf(const std::string& hash, std::string_view password) {
    StartSodium();
    return crypto_pwhash_str_verify(hash.c_str(), password.data(), password.size()) == 0;
}

}  // namespace server
