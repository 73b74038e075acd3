#pragma once

class ClassList;

/// The page of weapons.
void AddLoadoutClasses(ClassList& classes);
