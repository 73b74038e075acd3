/*
 * Reads each file on another thread, but hands the result over on the thread that calls Finish.
 * Begin puts a LoadState in the queue and shares it with the handle; Finish takes states from the
 * front, calls bring and sets the flags that the handle shows.
 */
#include "engine/content/Loads.h"

#include <chrono>
#include <future>
#include <nlohmann/json.hpp>

#include "engine/content/Content.h"
#include "engine/log/Log.h"

struct LoadState {
    std::future<Json> text;
    std::function<bool(const Json&)> bring;
    bool isDone = false;
    bool hasFailed = false;
};

// A handle without a state is that of a load that could not even begin.
bool Load::IsDone() const { return !state || state->isDone; }

bool Load::HasFailed() const { return !state || state->hasFailed; }

Loads::~Loads() = default;

Load Loads::Begin(const std::string& file, std::function<bool(const Json&)> bring) {
    Load load;
    load.state = std::make_shared<LoadState>();
    load.state->text = std::async(std::launch::async, &Content::Read, file);
    load.state->bring = std::move(bring);
    waiting.push_back(load.state);
    return load;
}

void Loads::Finish(bool mayWait) {
    // What is asked for meanwhile comes in a later frame.
    for (std::size_t left = waiting.size(); left > 0; --left) {
        const std::shared_ptr<LoadState> load = waiting.front();
        // An unread front one ends the round even if later ones are ready, which keeps the order
        // of the requests.
        if (!mayWait && load->text.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
            return;
        // Must leave the queue before bring runs, since bring may call Begin and so change the
        // vector.
        waiting.erase(waiting.begin());
        try {
            // get throws here what Content::Read threw on its thread, so a malformed file counts
            // as failed too.
            load->hasFailed = !load->bring(load->text.get());
        } catch (const std::exception& error) {
            load->hasFailed = true;
            LogError(error.what());
        }
        load->isDone = true;
    }
}
