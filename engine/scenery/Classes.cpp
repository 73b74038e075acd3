/*
 * Enters the component classes of the scenery into a `ClassList`, one line for each. `Drawn` is
 * not entered itself, though `BuiltMesh` names it as its base; a new class here needs both its
 * include and its line.
 */
#include "engine/scenery/Classes.h"

#include "engine/classes/ClassList.h"
#include "engine/scenery/BuiltMesh.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/Lamp.h"
#include "engine/scenery/Model.h"
#include "engine/scenery/Planet.h"
#include "engine/scenery/Preload.h"
#include "engine/scenery/Shape.h"
#include "engine/scenery/StaticBatch.h"
#include "engine/scenery/Sun.h"
#include "engine/scenery/Surroundings.h"
#include "engine/scenery/Vignette.h"

void AddScenery(ClassList& classes) {
    classes.Add<BuiltMesh>();
    classes.Add<Camera>();
    classes.Add<Lamp>();
    classes.Add<Model>();
    classes.Add<Planet>();
    classes.Add<Preload>();
    classes.Add<Shape>();
    classes.Add<StaticBatch>();
    classes.Add<Sun>();
    classes.Add<Surroundings>();
    classes.Add<Vignette>();
}
