#pragma once

#include <chrono>
#include <list>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "game/editor/beginning/SmallerLand.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/things/EditorActor.h"

/// Takes along what stands on the ground when that is raised, lowered or made smaller, a moment later and for
/// all players. A building (see `BuildingsOf`) stays whole, and moves as the ground does below most of it. It
/// belongs beside the `GroundDraft`.
class GroundFollowers : public Component {
public:
    static void Describe(ClassOf<GroundFollowers>& it);

    /// Things are still where they were on a land of another size.
    bool IsBehind() const;
    /// Waits until they are where they belong.
    void CatchUp();
    /// What is saved beside the map's record, so that things find back to where they were on lands of other
    /// sizes. A guest has what the master has told last.
    void AddFile(std::map<std::string, std::string>& files) const;

private:
    /// Seconds for which somebody who shapes the ground must rest.
    static constexpr float Pause = 0.5f;

    /// As it is at one moment.
    struct Land {
        GroundSheet sheet;
        int size = 1;

        Vector2 Limits() const { return MapRecords::WorldTerrain{.size = size}.Limits(); }
        float HeightAt(Vector3 place) const { return sheet.MetresAt(place, Limits()); }
        /// How deep a thing is sunk in the slope there.
        float DepthOf(MapRecords::WorldActor thing) const;
    };

    /// How a thing stood when somebody had put it down. Were that judged anew on each ground, a deep rock
    /// that one of them has bared would rise with the next.
    struct Footing {
        /// Where the ground has left it since.
        Vector3 place;
        bool follows = false;
        float height = 0, ground = 0;
        /// In the slope below it, for what has sunk into that; it does on each ground.
        std::optional<float> depth = std::nullopt;
        std::string group = {};
        /// To which it belongs, and how many parts that has.
        int building = 0;
        std::size_t parts = 0;

        /// By how much the thing would be higher there if it stood alone.
        float RiseOn(const Land& land, const MapRecords::WorldActor& thing) const;
    };

    using Things = std::vector<Ref<EditorActor>>;
    using PlaceBySize = std::map<int, Vector3>;

    struct Move {
        Ref<EditorActor> thing;
        Vector3 from, to;
    };

    void OnFirstFrame() override;
    void OnFrame() override;
    void GoOn(std::chrono::milliseconds length);

    static Land LandNow();
    void Begin();
    void ReadPlaces();
    std::string Places() const;
    void Tell(const Receivers& guests);
    void TakePlaces(const std::string& piece, bool isFirst);
    void NoteGround();
    void Gather();
    /// As if all of its building were of one group.
    MapThing AsTogether(const EditorActor& thing) const;
    std::vector<Things> Buildings();
    std::vector<Move> MovesOf(const Things& building);
    void Follow(const Move& move);
    void Remember(PlaceBySize bySize);
    /// None where a smaller land has never moved it.
    PlaceBySize* PlacesOf(const EditorActor& thing);
    /// Along the ground, to where a part of the building was on the new size, or on a larger one.
    std::optional<Vector3> WayBack(const Things& building);
    Vector3 PlaceOnNewSize(const EditorActor& thing, std::optional<Vector3> wayBack);
    /// None when somebody has put it down since, or never.
    Footing* KnownFooting(const EditorActor& thing);
    void NoteFootings(const Things& building);
    Footing FootingNow(const EditorActor& thing, bool maybeSaved) const;
    std::optional<float> DepthOfStanding(const EditorActor& thing) const;
    /// Whether something there stands so on the known land.
    bool IsFootingOf(const Footing& footing, Vector3 place) const;

    /// On which they stand, and on which those stand that aren't waiting any more.
    Land known, next;
    std::vector<Things> waiting;
    /// Of the building that is on its way.
    std::vector<Move> moves;
    /// Onto a smaller land, of things that were in somebody's hand.
    std::vector<Move> late;
    std::optional<SmallerLand> closer;
    /// The group with which each view goes closer.
    std::map<int, std::string> together;
    /// Of each thing by its view.
    std::map<int, Footing> footings;
    int lastBuilding = 0;
    /// As the map was saved, until the ground changes for the first time.
    std::vector<Footing> savedFootings;
    /// Of things that a smaller land has moved, on lands of each size: who goes back gets what there was.
    /// They are known by where they are, which also holds once the map is opened again. Those that were
    /// needed last are at the end: nobody knows which will be again, since what was moved or deleted may come
    /// back.
    std::list<PlaceBySize> places;
    /// By the master, who alone has all of the above.
    std::string told;
    /// Seconds since somebody has touched it; below 0 all stand where they should.
    float quiet = -1;
    bool isTouched = false, hasNewSize = false;
};
