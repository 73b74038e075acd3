#pragma once

class ClassList;

/// What swells, fades and pulses by time alone.
void AddEffectAnimatorClasses(ClassList& classes);
