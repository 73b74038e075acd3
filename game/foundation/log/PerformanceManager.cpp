/*
 * While a match is in progress, adds up frame time until a sample or a ping is due, folds each
 * sample into running totals, and gives those out as one text of ";name=value" pairs. In other
 * game states both counters stand still. The totals run on from one match into the next unless
 * ClearData is called between them.
 */
#include "game/foundation/log/PerformanceManager.h"

#include <algorithm>
#include <cmath>

#include "engine/network/Network.h"
#include "engine/text/NumberText.h"
#include "game/foundation/settings/AppSettings.h"

void PerformanceManager::Describe(ClassOf<PerformanceManager>& it) {
    it.Field("sampleTimer", &PerformanceManager::sampleTimer);
    it.Field("pingTimer", &PerformanceManager::pingTimer);
}

void PerformanceManager::OnCreated() {
    if (!instance)
        instance = *this;
}

void PerformanceManager::OnFrame() {
    if (AppSettings::instance->gameState != GameState::GameInProgress)
        return;
    stats.sampleCounter += FrameTime();
    if (stats.sampleCounter >= sampleTimer) {
        // What runs over the interval is dropped, so one very long frame yields one sample, not
        // several.
        stats.sampleCounter = 0;
        Take(static_cast<float>(AppSettings::instance->FPSCounter()));
    }
    pingCounter += FrameTime();
    if (pingCounter >= pingTimer) {
        pingCounter = 0;
        // Offline the last ping stays. A round trip of 0.042 seconds is kept as 42.
        if (network->Client().IsOnline())
            stats.serverPing = static_cast<int>(std::lround(network->Client().RoundTrip() * 1000));
    }
}

void PerformanceManager::Take(float fps) {
    stats.fpsSum += fps;
    ++stats.samples;
    stats.avgFps = stats.fpsSum / static_cast<float>(stats.samples);
    stats.fpsHighPeak = std::max(stats.fpsHighPeak, fps);
    // Without the test for 0 no real rate could get below the starting value. Samples of 90, 43
    // and 72 leave 43.
    if (stats.fpsLowPeak == 0 || fps < stats.fpsLowPeak)
        stats.fpsLowPeak = fps;
    // These count samples, not seconds: 50 adds to the first only, 43 to both.
    if (fps < 60)
        ++stats.secondsBelow60;
    if (fps < 45)
        ++stats.secondsBelow45;
}

std::string PerformanceManager::GetStats() const {
    return ";fpsHighPeak=" + Plain(stats.fpsHighPeak) + ";fpsLowPeak=" + Plain(stats.fpsLowPeak) +
           ";fpsAvg=" + Plain(stats.avgFps) + ";samplesUnder60fps=" + Plain(stats.secondsBelow60) +
           ";samplesUnder45fps=" + Plain(stats.secondsBelow45) +
           ";serverPing=" + std::to_string(stats.serverPing);
}
