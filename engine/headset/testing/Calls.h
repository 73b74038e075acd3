#pragma once

#include <openxr/openxr.h>

#include <algorithm>
#include <array>
#include <functional>
#include <map>
#include <span>
#include <string>

#include "engine/headset/testing/TestRuntime.h"

// What the parts of the test runtime share.

using Calls = std::map<std::string, PFN_xrVoidFunction, std::less<>>;

template <class F>
Calls::value_type Call(const char* name, F* function) {
    return {name, reinterpret_cast<PFN_xrVoidFunction>(function)};
}

/// Frames, pictures and the session they belong to.
Calls FrameCalls();
/// Actions, and where head and hands are.
Calls HandCalls();
void ForgetActions();

XrResult Refuse(XrResult result, const std::string& fault);
/// Success, as long as there is a headset.
XrResult Alive();
bool HasFocus();
const std::string& TextOf(XrPath path);
XrPath PathTo(const std::string& text);
/// As seen from a room.
XrPosef HeadPose(XrSpace room);

/// A list as the library returns all of them: first its size is asked for, then its entries.
template <class T, class List>
XrResult Return(const List& list, std::uint32_t room, std::uint32_t* count, T* entries) {
    *count = std::uint32_t(std::size(list));
    if (room == 0)
        return XR_SUCCESS;
    if (room < *count)
        return XR_ERROR_SIZE_INSUFFICIENT;
    std::copy(std::begin(list), std::end(list), entries);
    return XR_SUCCESS;
}
