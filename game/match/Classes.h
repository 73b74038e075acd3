#pragma once

class ClassList;

/// The hub of a match and its modes.
void AddMatchClasses(ClassList& classes);
