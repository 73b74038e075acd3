#pragma once

#include <optional>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/scenery/Material.h"
#include "game/foundation/tables/StructuresConfiguration.h"

class SpawnBlockedController;
class VRRemoteInteractor;
struct Hit;

/// Carries the ghost of what a player is about to build, for all to see, and in the end builds it.
class Materializer : public Component {
public:
    static void Describe(ClassOf<Materializer>& it);

    /// What the ghost wears.
    MaterialAsset validPositionMaterial, outOfRangeMaterial;

    /// This player has built something: the `id` of its row in the table, and the thing.
    static inline PerGame<Event<int, Ref<SceneObject>>> Built;

    /// On the builder's copy only.
    std::optional<StructureData> selected;
    Ref<SceneObject> previs;
    bool inRange = true;

    /// The player is dead, and may build this only after the return.
    static bool HasToWaitForReturn(const StructureData& structure);
    /// None outside of matches, and while this has to wait.
    static Ref<Materializer> Begin(const StructureData& structure);
    /// With nothing built.
    void End();

    /// The wheel, the stick or the roll of the tool turns it.
    void MoveTo(Vector3 point, const VRRemoteInteractor& tool);
    /// Until it is moved again.
    void Hide();
    void ChangeMaterial(bool isInRange);
    /// Lights the zone that forbids building there, if it is one.
    void ShowZoneOf(const std::optional<Hit>& hit);

    /// Pays, builds where the ghost stands, and ends.
    void MaterializeStructure();

private:
    void OnCreated() override;

    void DressGhost() const;
    float Heading(const VRRemoteInteractor& tool);
    /// None unless the caller owns it.
    static Ref<SceneObject> CallersObject(int viewId);
    void SetAsChild(int viewId);
    void MaterializeStructureNetwork(int viewId, int teamId);

    Ref<SpawnBlockedController> spawnBlocked;
    /// In degrees.
    float heading = 0;
    std::optional<float> firstRoll;
};
