#pragma once

#include <string>
#include <vector>

#include "engine/classes/Ref.h"
#include "game/editor/things/Buildings.h"
#include "game/world/map/MapRecords.h"

class EditorActor;

/// What this player moved, turned or scaled in one go. It can be taken back, as one of the `Deeds`.
///
///     MovedThings moved;
///     moved.PutDown(thing, true);
///     moved.Note();
class MovedThings {
public:
    /// Ends that this player carries it; see `EditorActor::EndCarry`.
    void PutDown(const Ref<EditorActor>& thing, bool stays);
    /// The same for what came down by itself. Whoever moves that on keeps nobody from taking the rest back.
    void LeaveFallen(const Ref<EditorActor>& thing);
    /// How much higher the place of what stood there on a thing is now, since that has grown or come up below
    /// it.
    float RiseOn(const EditorActor& foot, Vector3 place) const;
    /// Does nothing if all are where they were.
    void Note() const;
    /// As if nobody had moved them, but for those that were moved on. With the ground as it was before.
    void PutBack(const FormerGround& before) const;

private:
    struct Move {
        int id;
        MapRecords::WorldActor before, after;
        bool hasFallen = false;

        /// Also when it was deleted and came back. None when it was moved again in some other way.
        Ref<EditorActor> Thing() const;
        bool IsThere() const { return bool(Thing()); }
        bool IsDeleted() const;
    };

    static bool TakeBack(const std::vector<Move>& moves, const FormerGround& ground);
    /// False, and nothing happens, when one of those that were moved is locked, or in somebody's hand.
    static bool GoBack(const std::vector<Move>& moves, const FormerGround& ground, MovedThings& back);

    std::vector<Move> moves;
    /// Before the first of them.
    FormerGround ground;
};
