#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/scenery/Drawn.h"

struct GalaxyPlanet;

/// A planet on the board, as one sees it. All that it looks like is in its template.
class GalaxyPlanetController : public Component {
public:
    static void Describe(ClassOf<GalaxyPlanetController>& it);

    /// What it is to the player.
    enum class State { Held, Contested, Open, Enemy, Locked };

    // ---- Set by the template

    Ref<Drawn> planetMesh;
    struct Look {
        /// Of a planet, or of a biome.
        std::string name;
        MaterialAsset material;

        static void Describe(ClassOf<Look>& it);
    };
    /// The first with its own name, else the first with that of its biome.
    std::vector<Look> looks;
    /// Of its children, the one that is called as the state is shown.
    Ref<SceneObject> states;
    /// Is there while the planet is contested, and while it is attacked.
    Ref<SceneObject> destroyer, alienShip;
    /// Degrees a second while it is pointed at or chosen.
    float spin = 12;

    void InitPlanet(const GalaxyPlanet& planet);
    void SetState(State state);
    void ShowAttack(bool isAttacked);
    void SetHighlighted(bool isOne) { isHighlighted = isOne; }

private:
    void OnFrame() override;

    bool isHighlighted = false;
};
