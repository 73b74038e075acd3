#pragma once

class ZelvorActor;

/// Repair and recycling of units and structures, with the player's minerals.
namespace Upkeep {

/// Of all its damage, but no more than the player can pay.
float RepairCost(ZelvorActor& actor);
float RecycleValue(ZelvorActor& actor);

bool CanRepair(ZelvorActor& actor);
/// Only what is this player's own, and not its bots'.
bool CanRecycle(ZelvorActor& actor);

/// Heals as much as the minerals allow, and puts out fire.
void Repair(ZelvorActor& actor, bool showEffect = true);
/// Takes it away, and gives back its supply and a share of its price.
void Recycle(ZelvorActor& actor, bool showEffect = true);

/// One after the other; when the minerals run out, the announcer says so.
void RepairSelection();
/// False when none of it could be recycled.
bool RecycleSelection();

}  // namespace Upkeep
