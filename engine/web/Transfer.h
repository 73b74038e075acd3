#pragma once

#include <array>
#include <atomic>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/data/PendingFile.h"
#include "engine/web/WebRequest.h"

struct curl_mime;
struct curl_slist;

/// One request in the hands of the network thread, while the game's thread looks on.
class Transfer {
public:
    explicit Transfer(WebRequest request);

    // For the game's thread.
    float Progress() const { return progress; }
    void Stop() { isStopped = true; }
    bool IsFinished() const { return isFinished; }
    /// Only once it is finished.
    WebReply TakeReply() { return std::move(reply); }

    // For the network thread.
    /// Prepares libcurl's handle, which runs the request. Throws when the request makes no sense.
    void Start();
    /// After libcurl's result: the server speaks no TLS, and only this game had thought that it might. It can
    /// start again then, after `Close`.
    bool GoesOnPlain(int result);
    /// It is asked over TLS, though its address says "http://".
    bool TriesTls() const { return Address() != request.address; }
    /// "http://example.org:8055" of the request.
    std::string Server() const;
    void SpeakPlain() { request.prefersTls = false; }
    void* Handle() const { return curl.get(); }
    bool IsStopped() const { return isStopped; }
    /// As that of a `WebReply`, until `Close`.
    int Status() const;
    /// With libcurl's result.
    void Finish(int result);
    void Fail(const std::string& reason);
    /// Lets go of everything but the reply.
    void Close();

private:
    /// Has libcurl call `Receive`, and note how far it is.
    void Listen();
    void AddHeader(const std::string& name, const std::string& value);
    void AddLine(const std::string& line);
    void AddBody();
    void AddForm();
    /// As it is asked.
    std::string Address() const;
    static bool IsGood(int status) { return status >= 200 && status < 300; }
    /// False ends the request.
    bool Receive(std::string_view bytes);

    WebRequest request;
    WebReply reply;
    std::size_t received = 0;
    std::atomic<float> progress = 0;
    std::atomic<bool> isStopped = false;
    std::atomic<bool> isFinished = false;

    std::unique_ptr<void, void (*)(void*)> curl;
    std::unique_ptr<curl_slist, void (*)(curl_slist*)> headers;
    std::unique_ptr<curl_mime, void (*)(curl_mime*)> form;
    std::optional<PendingFile> file;
    /// libcurl's account of what went wrong, and ours of why we told it to end.
    std::array<char, 256> details{};
    std::string problem;
};
