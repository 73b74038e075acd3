#pragma once

class ClassList;

/// What plays clips.
void AddVideoClasses(ClassList& classes);
