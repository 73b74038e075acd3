#include "game/actors/ZelvorCharacter.h"

#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "engine/physics/Collider.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/voice/PlayerVoiceManager.h"
#include "game/player/ZelvorPlayerController.h"

void ZelvorCharacter::Describe(ClassOf<ZelvorCharacter>& it) {
    it.Inherits<ZelvorActor>();
    it.Field("Avatar", &ZelvorCharacter::Avatar);
    it.Field("leftHand", &ZelvorCharacter::leftHand);
    it.Field("rightHand", &ZelvorCharacter::rightHand);
    it.Field("bodyCollider", &ZelvorCharacter::bodyCollider);
    it.Field("isBot", &ZelvorCharacter::isBot);
    it.Field("voiceManager", &ZelvorCharacter::voiceManager);
}

Ref<ZelvorCharacter> ZelvorCharacter::Find(int viewId) {
    const Ref<NetworkView> view = NetworkView::Find(viewId);
    return view ? view->object.Get<ZelvorCharacter>() : nullptr;
}

std::optional<Colour> ZelvorCharacter::AssignedColour() const {
    const RoomPlayer* owner = network->Room().FindPlayer(ownerId);
    const auto parts = owner ? PlayerKeys::Color.Of(*owner) : std::nullopt;
    if (!parts || !parts->IsFinite())
        return std::nullopt;
    return Colour{Clamp01(parts->x), Clamp01(parts->y), Clamp01(parts->z)};
}

Colour ZelvorCharacter::GetPlayerColor() const {
    if (const std::optional<Colour> assigned = AssignedColour())
        return *assigned;
    const RoomPlayer* owner = network->Room().FindPlayer(ownerId);
    return AppSettings::instance->PlayerColour(
        owner ? AppSettings::GetPlayerIndexColor(network->Room(), *owner) : 0);
}

Ref<ZelvorCharacter> ZelvorCharacter::Local() {
    return ZelvorPlayerController::instance ? ZelvorPlayerController::instance->myCharacter : nullptr;
}

Vector3 ZelvorCharacter::GetPreferredTargetPoint() {
    return (Avatar ? Avatar->transform : transform).Position();
}

Vector3 ZelvorCharacter::GetFollowPosition() const {
    return transform.Position();
}

// TODO all below
int ZelvorCharacter::GetPlayerHealth(bool) const {
    return StartingHealth;
}
void ZelvorCharacter::OnFirstFrame() {}
void ZelvorCharacter::Jump() {}
void ZelvorCharacter::Land() {}
void ZelvorCharacter::TeleportCompleted() {}
void ZelvorCharacter::SetClientAvatarPrecisionMode(bool, bool) {}
void ZelvorCharacter::PlayerScaled(Vector3) {}
void ZelvorCharacter::UnparentBody() {}
void ZelvorCharacter::InstantiateDeathBeaconBase() {}
void ZelvorCharacter::ReviveActor() {}
void ZelvorCharacter::ParalyzePlayer() {}
void ZelvorCharacter::ActorDeath() {
    ZelvorActor::ActorDeath();
}
void ZelvorCharacter::TellNewcomer(int player) {
    ZelvorActor::TellNewcomer(player);
}
bool ZelvorCharacter::AcceptsHitFrom(Ref<ZelvorActor>) {
    return true;
}
void ZelvorCharacter::OnFatalBlow(float, Vector3, Vector3) {}
void ZelvorCharacter::ActorNetworkRespawn() {
    ZelvorActor::ActorNetworkRespawn();
}
