#include "engine/headset/QuadLayer.h"

#include <GL/gl.h>

#include "engine/headset/OpenXr.h"

QuadLayer::QuadLayer(XrSession session, std::shared_ptr<const Image> shown)
    : image(std::move(shown)), screen(session, image->Width(), image->Height()) {
    glBindTexture(GL_TEXTURE_2D, screen.Take());
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, screen.width, screen.height, GL_RGBA, GL_UNSIGNED_BYTE,
                    image->Pixels().data());
    screen.Give();
}

XrCompositionLayerQuad QuadLayer::At(const StillPicture& place, XrSpace room) const {
    return {
        .type = XR_TYPE_COMPOSITION_LAYER_QUAD,
        .layerFlags = XR_COMPOSITION_LAYER_BLEND_TEXTURE_SOURCE_ALPHA_BIT |
                      XR_COMPOSITION_LAYER_UNPREMULTIPLIED_ALPHA_BIT,
        .space = room,
        .eyeVisibility = XR_EYE_VISIBILITY_BOTH,
        .subImage = {.swapchain = screen.Pictures(), .imageRect = {.extent = {screen.width, screen.height}}},
        .pose = ToPose(place.position, place.rotation),
        .size = {place.size.x, place.size.y}};
}
