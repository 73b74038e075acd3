#pragma once

#include <memory>

#include "engine/headset/EyeScreen.h"
#include "engine/headset/StillPicture.h"

struct XrCompositionLayerQuad;
struct XrSpace_T;

/// The image of a `StillPicture` as the headset has it; it is handed over once.
class QuadLayer {
public:
    QuadLayer(XrSession_T* session, std::shared_ptr<const Image> image);

    const std::shared_ptr<const Image> image;

    XrCompositionLayerQuad At(const StillPicture& place, XrSpace_T* room) const;

private:
    EyeScreen screen;
};
