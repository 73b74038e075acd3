#pragma once

class ClassList;

/// Settings, progress and what else every scene stands on.
void AddFoundationClasses(ClassList& classes);
