#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// The mode in which the players root out a hive: it chooses which of their bases stands, and which the
/// aliens go for. In other modes it does nothing.
class GameControllerConquer : public Component {
public:
    static void Describe(ClassOf<GameControllerConquer>& it);

    // Set by the scene or the map.
    /// The first is the aliens' main target.
    std::vector<Ref<SceneObject>> targets;
    /// Each has a view. Of several, one is drawn and the others go.
    std::vector<Ref<SceneObject>> possibleTargets;
    bool conquerDisableCorruptors = false;

    bool GetConquerDisableCorruptos(bool getDefault) const;

private:
    void OnFirstFrame() override;

    void ChooseTarget();
    void SetWavesTarget(int id);
    void OnGameStarted();

    bool hasTarget = false, hasBegun = false;
};
