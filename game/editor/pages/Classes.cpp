/*
 * Adds the component classes of the editor's menu and its pages to the list it is given, one line
 * for each.
 */
#include "game/editor/pages/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/editor/pages/ActorEditorUI.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/pages/ContextualActorUI.h"
#include "game/editor/pages/EditorCounters.h"
#include "game/editor/pages/EditorKeyHints.h"
#include "game/editor/pages/EditorMenu.h"
#include "game/editor/pages/EditorMenuPage.h"
#include "game/editor/pages/EditorSettingsUI.h"
#include "game/editor/pages/HandMenuHint.h"
#include "game/editor/pages/InventoryEditorUI.h"
#include "game/editor/pages/NameAtMouse.h"
#include "game/editor/pages/TeamVisualizer.h"
#include "game/editor/pages/UndoButton.h"
#include "game/editor/pages/WorldEditorInstructionsUI.h"
#include "game/editor/pages/WorldEditorUI.h"

// A new page needs its header above and its line here; both lists go by the alphabet. Catalogue's
// Entry and Sheet have a Describe too but no line, since they are parts of its fields and not
// components.
void AddEditorPagesClasses(ClassList& classes) {
    classes.Add<ActorEditorUI>();
    classes.Add<Catalogue>();
    classes.Add<ContextualActorUI>();
    classes.Add<EditorCounters>();
    classes.Add<EditorKeyHints>();
    classes.Add<EditorMenu>();
    classes.Add<EditorMenuPage>();
    classes.Add<EditorSettingsUI>();
    classes.Add<HandMenuHint>();
    classes.Add<InventoryEditorUI>();
    classes.Add<NameAtMouse>();
    classes.Add<TeamVisualizer>();
    classes.Add<UndoButton>();
    classes.Add<WorldEditorInstructionsUI>();
    classes.Add<WorldEditorUI>();
}
