#pragma once

#include "engine/objects/SceneObject.h"

/// A deposit of minerals; every peer sees the same amount. Its collider is on the layer "Minerals".
class MineralSource : public Component {
public:
    static void Describe(ClassOf<MineralSource>& it);

    /// Its looks: above half, down to the last, and empty.
    Ref<SceneObject> mineralsFull, mineralsHalf, mineralsEmpty;
    int currentResources = 100;
    /// What it had at its first frame.
    int maxResources = 0;

    /// The nearest that reaches within `radius` of a place and isn't empty; may be none.
    static Ref<MineralSource> Near(Vector3 place, float radius);

    /// Returns how many it can give. They are taken only when its owner asks.
    int ExtractResources(int wanted);

private:
    void OnFirstFrame() override;

    void TellNewcomer(int player);
    void NetworkExtractMinerals(int extracted);
    void NetworkSetMinerals(int left, int atFirst);
    void ShowAmount() const;
};
