#pragma once

#include "engine/PerGame.h"
#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"
#include "game/editor/ground/SavedPictures.h"

class MapTable;

/// Bakes the shadows on the table's ground a moment after something has changed, beside the
/// `TextureGenerator` that does it. Every player bakes for itself.
class GroundShadows : public Component {
public:
    static void Describe(ClassOf<GroundShadows>& it);

    /// None outside of the editor.
    static inline Instance<GroundShadows> instance;

    // ---- Set by the template
    Ref<MapTable> table;

    /// From now on, a little in each frame, whatever the player's options say.
    void Bake();
    /// What has changed since the last time, all in this frame: for a map that is saved now.
    void CatchUp();
    /// Until those of the last change are baked.
    bool AreOld() const;
    Event<> Baked;
    /// Those that aren't on the disk yet.
    void AddPictures(SavedPictures& pictures) const;

private:
    void OnCreated() override { instance = *this; }
    void OnFirstFrame() override;
    void OnFrame() override;

    void Open();
    void FollowRecord(const std::string& part);
    void Clear();
    void Look();
    void FollowCarried();
    Routine BakeNow();

    RoutineHandle baking;
    /// Somebody here carries things away, whose shadows have gone with them.
    bool areCarried = false;
    int changesBaked = 0, changesSeen = 0;
    /// That found the land being changed, since the last time.
    int looks = 0;
    bool isNew = false;
};
