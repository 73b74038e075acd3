#pragma once

class ClassList;

/// What lays marks on the world.
void AddDecalClasses(ClassList& classes);
