/*
 * Keeps a HeadsetSession for as long as one can be had, and turns its failures into a game without
 * a headset. Uses of a session go through Try, which drops it when it throws or is over.
 * AwaitFrame then looks for a new one from time to time, through Search and Seek.
 */
#include "engine/headset/HeadsetDevice.h"

#include <cstdlib>

#include "engine/headset/HeadsetSession.h"
#include "engine/headset/OpenXr.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"

namespace {

/// Most machines have no headset, which is no error; the library would print several.
void HushLibrary() {
    // With false as the last argument, a value that the user has set already stays.
    setenv("XR_LOADER_DEBUG", "none", false);
}

}  // namespace

void HeadsetDevice::PrepareGraphics() {
    HushLibrary();
    std::uint32_t count = 0;
    // The count itself isn't used. The call is made because it fails where no OpenXR runtime is
    // installed.
    Check(xrEnumerateInstanceExtensionProperties(nullptr, 0, &count, nullptr),
          "xrEnumerateInstanceExtensionProperties");
    // The renderer's library has no setting for this. Drivers read these when they are loaded.
    setenv("vblank_mode", "0", false);
    setenv("__GL_SYNC_TO_VBLANK", "0", false);
}

HeadsetDevice::HeadsetDevice() {
    HushLibrary();
    Seek();
}

HeadsetDevice::~HeadsetDevice() {
    // The session is destroyed after this body and before graphics, as members go in reverse
    // order, and it needs the context to be current.
    graphics.Enter();
}

void HeadsetDevice::Try(const std::function<void()>& use) {
    if (!session)
        return;
    graphics.Enter();
    std::string reason;
    try {
        use();
        if (!session->IsOver())
            return;
    } catch (const std::exception& error) {
        reason = std::string(" (") + error.what() + ")";
    }
    // HasLeft has to be asked before the session is gone.
    isWanted = !session->HasLeft();
    session.reset();
    lostAt = std::chrono::steady_clock::now();
    LogWarning(isWanted ? "The headset was lost" + reason + ". The game goes on in its window."
                        : "The headset shows the game no longer, as the player wished.");
}

// A failure leaves isWanted as it was: after a vain start Search stays quiet, after a loss it goes
// on trying.
bool HeadsetDevice::Seek() {
    if (session)
        return true;
    graphics.Enter();
    try {
        session = std::make_unique<HeadsetSession>(graphics);
        problem.clear();
        return isWanted = true;
    } catch (const std::exception& error) {
        problem = error.what();
        lostAt = std::chrono::steady_clock::now();
        return false;
    }
}

// With a pause of 5000 ms, a loss at 10.0 s leads to a try at 15.0 s. If that fails at 15.2 s, the
// next comes at 20.2 s.
void HeadsetDevice::Search() {
    if (isWanted && std::chrono::steady_clock::now() >= lostAt + searchPause && Seek())
        LogInfo("The headset is back.");
}

bool HeadsetDevice::AwaitFrame() {
    if (!session)
        Search();
    bool hasBegun = false;
    Try([&] { hasBegun = session->BeginFrame(); });
    return hasBegun;
}

void HeadsetDevice::Show(const PaintEyes& paint) {
    Try([&] { stillPictures->empty() ? session->Show(paint) : session->Show(*stillPictures); });
}

void HeadsetDevice::Read(Input& input) {
    Try([&] { session->Read(input); });
    if (session) {
        // The input is cleared once, in the first Read after a loss; later ones leave it to other
        // devices. It starts as true, so without a headset nothing is written.
        isForgotten = false;
    } else if (!std::exchange(isForgotten, true)) {
        // Relies on the order of Key: whatever stands between these two is set to 0.
        for (int key = int(Key::LeftTrigger); key <= int(Key::RightStickDown); ++key)
            input.Set(Key(key), 0);
        HeadsetSession::LoseTrack(input);
        // Only the player's wishes survive; everything else returns to its default.
        input.headset = {.wantedRefreshRate = input.headset.wantedRefreshRate,
                         .resolutionScale = input.headset.resolutionScale};
    }
}

void HeadsetDevice::ReadPoses(Input& input) {
    Try([&] { session->ReadPoses(input); });
}

void HeadsetDevice::Vibrate(Side side, float strength, float seconds, float frequency) {
    Try([&] { session->Vibrate(side, strength, seconds, frequency); });
}
