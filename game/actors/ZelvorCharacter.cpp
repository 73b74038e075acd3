#include "game/actors/ZelvorCharacter.h"

#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/voice/PlayerVoiceManager.h"

void ZelvorCharacter::Describe(ClassOf<ZelvorCharacter>& it) {
    it.Inherits<ZelvorActor>();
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
