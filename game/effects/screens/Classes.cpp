/*
 * Registers the components for clips and pictures with the class list that the caller hands in.
 */
#include "game/effects/screens/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/effects/screens/AddressablesVideoLoader.h"
#include "game/effects/screens/ScrenshootCamera.h"
#include "game/effects/screens/Video.h"

void AddScreenClasses(ClassList& classes) {
    classes.Add<AddressablesVideoLoader>();
    classes.Add<ScrenshootCamera>();
    classes.Add<Video>();
}
