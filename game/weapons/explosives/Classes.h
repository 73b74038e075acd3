#pragma once

class ClassList;

/// What blows up.
void AddExplosiveClasses(ClassList& classes);
