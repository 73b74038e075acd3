#pragma once

#include <cstdint>
#include <vector>

struct XrSession_T;
struct XrSwapchain_T;

/// The pictures that the headset takes for one eye, or for one `QuadLayer`, in turn.
class EyeScreen {
public:
    EyeScreen(XrSession_T* session, int width, int height);
    ~EyeScreen();
    EyeScreen(const EyeScreen&) = delete;

    const int width, height;

    /// Waits for a picture that the headset does not need now; returns its texture.
    std::uint32_t Take();
    /// It is painted.
    void Give();
    XrSwapchain_T* Pictures() const { return pictures; }

private:
    XrSwapchain_T* pictures = nullptr;
    std::vector<std::uint32_t> textures;
    bool isTaken = false;
};
