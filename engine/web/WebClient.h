#pragma once

#include <atomic>
#include <deque>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <thread>
#include <vector>

#include "engine/web/WebCall.h"

/// Talks to web servers without ever holding up a frame: requests run side by side on a thread of their own.
/// A server gets six connections at most; what is beyond them waits its turn. Servers behind "https" must
/// prove who they are.
class WebClient {
public:
    WebClient();
    /// Ends all requests; they are then done, with an error.
    ~WebClient();
    WebClient(const WebClient&) = delete;
    WebClient& operator=(const WebClient&) = delete;

    /// Keep what it returns: the request ends with it. The listener is called by `Update`.
    [[nodiscard]] WebCall Send(WebRequest request, WebCall::Listener whenDone = {});

    /// Once a frame: hands over the replies that have arrived. What a listener throws comes out here, and the
    /// next call goes on with the others.
    void Update();

private:
    // Of the thread.
    void Run();
    void BeginNew();
    void Begin(std::shared_ptr<Transfer> transfer);
    void EndFinished();
    /// From how a request has ended, whether its server speaks TLS.
    void Learn(const Transfer& transfer);
    void EndStopped();
    void Release(Transfer& transfer);

    /// What the game still waits for.
    std::vector<std::weak_ptr<WebCall::State>> waiting;
    std::deque<std::weak_ptr<WebCall::State>> arrived;

    std::mutex mutex;
    /// Sent, but not yet seen by the thread.
    std::vector<std::shared_ptr<Transfer>> sent;

    // Of the thread.
    std::unique_ptr<void, void (*)(void*)> multi;
    std::vector<std::shared_ptr<Transfer>> running;
    /// Those that speak no TLS, and those that do: a connection that breaks doesn't make these plain.
    std::set<std::string> plainServers, tlsServers;

    std::atomic<bool> isEnding = false;
    std::thread thread;
};
