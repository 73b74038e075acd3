#pragma once

class ClassList;

/// What makes sounds, and what hears them.
void AddSoundClasses(ClassList& classes);
