#pragma once

class ClassList;

/// What swells, flickers, or is drawn by distance.
void AddSpareSceneryClasses(ClassList& classes);
