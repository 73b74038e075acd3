#pragma once

class ClassList;

/// Suns, and what plants and snow look like.
void AddLightingClasses(ClassList& classes);
