#pragma once

#include <string>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"

class Button;
class EditorActor;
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
    /// Says why the last try to save or play has failed, until one succeeds.
    Ref<Text> trouble;

    // ---- For pages and tools

    /// A new thing of the catalogue, by its id: where the crosshair meets the land, else on the near side.
    /// None when there is no such thing, or no more of it may be in this map.
    Ref<EditorActor> Add(const std::string& id);
    /// For all players. It is this player's.
    Ref<EditorActor> Place(const MapThing& thing);

    // ---- What its panel does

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
    Vector3 PlaceForNew() const;
    void OnSaved(bool isWhole);
    /// By the key of its text; an empty one hides it.
    void ShowTrouble(const std::string& key);

    enum class Next { Stay, Play, Leave };
    Next next = Next::Stay;
};
