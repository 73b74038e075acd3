#pragma once

#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/classes/ClassOf.h"

/// The ways of holding that items may take over instead of having their own. They come from the preferences,
/// or else from the table "GraspelSettings".
class GraspelSettings {
public:
    enum class HoldType {
        FIXED_POSITION,   // it snaps to its grip
        PICKUP_POSITION,  // it stays as it was grabbed
        SPRING_JOINT,     // it hangs on a spring, from one hand or several
    };

    struct SerializableSettings {
        HoldType holdType = HoldType::FIXED_POSITION;
        /// The share of the way to the hand that it goes in a physics step.
        float followForce = 1;
        /// Times the hand's speed, for throws faster than a metre a second.
        float throwBoost = 1;
        /// One press takes it and the next lets go; otherwise it is held as long as the button.
        bool toggleToPickup = false;
        /// It slips from a hand that gets further from its grip than `breakDistance`.
        bool useBreakDistance = false;
        float breakDistance = 0.1f;
        /// How near a hand has to be.
        float interactionDistance = 0.1f;
        /// It hears only the `acceptedActions`.
        bool limitAcceptedAction = false;
        std::vector<std::string> acceptedActions;

        static void Describe(ClassOf<SerializableSettings>& it);
    };

    GraspelSettings() { Load(); }
    static PerGame<GraspelSettings> instance;

    SerializableSettings settings;

    void Load();
    void Save() const;
};
