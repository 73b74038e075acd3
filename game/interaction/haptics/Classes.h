#pragma once

class ClassList;

/// What the player feels.
void AddHapticClasses(ClassList& classes);
