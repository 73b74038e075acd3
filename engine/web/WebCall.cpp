#include "engine/web/WebCall.h"

#include "engine/web/Transfer.h"

bool WebCall::IsDone() const {
    return !state || state->isDone;
}

const WebReply& WebCall::Reply() const {
    static const WebReply none{.error = "Nothing was asked"};
    return state ? state->reply : none;
}

float WebCall::Progress() const {
    return state ? state->transfer->Progress() : 0;
}

void WebCall::Abort() {
    if (state)
        state->Abort("The request was ended by the game");
}

WebCall::State::~State() {
    transfer->Stop();
}

void WebCall::State::Abort(const char* reason) {
    if (isDone)
        return;
    transfer->Stop();
    reply.error = reason;
    isDone = true;
    listener = nullptr;
}
