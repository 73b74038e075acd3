#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// Tells a player once, at the moment when it first helps: how to throw a shield, why the launcher stays
/// empty, what heals, how to take several units along or leave them at the base, and that a hoard of minerals
/// can be spent. It keeps silent while the player commands from above or has another hint to read, and about
/// what they have found out alone. What can wait comes between two fights.
class OneTimeTips : public Component {
public:
    static void Describe(ClassOf<OneTimeTips>& it);

    struct Tip {
        /// One of the `OnBoardingManager`, which remembers it.
        int lesson = 0;
        /// What is shown; for a headset there may be another.
        Ref<SceneObject> line, inHeadset;

        static void Describe(ClassOf<Tip>& it);
    };
    /// The first that applies is told first.
    std::vector<Tip> tips;
    /// The hint that names the place where the player is needed. Tips may come below it, since it stays for
    /// as long as one is elsewhere.
    Ref<SceneObject> errand;

private:
    void OnFirstFrame() override;
    void OnLateFrame() override;

    const Tip* Due() const;
    bool IsOtherHintShown() const;

    /// Or the last one that was.
    const Tip* shown = nullptr;
    float secondsShown = 0;
};
