#include "game/editor/things/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/EditorSelection.h"
#include "game/editor/things/TableMouse.h"
#include "game/editor/things/TablePerch.h"

void AddEditorThingClasses(ClassList& classes) {
    classes.Add<EditorActor>();
    classes.Add<EditorOptions>();
    classes.Add<EditorSelection>();
    classes.Add<TableMouse>();
    classes.Add<TablePerch>();
}
