#pragma once

#include <memory>
#include <vector>

#include "engine/classes/ClassOf.h"
#include "engine/objects/Component.h"

struct Star {
    /// In a star field, its direction.
    Vector3 place;
    /// Its alpha is the brightness: 1 can well be seen, and most are far below.
    Colour colour;
};

/// Stars behind everything, endlessly far away. They turn with the object, and crowd into a band around its
/// up axis.
class StarField : public Component {
public:
    static void Describe(ClassOf<StarField>& it);

    // Read when the stars are first asked for.
    int count = 100000;
    int seed = 1;
    /// The share of them that lies in the band.
    float band = 0.55f;

    float brightness = 1;
    /// They fade out over so many degrees above the horizon; with 0 they are all around, as in space.
    float haze = 0;

    /// The same list until another is set.
    const std::shared_ptr<const std::vector<Star>>& Stars();
    /// Others than those from the seed.
    void SetStars(std::vector<Star> others);

private:
    std::shared_ptr<const std::vector<Star>> stars;
};
