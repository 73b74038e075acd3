#pragma once

class ClassList;

/// What hides things by where the player is.
void AddCullingClasses(ClassList& classes);
