#pragma once

class ClassList;

/// Scenery that moves or answers.
void AddPropClasses(ClassList& classes);
