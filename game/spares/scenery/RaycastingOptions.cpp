/*
 * Turns the settings of a search for a surface into the values that a `Decal` works with. `Teach`
 * is given how far down the first ray the decal lies, and combines that with the range and the
 * mode for loose corners.
 */
#include "game/spares/scenery/RaycastingOptions.h"

#include "engine/effects/Decal.h"

void RaycastingOptions::Describe(ClassOf<RaycastingOptions>& it) {
    it.Field("layersToCastAgainst", &RaycastingOptions::layersToCastAgainst);
    it.Field("raycastAgainstTriggers", &RaycastingOptions::raycastAgainstTriggers);
    it.Field("initialRaycastDistance", &RaycastingOptions::initialRaycastDistance);
    it.Field("hoverIfInitialRaycastFails", &RaycastingOptions::hoverIfInitialRaycastFails);
    it.Field("decalMinRange", &RaycastingOptions::decalMinRange);
    it.Field("decalMaxRange", &RaycastingOptions::decalMaxRange);
    it.Field("unplacedTriangleMode", &RaycastingOptions::unplacedTriangleMode);
    it.Field("localCastDirection", &RaycastingOptions::localCastDirection);
    it.Field("castDirection", &RaycastingOptions::castDirection);
}

void RaycastingOptions::Teach(Decal& decal, float distance) const {
    using enum UnplacedTriangleModes;
    const UnplacedTriangleModes mode = unplacedTriangleMode;
    // Counted from the point where the decal lies. `hoverAtMaxDistance` adds what is left of the
    // first ray: with the defaults and a distance of 100 that makes 12 + 300 - 100 = 212, where
    // other modes have 12.
    const float behind = decalMaxRange + (mode == hoverAtMaxDistance ? initialRaycastDistance - distance : 0);
    decal.deeper = behind - decalMinRange;
    decal.edge = mode == removeTriangle    ? Decal::Edge::Fades
                 : mode == hideEntireDecal ? Decal::Edge::Refuses
                                           : Decal::Edge::Hovers;
    // The order of the enum counts here: its last two modes hover at the far end. Up is negative,
    // as it lies before the point, and `hoverAtMidDistance` gets 0, the point itself.
    decal.hoversAt = mode == hoverAtUpDistance ? -decalMinRange : mode >= hoverAtDownDistance ? behind : 0;
}
