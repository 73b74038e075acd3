#pragma once

#include <functional>
#include <memory>

#include "engine/web/WebRequest.h"

class Transfer;

/// A request under way, and later its reply. Copies share it; when the last copy is gone, the request ends.
class WebCall {
public:
    using Listener = std::function<void(const WebReply&)>;

    /// No request at all, which counts as done.
    WebCall() = default;

    /// Changes only within `WebClient::Update`, or by `Abort`.
    bool IsDone() const;
    /// Complete once it is done.
    const WebReply& Reply() const;
    /// How much of the reply has arrived, from 0 to 1; exactly 1 after a complete one.
    float Progress() const;
    /// Ends the request: it is done, with an error, and its listener is not called.
    void Abort();

private:
    friend class WebClient;

    struct State {
        ~State();
        void Abort(const char* reason);

        std::shared_ptr<Transfer> transfer;
        Listener listener;
        WebReply reply;
        bool isDone = false;
    };

    std::shared_ptr<State> state;
};
