#include "engine/web/WebClient.h"

#include <curl/curl.h>

#include <algorithm>
#include <csignal>
#include <stdexcept>
#include <utility>

#include "engine/web/Transfer.h"

WebClient::WebClient() : multi(nullptr, [](void* it) { curl_multi_cleanup(it); }) {
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    multi.reset(curl_multi_init());
    if (ready != CURLE_OK || !multi)
        throw std::runtime_error("libcurl cannot start");
    constexpr long MostConnectionsOfServer = 6;
    curl_multi_setopt(multi.get(), CURLMOPT_MAX_HOST_CONNECTIONS, MostConnectionsOfServer);
    thread = std::thread(&WebClient::Run, this);
}

WebClient::~WebClient() {
    isEnding = true;
    curl_multi_wakeup(multi.get());
    thread.join();
    waiting.insert(waiting.end(), arrived.begin(), arrived.end());
    for (const auto& call : waiting)
        if (const auto state = call.lock())
            state->Abort("The web client has ended");
}

WebCall WebClient::Send(WebRequest request, WebCall::Listener whenDone) {
    WebCall call;
    call.state = std::make_shared<WebCall::State>();
    call.state->transfer = std::make_shared<Transfer>(std::move(request));
    call.state->listener = std::move(whenDone);
    waiting.push_back(call.state);
    {
        const std::lock_guard lock(mutex);
        sent.push_back(call.state->transfer);
    }
    curl_multi_wakeup(multi.get());
    return call;
}

void WebClient::Update() {
    // Listeners may send again or throw, so both lists are in order before each of them runs.
    std::erase_if(waiting, [this](const std::weak_ptr<WebCall::State>& call) {
        const auto state = call.lock();
        if (state && !state->isDone && !state->transfer->IsFinished())
            return false;
        arrived.push_back(call);
        return true;
    });
    while (!arrived.empty()) {
        const auto state = arrived.front().lock();
        arrived.pop_front();
        if (!state || state->isDone)
            continue;
        state->reply = state->transfer->TakeReply();
        state->isDone = true;
        if (const WebCall::Listener listener = std::exchange(state->listener, nullptr))
            listener(state->reply);
    }
}

void WebClient::Run() {
    // Writing to a connection that the server has closed must not end the game.
    sigset_t brokenConnection;
    sigemptyset(&brokenConnection);
    sigaddset(&brokenConnection, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &brokenConnection, nullptr);

    while (!isEnding) {
        BeginNew();
        int count = 0;
        curl_multi_perform(multi.get(), &count);
        EndFinished();
        EndStopped();
        // New requests interrupt this; stopped ones wait until it ends.
        constexpr int Soon = 50, Later = 60'000;
        curl_multi_poll(multi.get(), nullptr, 0, running.empty() ? Later : Soon, nullptr);
    }
    for (const auto& transfer : running)
        Release(*transfer);
    running.clear();
}

void WebClient::BeginNew() {
    std::vector<std::shared_ptr<Transfer>> fresh;
    {
        const std::lock_guard lock(mutex);
        fresh.swap(sent);
    }
    for (auto& transfer : fresh)
        Begin(std::move(transfer));
}

void WebClient::Begin(std::shared_ptr<Transfer> transfer) {
    try {
        if (plainServers.contains(transfer->Server()))
            transfer->SpeakPlain();
        transfer->Start();
        curl_multi_add_handle(multi.get(), transfer->Handle());
        running.push_back(std::move(transfer));
    } catch (const std::exception& error) {
        transfer->Fail(error.what());
        transfer->Close();
    }
}

void WebClient::EndFinished() {
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(multi.get(), &left)) {
        const auto found = std::ranges::find(running, message->easy_handle, &Transfer::Handle);
        if (message->msg != CURLMSG_DONE || found == running.end())
            continue;
        const std::shared_ptr<Transfer> transfer = *found;
        running.erase(found);
        const int result = message->data.result;
        if (!tlsServers.contains(transfer->Server()) && transfer->GoesOnPlain(result)) {
            plainServers.insert(transfer->Server());
            Release(*transfer);
            Begin(transfer);
            continue;
        }
        Learn(*transfer);
        transfer->Finish(result);
        Release(*transfer);
    }
}

void WebClient::Learn(const Transfer& transfer) {
    constexpr int NoAnswer = 0, BadRequest = 400;
    const int status = transfer.Status();
    if (transfer.TriesTls() && status != NoAnswer)
        tlsServers.insert(transfer.Server());
    // One that speaks TLS, but was just starting, answers no plain request either.
    if (status == NoAnswer || status == BadRequest)
        plainServers.erase(transfer.Server());
}

void WebClient::EndStopped() {
    std::erase_if(running, [this](const std::shared_ptr<Transfer>& transfer) {
        // Asked once, since the answer may change at any time.
        const bool isStopped = transfer->IsStopped();
        if (isStopped)
            Release(*transfer);
        return isStopped;
    });
}

void WebClient::Release(Transfer& transfer) {
    curl_multi_remove_handle(multi.get(), transfer.Handle());
    transfer.Close();
}
