#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

class TalvecAISystem;

/// The mind of a larva: it crawls to where the `Overmind` wants a nest, and becomes one. The master decides.
class WormController : public Component {
public:
    static void Describe(ClassOf<WormController>& it);

    Sound burrowSound;
    /// Over it, where players count the nests that are left.
    Ref<SceneObject> sign;

    /// A master who doesn't know it asks anew.
    Ref<SceneObject> bestDestination;

private:
    void OnFirstFrame() override;

    /// To this player, also when they have just joined.
    void WarnOfIt();
    void Check();
    void FindBestDestination();
    void SetBestDestinationNetworked(Vector3 destination, int viewId);
    void SpawnSpawner();
    void BurrowNetworked();
    void Vanish();

    Ref<TalvecAISystem> talvecComponent;
};
