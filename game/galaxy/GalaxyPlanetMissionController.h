#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/panels/Text.h"

struct GalaxyMissionInfo;

/// Marks a mission on the planet that is alone with the player: a spot on its ground, and a sign above that
/// with what it is about. One that is won has a tick.
class GalaxyPlanetMissionController : public Component {
public:
    static void Describe(ClassOf<GalaxyPlanetMissionController>& it);

    // Set by the template.
    Ref<SceneObject> sign, tick;
    Ref<Text> spot, edge, face, mode;

    void Setup(const GalaxyMissionInfo& info);
    /// It is the one that the page tells of.
    void Select(bool isOne);

private:
    void OnCreated() override { size = sign->transform.LocalScale(); }
    void OnLateFrame() override;

    Vector3 size;
    bool isWon = false, isChosen = false;
};
