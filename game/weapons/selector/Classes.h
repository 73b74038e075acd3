#pragma once

class ClassList;

/// Choosing a weapon in a match.
void AddWeaponSelectorClasses(ClassList& classes);
