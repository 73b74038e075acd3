#pragma once

class ClassList;

/// Counters, reloading and spare magazines.
void AddAmmunitionClasses(ClassList& classes);
