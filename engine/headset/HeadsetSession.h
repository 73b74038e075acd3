#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/headset/Controllers.h"
#include "engine/headset/EyePicture.h"
#include "engine/headset/EyeScreen.h"
#include "engine/headset/GlContext.h"
#include "engine/headset/QuadLayer.h"

struct XrCompositionLayerBaseHeader;
struct XrInstance_T;
struct XrSession_T;
struct XrSpace_T;
struct Headset;

/// The connection to a headset that was found, until it breaks. Every call may throw, and it is broken then.
class HeadsetSession {
public:
    /// Throws when there is no headset.
    explicit HeadsetSession(const GlContext& graphics);
    ~HeadsetSession();

    /// Waits until the headset wants the next frame. False when nobody would see one: not every headset waits
    /// then.
    bool BeginFrame();
    /// Ends the frame with pictures, which `paint` makes, or without any when nobody would see them.
    void Show(const PaintEyes& paint);
    /// Ends the frame with these alone.
    void Show(std::span<const StillPicture> stills);
    /// Ends the frame, if one has begun, without pictures.
    void Skip();

    /// The player has left the game with the headset's own menu, or it has gone.
    bool IsOver() const { return hasLeft || isLost; }
    bool HasLeft() const { return hasLeft; }

    void Read(Input& input);
    void ReadPoses(Input& input) const;
    /// Nobody wears one: head and hands stay where they were last.
    static void LoseTrack(Input& input);
    void Vibrate(Side side, float strength, float seconds, float frequency) const;

private:
    void FindSystem();
    void Begin(const GlContext& graphics);
    XrSpace_T* MakeSpace(int type, float height) const;
    void FindRoom();
    /// Somebody wears it, and sees the game.
    bool IsShowing() const;
    void TakeNews();
    void Follow(int newState);
    void EndFrame(std::span<const XrCompositionLayerBaseHeader* const> layers);
    /// Sharpness and refresh rate, as the game wants them.
    void FollowWishes(Headset& headset);
    void MakeScreens(float scale);
    template <class Function>
    Function Find(const char* name) const;

    std::unique_ptr<XrInstance_T, void (*)(XrInstance_T*)> instance;
    std::uint64_t system = 0;
    std::unique_ptr<XrSession_T, void (*)(XrSession_T*)> session;
    std::string runtime, model;
    XrSpace_T* room = nullptr;
    XrSpace_T* head = nullptr;
    std::unique_ptr<Controllers> controllers;
    std::vector<std::unique_ptr<EyeScreen>> screens;
    /// Of the last frame that was seen.
    std::vector<std::shared_ptr<QuadLayer>> quads;
    float scale = 0;
    int blending = 0;
    bool hasRefreshRates = false;
    float refreshRate = 0;

    int state = 0;
    bool isRunning = false, isLost = false, hasLeft = false;
    bool hasBegunFrame = false, isSeen = false;
    /// When the present frame will be seen.
    std::int64_t time = 0;
    /// From when on places in the room count from another middle or front; none while they stay.
    std::optional<std::int64_t> recentredFrom;
};
