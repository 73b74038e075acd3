/*
 * Enters the classes of the editor's things in the list that the caller hands in, with one call
 * for each class.
 */
#include "game/editor/things/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/editor/things/DeletedThings.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorGridManager.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/EditorSelection.h"
#include "game/editor/things/EscortPathVisualizerController.h"
#include "game/editor/things/MultiSelector.h"
#include "game/editor/things/ObjectScaler.h"
#include "game/editor/things/OcclusionColours.h"
#include "game/editor/things/PlatformSizeController.h"
#include "game/editor/things/PointedPlace.h"
#include "game/editor/things/SelectionKeys.h"
#include "game/editor/things/SnapMarks.h"
#include "game/editor/things/SnapPointController.h"
#include "game/editor/things/TableMouse.h"
#include "game/editor/things/TablePerch.h"
#include "game/editor/things/ThingInHand.h"
#include "game/editor/things/ThingLook.h"

// The calls follow the alphabet, as do the headers above. A new class needs both, since `Add`
// takes it as a template argument and the name has to be declared by then. `Company` and
// `FormerGround` have no call here: they are plain values without a base class. The list is
// changed in place, and nothing of it is kept here.
void AddEditorThingClasses(ClassList& classes) {
    classes.Add<DeletedThings>();
    classes.Add<EditorActor>();
    classes.Add<EditorGridManager>();
    classes.Add<EditorOptions>();
    classes.Add<EditorSelection>();
    classes.Add<EscortPathVisualizerController>();
    classes.Add<MultiSelector>();
    classes.Add<ObjectScaler>();
    classes.Add<OcclusionColours>();
    classes.Add<PlatformSizeController>();
    classes.Add<PointedPlace>();
    classes.Add<SelectionKeys>();
    classes.Add<SnapMarks>();
    classes.Add<SnapPointController>();
    classes.Add<TableMouse>();
    classes.Add<TablePerch>();
    classes.Add<ThingInHand>();
    classes.Add<ThingLook>();
}
