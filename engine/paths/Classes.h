#pragma once

class ClassList;

/// The components of this folder that content can name.
void AddPathClasses(ClassList& classes);
