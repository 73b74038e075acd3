/*
 * Puts a bot's walking child at a place, and warps its path agent there too if it has one.
 */
#include "game/vehicles_ai/BotController.h"

#include "engine/paths/Agent.h"

void BotController::Describe(ClassOf<BotController>& it) {
    it.Field("body", &BotController::body);
}

void BotController::MoveBotToPosition(Vector3 position) const {
    body->transform.SetPosition(position);
    if (const Ref<Agent> agent = body->Get<Agent>())
        agent->Warp(position);
}
