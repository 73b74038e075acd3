#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class WorldLine;

/// Shows where an `ArcTeleporter` aims: the line, and the markers at its end. Its object is active while the
/// arc is open.
class ArcLook : public Component {
public:
    static void Describe(ClassOf<ArcLook>& it);

    enum class Verdict { Good, Item, JetPack, Bad };

    /// All of them follow the arc, and take its colour; they widen from their `startWidth` on.
    std::vector<Ref<WorldLine>> lines;
    Colour goodSpotCol{0, 0.6f, 1, 0.2f}, badSpotCol{0.8f, 0, 0, 0.2f}, jetPackCol{0.8f, 0, 0, 0.2f};
    /// Lies on the landing spot, its forward axis the way that the player will look.
    Ref<SceneObject> teleportHighlight;
    /// If set, it stands in for that at an item.
    Ref<SceneObject> pickupHighlight;
    /// If set, the outline of the player's room as it will lie.
    Ref<SceneObject> roomShape;

    void ShowLine(const std::vector<Vector3>& points, Verdict verdict) const;
    void ShowSpot(Vector3 point, Vector3 normal, Vector3 gaze, Verdict verdict) const;
    void ShowRoom(Vector3 middle, Quaternion rotation) const;
    void HideSpot() const;
};
