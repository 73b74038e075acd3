#pragma once

class ClassList;

/// What stands in a level for its mode.
void AddModeObjectClasses(ClassList& classes);
