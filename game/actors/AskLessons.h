#pragma once

#include "engine/classes/Ref.h"

class SceneObject;
class ZelvorActor;
class ZelvorCharacter;

/// What actors tell the `OnBoardingManager`, so that it can show a new player where to help. Without one each
/// does nothing.
namespace AskLessons {

void NoteDamage(ZelvorActor& actor);
/// Its body lies there for as long as others can help it up.
void NoteFallen(ZelvorCharacter& character, SceneObject& body);
void NoteLandedCrate(SceneObject& crate);
void NoteReward(SceneObject& reward, bool isFromCrate);
/// The alert stands so many metres above it.
void NoteVehicle(SceneObject& vehicle, float height);
/// This player has repaired it, helped it up or boarded it.
void NoteDone(SceneObject& object);
/// It has been opened, by whoever it was. The attacker is the last one whose hits this peer decides: a
/// player's turrets and units strike in the player's name.
void NoteOpened(ZelvorActor& actor, const Ref<ZelvorActor>& attacker);
void NoteFallenNest(const ZelvorActor& nest);
/// It needs nobody any more.
void NoteGone(SceneObject& object);

}  // namespace AskLessons
