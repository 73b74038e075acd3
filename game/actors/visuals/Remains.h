#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

class Model;

/// What is left of a destroyed thing, or of somebody: it lies for a while, burns away, and is gone.
class Remains : public Component {
public:
    static void Describe(ClassOf<Remains>& it);

    /// Until it begins to go; with 0 it stays.
    float seconds = 8;

    /// What stays standing, and what is switched on when the blast has turned into smoke.
    Ref<SceneObject> hulk, smoke;
    /// For the hulk of what is hidden just now: it begins in the same place, pose and paint, and chars and
    /// collapses from there.
    void Follow(const SceneObject& whole);

    /// On this peer: all that lie where something is being built go at once.
    static void ClearAway(Vector3 site);
    /// The model of a dead unit, which will be taken away, stays where it fell. Of many the first go early,
    /// and large ones last.
    static void Leave(SceneObject& body, const Sound& burning, bool isLarge);

private:
    void OnFirstFrame() override;
    void Collapse(const Model& whole);
    void ShowSmoke() { smoke->SetActive(true); }
    void BurnAway();

    float burnSeconds = 1.5f;
    bool isCorpse = false, isLarge = false;
    Sound burnSound;
    /// In game time.
    double leftAt = 0;
    bool isGoing = false;
};
