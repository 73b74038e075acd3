/*
 * Hashes phrases slowly and keys quickly, both with libsodium. Phrases go through
 * `ResultElsewhere`, which forks, lets the child do the work and reads its result from a pipe; an
 * empty result means failure. Keys go through `Salted` in the calling process.
 */
#include "server/web/Hashes.h"

#include <fcntl.h>
#include <sodium.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <stdexcept>
#include <system_error>

#include "engine/text/Hex.h"

namespace {

constexpr std::size_t SaltDigits = 32;

// sodium_init may be called again and then returns 1, so only a negative result is a failure.
void Prepare() {
    if (sodium_init() < 0)
        throw std::runtime_error("This system gives no random numbers");
}

const unsigned char* Bytes(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

// The salt is the key of the hash and also stands before the result. An empty one gives a plain
// hash with nothing before it.
std::string Salted(std::string_view key, const std::string& salt) {
    std::string sum(crypto_generichash_BYTES, 0);
    crypto_generichash(reinterpret_cast<unsigned char*>(sum.data()), sum.size(), Bytes(key), key.size(),
                       Bytes(salt), salt.size());
    return salt + Hex(sum);
}

/// A slow hash takes 64 MB. While a process gets them and gives them back, all its threads may have to wait,
/// so this runs in a process of its own. Empty where the work says that it has failed.
template <typename Work>
std::string ResultElsewhere(const Work& work) {
    std::array<int, 2> line{};
    if (pipe2(line.data(), O_CLOEXEC) != 0)
        throw std::system_error(errno, std::generic_category(), "No line to another process");
    const pid_t other = fork();
    if (other == 0) {
        // Whoever is on one of the connections would wait for this copy of it.
        dup2(line[1], STDOUT_FILENO);
        // Closes everything from descriptor 2 up; the pipe remains as descriptor 1.
        close_range(STDERR_FILENO, ~0U, 0);
        std::array<char, crypto_pwhash_STRBYTES> result{};
        const bool isDone = work(result.data()) && write(STDOUT_FILENO, result.data(), result.size()) > 0;
        // _exit runs no exit handlers and flushes no buffers copied from the parent.
        _exit(isDone ? 0 : 1);
    }
    const int reason = errno;
    // While this end was open, the read below would wait forever for a child that died without
    // writing.
    close(line[1]);
    std::array<char, crypto_pwhash_STRBYTES> result{};
    while (other > 0 && read(line[0], result.data(), result.size()) < 0 && errno == EINTR) {
    }
    close(line[0]);
    if (other < 0)
        throw std::system_error(reason, std::generic_category(), "No process for a hash");
    // Collects the child, which would otherwise stay as a zombie.
    waitpid(other, nullptr, 0);
    return result.data();
}

}  // namespace

std::string HashOfPhrase(std::string_view phrase) {
    Prepare();
    const std::string hash = ResultElsewhere([&](char* result) {
        return crypto_pwhash_str(result, phrase.data(), phrase.size(), crypto_pwhash_OPSLIMIT_INTERACTIVE,
                                 crypto_pwhash_MEMLIMIT_INTERACTIVE) == 0;
    });
    if (hash.empty())
        throw std::runtime_error("There is not enough memory for a hash");
    return hash;
}

bool IsPhrase(std::string_view phrase, const std::string& hash) {
    Prepare();
    // The check yields only yes or no, so a "+" stands for yes: it makes the result non-empty.
    return !ResultElsewhere([&](char* result) {
                *result = '+';
                return crypto_pwhash_str_verify(hash.c_str(), phrase.data(), phrase.size()) == 0;
            }).empty();
}

bool IsSaltedKey(std::string_view key, const std::string& hash) {
    Prepare();
    const std::string again = Salted(key, hash.substr(0, SaltDigits));
    // Sizes come first, since sodium_memcmp reads the same number of bytes from both.
    return again.size() == hash.size() && sodium_memcmp(again.data(), hash.data(), hash.size()) == 0;
}

std::string HashToFind(std::string_view key) {
    return Salted(key, "");
}
