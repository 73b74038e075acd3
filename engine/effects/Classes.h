#pragma once

class ClassList;

/// Particles, lines, decals and stars.
void AddEffectClasses(ClassList& classes);
