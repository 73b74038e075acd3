#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

class TalvecAISystem;

/// Keeps armies of real units at full strength, and sends each to its goal. The master creates them; where
/// there is no room, it opens one of its own.
class Skirmish : public Component {
public:
    static void Describe(ClassOf<Skirmish>& it);

    struct Troop {
        /// The name of a template.
        std::string unit;
        int count = 1;
        /// Seen from this object.
        Vector3 start, goal;

        static void Describe(ClassOf<Troop>& it);
    };

    std::vector<Troop> troops;
    /// They start, and aim, anywhere within so many metres of their points.
    Vector3 spread{12, 0, 4};
    bool replacesTheDead = true;

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnDestroyed() override;

    /// False where there is no ground yet.
    bool Recruit(int troop);
    void Enlist(int unitId, int troop, Vector3 goal);
    Vector3 Near(Vector3 point) const;

    /// Of each troop, all that have ever joined it and aren't known to be dead.
    std::vector<std::vector<Ref<TalvecAISystem>>> ranks;
    std::vector<int> recruited;
    bool hasOpenedRoom = false;
};
