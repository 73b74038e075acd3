#pragma once

#include "engine/objects/SceneObject.h"

/// A battery far off that fires at the sky by a timetable. It hurts nobody, and every peer plays its own.
class K2Cannons : public Component {
public:
    static void Describe(ClassOf<K2Cannons>& it);

    /// Seconds until the first volley, and between two.
    float initialShotTimer = 4, recurrentShotTimer = 11;
    float initialLaserShotTimer = 8, recurrentLaserShotTimer = 17;
    Ref<SceneObject> cannonLight;
    /// Each is shown for six seconds.
    std::vector<Ref<SceneObject>> shotVFX, laserVFX;
    /// Of several, the last is never aimed at.
    std::vector<Ref<SceneObject>> laserTargets;

private:
    void OnFirstFrame() override;

    void FireCannons();
    void StopLight() { cannonLight->SetActive(false); }
    void StopCannons();
    void FireLasers();
    void StopLasers();
};
