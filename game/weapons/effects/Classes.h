#pragma once

class ClassList;

/// What hits and power-ups do.
void AddWeaponEffectClasses(ClassList& classes);
