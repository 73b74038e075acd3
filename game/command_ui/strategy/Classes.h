#pragma once

class ClassList;

/// Command with the mouse, from above.
void AddStrategyClasses(ClassList& classes);
