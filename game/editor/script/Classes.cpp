#include "game/editor/script/Classes.h"

#include "engine/classes/ClassList.h"

void AddEditorScriptClasses(ClassList& /*classes*/) {}
