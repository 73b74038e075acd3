#pragma once

#include <unordered_map>
#include <vector>

#include "engine/PerGame.h"
#include "game/editor/draft/MapThings.h"
#include "game/world/map/MapObjects.h"

/// The land of the map that is edited as players will find it, below and around its makers: ground, sky,
/// horizon, light and music. It follows the `MapDraft` and the `GroundDraft`, so all see and hear what one of
/// them has chosen.
class LandAround : public MapObjects {
public:
    static void Describe(ClassOf<LandAround>& it);

    /// None outside of the editor.
    static inline Instance<LandAround> instance;

    /// What lies on the table, as it is now; in the place of what was here before. That takes some frames.
    void PlaceThings(const std::vector<MapThing>& things);
    bool HasPlacedAll() const { return coming.empty(); }

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;

    void Show();
    void ShowGround();
    void ShowShadows();
    void ShowLight();
    void Follow(const std::string& part);
    void NoteGround() { groundChanged = true; }
    void PlayCalmMusic();
    void PlaceSome();

    /// By what they are and where; so only what has changed since is made anew.
    std::unordered_map<std::size_t, Ref<SceneObject>> placed;
    std::vector<WorldActor> coming;
    /// Of the scene, for maps that leave it.
    float usualSun = 1;
    /// It is large, so it waits until nobody has touched the table for a moment.
    bool groundChanged = false;
    float quiet = 0;
};
