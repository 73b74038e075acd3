#pragma once

class ClassList;

/// What hands take up and put down.
void AddInteractionClasses(ClassList& classes);
