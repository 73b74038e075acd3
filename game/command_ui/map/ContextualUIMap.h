#pragma once

#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/panels/Panels.h"
#include "game/command_ui/map/Blips.h"

class Button;
class MapSurface;
class Picture;
class ZelvorActor;
struct Hit;
struct StructureData;

/// The menu's map, with north at the top and "WorldOrigin" in its middle. A press on it builds what, or gives
/// the order that, waits for a place, or else takes the player to the own bunker there. Its buttons select.
class ContextualUIMap : public Component {
public:
    static void Describe(ClassOf<ContextualUIMap>& it);

    /// The square picture of a level.
    struct MiniMap {
        std::string levelName;
        PictureAsset image;
        /// Metres from its middle to its edge.
        float reach = 75;

        static void Describe(ClassOf<MiniMap>& it);
    };

    // ---- Set by the template

    /// A level that isn't among them has its blips on a plain ground.
    std::vector<MiniMap> miniMaps;
    Ref<Picture> mapImage;
    Ref<Blips> blipsRoot;
    Ref<MapSurface> surface;
    Ref<Button> godMapButton;
    Ref<SceneObject> attackBaseButton;
    /// Enemies show within so many metres of the player; nests that were once so near stay.
    float detectionRadius = 75;

    /// The ground at a point of the map, whose edges are at -1 and 1.
    Vector3 GetPointerWorldPosition(Vector2 point) const;
    /// The next press on the map builds it. A name that the table lacks starts nothing.
    void CreateStructure(const std::string& structure);
    void Teleport(ZelvorActor& bunker);

    /// To the view from above, or back.
    void SetGodMode();
    void SelectUnits();
    void SelectStructures();
    void SelectArmory();
    void SelectAttackGroup(int number);
    /// Selects all units and, in Capture the flag, sends them at the objective.
    void AttackEnemyBase();
    void ShowNoArmory();

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override { EndPlacing(); }

    void SetCustomSceneMinimap();
    void Refresh();
    /// At the rim, if it is outside of the picture.
    Vector2 OnMap(Vector2 place) const;
    bool IsKnown(ZelvorActor& actor, Vector2 player) const;
    void AddAlerts(std::vector<Blips::Blip>& blips) const;
    void Press(Vector2 point);
    std::optional<Hit> GroundAt(Vector2 point) const;
    void Build(Vector2 point);
    void ConfirmAt(Vector2 point);
    void EndPlacing();

    /// A row of the table, or null.
    const StructureData* placing = nullptr;
    Vector2 origin;
    float reach = MiniMap().reach;
    /// Where the last press gave an order or built something, which shows for a moment.
    Vector2 confirmed;
    // In real time.
    double confirmedUntil = 0;
    double nextRefresh = 0;
};
