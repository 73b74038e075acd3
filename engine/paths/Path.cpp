/*
 * Adds up the stretches between corners; fewer than two give 0.
 */
#include "engine/paths/Path.h"

float Path::Length() const {
    float length = 0;
    for (std::size_t i = 1; i < corners.size(); ++i)
        length += Distance(corners[i - 1], corners[i]);
    return length;
}
