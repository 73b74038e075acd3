/*
 * Puts the component classes of sound into the list it is given.
 */
#include "engine/sound/Classes.h"

#include "engine/classes/ClassList.h"
#include "engine/sound/Ears.h"
#include "engine/sound/SoundSource.h"

void AddSoundClasses(ClassList& classes) {
    classes.Add<Ears>();
    classes.Add<SoundSource>();
}
