#pragma once

class ClassList;

/// What panels are made of.
void AddPanelClasses(ClassList& classes);
