/*
 * Turns things into numbers for sending and back: players become negative, objects use the
 * positive id of their view, and 0 stands for none.
 */
#include "engine/network/SharedReferences.h"

#include <stdexcept>

#include "engine/network/SharedObjects.h"

int SharedReferences::NumberOf(const Ref<Referable>& thing) const {
    if (!thing)
        return 0;
    if (const auto* player = dynamic_cast<const NetworkPlayer*>(thing.Get()))
        return -player->number;
    const auto* object = dynamic_cast<const SceneObject*>(thing.Get());
    if (!object)
        throw std::invalid_argument(thing->Path() + " can't be sent to other players; send its object");
    const Ref<NetworkView> view = object->Get<NetworkView>();
    return view && view->IsShared() ? view->id : 0;
}

Ref<Referable> SharedReferences::Find(int number) const {
    // The lower bound also keeps the smallest int from being negated, which would overflow.
    if (number < 0)
        return number >= -LastPlayer ? Player(-number) : nullptr;
    const Ref<NetworkView> view = objects.Find(number);
    return view ? Ref<Referable>(view->object) : nullptr;
}

Ref<NetworkPlayer> SharedReferences::Player(int number) const {
    if (!client.Room().FindPlayer(number))
        return {};
    // Keeps the player made earlier, so references to it stay the same until Forget.
    return players.try_emplace(number, number).first->second;
}
