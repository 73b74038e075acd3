#pragma once

#include <gnutls/abstract.h>

#include <list>
#include <mutex>
#include <string>

/// With what the service proves its name. It can be renewed while connections go on, and may be used from any
/// thread.
class Certificate {
public:
    /// Files in PEM form. Throws when they can't be read, or don't belong together.
    Certificate(std::string chainFile, std::string keyFile);
    ~Certificate();
    Certificate(const Certificate&) = delete;

    /// Reads the files again, for connections that begin from now on. Throws as above; then all stays as it
    /// was.
    void Renew();

    /// That connection is proven with this one. Before its first byte is read.
    void ProveWith(gnutls_session_t connection) { gnutls_session_set_ptr(connection, this); }
    /// What the library calls for such a connection.
    static int Choose(gnutls_session_t connection, const gnutls_datum_t*, int, const gnutls_pk_algorithm_t*,
                      int, gnutls_pcert_st** chain, unsigned* length, gnutls_privkey_t* key);

private:
    struct Proof;

    const std::string chainFile, keyFile;
    std::mutex turn;
    /// The last is in use. None is dropped, since somebody may be reading it.
    std::list<Proof> proofs;
};
