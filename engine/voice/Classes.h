#pragma once

class ClassList;

/// What lets players talk to each other.
void AddVoiceClasses(ClassList& classes);
