/*
 * Gives a door created over the network what its map has stored for it: name and scale first, then
 * the countdown.
 */
#include "game/multiplayer/replication/NetworkInitializerAnimatedDoor.h"

#include <cmath>

#include "engine/log/Log.h"
#include "engine/text/NumberText.h"
#include "game/world/map/EditorDoorController.h"

void NetworkInitializerAnimatedDoor::OnNetworkCreated(const ValueList& data) {
    TakeNameAndScale(data);
    const std::string parameters = SpawnParams(data);
    // Both texts leave the door's own countdown in place, without the warning that an unreadable
    // one gets.
    if (parameters.empty() || parameters == "0")
        return;
    if (const std::optional<float> seconds = ReadFloat(parameters); seconds && std::isfinite(*seconds))
        object.Get<EditorDoorController>()->countDown = *seconds;
    else
        LogWarning(Path() + ": the map's countdown is no number of seconds; the door keeps its own");
}
