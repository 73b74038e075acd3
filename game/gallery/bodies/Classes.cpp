/*
 * Enters the seven components of the scene in the class list it is handed; a further one needs
 * both its include and its `Add` here.
 */
#include "game/gallery/bodies/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/gallery/bodies/Countdown.h"
#include "game/gallery/bodies/Dispenser.h"
#include "game/gallery/bodies/Encore.h"
#include "game/gallery/bodies/Glide.h"
#include "game/gallery/bodies/Herd.h"
#include "game/gallery/bodies/Rounds.h"
#include "game/gallery/bodies/Shove.h"

void AddBodiesGalleryClasses(ClassList& classes) {
    classes.Add<Countdown>();
    classes.Add<Dispenser>();
    classes.Add<Encore>();
    classes.Add<Glide>();
    classes.Add<Herd>();
    classes.Add<Rounds>();
    classes.Add<Shove>();
}
