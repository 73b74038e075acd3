#pragma once

/// The times of a running game. Game time stands still while the scale is 0; real time is all that the game
/// was given by its steps.
class Clock {
public:
    /// Game time that one frame takes at most, so that a hitch doesn't make things jump.
    static constexpr float LongestFrame = 0.1f;
    static constexpr float ShortestPhysicsStep = 0.001f;

    /// Game time that passes in a second; 0 is a pause. A newly loaded scene starts at 1.
    float scale = 1;
    /// The length of a physics step.
    float physicsStep = 0.02f;
    /// When set, what rules that depend on the frame rate read; otherwise it is measured.
    int pinnedFrameRate = 0;

    /// Seconds since the game started.
    double Now() const { return now; }
    double RealNow() const { return realNow; }
    /// Sums of frame times are never exact; a wait must not last a frame longer for that.
    bool HasReached(double time) const { return now + 1e-6 >= time; }
    bool HasReachedReal(double time) const { return realNow + 1e-6 >= time; }
    /// What the present frame covers, or inside a physics step that step.
    float FrameTime() const { return inPhysics ? physicsStep : frameTime; }
    float RealFrameTime() const { return realFrameTime; }
    /// Frames so far.
    int Frame() const { return frame; }
    /// Frames in a second, smoothed.
    int FrameRate() const;

private:
    friend class Game;

    /// Starts a frame.
    void Advance(float seconds);

    double now = 0, realNow = 0;
    float frameTime = 0, realFrameTime = 0;
    float smoothFrameTime = 0;
    int frame = 0;
    bool inPhysics = false;
};
