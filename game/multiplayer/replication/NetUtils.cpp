/*
 * Writes single properties of the room and its players, and turns objects into path texts and
 * back. A path from GetPath begins with a slash and is found again by Find without a parent; one
 * from RelPath has none and is found below the same parent. ToValue and ToPath carry both kinds
 * through messages and properties.
 */
#include "game/multiplayer/replication/NetUtils.h"

#include "engine/content/Scenes.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"

void NetUtils::SetRoomCustomProperty(const std::string& propName, const Value& value) {
    network->Client().SetRoomProperties({{propName, value}});
}

void NetUtils::SetPlayerCustomProperty(const RoomPlayer& player, const std::string& propName,
                                       const Value& value) {
    if (player.number == network->Room().Me().number)
        network->Client().SetMyProperties({{propName, value}});
    else
        network->Client().SetPlayerProperties(player.number, {{propName, value}});
}

const ValueTable& NetUtils::RoomProperties() {
    return network->Room().Options().properties;
}

NetUtils::Path NetUtils::GetPath(Ref<SceneObject> object) {
    return object ? Path(object->Path()) : std::nullopt;
}

NetUtils::Path NetUtils::RelPath(Ref<SceneObject> current, Ref<SceneObject> parent) {
    if (!current || !parent)
        return std::nullopt;
    const std::string whole = current->Path();
    // The added slash keeps "/Base/Gate2" from counting as below "/Base/Gate". It also means that
    // an object isn't below itself.
    const std::string prefix = parent->Path() + "/";
    return whole.starts_with(prefix) ? Path(whole.substr(prefix.size())) : std::nullopt;
}

Ref<SceneObject> NetUtils::Find(Ref<SceneObject> parent, const Path& name) {
    if (!name || name->empty())
        return parent;
    if (parent)
        return parent->FindChild(*name);
    for (const Scene* scene : Game::Current()->scenes.All())
        if (const Ref<SceneObject> found = FindInScene(*scene, *name))
            return found;
    return {};
}

Ref<SceneObject> NetUtils::FindInScene(const Scene& scene, std::string_view name) {
    if (!name.starts_with('/'))
        return {};
    name.remove_prefix(1);
    const std::size_t slash = name.find('/');
    // "/Base/Gate/Door" gives the root "Base" and the rest "Gate/Door". "/Base" has no rest, and
    // Find then returns the root itself.
    const Path rest = slash == name.npos ? std::nullopt : Path(name.substr(slash + 1));
    // Roots may share a name, so the search goes on when the rest isn't found below the first that
    // fits.
    for (const Ref<SceneObject>& root : scene.Roots())
        if (root->Name() == name.substr(0, slash))
            if (const Ref<SceneObject> found = Find(root, rest))
                return found;
    return {};
}

Value NetUtils::ToValue(const Path& path) {
    return path ? Value(*path) : Value();
}

NetUtils::Path NetUtils::ToPath(const Value& value) {
    // Other peers may send anything: a number, for example, becomes no path.
    const std::string* text = std::get_if<std::string>(&value);
    return text ? Path(*text) : std::nullopt;
}

void NetUtils::EnablePhotonView(SceneObject& object, bool enable) {
    for (const Ref<NetworkView>& view : object.GetAllBelow<NetworkView>(Inactive::Include))
        view->SetEnabled(enable);
}
