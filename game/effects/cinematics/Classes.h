#pragma once

class ClassList;

/// What stages scripted moments.
void AddStagingClasses(ClassList& classes);
