#pragma once

class ClassList;

/// The components of the modes, and their stages.
void AddModeClasses(ClassList& classes);
