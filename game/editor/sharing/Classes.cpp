/*
 * Registers the four components of map sharing in the class list it is given and keeps no state of
 * its own.
 */
#include "game/editor/sharing/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/editor/sharing/MapChecks.h"
#include "game/editor/sharing/MapSharing.h"
#include "game/editor/sharing/SharingUI.h"
#include "game/editor/sharing/ValidationEditorUI.h"

void AddSharingClasses(ClassList& classes) {
    classes.Add<MapChecks>();
    classes.Add<MapSharing>();
    classes.Add<SharingUI>();
    classes.Add<ValidationEditorUI>();
}
