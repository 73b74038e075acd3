#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/rooms/RoomData.h"
#include "engine/scenery/Camera.h"
#include "game/editor/draft/MapThings.h"

class EditorActor;
class MapTable;

/// The hub of the scene in which players make maps. It opens the room's map, lays it on the table, saves it,
/// and leads into a match on it. It belongs beside the `MapDraft`.
class WorldEditor : public Component {
public:
    static void Describe(ClassOf<WorldEditor>& it);

    /// None outside of the editor's scene.
    static inline Instance<WorldEditor> instance;

    // ---- Set by the scene

    Ref<MapTable> table;

    // ---- For pages and tools

    /// A new thing of the catalogue, by its id: where the crosshair meets the land, else before the player,
    /// beside what lies there.
    /// None when there is no such thing, or no more of it may be in this map.
    Ref<EditorActor> Add(const std::string& id);
    /// Moves the thing that was added last to where the player points. False beside the land, and when it
    /// isn't selected any more, or has been moved or scaled since.
    bool MoveAddedTo(const Camera::Ray& aim);
    /// `MoveAddedTo` would move this thing.
    bool IsJustAdded(const EditorActor& thing) const;
    /// As that would leave it there; none beside the land.
    std::optional<MapThing> AddedAlong(const Camera::Ray& aim) const;
    /// For all players. It is this player's.
    Ref<EditorActor> Place(MapThing thing);
    /// So that this player can take it back.
    Ref<EditorActor> PlaceNew(const MapThing& thing);
    /// A thing goes. True when somebody has deleted it; those that go with the room are still to be saved.
    bool NoteEnd(const MapThing& thing);

    // ---- Saving, and the ways out

    /// On every player's disk, as soon as the shadows of the last changes are baked.
    void Save();
    /// What has changed, for who is about to leave by another way than those below, so that nothing can be
    /// baked later.
    void SaveAtOnce();
    /// Both save the master's changes first, behind the loading screen, and come back if that fails; but who
    /// asks again leaves without.
    /// Only the master takes all to a match, if there can be one.
    void Play();
    void Leave();

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnDisabled() override;

    void Open();
    void ShowMap();
    /// It is selected, and nobody has moved or scaled it since it was added.
    bool IsAsAdded(const EditorActor& thing) const;
    /// So that it hangs over no edge, and doesn't hide all of a small land.
    void FitOnLand(MapRecords::WorldActor& prop) const;
    std::vector<MapThing> Things() const;
    /// The things on the table, at full size around it.
    void ShowAround();
    /// The land of this room is here.
    bool CanSave() const;
    /// With all shadows baked in this frame, and new photos.
    void SaveNow();
    /// Without new photos, which halt the game for a moment: for saves that this player hasn't asked for.
    void SaveQuietly(bool bakesNow);
    /// Else with the last shadows that were baked. False when it can't be saved now.
    bool Write(bool bakesNow);
    /// Of the land, with all that stands on it.
    void AwaitSize() const;
    void SaveWhenBaked();
    bool HasToSave() const;
    void AskForSave();
    void SaveForGuests();
    void SaveInTime();
    /// Touches that are on their way into the ground, and its shadows.
    bool AwaitsLand(float due) const;
    bool AwaitsPhotos();
    /// With all that was changed while the others got the map.
    void GoToMatch();
    /// For the way back.
    void RememberLand() const;
    void OnRoomLeft(Ending why);
    void OnSaved(bool isWhole);
    /// Why the last try to save or play has failed, above the menu: the key of a text. An empty one hides it.
    void ShowTrouble(const std::string& key) const;

    enum class Next { Stay, Play, Leave };
    /// Saving and leaving take longer than a frame may, and so the loading screen comes first.
    void Hide(Next wanted);
    void GoHidden();
    /// Once the map is saved, and once the loading screen hides this place.
    Next next = Next::Stay, hidden = Next::Stay;
    /// All has been saved, and the others are getting it.
    bool isAboutToPlay = false;
    /// Since "Play" was pressed.
    int savesForMatch = 0;
    float sinceSave = 0;
    bool isSaveAskedFor = false, arePhotosAwaited = false;
    /// They show less than was saved since.
    bool arePhotosOld = false;
    /// The player has read that it can't be saved.
    bool mayLeaveUnsaved = false;

    Ref<EditorActor> lastAdded;
    MapRecords::WorldActor addedAs;

    /// This player has opened the map for the others.
    bool isKeeper = false;
    /// The room in which it was opened.
    int visit = 0;
    /// Things that went with that room.
    std::vector<MapThing> lost;
};
