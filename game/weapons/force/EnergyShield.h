#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/physics/Contact.h"

class ZelvorActor;
class ZelvorCharacter;

/// The disc of a pulse: it widens as it glides forward, and is cover from blasts for as long as it lasts.
/// Every peer moves its own; its owner's hurts and shoves each actor that it meets, once. It is created with
/// the view of the character that is credited.
class EnergyShield : public Component, public ContactListener {
public:
    static void Describe(ClassOf<EnergyShield>& it);

    int damage = 30;
    /// Of the shove, in newton seconds.
    float force = 25;
    /// What widens, with the trigger: one metre across at a scale of 1.
    Ref<SceneObject> disc;
    float reach = 5, startWidth = 0.3f, endWidth = 4.5f, seconds = 1.4f;

    Ref<ZelvorCharacter> caster;

private:
    void OnNetworkCreated(const ValueList& data) override;
    void OnFrame() override;
    void OnEnter(const Contact& contact) override;

    void FadeTowardGround() const;

    Vector3 origin;
    float age = 0;
    std::vector<Ref<SceneObject>> met;
};
