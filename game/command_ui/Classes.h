#pragma once

class ClassList;

/// What tells players how the match stands.
void AddCommandUiClasses(ClassList& classes);
