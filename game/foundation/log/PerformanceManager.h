#pragma once

#include <string>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"

/// Notes every few seconds of a match how many frames a second the player gets, for the report at its end.
class PerformanceManager : public Component {
public:
    static void Describe(ClassOf<PerformanceManager>& it);

    static inline Instance<PerformanceManager> instance;

    // Seconds from one look to the next: at the frames, and at the way to the room service.
    float sampleTimer = 5;
    float pingTimer = 60;

    /// ";fpsHighPeak=90;fpsLowPeak=43;..."
    std::string GetStats() const;
    void ClearData() { stats = {}; }

private:
    void OnCreated() override;
    void OnFrame() override;
    void Take(float fps);

    struct Stats {
        float sampleCounter = 0;
        // 0 before the first look.
        float fpsHighPeak = 0, fpsLowPeak = 0;
        float avgFps = 0;
        // How many looks found fewer than that.
        float secondsBelow60 = 0, secondsBelow45 = 0;
        float fpsSum = 0;
        int samples = 0;
        /// There and back, in milliseconds.
        int serverPing = 0;
    };
    Stats stats;
    float pingCounter = 0;
};
