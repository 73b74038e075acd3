#pragma once

#include <array>
#include <vector>

#include "engine/look/Sight.h"

/// What matters to a picture: what may be in it, and what stands beside it but may throw a shadow into it.
/// Things are balls to it.
class Purview {
public:
    /// The sight must outlive this.
    explicit Purview(const Sight& sight);

    const Sight& sight;

    bool Sees(Vector3 centre, float radius) const;
    /// Whether a shadow of it may fall on anything that is near enough to show shadows.
    bool SeesShadowOf(Vector3 centre, float radius) const;
    bool Needs(Vector3 centre, float radius, bool castsShadows) const {
        return Sees(centre, radius) || (castsShadows && SeesShadowOf(centre, radius));
    }

    /// Beside the sun, these throw shadows.
    struct Spot {
        Vector3 place;
        float range = 0;
    };
    std::vector<Spot> spots;

private:
    struct Ball {
        Vector3 centre;
        float radius = 0;
    };
    /// Whether any of a ball that turns into another one may be in the picture, and not beyond that reach.
    bool Sees(const Ball& from, const Ball& to, float reach) const;

    struct Edge {
        Vector3 outward;
        float place = 0;
    };
    std::array<Edge, 5> edges;
    float shadowReach;
};
