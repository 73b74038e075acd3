/*
 * Adds the editor's classes to the list that it is given: nine directly, and the others through
 * one function for each group, which are pages, scripts, ground, sharing and things. Those
 * functions come from the Classes.h of their own folders, so a class of such a group is added
 * there and not here.
 */
#include "game/editor/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/editor/MapTable.h"
#include "game/editor/OpenEditors.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/beginning/CloneDialog.h"
#include "game/editor/beginning/EditorPage.h"
#include "game/editor/beginning/ModeChoice.h"
#include "game/editor/draft/Deeds.h"
#include "game/editor/draft/MapCopies.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/ground/Classes.h"
#include "game/editor/pages/Classes.h"
#include "game/editor/script/Classes.h"
#include "game/editor/sharing/Classes.h"
#include "game/editor/things/Classes.h"

void AddEditorClasses(ClassList& classes) {
    classes.Add<CloneDialog>();
    classes.Add<Deeds>();
    classes.Add<EditorPage>();
    classes.Add<MapCopies>();
    classes.Add<MapDraft>();
    classes.Add<MapTable>();
    classes.Add<ModeChoice>();
    classes.Add<OpenEditors>();
    classes.Add<WorldEditor>();
    AddEditorPagesClasses(classes);
    AddEditorScriptClasses(classes);
    AddGroundClasses(classes);
    AddSharingClasses(classes);
    AddEditorThingClasses(classes);
}
