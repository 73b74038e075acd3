#pragma once

#include "engine/PerGame.h"
#include "engine/objects/Component.h"

class Button;
class MapTable;
class Text;
struct MapThing;

/// The hub of the scene in which players make maps. It opens the room's map, lays it on the table, saves it,
/// and leads into a match on it. It belongs beside the `MapDraft`.
class WorldEditor : public Component {
public:
    static void Describe(ClassOf<WorldEditor>& it);

    /// None outside of the editor's scene.
    static inline Instance<WorldEditor> instance;

    // ---- Set by the scene

    /// Its maker is trying the map out.
    bool weaponsAllowed = false;
    Ref<MapTable> table;
    Ref<Text> title;
    /// Usable while there is something to save.
    Ref<Button> saveButton;
    /// Seen when the last try to save has failed.
    Ref<SceneObject> trouble;

    // ---- What its panel does

    /// On the near side of the land.
    void AddRock();
    void Save();
    /// Both save first, and stay here if that fails.
    void Play();
    void Leave();

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;

    void Open();
    void ShowMap();
    void Place(const MapThing& thing);
    void OnSaved(bool isWhole);

    enum class Next { Stay, Play, Leave };
    Next next = Next::Stay;
};
