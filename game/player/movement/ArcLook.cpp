/*
 * Draws what the teleporter has decided, and decides nothing itself. Lines take their points,
 * width and colour from one call, while the markers stay as last placed until `HideSpot` or, for
 * the two highlights, the next `ShowSpot`.
 */
#include "game/player/movement/ArcLook.h"

#include "engine/effects/WorldLine.h"

namespace {

/// Keeps markers out of uneven ground.
constexpr float MarkerLift = 0.05f;
/// Keeps the far end of a long arc from thinning to nothing.
constexpr float WideningPerMetre = 0.7f;

}  // namespace

void ArcLook::Describe(ClassOf<ArcLook>& it) {
    it.Field("lines", &ArcLook::lines);
    it.Field("goodSpotCol", &ArcLook::goodSpotCol);
    it.Field("badSpotCol", &ArcLook::badSpotCol);
    it.Field("jetPackCol", &ArcLook::jetPackCol);
    it.Field("teleportHighlight", &ArcLook::teleportHighlight);
    it.Field("pickupHighlight", &ArcLook::pickupHighlight);
    it.Field("roomShape", &ArcLook::roomShape);
}

void ArcLook::ShowLine(const std::vector<Vector3>& points, Verdict verdict) const {
    const float reach = points.empty() ? 0 : Distance(points.front(), points.back());
    for (const Ref<WorldLine>& line : lines) {
        line->points = points;
        // Measured straight from end to end, not along the arc: with 10 m between them, the far
        // end is 8 times as wide as the start.
        line->endWidth = line->startWidth * (1 + reach * WideningPerMetre);
        line->colour = verdict == Verdict::Bad       ? badSpotCol
                       : verdict == Verdict::JetPack ? jetPackCol
                                                     : goodSpotCol;
    }
}

void ArcLook::ShowSpot(Vector3 point, Vector3 normal, Vector3 gaze, Verdict verdict) const {
    const Ref<SceneObject> marker =
        verdict == Verdict::Item && pickupHighlight ? pickupHighlight : teleportHighlight;
    // Hides the other marker as well, since the aim may pass from an item to a landing spot
    // without `HideSpot` in between.
    for (const Ref<SceneObject>& one : {teleportHighlight, pickupHighlight})
        if (one)
            one->SetActive(one == marker);
    // The rightmost turn applies first: the marker faces the level gaze, and is then tilted onto
    // the slope.
    if (marker)
        marker->transform.SetPlace(point + normal * MarkerLift,
                                   Quaternion::FromTo(Vector3::Up, normal) * Quaternion::Look(gaze.Flat()));
}

void ArcLook::ShowRoom(Vector3 middle, Quaternion rotation) const {
    if (!roomShape)
        return;
    roomShape->SetActive(true);
    roomShape->transform.SetPlace(middle + Vector3::Up * MarkerLift, rotation);
}

void ArcLook::HideSpot() const {
    for (const Ref<SceneObject>& one : {teleportHighlight, pickupHighlight, roomShape})
        if (one)
            one->SetActive(false);
}
