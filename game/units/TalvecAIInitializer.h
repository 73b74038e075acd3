#pragma once

#include "engine/objects/SceneObject.h"

class TalvecAISystem;

/// Gets a unit's body ready, and takes it out of everybody's way when the unit dies.
class TalvecAIInitializer : public Component {
public:
    static void Describe(ClassOf<TalvecAIInitializer>&) {}

    void Initialize(TalvecAISystem& unit);
    /// For the copy of a unit that was there before this player came.
    void SkipBirth(TalvecAISystem& unit) const;
    void InitializeAIDeath(TalvecAISystem& unit);

private:
    void EnableRagdoll(const TalvecAISystem& unit);
};
