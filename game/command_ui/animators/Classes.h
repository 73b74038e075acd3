#pragma once

class ClassList;

/// What moves, counts and types on panels.
void AddUiAnimatorClasses(ClassList& classes);
