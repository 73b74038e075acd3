#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>

#include "engine/headset/EyePicture.h"
#include "engine/headset/GlContext.h"
#include "engine/input/InputSource.h"

class HeadsetSession;

/// The headset of this machine, for one game at a time: where head and hands are, and what the eyes see. When
/// it is lost the game goes on without it, and has it back when it returns.
class HeadsetDevice : public InputSource {
public:
    /// To be called before the program's first use of graphics. Throws where no software for headsets is
    /// installed. Elsewhere windows no longer wait for their screen, which would hold a headset to its rate.
    static void PrepareGraphics();

    /// Throws where the screen can't do what headsets need.
    HeadsetDevice();
    ~HeadsetDevice() override;

    /// Why there is no headset; empty when there is one.
    const std::string& Problem() const { return problem; }
    /// Looks for one that was not there at the start, or that the player has left. False when there is none.
    /// That can make the game stumble.
    bool Seek();

    /// What a renderer has to share its pictures with.
    const GlContext& Graphics() const { return graphics; }

    /// To be called in the game, before each of its frames. Waits until the headset wants one; false when
    /// nobody would see it there, and the caller has to keep the time itself.
    bool AwaitFrame();
    /// To be called in the game, once the frame can be seen. Nothing is painted while it has `stillPictures`.
    void Show(const PaintEyes& paint);

    void Read(Input& input) override;
    void ReadPoses(Input& input) override;
    void Vibrate(Side side, float strength, float seconds, float frequency) override;

    /// How long after a loss, or a vain search, it is sought again. That can make the game stumble.
    std::chrono::milliseconds searchPause{5000};

private:
    /// Uses the session, if there is one, and gives it up if that fails.
    void Try(const std::function<void()>& use);
    void Search();

    GlContext graphics;
    std::unique_ptr<HeadsetSession> session;
    std::string problem;
    std::chrono::steady_clock::time_point lostAt;
    /// It is sought by itself: there was one, and the player has not left it by will.
    bool isWanted = false;
    bool isForgotten = true;
};
