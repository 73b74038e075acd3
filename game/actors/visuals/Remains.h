#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

/// What is left of a destroyed thing, or of somebody: it lies for a while, burns away, and is gone.
class Remains : public Component {
public:
    static void Describe(ClassOf<Remains>& it);

    /// Until it begins to go; with 0 it stays.
    float seconds = 8;

    /// Switched on when the blast covers it, and when the blast itself has turned into smoke.
    Ref<SceneObject> hulk, smoke;
    static constexpr float SecondsUntilCovered = 0.25f;
    /// For who has hidden the thing itself already.
    void ShowHulk() {
        if (hulk)
            hulk->SetActive(true);
    }

    /// On this peer: all that lie where something is being built go at once.
    static void ClearAway(Vector3 site);
    /// The model of a dead unit, which will be taken away, stays where it fell. Of many the first go early.
    static void Leave(SceneObject& body, const Sound& burning);

private:
    void OnFirstFrame() override;
    void ShowSmoke() { smoke->SetActive(true); }
    void BurnAway();

    float burnSeconds = 1.5f;
    bool isCorpse = false;
    Sound burnSound;
    /// In game time.
    double leftAt = 0;
    bool isGoing = false;
};
