/*
 * Lays rings under living actors anew in each late frame, from two pools, one for friends and one
 * for foes. `shown` counts from zero each time, a pool grows when its rings run out, and what the
 * frame before used beyond the new count is switched off. The pools never shrink, so a ring is
 * created just when more are needed at once than before.
 */
#include "game/actors/visuals/SideMarks.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/physics/Collider.h"
#include "engine/scenery/Drawn.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/visuals/Floating.h"
#include "game/foundation/settings/AppSettings.h"

namespace {

/// Walls and buildings are large enough to speak for themselves.
bool NeedsMark(const ZelvorActor& actor) {
    using enum ZelvorActor::ActorType;
    using Name = ZelvorActor::ActorNameId;
    return actor.actorType == Player || actor.actorType == Bot || actor.actorType == Alien ||
           actor.actorNameId == Name::Turret || actor.actorNameId == Name::SAM;
}

}  // namespace

void SideMarks::Describe(ClassOf<SideMarks>& it) {
    it.Field("mark", &SideMarks::mark);
    it.Field("foeMark", &SideMarks::foeMark);
    it.Field("ownColour", &SideMarks::ownColour);
    it.Field("rivalColour", &SideMarks::rivalColour);
    it.Field("alienColour", &SideMarks::alienColour);
}

void SideMarks::OnLateFrame() {
    const std::size_t friendsBefore = std::exchange(friends.shown, 0);
    const std::size_t foesBefore = std::exchange(foes.shown, 0);
    // The player has a ring of its own.
    const Ref<ZelvorActor> me = ZelvorCharacter::Local();
    // From any other view both counts stay at zero, so the loops at the end hide what was shown.
    // In the next frame they have nothing left to do.
    if (IsViewerAbove())
        for (const Ref<ZelvorActor>& actor : livingActors->All()) {
            if (!NeedsMark(*actor) || actor == me)
                continue;
            const bool isFriend = actor->IsOnLocalTeam();
            Rings& rings = isFriend ? friends : foes;
            if (rings.shown == rings.all.size())
                rings.all.push_back(Create(isFriend ? *mark : *foeMark, {.parent = object})->Get<Drawn>());
            Lay(*rings.all[rings.shown++], *actor);
        }
    // With five shown before and three now, the rings at 3 and 4 are switched off.
    for (std::size_t i = friends.shown; i < friendsBefore; ++i)
        friends.all[i]->object.SetActive(false);
    for (std::size_t i = foes.shown; i < foesBefore; ++i)
        foes.all[i]->object.SetActive(false);
}

void SideMarks::Lay(Drawn& ring, ZelvorActor& actor) const {
    // In metres. The lift keeps most of a ring above sloping ground.
    constexpr float Smallest = 2.2f, Margin = 1.4f, Lift = 0.2f;
    const Ref<Collider> body = actor.object.Get<Collider>();
    // The template is one metre across, so the scale is the width in metres. A body 1 m wide gets
    // 2.4 m; one of 0.5 m would get 1.9 and is raised to 2.2, as is an actor without a collider.
    const float width = std::max(Smallest, body ? body->WorldBounds().Size().x + Margin : 0);
    ring.transform.SetPosition(actor.transform.Position() + Vector3::Up * Lift);
    ring.transform.SetLocalScale({width, 1, width});
    ring.SetColour("colour", ColourOf(actor));
    ring.object.SetActive(true);
}

// Aliens have to come first, or those not on the player's team would take the colour of rivals.
Colour SideMarks::ColourOf(const ZelvorActor& actor) const {
    if (actor.teamId == ZelvorActor::AlienTeam)
        return alienColour;
    if (!actor.IsOnLocalTeam())
        return rivalColour;
    const KnownRoom& room = network->Room();
    // Null for what the player owns, and where the room finds no such player. Both end with
    // `ownColour`.
    const RoomPlayer* const owner =
        actor.ownerId == room.Me().number ? nullptr : room.FindPlayer(actor.ownerId);
    // Friends tell their armies apart; among rivals the side matters more.
    if (!owner || AppSettings::instance->IsPlayingInVersusMode())
        return ownColour;
    return AppSettings::instance->PlayerColour(AppSettings::FindPlayerIndexColor(room, actor.id));
}
