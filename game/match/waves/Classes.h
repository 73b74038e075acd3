#pragma once

class ClassList;

/// What enemies and their spawn points carry for the waves.
void AddWaveClasses(ClassList& classes);
