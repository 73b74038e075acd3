#pragma once

#include <optional>
#include <vector>

#include "engine/classes/Ref.h"
#include "engine/objects/Transform.h"
#include "engine/physics/Bounds.h"
#include "game/editor/things/StandingThings.h"
#include "game/world/map/MapRecords.h"

class EditorActor;

/// Things that this player moves as one: a leader, and others that keep their places around it. While things
/// fall, what stands by itself keeps its height above the ground, not that beside the leader.
class Company {
public:
    struct Place {
        Vector3 position;
        Quaternion rotation;
        Vector3 scale = Vector3::One;

        static Place Of(const Transform& transform) {
            return {transform.Position(), transform.Rotation(), transform.WorldScale()};
        }
        bool operator==(const Place&) const = default;
    };

    /// What the others do when a leader that was sunk in the ground comes out of it. A hand puts it on its
    /// feet, which is no reason for them to leave the ground.
    enum class Rising { Together, Alone };

    /// Of the leader's whole group. Those that another player carries stay behind.
    explicit Company(const Ref<EditorActor>& leader, Rising rising = Rising::Together);

    const Ref<EditorActor>& Leader() const { return leader; }
    /// Where the leader is once it has come down there, with all that is bound to it: their lowest one
    /// stands, and none is deeper in the ground than it was.
    Place AtRest(Place place) const;
    /// The same, but only raised, until the ground doesn't cover that lowest one.
    Place OutOfGround(Place place) const;
    /// Whether a piece that joins another one may draw them from the one place to the other; see
    /// `MayStandThere`.
    bool MayBeDrawn(const Place& from, const Place& to) const;
    /// How much higher the leader is on those that are below it when it is so large, in metres of the played
    /// world.
    float RiseWhenSized(Vector3 scale) const;
    /// Takes the leader there, and the others around it.
    void MoveTo(const Place& place);
    /// The others only, to where the leader is by now.
    void Follow(const Place& place);
    /// Where it was taken, but with the leader so large, and all on their feet. A building keeps its middle,
    /// whichever of its pieces leads.
    void Resize(Vector3 scale);
    /// All stay where they are, or go back; also when one of them would stay beside the land.
    void LetGo(bool stays = true);

private:
    struct Member {
        Ref<EditorActor> thing;
        /// As seen from the leader when it was taken.
        Place place;
    };

    /// Members that stand on each other or are joined, as the pieces of a building. The lowest comes first,
    /// lifted so far above where it would stand.
    struct Heap {
        std::vector<std::size_t> members;
        float lift;
        /// Into slopes, see `Foothold`.
        bool sinks;
    };

    /// One that is bound to the leader, and how deep it was in the ground.
    struct Bound {
        std::size_t member;
        float depth;
    };

    void FindHeaps();
    void BindToLeader(const std::vector<std::size_t>& members);
    bool LeavesLand() const;

    /// Of one of the others, when the leader is there.
    Place Around(const Place& place, const Member& member) const;
    /// The lowest of the leader and what is bound to it.
    MapRecords::WorldActor FootAt(const Place& place) const;
    float LiftOfFoot(const Place& place) const;
    /// Where they stand, on the table: the leader, or the middle of the building that it belongs to.
    Vector3 MiddleOfFeet() const;
    void TakeLeaderTo(const Place& place);
    /// The leader's foot is lifted so far there.
    void Follow(const Place& place, float leaderLift);
    /// By how much the others are higher now, since the leader's foot is lifted so far.
    float RiseTo(float lift, float growth) const;

    /// What stands on them stays behind.
    StandingThings before;
    Ref<EditorActor> leader;
    Rising rising;
    Place start;
    std::vector<Member> others;
    /// Without what is bound to the leader.
    std::vector<Heap> heaps;
    std::vector<Bound> bound;
    /// None when it is the leader.
    std::optional<std::size_t> foot;
    /// Of the leader's foot, when it was taken.
    float startLift = 0;
};
