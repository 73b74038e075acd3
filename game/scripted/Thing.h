#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

/// What a step of a script is about, by one of these names:
///
///     3,0,12          a point of the world
///     ~2,0,8          so far right, up and ahead of the player's feet, when it is first asked
///     /Base/Gate      the object at this path
///     Turret/Muzzle   the nearest active one whose path ends so; copies count as their templates
///     Turret@3,0,12   the same, but within 3 m of that point
///     enemy           the nearest living one that can be seen, or else the nearest
class Thing {
public:
    Thing(std::string name) : name(std::move(name)) {}
    Thing(const char* name) : name(name) {}
    Thing(Vector3 point);

    const std::string& Name() const { return name; }

    /// All that it may mean, the nearest first; nothing for a point.
    std::vector<Ref<SceneObject>> All() const;
    /// The one that it has meant so far, for as long as that is there. None when nothing is called so.
    Ref<SceneObject> Object();
    /// Of an object: the middle of its first collider, or else where it stands.
    std::optional<Vector3> Point();
    /// The same, but throws when there is none.
    Vector3 Place();

private:
    std::string name;
    std::optional<Vector3> point;
    Ref<SceneObject> object;
};

/// "1,2.5,-3"; none for any other text.
std::optional<Vector3> ReadTriple(const std::string& text);
