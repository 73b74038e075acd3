/*
 * Wraps one OpenXR swapchain whose images are OpenGL textures. The constructor settles the colour
 * format, makes the swapchain and notes the texture behind each image. After that every picture
 * goes through the same two steps: Take acquires an image and waits until it may be painted, Give
 * releases it to the headset.
 */
#include "engine/headset/EyeScreen.h"

#include <GL/glx.h>
#define XR_USE_GRAPHICS_API_OPENGL
#define XR_USE_PLATFORM_XLIB
#include <openxr/openxr_platform.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/headset/OpenXr.h"

namespace {

// The order of the wanted list decides, not the order in which the headset offers its formats. One
// that offers GL_RGBA8 first and GL_SRGB8_ALPHA8 second still gets GL_SRGB8_ALPHA8.
std::int64_t ChooseFormat(XrSession session) {
    std::uint32_t count = 0;
    Check(xrEnumerateSwapchainFormats(session, 0, &count, nullptr), "xrEnumerateSwapchainFormats");
    std::vector<std::int64_t> formats(count);
    Check(xrEnumerateSwapchainFormats(session, count, &count, formats.data()), "xrEnumerateSwapchainFormats");
    // The renderer's colours are those of screens, which only the first format says.
    for (const std::int64_t wanted : {GL_SRGB8_ALPHA8, GL_RGBA8})
        if (std::ranges::find(formats, wanted) != formats.end())
            return wanted;
    throw std::runtime_error("The headset takes no pictures of 8 bits a colour");
}

}  // namespace

EyeScreen::EyeScreen(XrSession session, int width, int height) : width(width), height(height) {
    const XrSwapchainCreateInfo wanted{.type = XR_TYPE_SWAPCHAIN_CREATE_INFO,
                                       .usageFlags = XR_SWAPCHAIN_USAGE_COLOR_ATTACHMENT_BIT |
                                                     XR_SWAPCHAIN_USAGE_SAMPLED_BIT |
                                                     XR_SWAPCHAIN_USAGE_TRANSFER_DST_BIT,
                                       .format = ChooseFormat(session),
                                       .sampleCount = 1,
                                       .width = std::uint32_t(width),
                                       .height = std::uint32_t(height),
                                       .faceCount = 1,
                                       .arraySize = 1,
                                       .mipCount = 1};
    Check(xrCreateSwapchain(session, &wanted, &pictures), "xrCreateSwapchain");
    std::uint32_t count = 0;
    Check(xrEnumerateSwapchainImages(pictures, 0, &count, nullptr), "xrEnumerateSwapchainImages");
    // Each element needs its type set before the call, as OpenXR reads it to know which structure
    // it has to fill.
    std::vector<XrSwapchainImageOpenGLKHR> images(count, {.type = XR_TYPE_SWAPCHAIN_IMAGE_OPENGL_KHR});
    Check(xrEnumerateSwapchainImages(pictures, count, &count,
                                     reinterpret_cast<XrSwapchainImageBaseHeader*>(images.data())),
          "xrEnumerateSwapchainImages");
    // The order must stay as it came: xrAcquireSwapchainImage answers with an index into this
    // list.
    for (const XrSwapchainImageOpenGLKHR& image : images)
        textures.push_back(image.image);
}

EyeScreen::~EyeScreen() {
    xrDestroySwapchain(pictures);
}

std::uint32_t EyeScreen::Take() {
    std::uint32_t number = 0;
    Check(xrAcquireSwapchainImage(pictures, nullptr, &number), "xrAcquireSwapchainImage");
    // Set only once the acquire has succeeded, so that after a failed one Give has nothing to
    // release.
    isTaken = true;
    const XrSwapchainImageWaitInfo wait{.type = XR_TYPE_SWAPCHAIN_IMAGE_WAIT_INFO,
                                        .timeout = XR_INFINITE_DURATION};
    Check(xrWaitSwapchainImage(pictures, &wait), "xrWaitSwapchainImage");
    return textures.at(number);
}

// Does nothing without a Take before it. The flag falls before the release, so a release that
// fails isn't tried a second time.
void EyeScreen::Give() {
    if (std::exchange(isTaken, false))
        Check(xrReleaseSwapchainImage(pictures, nullptr), "xrReleaseSwapchainImage");
}
