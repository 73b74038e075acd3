#pragma once

#include <functional>
#include <vector>

#include "engine/classes/Ref.h"
#include "engine/maths/Vector.h"

class ControllableActor;
class ZelvorActor;
struct Hit;

/// What the player has selected: units, structures or one other player. The list itself is the rig's
/// `selectedUnits`, so multitool, mouse and menu never disagree. The dead and the gone don't count, but for
/// players, who can be revived.
namespace Selection {

using Actors = std::vector<Ref<ZelvorActor>>;

Actors Members();
/// The members that orders can be given to; each decides for itself whether it obeys this player.
std::vector<Ref<ControllableActor>> Units();

/// These in the place of whatever was selected.
void Set(Actors actors);
/// The same, and the menu turns to their page.
void Show(const Actors& actors);
void Clear();

void Attack(ZelvorActor& target);

/// Who was hit; for the marker of a fallen player, that player. None for scenery.
Ref<ZelvorActor> ActorAt(const Hit& hit);
bool CanBeSelected(ZelvorActor& actor);
/// The living units of this player's team whose feet are at a place that is accepted.
Actors TeamUnitsWhere(const std::function<bool(Vector3)>& isInside);

}  // namespace Selection
