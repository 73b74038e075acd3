#include "game/gallery/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/gallery/Crate.h"
#include "game/gallery/Door.h"
#include "game/gallery/Lookout.h"
#include "game/gallery/Porter.h"
#include "game/gallery/Shuttle.h"
#include "game/gallery/Store.h"

void AddGalleryClasses(ClassList& classes) {
    classes.Add<Crate>();
    classes.Add<Door>();
    classes.Add<Lookout>();
    classes.Add<Porter>();
    classes.Add<Shuttle>();
    classes.Add<Store>();
}
