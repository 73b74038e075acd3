#pragma once

class ClassList;

/// Small helpers for scenes.
void AddSpareScriptClasses(ClassList& classes);
