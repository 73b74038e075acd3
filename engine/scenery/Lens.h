#pragma once

/// How a camera looks: along its forward axis.
struct Lens {
    float fieldOfView = 60;  // degrees from bottom to top
    float nearest = 0.05f;
    float farthest = 1000;
};
