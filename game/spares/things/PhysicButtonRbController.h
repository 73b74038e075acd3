#pragma once

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Contact.h"

/// Notes whose hand, fist or weapon has last come into the trigger on its object, so that a button acts only
/// for the player who has pressed it. Kept for buttons that several players can reach.
class PhysicButtonRbController : public Component, public ContactListener {
public:
    static void Describe(ClassOf<PhysicButtonRbController>& it);

    /// The number of that player in the room; 0 is nobody.
    int lastPlayer = 0;
    /// By the player of that name.
    Event<std::string> Touched;

private:
    void OnEnter(const Contact& contact) override;
    void Note(int player);
};
