#pragma once

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Contact.h"

/// Tells when a player comes into the trigger on its object, and leaves it.
class TriggerBehaviour : public Component, public ContactListener {
public:
    static void Describe(ClassOf<TriggerBehaviour>& it);

    Event<> onPlayerEnter, onPlayerExit;
    /// Only of the player at this game.
    bool onlyOwn = false;

    void OnEnter(const Contact& contact) override;
    void OnLeave(const Contact& contact) override;

private:
    bool Counts(const SceneObject& visitor) const;
};
