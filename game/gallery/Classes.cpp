/*
 * Adds the component classes of the gallery to the list it is given, those of the bodies through a
 * function of their own. The header only declares ClassList, so its full definition is included
 * here for the calls.
 */
#include "game/gallery/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/gallery/Crate.h"
#include "game/gallery/Depot.h"
#include "game/gallery/Door.h"
#include "game/gallery/Lookout.h"
#include "game/gallery/MixerKnob.h"
#include "game/gallery/Monitor.h"
#include "game/gallery/Porter.h"
#include "game/gallery/Pulse.h"
#include "game/gallery/Shuttle.h"
#include "game/gallery/SpectrumBars.h"
#include "game/gallery/battle/Hatchery.h"
#include "game/gallery/battle/Silhouettes.h"
#include "game/gallery/battle/Skirmish.h"
#include "game/gallery/bodies/Classes.h"
#include "game/gallery/look/Circuit.h"
#include "game/gallery/look/Cue.h"
#include "game/gallery/look/Sway.h"
#include "game/gallery/look/Volley.h"
#include "game/gallery/rooms/Meeting.h"
#include "game/gallery/rooms/MeetingPanel.h"
#include "game/gallery/rooms/PlayerCube.h"

// A new component of the gallery needs its header above and a line here. Add gets the type alone
// and no object, and a class without fields or methods to describe, such as Crate, is added in the
// same way.
void AddGalleryClasses(ClassList& classes) {
    AddBodiesGalleryClasses(classes);
    classes.Add<Crate>();
    classes.Add<Door>();
    classes.Add<Lookout>();
    classes.Add<Meeting>();
    classes.Add<MeetingPanel>();
    classes.Add<PlayerCube>();
    classes.Add<Monitor>();
    classes.Add<MixerKnob>();
    classes.Add<Porter>();
    classes.Add<Pulse>();
    classes.Add<Shuttle>();
    classes.Add<SpectrumBars>();
    classes.Add<Depot>();
    classes.Add<Hatchery>();
    classes.Add<Silhouettes>();
    classes.Add<Skirmish>();
    classes.Add<Sway>();
    classes.Add<Cue>();
    classes.Add<Circuit>();
    classes.Add<Volley>();
}
