/*
 * Registers the classes for panels with the list it is given, one line for each, in alphabetical
 * order. A new class needs its header above and a line here.
 */
#include "engine/panels/Classes.h"

#include "engine/classes/ClassList.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Button.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Dialog.h"
#include "engine/panels/DropDown.h"
#include "engine/panels/Glow.h"
#include "engine/panels/Group.h"
#include "engine/panels/Keyboard.h"
#include "engine/panels/Line.h"
#include "engine/panels/List.h"
#include "engine/panels/Mask.h"
#include "engine/panels/Picture.h"
#include "engine/panels/Plate.h"
#include "engine/panels/QuestionsFirst.h"
#include "engine/panels/Scroll.h"
#include "engine/panels/Selector.h"
#include "engine/panels/Shade.h"
#include "engine/panels/Slider.h"
#include "engine/panels/Switch.h"
#include "engine/panels/Tabs.h"
#include "engine/panels/Text.h"
#include "engine/panels/TextField.h"
#include "engine/panels/Tooltip.h"

// Control and Arrangement, from which others derive, are not added themselves; Arrangement has
// pure virtual methods, so no object can be made of it alone. Box, Column, Grid and Row have no
// header of their own name above and come in through the other ones.
void AddPanelClasses(ClassList& classes) {
    classes.Add<Bar>();
    classes.Add<Box>();
    classes.Add<Button>();
    classes.Add<Canvas>();
    classes.Add<Column>();
    classes.Add<Dialog>();
    classes.Add<DropDown>();
    classes.Add<Glow>();
    classes.Add<Grid>();
    classes.Add<Group>();
    classes.Add<Keyboard>();
    classes.Add<List>();
    classes.Add<Mask>();
    classes.Add<Picture>();
    classes.Add<Plate>();
    classes.Add<QuestionsFirst>();
    classes.Add<Row>();
    classes.Add<Scroll>();
    classes.Add<Selector>();
    classes.Add<Shade>();
    classes.Add<Slider>();
    classes.Add<Switch>();
    classes.Add<Tabs>();
    classes.Add<Text>();
    classes.Add<TextField>();
    classes.Add<Tooltip>();
}
