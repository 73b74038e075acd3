/*
 * Hands the editor's components for the ground and its surroundings to a class list that the
 * caller passes in and keeps.
 */
#include "game/editor/ground/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/editor/ground/EditorMultitool.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/ground/GroundFollowers.h"
#include "game/editor/ground/GroundPage.h"
#include "game/editor/ground/GroundShadows.h"
#include "game/editor/ground/GroundTool.h"
#include "game/editor/ground/LandAround.h"
#include "game/editor/ground/MapPhotos.h"
#include "game/editor/ground/SkyPage.h"
#include "game/editor/ground/ToolSign.h"
#include "game/editor/ground/WalkableView.h"

void AddGroundClasses(ClassList& classes) {
    // Each class stands once, in alphabetical order, and a new one needs its header above as well
    // as a line here.
    classes.Add<EditorMultitool>();
    classes.Add<GroundDraft>();
    classes.Add<GroundFollowers>();
    classes.Add<GroundPage>();
    classes.Add<GroundShadows>();
    classes.Add<GroundTool>();
    classes.Add<LandAround>();
    classes.Add<MapPhotos>();
    classes.Add<SkyPage>();
    classes.Add<ToolSign>();
    classes.Add<WalkableView>();
}
