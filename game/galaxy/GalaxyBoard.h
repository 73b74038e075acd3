#pragma once

#include <map>

#include "engine/effects/SpiralGalaxy.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/sound/SoundSource.h"
#include "game/galaxy/GalaxyPlanetController.h"
#include "game/galaxy/GalaxyPlanetSign.h"

struct GalaxyConfiguration;

/// The galaxy over the map table: the campaign's planets, each with its sign, and the lanes between them. It
/// shows what `GalaxyGameController` and `GalaxyBattlesController` hold whenever it is told to; planets that
/// have gone or moved since the last time are made anew.
///
/// It lies in its own plane, x right and y up. What it is made of stands in `content/templates/menu/galaxy`.
class GalaxyBoard : public Component {
public:
    static void Describe(ClassOf<GalaxyBoard>& it);

    // ---- Set by the template

    /// Templates: one planet, and its sign, which stands on the canvas `signs`.
    Ref<SceneObject> planetPrefab, signPrefab;
    /// Templates of a `WorldLine`: between planets that are ours, from one of them to where one can attack,
    /// and beyond.
    Ref<SceneObject> heldLane, frontLane, farLane;
    /// The parents of what is made.
    Ref<SceneObject> planetsRoot, lanesRoot, signs;
    /// Where a chosen planet comes to, and how large it is there.
    Ref<SceneObject> galaxyCenter;
    /// The stars around the planets. They make room for a chosen one, and get fainter.
    Ref<SpiralGalaxy> spiral;
    Ref<SoundSource> galaxyAudio;
    Sound enhance, enhanceReversed;
    /// Six-sided cells, in rows of so many; every other row is shifted by half a cell.
    int gridWidth = 20;
    /// From one cell to the next in its row, and from row to row; in metres.
    Vector2 cell{0.067f, 0.068f};

    /// With its id, like all that follows.
    Event<int> PlanetClicked;
    /// -1 when it is none.
    int PointedPlanet() const;

    void ShowCampaign();
    /// Only who fights where, and what is attacked.
    void ShowOnlineGames();
    /// Lights this planet alone; -1 is none.
    void Highlight(int planetId);
    /// It comes to the player, and all others make room.
    void SelectPlanet(int planetId);
    /// Those of the chosen planet, each with its mark.
    void ShowPlanetMissions(const std::vector<GalaxyMissionInfo>& infos);
    void MissionSelected(int index);
    /// Back to all of them.
    void SelectGalaxy();

private:
    struct Planet {
        Ref<GalaxyPlanetController> body;
        Ref<GalaxyPlanetSign> sign;
        Vector3 place;
        int gridIndex = 0;
    };

    void OnCreated() override;
    void OnFrame() override;

    void BuildGalaxy(const GalaxyConfiguration& campaign);
    void CreateLinks(const GalaxyConfiguration& campaign);
    void CreatePlanet(const GalaxyPlanet& record, Vector3 place);
    Vector3 CalcWorldPos(int gridIndex) const;
    void ShowOthers(bool areShown);
    /// From 0, the whole galaxy, to 1, the chosen planet alone.
    void ShowZoom(float share);

    std::map<int, Planet> planets;
    int selectedPlanet = -1;
    /// It is with the player, or on the way there; else on its way back.
    bool isClose = false;
    /// How far it has come, from 0 to 1.
    float zoom = 0;
    float fullBrightness = 1;
    Vector3 fullSize;
};
