/*
 * Steers the player's own cube from the input, and dresses any cube in its owner's colour and
 * name. OnPhysicsStep and OnTouch return early for a cube that belongs to someone else, so it is
 * driven in its owner's game alone. Touching a free networked object takes it over and kicks it
 * away.
 */
#include "game/gallery/rooms/PlayerCube.h"

#include <array>

#include "engine/animation/Animator.h"
#include "engine/input/Input.h"
#include "engine/network/Network.h"
#include "engine/physics/RigidBody.h"

void PlayerCube::Describe(ClassOf<PlayerCube>& it) {
    it.Field("speed", &PlayerCube::speed);
    it.Field("model", &PlayerCube::model);
    it.Field("label", &PlayerCube::label);
    it.Field("rider", &PlayerCube::rider);
}

Colour PlayerCube::ColourOf(int player) {
    static constexpr std::array<Colour, 6> Colours{{{0.18f, 0.88f, 0.75f},
                                                    {1, 0.56f, 0.27f},
                                                    {0.96f, 0.48f, 0.92f},
                                                    {0.4f, 0.66f, 1},
                                                    {1, 0.85f, 0.3f},
                                                    {0.6f, 0.9f, 0.35f}}};
    // Numbers count from 1 and wrap round: player 7 gets the first colour again, as (7 - 1) % 6 =
    // 0. Anything below 1 is raised to the first before the cast, which would turn a negative into
    // a huge index.
    return Colours[static_cast<std::size_t>(std::max(player - 1, 0)) % Colours.size()];
}

std::string PlayerCube::NameOf(int player) {
    return player == network->Room().Me().number ? "You" : "Player " + std::to_string(player);
}

void PlayerCube::OnCreated() {
    const int owner = object.Get<NetworkView>()->Owner();
    model->accent = ColourOf(owner);
    rider->object.Get<Model>()->accent = ColourOf(owner);
    label->SetText(NameOf(owner));
}

void PlayerCube::OnPhysicsStep() {
    if (!IsMine())
        return;
    constexpr float Acceleration = 25;
    const Ref<RigidBody> body = object.Get<RigidBody>();
    const Vector3 wish{input->Get("Horizontal").value, 0, input->Get("Vertical").value};
    // Dividing by at least 1 shortens a diagonal of length 1.41 to 1, while a stick pushed halfway
    // keeps its half speed.
    const Vector3 wanted = wish / std::max(wish.Length(), 1.0f) * speed;
    // The velocity changes by at most 25 metres a second each second: in a step of 0.02 by 0.5.
    body->SetVelocity(MoveToward(body->Velocity(), wanted, Acceleration * FrameTime()));
    rider->Set("Speed", body->Velocity().Length());
}

void PlayerCube::OnTouch(const Contact& contact) {
    const Ref<NetworkView> view = contact.object->Get<NetworkView>();
    if (!IsMine() || !view || !view->isFree)
        return;
    constexpr float Kick = 6;
    // Ownership comes before the push, so that the new velocity is set in the game that owns the
    // object.
    view->SetOwner(network->Room().Me().number);
    rider->Trigger("Shoot");
    // Flattened, so the kick has no upward part; its speed is 6 however fast the cube came.
    const Vector3 away = (view->transform.Position() - transform.Position()).Flat().Normalized();
    contact.object->Get<RigidBody>()->SetVelocity(away * Kick);
}
