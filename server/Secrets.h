// Tokens, and the hashes that the store keeps in place of secrets.
#pragma once

#include <string>
#include <string_view>

namespace server {

std::string RandomToken(size_t bytes = 32);  // twice as many hexadecimal digits

// For what was drawn at random and cannot be guessed; never for a password.
std::string HashOfToken(std::string_view token);
bool IsTokenOf(std::string_view hash, std::string_view token);

std::string Sha256(std::string_view bytes);  // hexadecimal

enum class PasswordCost { Full, Least };  // Least: for tests
std::string HashOfPassword(std::string_view password, PasswordCost cost);
bool IsPasswordOf(const std::string& hash, std::string_view password);

}  // namespace server
