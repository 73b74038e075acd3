#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/objects/SceneObject.h"
#include "engine/rooms/RoomData.h"

/// Single properties of the room and its players, and the paths by which peers name objects.
class NetUtils {
public:
    /// Names joined by "/". No path is not the same as an empty one.
    using Path = std::optional<std::string>;

    // ---- Properties. Writing none takes a property away.

    static void SetRoomCustomProperty(const std::string& propName, const Value& value);
    /// One's own, or as the master anybody's.
    static void SetPlayerCustomProperty(const RoomPlayer& player, const std::string& propName,
                                        const Value& value);

    /// None when it is missing or of another kind, as anything may be that other players have written.
    template <class T>
    static std::optional<T> Read(const ValueTable& properties, const std::string& propName) {
        const auto found = properties.find(propName);
        if (found == properties.end() || Argument<T>::FitOf(found->second) == Fit::No)
            return std::nullopt;
        return Argument<T>::From(found->second);
    }
    template <class T>
    static std::optional<T> ReadRoom(const std::string& propName) {
        return Read<T>(RoomProperties(), propName);
    }
    static const ValueTable& RoomProperties();

    // ---- Paths

    /// "/Base/Gate".
    static Path GetPath(Ref<SceneObject> object);
    /// "Gate/Door"; none unless `current` is below `parent`.
    static Path RelPath(Ref<SceneObject> current, Ref<SceneObject> parent);
    /// Below `parent`, which no path or an empty one names itself. Without a parent a path that begins with
    /// "/" is looked for in all scenes.
    static Ref<SceneObject> Find(Ref<SceneObject> parent, const Path& name);
    static Ref<SceneObject> FindInScene(const Scene& scene, std::string_view name);
    // As paths travel: a text, or none.
    static Value ToValue(const Path& path);
    static Path ToPath(const Value& value);

    /// Switches the views on and below an object, also on inactive ones.
    static void EnablePhotonView(SceneObject& object, bool enable);
};
