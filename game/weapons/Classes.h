#pragma once

class ClassList;

/// What shoots, what it is carried in, and what its hits do.
void AddWeaponClasses(ClassList& classes);
