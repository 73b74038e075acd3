#pragma once

#include <future>

#include "engine/PerGame.h"
#include "engine/data/Image.h"

class Camera;

/// Takes pictures that may come some frames later, so that the game never waits for the card to draw them.
class LatePictures {
public:
    /// What the camera sees at this moment, as `Camera::Picture` has it.
    virtual std::future<Image> Expose(const Camera& camera, int width, int height) = 0;

    /// Null where nothing is drawn.
    static inline PerGame<LatePictures*> instance{nullptr};

protected:
    ~LatePictures() = default;
};
