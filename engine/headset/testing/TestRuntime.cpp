#include "engine/headset/testing/TestRuntime.h"

#include <cstring>

#include "engine/headset/testing/Calls.h"

namespace {

std::vector<std::string> paths;

XrResult EnumerateExtensions(const char*, std::uint32_t room, std::uint32_t* count,
                             XrExtensionProperties* entries) {
    const XrExtensionProperties all[] = {
        {XR_TYPE_EXTENSION_PROPERTIES, nullptr, "XR_KHR_opengl_enable", 1},
        {XR_TYPE_EXTENSION_PROPERTIES, nullptr, XR_FB_DISPLAY_REFRESH_RATE_EXTENSION_NAME, 1}};
    return Return(all, room, count, entries);
}

XrResult CreateInstance(const XrInstanceCreateInfo*, XrInstance* instance) {
    *instance = reinterpret_cast<XrInstance>(1);
    return XR_SUCCESS;
}

XrResult DestroyInstance(XrInstance) {
    ForgetActions();
    return XR_SUCCESS;
}

XrResult GetInstanceProperties(XrInstance, XrInstanceProperties* properties) {
    std::strcpy(properties->runtimeName, "Test runtime");
    return XR_SUCCESS;
}

XrResult GetSystem(XrInstance, const XrSystemGetInfo*, XrSystemId* system) {
    *system = 1;
    return TestRuntime::Get().isThere ? XR_SUCCESS : XR_ERROR_FORM_FACTOR_UNAVAILABLE;
}

XrResult GetSystemProperties(XrInstance, XrSystemId, XrSystemProperties* properties) {
    std::strcpy(properties->systemName, "Test headset");
    return XR_SUCCESS;
}

XrResult EnumerateBlendModes(XrInstance, XrSystemId, XrViewConfigurationType, std::uint32_t room,
                             std::uint32_t* count, XrEnvironmentBlendMode* entries) {
    // Headsets with cameras put the real room first.
    const XrEnvironmentBlendMode all[] = {XR_ENVIRONMENT_BLEND_MODE_ALPHA_BLEND,
                                          XR_ENVIRONMENT_BLEND_MODE_OPAQUE};
    return Return(all, room, count, entries);
}

XrResult StringToPath(XrInstance, const char* text, XrPath* path) {
    *path = PathTo(text);
    return XR_SUCCESS;
}

XrResult PathToString(XrInstance, XrPath path, std::uint32_t room, std::uint32_t* count, char* text) {
    // The end counts too.
    const std::string& all = TextOf(path);
    return Return(std::span(all.c_str(), all.size() + 1), room, count, text);
}

XrResult GetCall(XrInstance, const char* name, PFN_xrVoidFunction* function) {
    static const Calls calls = [] {
        Calls all{
            Call("xrGetInstanceProcAddr", GetCall),
            Call("xrEnumerateInstanceExtensionProperties", EnumerateExtensions),
            Call("xrCreateInstance", CreateInstance),
            Call("xrDestroyInstance", DestroyInstance),
            Call("xrGetInstanceProperties", GetInstanceProperties),
            Call("xrGetSystem", GetSystem),
            Call("xrGetSystemProperties", GetSystemProperties),
            Call("xrEnumerateEnvironmentBlendModes", EnumerateBlendModes),
            Call("xrStringToPath", StringToPath),
            Call("xrPathToString", PathToString),
        };
        all.merge(FrameCalls());
        all.merge(HandCalls());
        return all;
    }();
    const auto found = calls.find(name);
    *function = found == calls.end() ? nullptr : found->second;
    return *function ? XR_SUCCESS : XR_ERROR_FUNCTION_UNSUPPORTED;
}

/// How the library asks a plug-in for its calls. It has no header for this.
struct Request {
    int kind;
    std::uint32_t version;
    std::size_t size;
    std::uint32_t interfaceVersion;
    XrVersion apiVersion;
    PFN_xrGetInstanceProcAddr getCall;
};

}  // namespace

extern "C" XrResult xrNegotiateLoaderRuntimeInterface(const void*, Request* request) {
    request->interfaceVersion = 1;
    request->apiVersion = XR_MAKE_VERSION(1, 0, 0);
    request->getCall = GetCall;
    return XR_SUCCESS;
}

TestRuntime& TestRuntime::Get() {
    static TestRuntime runtime;
    return runtime;
}

XrResult Refuse(XrResult result, const std::string& fault) {
    TestRuntime::Get().faults.push_back(fault);
    return result;
}

XrResult Alive() {
    return TestRuntime::Get().isThere ? XR_SUCCESS : XR_ERROR_SESSION_LOST;
}

const std::string& TextOf(XrPath path) {
    return paths.at(path - 1);
}

XrPath PathTo(const std::string& text) {
    auto found = std::ranges::find(paths, text);
    if (found == paths.end())
        found = paths.insert(found, text);
    return XrPath(found - paths.begin()) + 1;
}
