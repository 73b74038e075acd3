#pragma once

class ClassList;

/// What lifts and shoves.
void AddForceClasses(ClassList& classes);
