#pragma once

#include "engine/maths/Colour.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

class Drawn;

/// The ship that fetches the players at the end of Survival. Its object stands where it lands; the hull comes
/// down by time on every peer, and then opens for boarding.
class ExtractionShipController : public Component {
public:
    static void Describe(ClassOf<ExtractionShipController>& it);

    // ---- Set by the template

    Ref<SceneObject> hull;
    /// Where the hull sets out, seen from where it lands.
    Vector3 approach{0, 70, -160};
    float arrivalSeconds = 10;
    /// Where it takes its passengers, seen from there too. Through the open door they see what they leave, so
    /// nothing should stand close before that.
    Vector3 lookout{0, 52, -120};
    /// Holds the slots: a marker for each player.
    Ref<SceneObject> slotsVisualizer;
    std::vector<Ref<Drawn>> slots;
    Colour busySlot, emptySlot;

    bool IsBoarding() const { return isBoarding; }
    float SecondsToLand() const { return arrivalSeconds - flown; }
    /// Each peer counts its flight for itself, and may be a moment behind the others.
    bool HasAsGoodAsLanded() const { return flown > arrivalSeconds - 1; }
    void EnableShipBoarding();
    /// Takes this player along to the `lookout`.
    void TakeOff();
    /// One for each player, of which so many are lit.
    void ShowSlots(int players, int present) const;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void ShowApproach() const;
    Routine FlyAway();
    /// The jets blow the player out from below the hull, which is no obstacle until it has happened.
    void BlowAside() const;
    void SetArrivalNetworked(float seconds);

    float flown = 0;
    bool isBoarding = false, isLeaving = false;
};
