#pragma once

#include "engine/objects/SceneObject.h"

/// Beside a `RewardPopUp`: takes what the player thinks of the map that was played, and asks no more.
class RatingPopUpController : public Component {
public:
    static void Describe(ClassOf<RatingPopUpController>& it) {
        it.Method("Send", &RatingPopUpController::Send);
    }

    /// From 1 to 5.
    void Send(int stars);
};
