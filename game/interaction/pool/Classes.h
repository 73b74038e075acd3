#pragma once

class ClassList;

/// What is used again instead of being made anew.
void AddItemPoolClasses(ClassList& classes);
