#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

class List;
class Selector;
class Slider;

/// The editor's page for all that is around the land: sky, horizon, fog, light and music. It only changes the
/// record, and shows what that says.
class SkyPage : public Component {
public:
    static void Describe(ClassOf<SkyPage>& it);

    /// A choice of a selector: the key of its title, and what the record says.
    struct Choice {
        std::string title, value;

        static void Describe(ClassOf<Choice>& it);
    };

    // ---- Set by the template
    Ref<List> skies;
    Ref<Selector> horizon, fog, shadows, calmMusic, combatMusic;
    Ref<Slider> horizonWidth, horizonHeight, sun, ambient;
    std::vector<Choice> horizons, fogs, shadowKinds, calmTracks, combatTracks;

    /// As the map's sky has it.
    void ResetLight();

private:
    void OnCreated() override;
    void OnEnabled() override;

    void Show(const std::string& part);
    void ShowTitles();
    std::string TrackOf(const std::string& music) const;

    void SetSky(int number);
    void SetHorizon(int index);
    void SetHorizonScale(float);
    void SetFog(int index);
    void SetShadows(int index);
    void SetSun(float value);
    void SetAmbient(float value);
    void SetCalmMusic(int index);
    void SetCombatMusic(int index);
};
