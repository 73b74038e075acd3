#pragma once

class ClassList;

/// What shows clips and takes pictures.
void AddScreenClasses(ClassList& classes);
