/*
 * Keeps the actors of one game in a list sorted by view id. `Enter` sorts each new one in and
 * clears away those that are gone, while the queries share `Select`, which skips the dead and the
 * inactive and leaves the list as it is. When a player arrives, the actors for which this peer
 * speaks tell that player about themselves.
 */
#include "game/actors/LivingActors.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "game/actors/ZelvorActor.h"

LivingActors::LivingActors() {
    // One listener for all: a long match has thousands of actors, and few newcomers to clear theirs away.
    network->PlayerInScene.Listen([](int player) { livingActors->TellNewcomer(player); });
}

template <class Test>
std::vector<Ref<ZelvorActor>> LivingActors::Select(Test isWanted) const {
    std::vector<Ref<ZelvorActor>> found;
    for (const Ref<ZelvorActor>& entry : actors)
        if (const ZelvorActor* actor = entry.Get())
            if (!actor->IsDead && isWanted(*actor) && actor->object.IsActive())
                found.push_back(entry);
    return found;
}

std::vector<Ref<ZelvorActor>> LivingActors::All() const {
    return Select([](const ZelvorActor&) { return true; });
}

std::vector<Ref<ZelvorActor>> LivingActors::Within(Vector3 centre, float radius) const {
    return Select([&](const ZelvorActor& actor) {
        // Squares are compared, which saves the root, and the edge counts: 3 and 4 away on two
        // axes is within a radius of 5.
        return (actor.transform.Position() - centre).LengthSquared() <= radius * radius;
    });
}

std::vector<Ref<ZelvorActor>> LivingActors::OthersWithin(int team, Vector3 centre, float radius) const {
    return Select([&](const ZelvorActor& actor) {
        return actor.teamId != team && !actor.isLandmark &&
               (actor.transform.Position() - centre).LengthSquared() <= radius * radius;
    });
}

void LivingActors::Enter(ZelvorActor& actor) {
    // A bot is in the list as its character, and not once more as its mind.
    if (actor.talvecRef && actor.actorType == ZelvorActor::ActorType::Player)
        return;
    // Has to come before the search, which reads the id through each entry that it compares.
    std::erase_if(actors, [](const Ref<ZelvorActor>& entry) { return !entry; });
    const auto viewOf = [](const Ref<ZelvorActor>& entry) { return entry->id; };
    // Between 4 and 9 a 7 finds its place; of equal ids the newer comes last. The id has to be set
    // by now, or the order is wrong.
    actors.insert(std::ranges::upper_bound(actors, actor.id, {}, viewOf), actor);
}

void LivingActors::TellNewcomer(int player) const {
    if (player == network->Room().Me().number)
        return;
    // Goes through a copy, since an actor that enters meanwhile would upset the loop.
    for (const Ref<ZelvorActor>& actor : std::vector(actors))
        if (actor && actor->id != 0 && actor->SpeaksHere())
            Contain(*actor, "telling a newcomer", [&] { actor->TellNewcomer(player); });
}
