#include "game/editor/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/editor/MapDraft.h"

void AddEditorClasses(ClassList& classes) {
    classes.Add<MapDraft>();
}
