#pragma once

class ZelvorActor;
class ZelvorCharacter;

/// What actors tell the `OnBoardingManager`, so that it can show a new player where to help. Without one each
/// does nothing.
namespace AskLessons {

void NoteDamage(ZelvorActor& actor);
void NoteDeath(ZelvorCharacter& character);
void NoteReturn(ZelvorCharacter& character);

}  // namespace AskLessons
