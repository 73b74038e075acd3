#pragma once

class ClassList;

/// The flamethrower.
void AddFireClasses(ClassList& classes);
