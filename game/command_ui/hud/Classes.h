#pragma once

class ClassList;

/// What the player reads while fighting.
void AddHudClasses(ClassList& classes);
