#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class MineralSource;

/// Lets a nest mine the deposits around it for the `Overmind`, one after the other. Every peer knows which
/// they are; only the deposit's owner takes from it.
class SpawnerMineralExtractor : public Component {
public:
    static void Describe(ClassOf<SpawnerMineralExtractor>& it);

    // Set by the template.
    /// Minerals a second.
    int extractionSpeed = 1;
    float extractionRadius = 4;

    /// Those that had minerals when it last looked.
    std::vector<Ref<MineralSource>> availableSources;

    /// Also anew, when its radius has grown. It goes on while the nest lives and a deposit has anything.
    void StartExtraction();

private:
    bool FindMineralSource();
    void ExtractMinerals();
};
