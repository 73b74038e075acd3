#pragma once

class ClassList;

/// The ways in which the rig gets about.
void AddMovementClasses(ClassList& classes);
