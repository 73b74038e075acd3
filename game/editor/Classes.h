#pragma once

class ClassList;

/// What only those who make maps need.
void AddEditorClasses(ClassList& classes);
