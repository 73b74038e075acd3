/*
 * Registers the component classes of this folder with the ClassList that the caller passes in. The
 * lines stand in alphabetical order, so a derived class can come before its base:
 * CorruptedVisualization precedes FloatingSign, from which its Describe inherits. A component that
 * has no line here isn't added by this call.
 */
#include "game/actors/visuals/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/actors/visuals/ActorHealthBar.h"
#include "game/actors/visuals/ActorVisualStatus.h"
#include "game/actors/visuals/ClearOfEyes.h"
#include "game/actors/visuals/CorruptedVisualization.h"
#include "game/actors/visuals/FloatingSign.h"
#include "game/actors/visuals/HudWords.h"
#include "game/actors/visuals/Remains.h"
#include "game/actors/visuals/SideGlow.h"
#include "game/actors/visuals/SideMarks.h"
#include "game/actors/visuals/SignForBothSides.h"
#include "game/actors/visuals/UI_CombatText.h"

void AddActorVisualClasses(ClassList& classes) {
    classes.Add<ActorHealthBar>();
    classes.Add<ActorVisualStatus>();
    classes.Add<ClearOfEyes>();
    classes.Add<CorruptedVisualization>();
    classes.Add<FloatingSign>();
    classes.Add<HudWords>();
    classes.Add<Remains>();
    classes.Add<SideGlow>();
    classes.Add<SideMarks>();
    classes.Add<SignForBothSides>();
    classes.Add<UI_CombatText>();
}
