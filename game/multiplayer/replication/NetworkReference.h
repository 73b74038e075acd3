#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "game/multiplayer/replication/NetUtils.h"

class NetworkAttachment;
class NetworkView;

/// Names an object so that every peer finds its own copy: by a handle at or above it that all know, and the
/// path from there down.
struct NetworkReference {
    /// The id of a network view, minus that of a `NetworkAttachment`, or 0 for no handle.
    int parentHandleId = 0;
    /// None for the handle's own object. Without a handle it leads from the top of the scene.
    NetUtils::Path pathFromParent;

    /// Of no object.
    static const NetworkReference INVALID;

    static NetworkReference FromObject(Ref<SceneObject> object);
    static NetworkReference FromTransform(const Transform* transform);
    static NetworkReference FromIdAndPath(int parentHandleId, NetUtils::Path pathFromParent);

    /// None when the handle or the path is not there, or no longer.
    Ref<SceneObject> FindObject() const;
    template <class T>
    Ref<T> FindComponent() const {
        const Ref<SceneObject> object = FindObject();
        return object ? object->Get<T>() : nullptr;
    }
    template <class T>
    std::vector<Ref<T>> FindComponents() const {
        const Ref<SceneObject> object = FindObject();
        return object ? object->GetAll<T>() : std::vector<Ref<T>>();
    }

    bool IsPhotonView() const { return parentHandleId > 0; }
    bool IsNetworkAttachment() const { return parentHandleId < 0; }
    bool IsChild() const { return pathFromParent.has_value(); }
    Ref<NetworkView> GetPhotonView() const;
    Ref<NetworkAttachment> GetNetworkAttachment() const;

    bool operator==(const NetworkReference&) const = default;
    /// For the log.
    std::string ToString() const;

    // ---- Handles

    static Ref<Component> FindNetworkReferenceParent(int parentHandleId);
    /// The nearest attachment at or above the object; without any the nearest view, then the nearest link.
    static Ref<Component> GetNetworkHandle(const SceneObject& object);
    static int GetNetworkHandleId(Ref<Component> handle);
    static NetUtils::Path GetNetworkHandlePath(SceneObject& object, Ref<Component> handle);
};

inline const NetworkReference NetworkReference::INVALID;

template <>
struct std::hash<NetworkReference> {
    std::size_t operator()(const NetworkReference& reference) const {
        return hash<NetUtils::Path>()(reference.pathFromParent) * 31 + hash<int>()(reference.parentHandleId);
    }
};
