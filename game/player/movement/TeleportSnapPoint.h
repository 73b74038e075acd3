#pragma once

#include "engine/objects/SceneObject.h"

class Drawn;

/// A place that the arc locks onto: the top of a tower, the seat of a vehicle. It belongs beside a capsule
/// collider, which the arc meets and whose radius is its area.
class TeleportSnapPoint : public Component {
public:
    static void Describe(ClassOf<TeleportSnapPoint>& it);

    /// Where the player lands, and where the arc is drawn to if that is elsewhere.
    Ref<SceneObject> teleportPoint, teleportSnapPoint;
    /// Who may use it; below an actor, the team that this had at the start.
    int Team = 0;
    bool NeutralStructure = false;
    /// Then it serves the owner of the vehicle alone.
    bool isVehicle = false;
    Ref<SceneObject> vehicle;
    /// One arrives on the ground beside its actor, and not on it.
    bool isBeside = false;

    /// Shown while it is offered, and while it is chosen.
    Ref<SceneObject> mesh, teleportEffect;
    Ref<Drawn> meshTube;
    Colour normalColor, selectedColor;

    /// For this player.
    bool IsValidPoint() const;
    bool HasPlayerInside() const;
    /// A deck or a seat, from which no stick leads down.
    bool IsPerch() const;
    /// Somewhere beside it while another player stands there.
    Vector3 GetTeleportPoint() const;
    Vector3 GetTeleportSnapPoint() const;

    void Hover();
    void HoverOff();
    void Select();
    void UnSelect();
    /// For good.
    void DisablePoint() { isDisabled = true; }

private:
    void OnFirstFrame() override;

    float Radius() const;

    bool isDisabled = false;
};
