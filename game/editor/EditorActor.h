#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/models/ModelAsset.h"
#include "engine/objects/SceneObject.h"
#include "game/editor/MapThings.h"

/// A thing of the map on the `MapTable`. Players take it like any other. When they let go of it, it stands on
/// the ground below, or where the crosshair points.
class EditorActor : public Component {
public:
    static void Describe(ClassOf<EditorActor>& it);

    /// How things look that are no props.
    struct Look {
        /// "Prop", "WarpGate" and so on, or of places the list in which they are.
        std::string kind;
        ModelAsset model;
        /// On the table.
        float scale = 0.02f;

        static void Describe(ClassOf<Look>& it);
    };
    std::vector<Look> looks;

    /// As the map has it now.
    const MapThing& Thing() const { return thing; }

private:
    void OnNetworkCreated(const ValueList& data) override;

    void ShowLook();
    void OnDropped();
    std::optional<Vector3> GroundBelow() const;
    void StandOnGround();

    MapThing thing;
};
