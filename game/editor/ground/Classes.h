#pragma once

class ClassList;

/// The ground of a map, and all that surrounds it.
void AddGroundClasses(ClassList& classes);
