/*
 * Turns the names used in scripts into points or objects. All gathers the candidates and sorts
 * them by distance from the eyes, Object picks one and remembers it, and Point and Place turn the
 * result into a position. Points are worked out once and then kept, while the position of an
 * object is asked for anew each time, so it follows what moves.
 */
#include "game/scripted/Thing.h"

#include <algorithm>
#include <stdexcept>

#include "engine/objects/Find.h"
#include "engine/text/NumberText.h"
#include "engine/text/Strings.h"
#include "game/scripted/Senses.h"

namespace {

constexpr const char* CopyMark = "(Clone)";
/// In metres.
constexpr float Around = 3;

std::vector<Ref<SceneObject>> EndingIn(const std::string& path) {
    // The index knows objects by their own name only, so the last part of the path is looked up
    // first, with and without the copy mark. A path without a slash is its own last part, as rfind
    // then gives npos and adding 1 wraps to 0.
    const std::string last = path.substr(path.rfind('/') + 1);
    std::vector<Ref<SceneObject>> found;
    for (const std::string& name : {last, last + CopyMark})
        for (const Ref<SceneObject>& object : Game::Current()->index.FindByName(name, Inactive::Skip)) {
            const std::string whole = Replaced(object->Path(), CopyMark, "");
            // The added slash makes whole names match: "Turret/Muzzle" fits "/Base/Turret/Muzzle"
            // but not "/Base/BigTurret/Muzzle".
            if (path.starts_with('/') ? whole == path : whole.ends_with("/" + path))
                found.push_back(object);
        }
    return found;
}

}  // namespace

std::optional<Vector3> ReadTriple(const std::string& text) {
    const std::vector<std::string> parts = Split(text, ',');
    if (parts.size() != 3)
        return {};
    const std::optional<float> x = ReadFloat(parts[0]), y = ReadFloat(parts[1]), z = ReadFloat(parts[2]);
    return x && y && z ? std::optional(Vector3{*x, *y, *z}) : std::nullopt;
}

// The name is spelled so that ReadTriple could read it, and the point is set already, so Point
// never has to.
Thing::Thing(Vector3 point)
    : name(Plain(point.x) + "," + Plain(point.y) + "," + Plain(point.z)), point(point) {}

std::vector<Ref<SceneObject>> Thing::All() const {
    const std::vector<std::string> parts = Split(name, '@');
    std::vector<Ref<SceneObject>> found = parts[0] == "enemy" ? Senses::Enemies() : EndingIn(parts[0]);
    if (parts.size() > 1) {
        // What follows the "@" is a Thing itself, so it may be a point or another name. Place
        // throws if that can't be found, even when the first part has matches.
        const Vector3 around = Thing(parts[1]).Place();
        std::erase_if(found, [&](const Ref<SceneObject>& one) {
            // Height is ignored, so something 10 m above the point is still within reach.
            return (one->transform.Position() - around).Flat().Length() > Around;
        });
    }
    const Vector3 eyes = Senses::Eyes().Position();
    // Stable, so objects at equal distance keep the order in which they were found.
    std::ranges::stable_sort(
        found, {}, [&](const Ref<SceneObject>& one) { return Distance(one->transform.Position(), eyes); });
    return found;
}

Ref<SceneObject> Thing::Object() {
    // Keeps the earlier choice even if another object is nearer by now. It is dropped when the
    // object is gone or inactive, and for "enemy" also when it is dead.
    if (object && object->IsActive() && !(name == "enemy" && Senses::IsDead(*object)))
        return object;
    const std::vector<Ref<SceneObject>> all = All();
    object = all.empty() ? nullptr : all.front();
    if (name == "enemy")
        if (const auto seen = std::ranges::find_if(all, [](const auto& one) { return Senses::Sees(*one); });
            seen != all.end())
            object = *seen;
    return object;
}

std::optional<Vector3> Thing::Point() {
    if (!point)
        point = ReadTriple(name);
    if (!point && name.starts_with('~'))
        if (const std::optional<Vector3> way = ReadTriple(name.substr(1)))
            point = Senses::Feet() + Senses::Facing() * *way;
    if (point)
        return point;
    const Ref<SceneObject> meant = Object();
    return meant ? std::optional(Senses::MiddleOf(*meant)) : std::nullopt;
}

Vector3 Thing::Place() {
    if (const std::optional<Vector3> place = Point())
        return *place;
    throw std::runtime_error("Nothing that is there now is called \"" + name + "\".");
}
