#pragma once

class ClassList;

/// What a map's battle is made of: waves and rules.
void AddEditorScriptClasses(ClassList& classes);
