#include "game/foundation/log/PerformanceManager.h"

#include <algorithm>

#include "engine/text/NumberText.h"
#include "game/foundation/settings/AppSettings.h"

void PerformanceManager::Describe(ClassOf<PerformanceManager>& it) {
    it.Field("sampleTimer", &PerformanceManager::sampleTimer);
}

void PerformanceManager::OnCreated() {
    if (!instance)
        instance = *this;
}

void PerformanceManager::OnFrame() {
    if (AppSettings::instance->gameState != GameState::GameInProgress)
        return;
    stats.sampleCounter += FrameTime();
    if (stats.sampleCounter < sampleTimer)
        return;
    stats.sampleCounter = 0;
    Take(static_cast<float>(AppSettings::instance->FPSCounter()));
}

void PerformanceManager::Take(float fps) {
    stats.fpsSum += fps;
    ++stats.samples;
    stats.avgFps = stats.fpsSum / static_cast<float>(stats.samples);
    stats.fpsHighPeak = std::max(stats.fpsHighPeak, fps);
    if (stats.fpsLowPeak == 0 || fps < stats.fpsLowPeak)
        stats.fpsLowPeak = fps;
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
