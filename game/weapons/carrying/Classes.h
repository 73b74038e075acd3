#pragma once

class ClassList;

/// Where weapons are kept, and how others see them.
void AddCarryingClasses(ClassList& classes);
