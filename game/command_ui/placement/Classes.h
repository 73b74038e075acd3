#pragma once

class ClassList;

/// From a chosen card to a standing structure.
void AddPlacementClasses(ClassList& classes);
