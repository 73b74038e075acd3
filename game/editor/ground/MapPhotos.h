#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/PerGame.h"
#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/rooms/Allowance.h"
#include "engine/scenery/Camera.h"
#include "engine/time/Routine.h"
#include "engine/time/SideTask.h"
#include "game/editor/ground/SavedPictures.h"

class MapTable;
class Picture;

/// Takes the two photos of a map: what a player sees, for lists of maps; and the land from above, for the map
/// page of the match.
class MapPhotos : public Component {
public:
    static void Describe(ClassOf<MapPhotos>& it);

    /// None outside of the editor.
    static inline Instance<MapPhotos> instance;

    // ---- Set by the scene
    Ref<MapTable> table;
    /// They are off, and stand where the photo needs them.
    Ref<Camera> forList, fromAbove;
    /// Is held before the eyes for a moment, with what was taken.
    Ref<SceneObject> print;
    Ref<Picture> printed;

    /// What this player sees now becomes the picture of the map, for all. Nothing happens where nothing is
    /// drawn.
    void Take();
    /// Null until one was taken here, or by others in this room.
    const std::shared_ptr<const Image>& Taken() const { return taken; }
    Event<> Changed;
    /// By which lists know the map: the one that was taken last. Until there is any, it is the land as one
    /// sees it from its edge; null where nothing is drawn.
    std::shared_ptr<const Image> ForList();

    /// Takes both anew for the next save, over some frames.
    void Renew();
    bool AreComing() const { return !renewing.IsDone(); }
    /// The same at once, which halts the game for a moment.
    void RenewAtOnce();
    /// Takes only those that the map hasn't got yet.
    void AddPictures(SavedPictures& pictures);

private:
    void OnCreated() override { instance = *this; }
    void OnFirstFrame() override;
    void OnFrame() override;
    void HidePrint();
    /// New maps are in the lists too, also when their makers leave without saving.
    void BeginWithOverview();
    using Photo = std::shared_ptr<const Image>;
    /// Of which camera, how large, and where it belongs.
    struct Motif {
        Ref<Camera> camera;
        int width, height;
        Photo MapPhotos::* photo;
        /// It shows the land around, and not the table.
        bool isOfLandAround = false;
    };
    /// The land as one sees it from its edge.
    Motif Overview() const;
    Motif FromAbove() const;
    bool IsOverviewWanted() const;
    static auto Photograph(const Motif& motif, const auto& photograph);
    void Look(const Motif& motif);
    Routine RenewInTurns();
    Routine Develop(Motif motif);

    void AskForPhoto(const std::string& bytes);
    void TakePhoto(const std::string& bytes);

    Photo taken;
    /// Of a map of which nobody has taken a picture.
    Photo overview;
    Photo landFromAbove;
    RoutineHandle renewing;
    std::optional<SideTask<std::string>> developing;
    std::map<int, Allowance> allowances;
};
