/*
 * Carries out one `WebRequest` with libcurl and fills in its reply. `Start` builds the handle, the
 * headers and the body or form, and `Listen` registers the callbacks through which libcurl reports
 * progress and hands over the body. `Receive` puts that into memory or a file and keeps a failure
 * in `problem`, which `Finish` looks at first when the transfer has ended. `Close` comes after
 * `Finish`, which still reads the status and the headers from the handle.
 */
#include "engine/web/Transfer.h"

#include <curl/curl.h>
#include <strings.h>

#include <algorithm>
#include <stdexcept>

namespace {

/// A server that sends less could hold a request for days.
constexpr long SlowestBytesPerSecond = 1000;
constexpr std::string_view PlainScheme = "http://";

// libcurl takes the value as a variable argument and can't convert it, so its type must be exactly
// what the option expects: hence `1L` and the casts to `long`.
template <class V>
void Set(void* curl, CURLoption option, V value) {
    if (const CURLcode result = curl_easy_setopt(curl, option, value); result != CURLE_OK)
        throw std::runtime_error(curl_easy_strerror(result));
}

/// One line break more in a header, and the server would read a header of somebody else's making.
void CheckLine(const std::string& text) {
    // The length is given because a zero would otherwise end the set. In a header it would cut off
    // the rest of the line, which is passed on as a C string.
    if (text.find_first_of(std::string_view("\r\n\0", 3)) != std::string::npos)
        throw std::invalid_argument("A header cannot hold line breaks");
}

/// For messages, which are logged: queries and logins hold secrets.
std::string WithoutSecrets(const std::string& address) {
    const std::unique_ptr<CURLU, void (*)(CURLU*)> url(curl_url(), &curl_url_cleanup);
    if (curl_url_set(url.get(), CURLUPART_URL, address.c_str(), 0) != CURLUE_OK)
        return "A malformed address";
    // A null pointer removes the part from the address.
    for (const CURLUPart part : {CURLUPART_USER, CURLUPART_PASSWORD, CURLUPART_QUERY, CURLUPART_FRAGMENT})
        curl_url_set(url.get(), part, nullptr, 0);
    char* text = nullptr;
    curl_url_get(url.get(), CURLUPART_URL, &text, 0);
    const std::unique_ptr<char, void (*)(void*)> owner(text, &curl_free);
    return text ? text : "An address";
}

}  // namespace

Transfer::Transfer(WebRequest request)
    : request(std::move(request)),
      curl(nullptr, &curl_easy_cleanup),
      headers(nullptr, &curl_slist_free_all),
      form(nullptr, &curl_mime_free) {}

void Transfer::Start() {
    curl.reset(curl_easy_init());
    if (!curl)
        throw std::runtime_error("libcurl cannot start");
    void* const it = curl.get();
    // From here on libcurl holds pointers into this object, here and in `Listen`, so it must stay
    // in its place until the handle is closed.
    Set(it, CURLOPT_ERRORBUFFER, details.data());
    // libcurl copies this text, so the temporary string may end with the line.
    Set(it, CURLOPT_URL, Address().c_str());
    // Also where a server sends us on to.
    Set(it, CURLOPT_PROTOCOLS_STR, "http,https");
    // The headers would go along to whatever host is named, and with them any key in them.
    Set(it, CURLOPT_FOLLOWLOCATION, request.headers.empty() ? 1L : 0L);
    Set(it, CURLOPT_MAXREDIRS, 10L);
    Set(it, CURLOPT_CONNECTTIMEOUT, static_cast<long>(request.patience));
    // With the next line, this ends a transfer that stays below 1000 bytes a second for as long as
    // `patience`. A large one that keeps moving may take any time.
    Set(it, CURLOPT_LOW_SPEED_TIME, static_cast<long>(request.patience));
    Set(it, CURLOPT_LOW_SPEED_LIMIT, SlowestBytesPerSecond);
    // Timeouts then work without signals, which don't go well with several threads.
    Set(it, CURLOPT_NOSIGNAL, 1L);
    Set(it, CURLOPT_FORBID_REUSE, request.closesConnection ? 1L : 0L);
    // Otherwise a name that is being looked up would hold up the end of the game.
    Set(it, CURLOPT_QUICK_EXIT, 1L);
    Listen();

    for (const auto& [name, value] : request.headers) {
        // Header names are the same in upper and lower case, so `content-type` is refused too.
        if (strcasecmp(name.c_str(), "Content-Type") == 0)
            throw std::invalid_argument("The header Content-Type follows from contentType or the files");
        AddHeader(name, value);
    }
    // Large bodies would wait a second for servers that never say "go on".
    AddLine("Expect:");
    if (!request.files.empty())
        AddForm();
    else if (request.body)
        AddBody();
    // Comes after `AddBody`, which adds to the same list. libcurl doesn't copy the list, so
    // `headers` must live as long as the handle uses it.
    Set(it, CURLOPT_HTTPHEADER, headers.get());
    if (!request.downloadTo.empty())
        file.emplace(request.downloadTo);
}

std::string Transfer::Server() const {
    return request.address.substr(0, request.address.find_first_of("/?#", PlainScheme.size()));
}

std::string Transfer::Address() const {
    // Without a port, another server may answer there.
    const bool isPlain = request.address.starts_with(PlainScheme);
    const bool hasPort = isPlain && Server().find(':', PlainScheme.size()) != std::string::npos;
    return request.prefersTls && hasPort ? "https://" + request.address.substr(PlainScheme.size())
                                         : request.address;
}

bool Transfer::GoesOnPlain(int result) {
    // Only a failed TLS handshake leads to plain speech; a certificate that can't be verified has
    // another result and does not.
    if (result != CURLE_SSL_CONNECT_ERROR || !TriesTls())
        return false;
    SpeakPlain();
    return true;
}

void Transfer::Listen() {
    // libcurl passes 1 as the first size, so the second is the number of bytes. A smaller result
    // than that makes it end the transfer.
    const auto receive = [](char* data, std::size_t, std::size_t size, void* self) -> std::size_t {
        return static_cast<Transfer*>(self)->Receive({data, size}) ? size : 0;
    };
    // Any result but 0 ends the transfer, which is how `isStopped` takes effect.
    const auto note = [](void* self, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t) -> int {
        Transfer& transfer = *static_cast<Transfer*>(self);
        constexpr float NearlyAll = 0.999f;
        // The total is 0 while the length of the reply is unknown; progress then stays as it was.
        if (total > 0)
            transfer.progress = std::min(static_cast<float>(now) / static_cast<float>(total), NearlyAll);
        return transfer.isStopped;
    };
    Set(curl.get(), CURLOPT_WRITEDATA, this);
    // The plus turns the lambda into a plain function pointer, as a variable argument needs.
    Set(curl.get(), CURLOPT_WRITEFUNCTION, +receive);
    Set(curl.get(), CURLOPT_XFERINFODATA, this);
    Set(curl.get(), CURLOPT_XFERINFOFUNCTION, +note);
    Set(curl.get(), CURLOPT_NOPROGRESS, 0L);
}

void Transfer::AddHeader(const std::string& name, const std::string& value) {
    CheckLine(name);
    CheckLine(value);
    // That is how libcurl is asked for a header without a value.
    AddLine(value.empty() ? name + ";" : name + ": " + value);
}

void Transfer::AddLine(const std::string& line) {
    curl_slist* const longer = curl_slist_append(headers.get(), line.c_str());
    if (!longer)
        throw std::bad_alloc();
    // `longer` usually has the same first element as the old list, so `reset` alone would free
    // what it is given. If appending fails, the old list still has its owner.
    std::ignore = headers.release();
    headers.reset(longer);
}

void Transfer::AddBody() {
    AddHeader("Content-Type", request.contentType);
    Set(curl.get(), CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body->size()));
    // The body isn't copied either: `request` must keep it unchanged until the transfer ends. Its
    // size is set apart, so it may contain zeros.
    Set(curl.get(), CURLOPT_POSTFIELDS, request.body->c_str());
}

void Transfer::AddForm() {
    form.reset(curl_mime_init(curl.get()));
    for (const WebFile& content : request.files) {
        // The type becomes a header line within the form.
        CheckLine(content.type);
        curl_mimepart* const part = curl_mime_addpart(form.get());
        for (const CURLcode result :
             {curl_mime_name(part, content.field.c_str()), curl_mime_filename(part, content.fileName.c_str()),
              curl_mime_type(part, content.type.c_str()),
              curl_mime_data(part, content.bytes.data(), content.bytes.size())})
            if (result != CURLE_OK)
                throw std::runtime_error(curl_easy_strerror(result));
    }
    Set(curl.get(), CURLOPT_MIMEPOST, form.get());
}

bool Transfer::Receive(std::string_view bytes) {
    received += bytes.size();
    // No exception may pass through libcurl, which is C code, so its text waits in `problem`.
    try {
        // The limit holds for files too, and is checked before the piece is stored.
        if (received > request.longestBody)
            problem = "The reply is longer than " + std::to_string(request.longestBody) + " bytes";
        else if (file && IsGood(Status()))
            file->Write(bytes);
        else
            reply.body += bytes;
    } catch (const std::exception& error) {
        problem = error.what();
    }
    return problem.empty();
}

void Transfer::Finish(int result) {
    reply.status = Status();
    // Comes first, as libcurl's own result would only say that writing failed.
    if (!problem.empty())
        return Fail(problem);
    reply.isUntrusted = result == CURLE_PEER_FAILED_VERIFICATION;
    reply.lacksTls = result == CURLE_SSL_CONNECT_ERROR;
    reply.isEncrypted = reply.status != 0 && Address().starts_with("https://");
    if (result != CURLE_OK)
        return Fail(details[0] ? details.data() : curl_easy_strerror(static_cast<CURLcode>(result)));
    // The body of such an answer went into the reply and not into the file. Without a file, a bad
    // status is no error here, and the caller gets the body.
    if (file && !IsGood(reply.status))
        return Fail("The server answered " + std::to_string(reply.status));
    try {
        if (file)
            file->Finish();
    } catch (const std::exception& error) {
        return Fail(error.what());
    }
    // After redirects, this picks the headers of the last answer alone.
    constexpr int LastAnswer = -1;
    for (curl_header* header = nullptr;
         (header = curl_easy_nextheader(curl.get(), CURLH_HEADER, LastAnswer, header));)
        reply.headers.emplace_back(header->name, header->value);
    progress = 1;
    // Set last, when the reply is complete.
    isFinished = true;
}

void Transfer::Fail(const std::string& reason) {
    reply.error = WithoutSecrets(request.address) + ": " + reason;
    // Half a text is worse than none.
    reply.body.clear();
    isFinished = true;
}

void Transfer::Close() {
    // The handle goes first, as it still points to the form and the headers.
    curl.reset();
    form.reset();
    headers.reset();
    file.reset();
}

int Transfer::Status() const {
    // Stays 0 when no server has answered. libcurl writes a `long`, which can be wider than the
    // `int` that is returned.
    long status = 0;
    curl_easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &status);
    return static_cast<int>(status);
}
