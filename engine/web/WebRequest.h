#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// A file that goes along with a request, as a field of a form.
struct WebFile {
    std::string field;
    std::string fileName;
    /// "image/png"
    std::string type;
    std::string bytes;
};

/// What to ask of a web server. With a body or files it is a POST, otherwise a GET.
struct WebRequest {
    /// Begins with "http://" or "https://"; its values are percent-encoded.
    std::string address;
    /// An address with "http://" and a port is asked over TLS all the same, unless its server doesn't speak
    /// it. So nobody on the way reads what somebody sends who has left out the "s".
    bool prefersTls = false;
    std::vector<std::pair<std::string, std::string>> headers;

    std::optional<std::string> body;
    std::string contentType = "application/x-www-form-urlencoded";
    /// Sent as a multipart form, instead of a body.
    std::vector<WebFile> files;

    /// Where to store what comes back. The file appears, or replaces an older one, once it is complete.
    std::string downloadTo;

    /// Seconds of silence, or of less than a kilobyte in each, after which the request fails.
    int patience = 30;
    /// A longer reply fails, since the server chooses its length.
    std::size_t longestBody = 64 << 20;
    /// For what is asked now and then in the background: the server need not hold the line until the next
    /// time.
    bool closesConnection = false;
};

/// What came of a request.
struct WebReply {
    /// Why there is no reply, or no file; empty when all went well. An answer such as 404 is a reply, but it
    /// is not the file that a download asked for.
    std::string error;
    /// The reason is the server's certificate: it is for another name, has expired, or nobody known here has
    /// signed it. The server has heard nothing of the request.
    bool isUntrusted = false;
    /// The reason is that no TLS came about, though the address asks for it: the server speaks none, or
    /// somebody on the way keeps it from doing so. The server has heard nothing of the request.
    bool lacksTls = false;
    /// It came over TLS, from the right server.
    bool isEncrypted = false;
    /// The server's answer: 200 is good, 404 means there is no such thing, 0 that there was no answer.
    int status = 0;
    /// Text or bytes; empty when they went into a file.
    std::string body;
    std::vector<std::pair<std::string, std::string>> headers;

    /// The value of a header, whose name may be in capitals or not; empty when there is none.
    std::string Header(std::string_view name) const;
};
