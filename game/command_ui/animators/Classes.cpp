/*
 * Makes the four components for panels known to the class list; one that is added to this folder
 * needs its line here too.
 */
#include "game/command_ui/animators/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/command_ui/animators/CountUIAnimator.h"
#include "game/command_ui/animators/TextWritter.h"
#include "game/command_ui/animators/ToolTipController.h"
#include "game/command_ui/animators/UIAnimator.h"

void AddUiAnimatorClasses(ClassList& classes) {
    classes.Add<CountUIAnimator>();
    classes.Add<TextWritter>();
    classes.Add<ToolTipController>();
    classes.Add<UIAnimator>();
}
