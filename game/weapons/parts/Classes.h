#pragma once

class ClassList;

/// What moves on a gun, or comes off it.
void AddGunPartClasses(ClassList& classes);
