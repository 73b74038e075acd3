#pragma once

#include <vector>

#include "engine/classes/Ref.h"
#include "engine/maths/Quaternion.h"
#include "engine/maths/Vector.h"

class EditorActor;

/// Things that this player carries as one: a leader, and others that keep their places around it.
class Company {
public:
    struct Place {
        Vector3 position;
        Quaternion rotation;
        Vector3 scale = Vector3::One;

        bool operator==(const Place&) const = default;
    };

    /// Of the leader's whole group, or of these. Those that another player carries stay behind.
    explicit Company(const Ref<EditorActor>& leader);
    Company(const Ref<EditorActor>& leader, const std::vector<Ref<EditorActor>>& members);

    const Ref<EditorActor>& Leader() const { return leader; }
    /// Takes the leader there, and the others around it.
    void MoveTo(const Place& place);
    /// The others only, to where the leader is by now.
    void Follow(const Place& place);
    /// All stay where they are, or go back.
    void LetGo(bool stays = true);

private:
    struct Member {
        Ref<EditorActor> thing;
        /// As seen from the leader when it was taken.
        Place place;
    };

    Ref<EditorActor> leader;
    Place start;
    std::vector<Member> others;
};
