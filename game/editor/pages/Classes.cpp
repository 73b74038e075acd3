#include "game/editor/pages/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/pages/EditorMenu.h"
#include "game/editor/pages/EditorMenuPage.h"

void AddEditorPagesClasses(ClassList& classes) {
    classes.Add<Catalogue>();
    classes.Add<EditorMenu>();
    classes.Add<EditorMenuPage>();
}
