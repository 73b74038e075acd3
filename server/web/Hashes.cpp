#include "server/web/Hashes.h"

#include <sodium.h>

#include <array>
#include <stdexcept>

#include "engine/text/Hex.h"

namespace {

constexpr std::size_t SaltDigits = 32;

void Prepare() {
    if (sodium_init() < 0)
        throw std::runtime_error("This system gives no random numbers");
}

const unsigned char* Bytes(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

std::string Salted(std::string_view key, const std::string& salt) {
    std::string sum(crypto_generichash_BYTES, 0);
    crypto_generichash(reinterpret_cast<unsigned char*>(sum.data()), sum.size(), Bytes(key), key.size(),
                       Bytes(salt), salt.size());
    return salt + Hex(sum);
}

}  // namespace

std::string HashOfPhrase(std::string_view phrase) {
    Prepare();
    std::array<char, crypto_pwhash_STRBYTES> hash;
    if (crypto_pwhash_str(hash.data(), phrase.data(), phrase.size(), crypto_pwhash_OPSLIMIT_INTERACTIVE,
                          crypto_pwhash_MEMLIMIT_INTERACTIVE) != 0)
        throw std::runtime_error("There is not enough memory for a hash");
    return hash.data();
}

bool IsPhrase(std::string_view phrase, const std::string& hash) {
    Prepare();
    return crypto_pwhash_str_verify(hash.c_str(), phrase.data(), phrase.size()) == 0;
}

bool IsSaltedKey(std::string_view key, const std::string& hash) {
    Prepare();
    const std::string again = Salted(key, hash.substr(0, SaltDigits));
    return again.size() == hash.size() && sodium_memcmp(again.data(), hash.data(), hash.size()) == 0;
}

std::string HashToFind(std::string_view key) {
    return Salted(key, "");
}
