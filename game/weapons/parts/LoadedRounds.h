#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// Shows as many rounds in the gun beside it as that has left. The other players always see it full.
class LoadedRounds : public Component {
public:
    static void Describe(ClassOf<LoadedRounds>& it);

    std::vector<Ref<SceneObject>> rounds;

private:
    void OnFrame() override;
};
