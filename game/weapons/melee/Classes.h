#pragma once

class ClassList;

/// Fists, blades and the axe.
void AddMeleeClasses(ClassList& classes);
