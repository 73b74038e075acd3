#pragma once

class ClassList;

/// The components of this folder, for content to name.
void AddPhysicsClasses(ClassList& classes);
