/*
 * Runs one OpenXR session, from connecting to the runtime until the session is lost or left.
 * BeginFrame takes in the events, which Follow turns into state, and then waits for the next frame
 * and its display time. Read and ReadPoses fill the input for that time, and one of the two Show
 * methods ends the frame with its layers. The eyes' screens are made during Read, so before it
 * Show has nothing to paint on. A frame that nobody has shown is ended empty by the next
 * BeginFrame.
 */
#include "engine/headset/HeadsetSession.h"

#include <GL/glx.h>

#define XR_USE_GRAPHICS_API_OPENGL
#define XR_USE_PLATFORM_XLIB
#include <openxr/openxr_platform.h>

#include <algorithm>
#include <cmath>

#include "engine/headset/OpenXr.h"
#include "engine/input/Input.h"

namespace {

// Two views, left eye first, which is why the arrays of views below hold 2.
constexpr auto Views = XR_VIEW_CONFIGURATION_TYPE_PRIMARY_STEREO;
/// Of the eyes, where the headset doesn't know the floor.
constexpr float StandingHeight = 1.6f;

// Can be asked before an instance exists, and has to be: the extensions are chosen when the
// instance is made.
bool Offers(const char* extension) {
    std::uint32_t count = 0;
    Check(xrEnumerateInstanceExtensionProperties(nullptr, 0, &count, nullptr),
          "xrEnumerateInstanceExtensionProperties");
    std::vector<XrExtensionProperties> all(count, {.type = XR_TYPE_EXTENSION_PROPERTIES});
    Check(xrEnumerateInstanceExtensionProperties(nullptr, count, &count, all.data()),
          "xrEnumerateInstanceExtensionProperties");
    return std::ranges::any_of(all, [&](const XrExtensionProperties& offered) {
        return std::string_view(offered.extensionName) == extension;
    });
}

XrInstance Connect(bool hasRefreshRates) {
    // xrCreateInstance fails if it is asked for an extension that the runtime lacks. OpenGL is
    // indispensable, so that failure is right; refresh rates are a mere extra and are asked for
    // only when offered.
    std::vector<const char*> extensions{XR_KHR_OPENGL_ENABLE_EXTENSION_NAME};
    if (hasRefreshRates)
        extensions.push_back(XR_FB_DISPLAY_REFRESH_RATE_EXTENSION_NAME);
    XrInstanceCreateInfo wanted{.type = XR_TYPE_INSTANCE_CREATE_INFO,
                                .applicationInfo = {.apiVersion = XR_MAKE_VERSION(1, 0, 0)},
                                .enabledExtensionCount = std::uint32_t(extensions.size()),
                                .enabledExtensionNames = extensions.data()};
    Write(wanted.applicationInfo.applicationName, "Keltars");
    XrInstance instance = nullptr;
    Check(xrCreateInstance(&wanted, &instance), "xrCreateInstance");
    return instance;
}

// All layer structures of OpenXR begin with the same fields, so a pointer to one can pass as a
// pointer to the header. It points at the caller's layer, which has to live until EndFrame
// returns.
const XrCompositionLayerBaseHeader* HeaderOf(const auto& layer) {
    return reinterpret_cast<const XrCompositionLayerBaseHeader*>(&layer);
}

}  // namespace

HeadsetSession::HeadsetSession(const GlContext& graphics)
    : instance(nullptr, [](XrInstance_T* made) { xrDestroyInstance(made); }),
      session(nullptr, [](XrSession_T* made) { xrDestroySession(made); }),
      hasRefreshRates(Offers(XR_FB_DISPLAY_REFRESH_RATE_EXTENSION_NAME)) {
    // Each step needs those before it: the system comes from the instance, the session from the
    // system, spaces and controllers from the session. If a step throws, the owners above close
    // what has been made so far.
    instance.reset(Connect(hasRefreshRates));
    FindSystem();
    Begin(graphics);
    FindRoom();
    controllers = std::make_unique<Controllers>(instance.get(), session.get());
}

HeadsetSession::~HeadsetSession() = default;

// Functions of extensions are fetched by name from the instance. The cast is unchecked, so the
// type given as Function must be the one that belongs to the name.
template <class Function>
Function HeadsetSession::Find(const char* name) const {
    PFN_xrVoidFunction found = nullptr;
    Check(xrGetInstanceProcAddr(instance.get(), name, &found), name);
    return reinterpret_cast<Function>(found);
}

void HeadsetSession::FindSystem() {
    XrInstanceProperties software{.type = XR_TYPE_INSTANCE_PROPERTIES};
    Check(xrGetInstanceProperties(instance.get(), &software), "xrGetInstanceProperties");
    runtime = software.runtimeName;

    const XrSystemGetInfo wanted{.type = XR_TYPE_SYSTEM_GET_INFO,
                                 .formFactor = XR_FORM_FACTOR_HEAD_MOUNTED_DISPLAY};
    // Fails when no headset is connected. The constructor then throws, which is how
    // HeadsetDevice::Seek learns that there is none.
    Check(xrGetSystem(instance.get(), &wanted, &system), "xrGetSystem");
    XrSystemProperties properties{.type = XR_TYPE_SYSTEM_PROPERTIES};
    Check(xrGetSystemProperties(instance.get(), system, &properties), "xrGetSystemProperties");
    model = properties.systemName;

    // OpenXR defines fewer modes than there are slots here, so one call does without asking for
    // the count first.
    std::uint32_t count = 0;
    XrEnvironmentBlendMode modes[8]{};
    Check(xrEnumerateEnvironmentBlendModes(instance.get(), system, Views, std::size(modes), &count, modes),
          "xrEnumerateEnvironmentBlendModes");
    // What the headset likes best may show the real room around the game.
    const bool canHideRoom =
        std::find(modes, modes + count, XR_ENVIRONMENT_BLEND_MODE_OPAQUE) != modes + count;
    // Without an opaque mode, as on glasses that one sees through, the runtime's first choice is
    // taken. EndFrame sends the result with each frame.
    blending = canHideRoom ? XR_ENVIRONMENT_BLEND_MODE_OPAQUE : modes[0];
}

void HeadsetSession::Begin(const GlContext& graphics) {
    // The library insists on being asked.
    XrGraphicsRequirementsOpenGLKHR needs{.type = XR_TYPE_GRAPHICS_REQUIREMENTS_OPENGL_KHR};
    const auto ask = Find<PFN_xrGetOpenGLGraphicsRequirementsKHR>("xrGetOpenGLGraphicsRequirementsKHR");
    Check(ask(instance.get(), system, &needs), "xrGetOpenGLGraphicsRequirementsKHR");

    int visual = 0;
    // OpenXR wants the visual's number beside the format it belongs to. Both must match the
    // context, so they are read from the same GlContext.
    glXGetFBConfigAttrib(graphics.Display(), graphics.Format(), GLX_VISUAL_ID, &visual);
    const XrGraphicsBindingOpenGLXlibKHR binding{.type = XR_TYPE_GRAPHICS_BINDING_OPENGL_XLIB_KHR,
                                                 .xDisplay = graphics.Display(),
                                                 .visualid = std::uint32_t(visual),
                                                 .glxFBConfig = graphics.Format(),
                                                 .glxDrawable = graphics.Drawable(),
                                                 .glxContext = graphics.Context()};
    // The binding travels in the chain of next pointers, which ties the session to this OpenGL
    // context.
    const XrSessionCreateInfo wanted{
        .type = XR_TYPE_SESSION_CREATE_INFO, .next = &binding, .systemId = system};
    XrSession made = nullptr;
    Check(xrCreateSession(instance.get(), &wanted, &made), "xrCreateSession");
    session.reset(made);
}

// The new origin lies that many metres above the origin of the reference space, or below it for a
// negative height. A w of 1 means no turn; a rotation of zeros only would be invalid.
XrSpace HeadsetSession::MakeSpace(int type, float height) const {
    const XrReferenceSpaceCreateInfo wanted{
        .type = XR_TYPE_REFERENCE_SPACE_CREATE_INFO,
        .referenceSpaceType = XrReferenceSpaceType(type),
        .poseInReferenceSpace = {.orientation = {.w = 1}, .position = {.y = height}}};
    XrSpace space = nullptr;
    Check(xrCreateReferenceSpace(session.get(), &wanted, &space), "xrCreateReferenceSpace");
    return space;
}

void HeadsetSession::FindRoom() {
    // The space that moves with the head. ReadPoses locates it in the room to learn where the head
    // is.
    head = MakeSpace(XR_REFERENCE_SPACE_TYPE_VIEW, 0);
    std::uint32_t count = 0;
    XrReferenceSpaceType types[16]{};
    Check(xrEnumerateReferenceSpaces(session.get(), std::size(types), &count, types),
          "xrEnumerateReferenceSpaces");
    const bool knowsFloor = std::find(types, types + count, XR_REFERENCE_SPACE_TYPE_STAGE) != types + count;
    // The origin of STAGE lies on the floor, that of LOCAL about where the head was at first.
    // Moving the latter down by 1.6 m puts the eyes at a height of 1.6 there, so the game can
    // count from the floor in both cases.
    room = knowsFloor ? MakeSpace(XR_REFERENCE_SPACE_TYPE_STAGE, 0)
                      : MakeSpace(XR_REFERENCE_SPACE_TYPE_LOCAL, -StandingHeight);
}

// Empties the whole queue in each frame, so that the state is up to date before a frame is begun.
// The buffer is made afresh for each event, because the last one has overwritten the type that
// xrPollEvent expects in it.
void HeadsetSession::TakeNews() {
    for (XrEventDataBuffer news{.type = XR_TYPE_EVENT_DATA_BUFFER};;
         news = {.type = XR_TYPE_EVENT_DATA_BUFFER}) {
        const XrResult result = xrPollEvent(instance.get(), &news);
        Check(result, "xrPollEvent");
        // An empty queue counts as success in OpenXR, so Check lets it pass and it has to be told
        // apart here.
        if (result == XR_EVENT_UNAVAILABLE)
            return;
        if (news.type == XR_TYPE_EVENT_DATA_INSTANCE_LOSS_PENDING)
            isLost = true;
        else if (news.type == XR_TYPE_EVENT_DATA_SESSION_STATE_CHANGED)
            Follow(reinterpret_cast<const XrEventDataSessionStateChanged&>(news).state);
        else if (news.type == XR_TYPE_EVENT_DATA_REFERENCE_SPACE_CHANGE_PENDING)
            recentredFrom = reinterpret_cast<const XrEventDataReferenceSpaceChangePending&>(news).changeTime;
    }
}

// OpenXR leads and the program follows: a session may begin only when it is READY and must be
// ended when it is STOPPING. It can go through both several times, as when the headset is taken
// off and put on again. States without a case are merely remembered, for IsShowing and Read.
void HeadsetSession::Follow(int newState) {
    state = newState;
    switch (state) {
        case XR_SESSION_STATE_READY: {
            const XrSessionBeginInfo wanted{.type = XR_TYPE_SESSION_BEGIN_INFO,
                                            .primaryViewConfigurationType = Views};
            Check(xrBeginSession(session.get(), &wanted), "xrBeginSession");
            isRunning = true;
            break;
        }
        case XR_SESSION_STATE_STOPPING:
            // Falls before the call, so that even if it fails no further frame is begun.
            isRunning = false;
            Check(xrEndSession(session.get()), "xrEndSession");
            break;
        case XR_SESSION_STATE_LOSS_PENDING:
            isLost = true;
            break;
        case XR_SESSION_STATE_EXITING:
            // Kept apart from isLost: after a loss HeadsetDevice seeks the headset again, after
            // this it waits for an explicit Seek.
            hasLeft = true;
            break;
    }
}

bool HeadsetSession::BeginFrame() {
    // Comes before the events, as one of them may end the session, and a frame still open could
    // not be ended after that. It also has to come before time is overwritten, since the old frame
    // is ended with its own time.
    Skip();
    TakeNews();
    if (!isRunning || IsOver())
        return false;
    XrFrameState frame{.type = XR_TYPE_FRAME_STATE};
    // Blocks until the headset wants the next frame, and so sets the pace of the game.
    Check(xrWaitFrame(session.get(), nullptr, &frame), "xrWaitFrame");
    Check(xrBeginFrame(session.get(), nullptr), "xrBeginFrame");
    hasBegunFrame = true;
    // Lies a little in the future: when the picture will reach the eyes. Views, head and hands are
    // all predicted for this moment, so that they fit together.
    time = frame.predictedDisplayTime;
    isSeen = frame.shouldRender;
    // False doesn't mean that no frame was begun. One that needn't be painted is open all the
    // same, and Skip ends it later.
    return isSeen;
}

// Each begun frame has to be ended, painted or not. Without layers the headset shows nothing of
// the game for it.
void HeadsetSession::Skip() {
    if (hasBegunFrame)
        EndFrame({});
}

void HeadsetSession::EndFrame(std::span<const XrCompositionLayerBaseHeader* const> layers) {
    // Falls before the call, so that a frame whose end fails isn't ended twice.
    hasBegunFrame = false;
    const XrFrameEndInfo end{.type = XR_TYPE_FRAME_END_INFO,
                             .displayTime = time,
                             .environmentBlendMode = XrEnvironmentBlendMode(blending),
                             .layerCount = std::uint32_t(layers.size()),
                             .layers = layers.data()};
    Check(xrEndFrame(session.get(), &end), "xrEndFrame");
}

void HeadsetSession::Show(const PaintEyes& paint) {
    if (!hasBegunFrame)
        return;
    const XrViewLocateInfo wanted{
        .type = XR_TYPE_VIEW_LOCATE_INFO, .viewConfigurationType = Views, .displayTime = time, .space = room};
    XrViewState known{.type = XR_TYPE_VIEW_STATE};
    XrView views[2]{{.type = XR_TYPE_VIEW}, {.type = XR_TYPE_VIEW}};
    std::uint32_t count = 0;
    Check(xrLocateViews(session.get(), &wanted, &known, 2, &count, views), "xrLocateViews");
    constexpr XrViewStateFlags needed =
        XR_VIEW_STATE_POSITION_VALID_BIT | XR_VIEW_STATE_ORIENTATION_VALID_BIT;
    // Painting needs a visible frame, both screens and a known place and direction of the eyes. If
    // one of them is missing, the frame is ended empty rather than painted from a wrong spot.
    if (!isSeen || screens.size() != 2 || (known.viewStateFlags & needed) != needed)
        return Skip();

    EyePicture pictures[2];
    XrCompositionLayerProjectionView shown[2];
    for (std::size_t eye = 0; eye < 2; ++eye) {
        const XrView& view = views[eye];
        EyeScreen& screen = *screens[eye];
        // The angles are in radians from the middle of the view, negative to the left and down.
        // Their tangents are the edges at 1 m: an angleLeft of -0.785, or -45 degrees, gives a
        // left of -1.
        pictures[eye] = {.texture = screen.Take(),
                         .width = screen.width,
                         .height = screen.height,
                         .position = ToVector(view.pose.position),
                         .rotation = ToQuaternion(view.pose.orientation),
                         .left = std::tan(view.fov.angleLeft),
                         .right = std::tan(view.fov.angleRight),
                         .bottom = std::tan(view.fov.angleDown),
                         .top = std::tan(view.fov.angleUp)};
        // Pose and field of view must be those the picture is painted with: the runtime relies on
        // them when it adjusts the picture to how the head has moved since.
        shown[eye] = {.type = XR_TYPE_COMPOSITION_LAYER_PROJECTION_VIEW,
                      .pose = view.pose,
                      .fov = view.fov,
                      .subImage = {.swapchain = screen.Pictures(),
                                   .imageRect = {.extent = {screen.width, screen.height}}}};
    }
    paint(pictures);
    // Both pictures have to be released before the frame that refers to them is ended.
    for (const auto& screen : screens)
        screen->Give();
    const XrCompositionLayerProjection layer{
        .type = XR_TYPE_COMPOSITION_LAYER_PROJECTION, .space = room, .viewCount = 2, .views = shown};
    EndFrame(std::array{HeaderOf(layer)});
    // Still pictures are kept only from one frame of them to the next. Once the game paints again
    // their layers are let go.
    quads.clear();
}

void HeadsetSession::Show(std::span<const StillPicture> stills) {
    if (!hasBegunFrame || !isSeen)
        return Skip();
    // Last frame's layers are set aside, and those still needed are taken back below. With A and B
    // before and B and C now, B is reused, C is made, and A goes when this method returns.
    const std::vector<std::shared_ptr<QuadLayer>> before = std::exchange(quads, {});
    std::vector<XrCompositionLayerQuad> layers;
    for (const StillPicture& still : stills) {
        const auto known =
            std::ranges::find(before, still.image, [](const auto& quad) { return quad->image; });
        quads.push_back(known != before.end() ? *known
                                              : std::make_shared<QuadLayer>(session.get(), still.image));
        layers.push_back(quads.back()->At(still, room));
    }
    // A loop of its own, because layers may move its elements while it grows, and pointers taken
    // earlier would then dangle.
    std::vector<const XrCompositionLayerBaseHeader*> headers;
    for (const XrCompositionLayerQuad& layer : layers)
        headers.push_back(HeaderOf(layer));
    EndFrame(headers);
}

bool HeadsetSession::IsShowing() const {
    // VISIBLE and FOCUSED are neighbours in the enumeration, 4 and 5. SYNCHRONIZED, 3, and
    // STOPPING, 6, fall outside.
    return isRunning && state >= XR_SESSION_STATE_VISIBLE && state <= XR_SESSION_STATE_FOCUSED;
}

void HeadsetSession::Read(Input& input) {
    Headset& headset = input.headset;
    headset.runtime = runtime;
    headset.model = model;
    headset.isShowing = IsShowing();
    headset.hasFocus = isRunning && state == XR_SESSION_STATE_FOCUSED;
    // True in a single Read. With a change at 1000, a frame for 990 leaves it waiting, and one for
    // 1001 reports and forgets it. While the game isn't showing, the report is put off.
    headset.wasRecentred = headset.isShowing && hasBegunFrame && recentredFrom && time >= *recentredFrom;
    if (headset.wasRecentred)
        recentredFrom.reset();
    if (isRunning)
        FollowWishes(headset);
    // OpenXR hands out the controllers' input only to a session in focus. One that is merely
    // visible, say behind the headset's menu, still gets poses below.
    if (headset.hasFocus)
        controllers->Read(input);
    else
        controllers->LetGo(input);
    if (headset.isShowing)
        ReadPoses(input);
    else
        LoseTrack(input);
}

// Only the mark is taken away: place and rotation stay at their last values, so nothing jumps to
// the origin.
void HeadsetSession::LoseTrack(Input& input) {
    for (const BodyPart part : {BodyPart::Head, BodyPart::LeftHand, BodyPart::RightHand}) {
        TrackedPose pose = input.Pose(part);
        pose.isTracked = false;
        input.SetPose(part, pose);
    }
}

// Without a begun frame there is no display time to predict for. Within a frame this can be called
// again after Read: the time stays the same, but the prediction can rest on newer measurements.
void HeadsetSession::ReadPoses(Input& input) const {
    if (!hasBegunFrame || !IsShowing())
        return;
    input.SetPose(BodyPart::Head, LocatePose(head, room, time, input.Pose(BodyPart::Head)));
    controllers->ReadPoses(input, room, time);
}

void HeadsetSession::Vibrate(Side side, float strength, float seconds, float frequency) const {
    if (isRunning)
        controllers->Vibrate(side, strength, seconds, frequency);
}

void HeadsetSession::FollowWishes(Headset& headset) {
    // Only upon a change, as new screens mean new swapchains for both eyes.
    if (headset.resolutionScale != scale)
        MakeScreens(scale = headset.resolutionScale);
    if (!hasRefreshRates)
        return;
    if (headset.possibleRefreshRates.empty()) {
        const auto list = Find<PFN_xrEnumerateDisplayRefreshRatesFB>("xrEnumerateDisplayRefreshRatesFB");
        std::uint32_t count = 0;
        Check(list(session.get(), 0, &count, nullptr), "xrEnumerateDisplayRefreshRatesFB");
        headset.possibleRefreshRates.resize(count);
        Check(list(session.get(), count, &count, headset.possibleRefreshRates.data()),
              "xrEnumerateDisplayRefreshRatesFB");
    }
    if (headset.wantedRefreshRate != refreshRate) {
        // Remembered even if the headset can't do it, so that a vain wish isn't checked anew each
        // time. With 72 and 90 possible, a wish for 120 is noted but not requested; a later one
        // for 90 is.
        refreshRate = headset.wantedRefreshRate;
        const auto request = Find<PFN_xrRequestDisplayRefreshRateFB>("xrRequestDisplayRefreshRateFB");
        // 0 is not in the list, but it is valid: it leaves the choice to the runtime.
        if (refreshRate == 0 || std::ranges::count(headset.possibleRefreshRates, refreshRate) > 0)
            Check(request(session.get(), refreshRate), "xrRequestDisplayRefreshRateFB");
    }
    // Asked in every Read, as the actual rate may differ from the wish or follow it later.
    Check(
        Find<PFN_xrGetDisplayRefreshRateFB>("xrGetDisplayRefreshRateFB")(session.get(), &headset.refreshRate),
        "xrGetDisplayRefreshRateFB");
}

void HeadsetSession::MakeScreens(float scale) {
    // The old screens go first, so that the graphics card needn't hold both sets at once.
    screens.clear();
    XrViewConfigurationView views[2]{{.type = XR_TYPE_VIEW_CONFIGURATION_VIEW},
                                     {.type = XR_TYPE_VIEW_CONFIGURATION_VIEW}};
    std::uint32_t count = 0;
    Check(xrEnumerateViewConfigurationViews(instance.get(), system, Views, 2, &count, views),
          "xrEnumerateViewConfigurationViews");
    const auto scaled = [&](std::uint32_t recommended, std::uint32_t most) {
        // With 2000 recommended and at most 2800, a scale of 1.5 gives 2800 instead of 3000, and a
        // scale of 0 gives 16, so a picture never has a size of 0.
        return int(std::clamp(float(recommended) * scale, 16.0f, float(most)));
    };
    // The views come in the same order as from xrLocateViews, so in Show one index fits both
    // screen and view.
    for (const XrViewConfigurationView& view : views)
        screens.push_back(std::make_unique<EyeScreen>(
            session.get(), scaled(view.recommendedImageRectWidth, view.maxImageRectWidth),
            scaled(view.recommendedImageRectHeight, view.maxImageRectHeight)));
}
