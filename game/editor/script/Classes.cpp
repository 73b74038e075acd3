/*
 * Hands six classes of this folder to the `ClassList` it is given, by type alone; one that is to
 * be in that list too needs its own line here.
 */
#include "game/editor/script/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/editor/script/AllowedList.h"
#include "game/editor/script/CustomWaveCreatorController.h"
#include "game/editor/script/MapWaves.h"
#include "game/editor/script/RuleLine.h"
#include "game/editor/script/RulesPage.h"
#include "game/editor/script/WaveNumber.h"

void AddEditorScriptClasses(ClassList& classes) {
    classes.Add<AllowedList>();
    classes.Add<CustomWaveCreatorController>();
    classes.Add<MapWaves>();
    classes.Add<RuleLine>();
    classes.Add<RulesPage>();
    classes.Add<WaveNumber>();
}
