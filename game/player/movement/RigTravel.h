#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

class ArcTeleporter;
class ZelvorPlayerController;

/// What all ways of getting about share, and all that they ask of the folders above.
namespace RigTravel {

/// The point of the rig's floor below the head: the player may stand anywhere in the room.
Vector3 Feet(const ZelvorPlayerController& rig);
/// Puts the feet there, and the rig's agent with them.
void StandAt(ZelvorPlayerController& rig, Vector3 point);
/// Where the head looks over the rig's floor, as seen from the rig.
Quaternion Heading(const ZelvorPlayerController& rig);
/// Stands the player there, looking that way, wherever in the room the head is and however it is turned.
void StandFacing(ZelvorPlayerController& rig, Vector3 point, Quaternion heading);
/// Stands the player there, and lets them look where they would if they had turned by the controls alone
/// since `StandFacing`.
void StandFacingAhead(ZelvorPlayerController& rig, Vector3 point);
/// Goes as far that way as the baked ground allows; from beside that, over any that is walkable. False when
/// that is nowhere.
bool Walk(ZelvorPlayerController& rig, Vector3 way);

/// Whoever has just gone through a door still holds the stick, and doesn't see where it would lead.
bool IsBehindLoadingScreen();

/// From the head of the giant to the body that it has left, on the level.
Vector3 WayToBody(const ZelvorPlayerController& rig);
/// How long that way may get.
float TacticalViewLimit();

/// May be none.
Ref<ArcTeleporter> TeleporterOf(const ZelvorPlayerController& rig);
/// The player has chosen to teleport. Then neither stick nor jet pack moves anybody smoothly.
bool Teleports();
/// On foot and in the air.
bool StartsSoftly();
/// For a while, for players who haven't chosen to have it always.
void NarrowView(const ZelvorPlayerController& rig, bool on);

/// For players who change them by hand: each gun drops its own or, left open over a fresh one, shuts. False
/// when no hand has such a gun.
bool WorkMagazines(const ZelvorPlayerController& rig);
/// In either hand.
bool CarriesPayload(const ZelvorPlayerController& rig);
/// For the whole room, if the template has a view.
void ShowEffect(const SceneObject& effect, Vector3 place, Quaternion rotation);
/// On the HUD; without a text it says that the path is blocked.
void TellPlayer(const ZelvorPlayerController& rig, const std::string& text);

}  // namespace RigTravel
