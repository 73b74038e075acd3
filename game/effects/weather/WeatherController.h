/*
 * Offers three switches to the scene, each of which turns one weather object on or off. They do
 * not know of each other, so two weathers can be on at once.
 */
#pragma once

#include "engine/objects/SceneObject.h"

/// Three weathers, which the scene switches on and off.
class WeatherController : public Component {
public:
    static void Describe(ClassOf<WeatherController>& it) {
        it.Field("lightStorm", &WeatherController::lightStorm);
        it.Field("heavyStorm", &WeatherController::heavyStorm);
        it.Field("blizzard", &WeatherController::blizzard);
        it.Method("SwitchLightStorm", &WeatherController::SwitchLightStorm);
        it.Method("SwitchHeavyStorm", &WeatherController::SwitchHeavyStorm);
        it.Method("SwitchBlizzard", &WeatherController::SwitchBlizzard);
    }

    Ref<SceneObject> lightStorm, heavyStorm, blizzard;

    // Follows the reference without a check, as the two below do, so the scene has to set it.
    void SwitchLightStorm() { Flip(*lightStorm); }
    void SwitchHeavyStorm() { Flip(*heavyStorm); }
    void SwitchBlizzard() { Flip(*blizzard); }

private:
    // Goes by the object's own switch, not by whether a parent is off.
    static void Flip(SceneObject& weather) { weather.SetActive(!weather.IsActiveSelf()); }
};
