#pragma once

class ClassList;

/// What lies in the land of a map, and how hands and mouse move it.
void AddEditorThingClasses(ClassList& classes);
