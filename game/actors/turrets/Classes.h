#pragma once

class ClassList;

/// Structures that defend on their own, and mounted guns.
void AddTurretClasses(ClassList& classes);
