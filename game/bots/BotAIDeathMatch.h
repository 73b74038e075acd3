#pragma once

#include <vector>

#include "engine/maths/Vector.h"
#include "engine/objects/SceneObject.h"
#include "game/bots/BotAI.h"
#include "game/bots/BotController.h"

/// Walks from one of the places where players come into the level to another, rather to one with rivals
/// about, and waits a moment at each. Beside people it runs at the nearest rival instead, and keeps them
/// busy.
class BotAIDeathMatch : public BotAI {
public:
    static void Describe(ClassOf<BotAIDeathMatch>&) {}

private:
    void CheckMission(BotController& bot) override;
    static std::vector<Vector3> PlacesOfRivals(const BotController& bot);
    static Vector3 NearestOf(const std::vector<Vector3>& places, Vector3 to);
    Vector3 NextPost(const BotController& bot, const std::vector<Vector3>& rivals) const;
};
