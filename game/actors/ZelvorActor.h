#pragma once

#include <string>

#include "engine/network/NetworkView.h"

/// Anything in a match that has a side, an owner and health. Its object has a network view.
class ZelvorActor : public Component {
public:
    static void Describe(ClassOf<ZelvorActor>& it);

    enum class ActorType { Player, Bot, Structure, Explosive, Reward, Vehicle, Alien, EnergyShield };

    // Set by the template or the creator.
    ActorType actorType = ActorType::Player;
    std::string actorName;
    /// 0 and 1 are the players' teams, 5 the aliens, -1 nobody.
    int teamId = 0;
    int StartingHealth = 100;

    // Known from its creation on.
    Ref<NetworkView> photonView;
    /// Of its view.
    int id = 0;
    /// The number of the player who owned it then, or 0 for the room.
    int ownerId = 0;
    int CurrentHealth = 0;

protected:
    void OnCreated() override;
};
