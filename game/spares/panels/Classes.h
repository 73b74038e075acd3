#pragma once

class ClassList;

/// Keyboards, and controls for panels that stand in a level.
void AddSparePanelClasses(ClassList& classes);
