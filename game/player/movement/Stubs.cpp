// TODO: these bodies come with the rig's own header.
#include "game/player/movement/ArcTeleporter.h"
#include "game/player/movement/Climber.h"
#include "game/player/movement/JetPack.h"
#include "game/player/movement/TeleportSnapPoint.h"
#include "game/player/movement/TunnelVisionController.h"
#include "game/player/movement/VRSmooth.h"
// Gives the components for travelling empty bodies, so that code which calls them can be built and
// linked. The actions do nothing and leave no state behind, and the queries return a value made
// from empty braces. No call here leads to another, so their order doesn't matter. A program may
// define each of these functions just once, so a real body replaces its line here and can't stand
// beside it.
void ArcTeleporter::Describe(ClassOf<ArcTeleporter>&) {}
void ArcTeleporter::ChangeLocomotionType() {}
void ArcTeleporter::InputReceived(const std::string&) {}
void ArcTeleporter::TELEPORT() {}
void ArcTeleporter::TELEPORTReleased() {}
void ArcTeleporter::EnableTeleport() {}
void ArcTeleporter::DisableTeleport() {}
void ArcTeleporter::Teleport() {}
void ArcTeleporter::OnFirstFrame() {}
void ArcTeleporter::OnFrame() {}
void ArcTeleporter::OnLateFrame() {}
void Climber::Describe(ClassOf<Climber>&) {}
void Climber::ScaleAround(Transform&, Vector3, Vector3) {}
void Climber::OnFirstFrame() {}
void Climber::OnFrame() {}
void JetPack::Describe(ClassOf<JetPack>&) {}
void JetPack::Jump() {}
// Empty braces make a `bool` false, so whoever asks is told that no jump is possible.
bool JetPack::CanJump() {
    return {};
}
void JetPack::Fall() {}
void JetPack::ForceLand() {}
void JetPack::AddImpulse(float) {}
void JetPack::GetTeleport(bool) {}
void JetPack::EnableSmallJump() {}
void JetPack::OnFirstFrame() {}
void JetPack::OnFrame() {}
void TeleportSnapPoint::Describe(ClassOf<TeleportSnapPoint>&) {}
// False as well: code that asks first will treat each point as one that can't be used.
bool TeleportSnapPoint::IsValidPoint() const {
    return {};
}
// Nobody counts as inside, wherever the rig stands.
bool TeleportSnapPoint::HasPlayerInside() const {
    return {};
}
// Returns a value-initialised vector that has nothing to do with where the point is.
Vector3 TeleportSnapPoint::GetTeleportPoint() const {
    return {};
}
Vector3 TeleportSnapPoint::GetTeleportSnapPoint() const {
    return {};
}
void TeleportSnapPoint::Hover() {}
void TeleportSnapPoint::HoverOff() {}
void TeleportSnapPoint::Select() {}
void TeleportSnapPoint::UnSelect() {}
void TeleportSnapPoint::OnFirstFrame() {}
void TunnelVisionController::Describe(ClassOf<TunnelVisionController>&) {}
void TunnelVisionController::ActivateTunnel() {}
void TunnelVisionController::DisableTunnel() {}
void TunnelVisionController::SetCoverageLevel(float) {}
void TunnelVisionController::SetFeatherLevel(float) {}
void VRSmooth::Describe(ClassOf<VRSmooth>&) {}
void VRSmooth::BladeMove(Vector3) {}
void VRSmooth::SnapRotate(bool) {}
void VRSmooth::StartRotate(bool) {}
void VRSmooth::OnEnabled() {}
void VRSmooth::OnFrame() {}
void VRSmooth::OnDisabled() {}
