#pragma once

class ClassList;

/// Light made of meshes.
void AddGlowClasses(ClassList& classes);
