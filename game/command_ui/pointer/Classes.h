#pragma once

class ClassList;

/// How hands work panels.
void AddPointerClasses(ClassList& classes);
