#include <GL/glx.h>

#define XR_USE_GRAPHICS_API_OPENGL
#define XR_USE_PLATFORM_XLIB
#include <openxr/openxr_platform.h>

#include <cmath>
#include <set>

#include "engine/headset/testing/Calls.h"

namespace {

struct Pictures {
    int width, height;
    bool hasPicture = false;
    std::array<GLuint, 3> textures{};
    std::size_t next = 0;
    enum class Stage { Shown, Taken, Ready } stage = Stage::Shown;
};

XrGraphicsBindingOpenGLXlibKHR graphics;
std::set<Pictures*> allPictures;
XrSessionState state = XR_SESSION_STATE_UNKNOWN;
bool isRunning = false;
/// The game has to ask before each session.
bool hasAskedForNeeds = false;
enum class Frame { Over, Awaited, Begun } frame = Frame::Over;
XrSpace roomOfEyes = nullptr;
XrTime now = 1'000'000'000;

void Enter() {
    glXMakeCurrent(graphics.xDisplay, graphics.glxDrawable, graphics.glxContext);
}

XrResult GetRequirements(XrInstance, XrSystemId, XrGraphicsRequirementsOpenGLKHR* needs) {
    needs->minApiVersionSupported = XR_MAKE_VERSION(4, 0, 0);
    needs->maxApiVersionSupported = XR_MAKE_VERSION(4, 6, 0);
    hasAskedForNeeds = true;
    return XR_SUCCESS;
}

XrResult CreateSession(XrInstance, const XrSessionCreateInfo* wanted, XrSession* session) {
    if (!std::exchange(hasAskedForNeeds, false))
        return Refuse(XR_ERROR_GRAPHICS_REQUIREMENTS_CALL_MISSING, "a session whose needs are unknown");
    graphics = *static_cast<const XrGraphicsBindingOpenGLXlibKHR*>(wanted->next);
    state = XR_SESSION_STATE_UNKNOWN;
    isRunning = false;
    frame = Frame::Over;
    *session = reinterpret_cast<XrSession>(2);
    return Alive();
}

XrResult DestroySession(XrSession) {
    return allPictures.empty() ? XR_SUCCESS : Refuse(XR_SUCCESS, "pictures outlive their session");
}

XrResult BeginSession(XrSession, const XrSessionBeginInfo*) {
    if (state != XR_SESSION_STATE_READY)
        return Refuse(XR_ERROR_SESSION_NOT_READY, "xrBeginSession before it is ready");
    isRunning = true;
    return Alive();
}

XrResult EndSession(XrSession) {
    if (state != XR_SESSION_STATE_STOPPING)
        return Refuse(XR_ERROR_SESSION_NOT_STOPPING, "xrEndSession while it should run");
    isRunning = false;
    return Alive();
}

XrSessionState StateAfter(XrSessionState before) {
    const TestRuntime& test = TestRuntime::Get();
    const bool shouldRun = test.isWorn && !test.wantsExit;
    switch (before) {
        case XR_SESSION_STATE_UNKNOWN:
            return XR_SESSION_STATE_IDLE;
        case XR_SESSION_STATE_IDLE:
            return test.wantsExit ? XR_SESSION_STATE_EXITING : shouldRun ? XR_SESSION_STATE_READY : before;
        case XR_SESSION_STATE_READY:
            return isRunning ? XR_SESSION_STATE_SYNCHRONIZED : before;
        case XR_SESSION_STATE_SYNCHRONIZED:
            return shouldRun ? XR_SESSION_STATE_VISIBLE : XR_SESSION_STATE_STOPPING;
        case XR_SESSION_STATE_VISIBLE:
            return !shouldRun     ? XR_SESSION_STATE_SYNCHRONIZED
                   : test.hasMenu ? before
                                  : XR_SESSION_STATE_FOCUSED;
        case XR_SESSION_STATE_FOCUSED:
            return shouldRun && !test.hasMenu ? before : XR_SESSION_STATE_VISIBLE;
        case XR_SESSION_STATE_STOPPING:
            return isRunning ? before : XR_SESSION_STATE_IDLE;
        default:
            return before;
    }
}

constexpr XrDuration FrameLength = 1'000'000'000 / 90;

XrResult PollEvent(XrInstance, XrEventDataBuffer* news) {
    if (std::exchange(TestRuntime::Get().wantsCentre, false)) {
        *reinterpret_cast<XrEventDataReferenceSpaceChangePending*>(news) = {
            .type = XR_TYPE_EVENT_DATA_REFERENCE_SPACE_CHANGE_PENDING,
            .referenceSpaceType = XR_REFERENCE_SPACE_TYPE_LOCAL,
            .changeTime = now + 2 * FrameLength};
        return XR_SUCCESS;
    }
    const XrSessionState next = StateAfter(state);
    if (next == state || !TestRuntime::Get().isThere)
        return XR_EVENT_UNAVAILABLE;
    state = next;
    *reinterpret_cast<XrEventDataSessionStateChanged*>(news) = {
        .type = XR_TYPE_EVENT_DATA_SESSION_STATE_CHANGED, .state = state, .time = now};
    return XR_SUCCESS;
}

XrResult WaitFrame(XrSession, const XrFrameWaitInfo*, XrFrameState* next) {
    if (!isRunning || frame != Frame::Over)
        return Refuse(XR_ERROR_CALL_ORDER_INVALID, "xrWaitFrame out of order");
    frame = Frame::Awaited;
    now += FrameLength;
    next->predictedDisplayTime = now;
    next->predictedDisplayPeriod = FrameLength;
    next->shouldRender = state >= XR_SESSION_STATE_VISIBLE && TestRuntime::Get().wantsPictures;
    return Alive();
}

XrResult BeginFrame(XrSession, const XrFrameBeginInfo*) {
    if (frame != Frame::Awaited)
        return Refuse(XR_ERROR_CALL_ORDER_INVALID, "xrBeginFrame out of order");
    frame = Frame::Begun;
    return Alive();
}

/// Before any of its pictures was given there is nothing to show.
bool IsEmpty(const XrSwapchainSubImage& shown) {
    return !shown.swapchain || !reinterpret_cast<const Pictures*>(shown.swapchain)->hasPicture;
}

bool IsEmpty(const XrCompositionLayerBaseHeader& layer) {
    if (layer.type == XR_TYPE_COMPOSITION_LAYER_QUAD)
        return IsEmpty(reinterpret_cast<const XrCompositionLayerQuad&>(layer).subImage);
    const auto& eyes = reinterpret_cast<const XrCompositionLayerProjection&>(layer);
    return eyes.viewCount != 2 || IsEmpty(eyes.views[0].subImage) || IsEmpty(eyes.views[1].subImage);
}

/// Looks at the picture that was given last.
TestRuntime::Picture See(const XrSwapchainSubImage& shown) {
    const auto& pictures = *reinterpret_cast<const Pictures*>(shown.swapchain);
    if (pictures.stage != Pictures::Stage::Shown)
        Refuse(XR_SUCCESS, "a picture is shown that is still being painted");
    const XrExtent2Di size = shown.imageRect.extent;
    if (size.width != pictures.width || size.height != pictures.height)
        Refuse(XR_SUCCESS, "a part of a picture is shown");
    TestRuntime::Picture seen{pictures.width, pictures.height, {}};
    seen.pixels.resize(std::size_t(seen.width) * seen.height * 4);
    Enter();
    glBindTexture(GL_TEXTURE_2D, pictures.textures[(pictures.next + 2) % 3]);
    glGetTexImage(GL_TEXTURE_2D, 0, GL_RGBA, GL_UNSIGNED_BYTE, seen.pixels.data());
    return seen;
}

TestRuntime::Quad See(const XrCompositionLayerQuad& quad) {
    const auto [x, y, z, w] = quad.pose.orientation;
    if (std::abs(x * x + y * y + z * z + w * w - 1) > 0.01f)
        Refuse(XR_SUCCESS, "a quad's turn is none");
    return {.picture = See(quad.subImage),
            .isInRoom = quad.space == roomOfEyes,
            .isSeeThrough = (quad.layerFlags & XR_COMPOSITION_LAYER_BLEND_TEXTURE_SOURCE_ALPHA_BIT) != 0,
            .position = {quad.pose.position.x, quad.pose.position.y, quad.pose.position.z},
            .front = {2 * (x * z + w * y), 2 * (y * z - w * x), 1 - 2 * (x * x + y * y)},
            .width = quad.size.width,
            .height = quad.size.height};
}

XrResult EndFrame(XrSession, const XrFrameEndInfo* end) {
    TestRuntime& test = TestRuntime::Get();
    if (frame != Frame::Begun || end->displayTime != now)
        return Refuse(XR_ERROR_CALL_ORDER_INVALID, "xrEndFrame out of order");
    frame = Frame::Over;
    if (end->layerCount > XR_MIN_COMPOSITION_LAYERS_SUPPORTED)
        return Refuse(XR_ERROR_LAYER_LIMIT_EXCEEDED, "too many layers");
    if (end->environmentBlendMode != XR_ENVIRONMENT_BLEND_MODE_OPAQUE)
        Refuse(XR_SUCCESS, "the real room shows around the game");
    test.emptyFrames += end->layerCount == 0;
    test.quads.clear();
    for (const XrCompositionLayerBaseHeader* layer : std::span(end->layers, end->layerCount)) {
        if (IsEmpty(*layer))
            return Refuse(XR_ERROR_LAYER_INVALID, "a layer without a picture");
        if (layer->type == XR_TYPE_COMPOSITION_LAYER_QUAD) {
            test.quads.push_back(See(*reinterpret_cast<const XrCompositionLayerQuad*>(layer)));
            continue;
        }
        for (std::size_t eye = 0; eye < 2; ++eye)
            test.seen[eye] =
                See(reinterpret_cast<const XrCompositionLayerProjection*>(layer)->views[eye].subImage);
        ++test.shownFrames;
    }
    return Alive();
}

XrResult EnumerateViews(XrInstance, XrSystemId, XrViewConfigurationType, std::uint32_t room,
                        std::uint32_t* count, XrViewConfigurationView* entries) {
    const XrViewConfigurationView eye{.type = XR_TYPE_VIEW_CONFIGURATION_VIEW,
                                      .recommendedImageRectWidth = 96,
                                      .maxImageRectWidth = 192,
                                      .recommendedImageRectHeight = 80,
                                      .maxImageRectHeight = 160,
                                      .recommendedSwapchainSampleCount = 1,
                                      .maxSwapchainSampleCount = 1};
    return Return(std::array{eye, eye}, room, count, entries);
}

/// The outer side of each eye sees farther, as in real headsets.
XrResult LocateViews(XrSession, const XrViewLocateInfo* wanted, XrViewState* known, std::uint32_t,
                     std::uint32_t* count, XrView* views) {
    *count = 2;
    roomOfEyes = wanted->space;
    known->viewStateFlags = XR_VIEW_STATE_POSITION_VALID_BIT | XR_VIEW_STATE_ORIENTATION_VALID_BIT;
    for (int eye = 0; eye < 2; ++eye) {
        const float side = eye == 0 ? -1 : 1;
        views[eye].pose = HeadPose(wanted->space);
        views[eye].pose.position.x += side * 0.032f;
        views[eye].fov = {eye == 0 ? -0.9f : -0.7f, eye == 0 ? 0.7f : 0.9f, 0.75f, -0.8f};
    }
    return Alive();
}

XrResult EnumerateFormats(XrSession, std::uint32_t room, std::uint32_t* count, std::int64_t* entries) {
    const std::int64_t all[] = {GL_RGBA16F, GL_SRGB8_ALPHA8, GL_RGBA8};
    return Return(all, room, count, entries);
}

XrResult CreatePictures(XrSession, const XrSwapchainCreateInfo* wanted, XrSwapchain* made) {
    Enter();
    auto* pictures = new Pictures{.width = int(wanted->width), .height = int(wanted->height)};
    glGenTextures(3, pictures->textures.data());
    // Nobody can make them anew in another size or form.
    const auto makeForGood = reinterpret_cast<PFNGLTEXSTORAGE2DPROC>(
        glXGetProcAddressARB(reinterpret_cast<const GLubyte*>("glTexStorage2D")));
    for (const GLuint texture : pictures->textures) {
        glBindTexture(GL_TEXTURE_2D, texture);
        makeForGood(GL_TEXTURE_2D, 1, GLenum(wanted->format), pictures->width, pictures->height);
    }
    glFinish();
    allPictures.insert(pictures);
    *made = reinterpret_cast<XrSwapchain>(pictures);
    return Alive();
}

XrResult DestroyPictures(XrSwapchain swapchain) {
    auto* pictures = reinterpret_cast<Pictures*>(swapchain);
    Enter();
    glDeleteTextures(3, pictures->textures.data());
    allPictures.erase(pictures);
    delete pictures;
    return XR_SUCCESS;
}

XrResult EnumerateTextures(XrSwapchain swapchain, std::uint32_t room, std::uint32_t* count,
                           XrSwapchainImageBaseHeader* entries) {
    std::vector<XrSwapchainImageOpenGLKHR> all;
    for (const GLuint texture : reinterpret_cast<Pictures*>(swapchain)->textures)
        all.push_back({XR_TYPE_SWAPCHAIN_IMAGE_OPENGL_KHR, nullptr, texture});
    return Return(all, room, count, reinterpret_cast<XrSwapchainImageOpenGLKHR*>(entries));
}

/// Each picture goes through these in turn.
XrResult Move(XrSwapchain swapchain, Pictures::Stage from, Pictures::Stage to, const char* call) {
    auto& pictures = *reinterpret_cast<Pictures*>(swapchain);
    if (pictures.stage != from)
        return Refuse(XR_ERROR_CALL_ORDER_INVALID, std::string(call) + " out of order");
    pictures.stage = to;
    return Alive();
}

XrResult Acquire(XrSwapchain swapchain, const XrSwapchainImageAcquireInfo*, std::uint32_t* number) {
    auto& next = reinterpret_cast<Pictures*>(swapchain)->next;
    *number = std::uint32_t(next);
    next = (next + 1) % 3;
    return Move(swapchain, Pictures::Stage::Shown, Pictures::Stage::Taken, "xrAcquireSwapchainImage");
}

XrResult Wait(XrSwapchain swapchain, const XrSwapchainImageWaitInfo*) {
    return Move(swapchain, Pictures::Stage::Taken, Pictures::Stage::Ready, "xrWaitSwapchainImage");
}

XrResult Release(XrSwapchain swapchain, const XrSwapchainImageReleaseInfo*) {
    auto& pictures = *reinterpret_cast<Pictures*>(swapchain);
    pictures.hasPicture = true;
    ++TestRuntime::Get().givenPictures;
    return Move(swapchain, Pictures::Stage::Ready, Pictures::Stage::Shown, "xrReleaseSwapchainImage");
}

XrResult EnumerateRates(XrSession, std::uint32_t room, std::uint32_t* count, float* entries) {
    return Return(std::array{72.0f, 90.0f}, room, count, entries);
}

XrResult GetRate(XrSession, float* rate) {
    *rate = TestRuntime::Get().refreshRate;
    return Alive();
}

XrResult RequestRate(XrSession, float rate) {
    if (rate != 0 && rate != 72 && rate != 90)
        return Refuse(XR_ERROR_DISPLAY_REFRESH_RATE_UNSUPPORTED_FB, "an unknown refresh rate");
    TestRuntime::Get().refreshRate = rate == 0 ? 90 : rate;
    return Alive();
}

}  // namespace

bool HasFocus() {
    return state == XR_SESSION_STATE_FOCUSED;
}

Calls FrameCalls() {
    return {
        Call("xrGetOpenGLGraphicsRequirementsKHR", GetRequirements),
        Call("xrCreateSession", CreateSession),
        Call("xrDestroySession", DestroySession),
        Call("xrBeginSession", BeginSession),
        Call("xrEndSession", EndSession),
        Call("xrPollEvent", PollEvent),
        Call("xrWaitFrame", WaitFrame),
        Call("xrBeginFrame", BeginFrame),
        Call("xrEndFrame", EndFrame),
        Call("xrEnumerateViewConfigurationViews", EnumerateViews),
        Call("xrLocateViews", LocateViews),
        Call("xrEnumerateSwapchainFormats", EnumerateFormats),
        Call("xrCreateSwapchain", CreatePictures),
        Call("xrDestroySwapchain", DestroyPictures),
        Call("xrEnumerateSwapchainImages", EnumerateTextures),
        Call("xrAcquireSwapchainImage", Acquire),
        Call("xrWaitSwapchainImage", Wait),
        Call("xrReleaseSwapchainImage", Release),
        Call("xrEnumerateDisplayRefreshRatesFB", EnumerateRates),
        Call("xrGetDisplayRefreshRateFB", GetRate),
        Call("xrRequestDisplayRefreshRateFB", RequestRate),
    };
}
