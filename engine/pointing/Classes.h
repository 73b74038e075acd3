#pragma once

class ClassList;

/// What lets the player's devices work panels.
void AddPointingClasses(ClassList& classes);
