#include "game/gallery/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/gallery/Crate.h"
#include "game/gallery/Door.h"
#include "game/gallery/Lookout.h"
#include "game/gallery/Porter.h"
#include "game/gallery/Shuttle.h"
#include "game/gallery/Store.h"
#include "game/gallery/rooms/Meeting.h"
#include "game/gallery/rooms/MeetingPanel.h"
#include "game/gallery/rooms/PlayerCube.h"

void AddGalleryClasses(ClassList& classes) {
    classes.Add<Crate>();
    classes.Add<Door>();
    classes.Add<Lookout>();
    classes.Add<Meeting>();
    classes.Add<MeetingPanel>();
    classes.Add<PlayerCube>();
    classes.Add<Porter>();
    classes.Add<Shuttle>();
    classes.Add<Store>();
}
