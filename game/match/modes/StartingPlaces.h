#pragma once

#include "engine/objects/SceneObject.h"

class BotController;

/// Of the hub's list for that team, without what both sides share; the last one for an index beyond it, and
/// none when it is empty. Where all are rivals, the team doesn't matter: they begin by turns on either side
/// of the land.
Ref<SceneObject> StartingPlace(int team, int index);

/// Where a bot begins: from the last place on, since players begin with the first.
Ref<SceneObject> StartingPlaceOf(const BotController& bot);

/// Of this player, from 0.
int PositionInRoom();
/// Puts this player on the team's place that goes with its position in the room, facing as that does.
void MoveToStartingPlace(int team);

/// So that nobody appears in a trap: lets this player build nothing where only that team starts.
void ForbidBuildingAtStartsOf(int team);
