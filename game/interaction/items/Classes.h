#pragma once

class ClassList;

/// The small parts of things that are held.
void AddItemClasses(ClassList& classes);
