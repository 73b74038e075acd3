#pragma once

#include <string>
#include <vector>

#include "engine/effects/Globe.h"
#include "engine/objects/SceneObject.h"
#include "engine/scenery/Drawn.h"

class GalaxyPlanetMissionController;
struct GalaxyMissionInfo;
struct GalaxyPlanet;

/// A planet on the board, as one sees it. All that it looks like is in its template.
class GalaxyPlanetController : public Component {
public:
    static void Describe(ClassOf<GalaxyPlanetController>& it);

    /// What it is to the player.
    enum class State { Held, Contested, Open, Enemy, Locked };

    // ---- Set by the template

    /// All that floats above the board; it takes the size of the planet's look.
    Ref<SceneObject> body;
    Ref<Globe> planetMesh;
    /// Two rings around it that show only our share and theirs, from the top to the right and to the left,
    /// and what marks where they meet.
    Ref<Drawn> disputeProgress, enemyProgress;
    Ref<SceneObject> border;
    struct Look : GlobeLook {
        /// Of a planet, or of a biome.
        std::string name;
        float size = 1;

        static void Describe(ClassOf<Look>& it);
    };
    /// The first with its own name, else the first with that of its biome.
    std::vector<Look> looks;
    /// Of its children, the one that is called as the state is shown.
    Ref<SceneObject> states;
    /// They are there while the planet is contested, and while it is attacked.
    Ref<SceneObject> destroyer, alienShip;
    /// Where they are, and how large, beside a planet that is alone with the player.
    Ref<SceneObject> destroyerZoomIn, alienZoomIn;
    /// Degrees a second while it is pointed at.
    float spin = 12;
    /// A template, which marks one mission.
    Ref<SceneObject> missionPrefab;
    /// Their parent, which turns with the globe.
    Ref<SceneObject> missions;

    void InitPlanet(const GalaxyPlanet& planet);
    void SetState(State state);
    void ShowAttack(bool isAttacked);
    void SetHighlighted(bool isOne) { isHighlighted = isOne; }
    /// From 0, on the board, to 1, alone with the player: there it has no ground, ships keep beside it, and
    /// its missions are seen.
    void ShowZoom(float share);
    void ShowPlanetMissions(const std::vector<GalaxyMissionInfo>& infos);
    /// Turns this one to the player; -1 is none.
    void HighLightMission(int index);

private:
    void OnCreated() override;
    void OnFrame() override;

    struct Berth {
        Vector3 position, scale;
    };
    static Berth BerthOf(const Ref<SceneObject>& ship);
    void TurnToPlayer(const Transform& mission);

    Vector3 ownScale;
    /// With the size of its look.
    Vector3 fullScale;
    /// From 0 to 1, while it is pointed at.
    float swollen = 0;
    Berth destroyerBerth, alienBerth;
    bool isHighlighted = false;
    std::vector<Ref<GalaxyPlanetMissionController>> missionList;
    Ref<GalaxyPlanetMissionController> highLightedMission;
};
