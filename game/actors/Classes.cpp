#include "game/actors/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/actors/ControllableActor.h"
#include "game/actors/ZelvorCharacter.h"

void AddActorClasses(ClassList& classes) {
    classes.Add<ControllableActor>();
    classes.Add<ZelvorCharacter>();
}
