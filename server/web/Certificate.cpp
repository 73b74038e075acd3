/*
 * Loads a PEM chain and its private key with GnuTLS and hands them to connections as they begin. A
 * Proof is read and checked completely before Renew appends it under the lock, and Choose gives
 * out pointers into the last one. Older ones stay in the list, so such pointers hold as long as
 * the Certificate itself.
 */
#include "server/web/Certificate.h"

#include <array>
#include <fstream>
#include <iterator>
#include <memory>
#include <stdexcept>
#include <type_traits>
#include <utility>

namespace {

template <typename Handle>
using Owned = std::unique_ptr<std::remove_pointer_t<Handle>, void (*)(Handle)>;

std::string ReadFile(const std::string& file) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream)
        throw std::runtime_error("\"" + file +
                                 "\" can't be read; HTTPS needs a certificate and its private key");
    return {std::istreambuf_iterator<char>(stream), {}};
}

gnutls_datum_t Bytes(std::string& text) {
    return {reinterpret_cast<unsigned char*>(text.data()), static_cast<unsigned>(text.size())};
}

}  // namespace

struct Certificate::Proof {
    Proof(const std::string& chainFile, const std::string& keyFile) {
        std::string chainText = ReadFile(chainFile), keyText = ReadFile(keyFile);
        // These only point into the two texts, which must outlive the calls below.
        const gnutls_datum_t chainBytes = Bytes(chainText), keyBytes = Bytes(keyText);
        const auto check = [&](int result) {
            if (result < 0)
                throw std::runtime_error(
                    "\"" + chainFile + "\" and \"" + keyFile +
                    "\" are no certificate with its private key: " + gnutls_strerror(result));
        };

        // These tell whether both belong together.
        gnutls_certificate_credentials_t both = nullptr;
        check(gnutls_certificate_allocate_credentials(&both));
        const Owned<gnutls_certificate_credentials_t> ending(both, gnutls_certificate_free_credentials);
        check(gnutls_certificate_set_x509_key_mem(both, &chainBytes, &keyBytes, GNUTLS_X509_FMT_PEM));

        gnutls_privkey_t made = nullptr;
        check(gnutls_privkey_init(&made));
        // Owned before the next check can throw.
        key.reset(made);
        check(gnutls_privkey_import_x509_raw(made, &keyBytes, GNUTLS_X509_FMT_PEM, nullptr, 0));
        // Goes in as the room in the array, 16, and comes back as the number of certificates.
        unsigned count = chain.size();
        check(gnutls_pcert_list_import_x509_raw(chain.data(), &count, &chainBytes, GNUTLS_X509_FMT_PEM, 0));
        length = count;
    }
    // Runs only when the constructor has finished, so `length` counts entries that were really
    // filled. The key frees itself.
    ~Proof() {
        for (unsigned i = 0; i < length; ++i)
            gnutls_pcert_deinit(&chain[i]);
    }
    Proof(const Proof&) = delete;

    std::array<gnutls_pcert_st, 16> chain{};
    unsigned length = 0;
    Owned<gnutls_privkey_t> key{nullptr, gnutls_privkey_deinit};
};

Certificate::Certificate(std::string chainFile, std::string keyFile)
    : chainFile(std::move(chainFile)), keyFile(std::move(keyFile)) {
    Renew();
}

Certificate::~Certificate() = default;

void Certificate::Renew() {
    // Built in a list of its own and without the lock, so slow files keep no connection waiting
    // and a throw leaves `proofs` untouched. Splicing then moves the node itself, as a Proof can't
    // be copied.
    std::list<Proof> renewed;
    renewed.emplace_back(chainFile, keyFile);
    const std::lock_guard lock(turn);
    proofs.splice(proofs.end(), renewed);
}

int Certificate::Choose(gnutls_session_t connection, const gnutls_datum_t*, int, const gnutls_pk_algorithm_t*,
                        int, gnutls_pcert_st** chain, unsigned* length, gnutls_privkey_t* key) {
    // The pointer that ProveWith has stored in the session.
    auto& self = *static_cast<Certificate*>(gnutls_session_get_ptr(connection));
    const std::lock_guard lock(self.turn);
    Proof& proof = self.proofs.back();
    *chain = proof.chain.data();
    *length = proof.length;
    *key = proof.key.get();
    return 0;
}
