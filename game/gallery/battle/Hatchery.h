#pragma once

#include "engine/objects/SceneObject.h"

class AlienSpawner;
class Skirmish;

/// Keeps a nest in its place, without a match: it plants a bud, lets it grow, builds its sentinel and has it
/// bear the skirmish's troops that are bred. The master does all of that.
class Hatchery : public Component {
public:
    static void Describe(ClassOf<Hatchery>& it);

    Ref<Skirmish> skirmish;
    /// From the bud to the second level.
    float secondsToGrow = 30;

private:
    void OnFirstFrame() override;

    void Tend();
    void Plant();

    Ref<AlienSpawner> nest;
    float age = 0;
};
