#pragma once

#include "engine/panels/Text.h"
#include "engine/physics/Contact.h"
#include "engine/scenery/Model.h"

class Animator;

/// A player's piece in the meeting: its owner steers it, and takes over what is free when it pushes that.
class PlayerCube : public Component, public ContactListener {
public:
    static void Describe(ClassOf<PlayerCube>& it);

    // Set by the template.
    float speed = 4;
    Ref<Model> model;
    Ref<Text> label;
    /// Who rides on it. The others see what its owner's does.
    Ref<Animator> rider;

    static Colour ColourOf(int player);
    static std::string NameOf(int player);

private:
    void OnCreated() override;
    void OnPhysicsStep() override;
    void OnTouch(const Contact& contact) override;
};
