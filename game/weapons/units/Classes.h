#pragma once

class ClassList;

/// The weapons of units.
void AddUnitWeaponClasses(ClassList& classes);
