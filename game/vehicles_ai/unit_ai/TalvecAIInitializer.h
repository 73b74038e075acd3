#pragma once

#include "engine/objects/SceneObject.h"

class TalvecAISystem;

/// Gets a unit's body ready, and takes it out of everybody's way when the unit dies.
class TalvecAIInitializer : public Component {
public:
    static void Describe(ClassOf<TalvecAIInitializer>&) {}

    void Initialize(TalvecAISystem& unit);
    void InitializeAIDeath(TalvecAISystem& unit);

private:
    void EnableRagdoll(const TalvecAISystem& unit);
};
